/*
 * Works out which templates each function touches, and keeps the result as XML. Each template is
 * walked as a tree of nodes; where a value carries a function table, its references are noted
 * under the function, the template's class and its id. The function's row then adds a line for
 * each field it would write, so the rows must be loaded before bindings are generated. The reports
 * at the end need no bindings: they collect the references straight from the objects.
 */
#include "core/text/strict_numbers.h"
#include "core/text/text_arg.h"
#include "data/functions/func_data_manager.h"
#include "data/modeling/uml_nodes.h"
#include "data/xml/xml_util.h"
#include "files/resource.h"
#include "io/files/cfiles.h"
#include "reflection/access/property_util.h"

namespace QuarnCore::FuncData {

namespace {

using Reflection::Modeling::UmlValueNode;
using References = ArrayList<Ref<FuncTable::FuncFields>>;

// Appends those of the value's own table, if it has one.
void AddReferencesOf(const Any& value, References& references) {
  // Empty entries of the table are left out, so callers may follow each reference they get, though
  // its ID may still be none.
  Ref<IFuncData> carrier;
  if (!value || !value.TryGet(carrier) || !FuncTableUtil::HasFuncID(*carrier)) return;
  for (const auto& reference : *carrier->GetFuncID()->FuncID) {
    if (reference) references.Add(reference);
  }
}

// The record of what the function does to the template; it is made when it is missing.
AffectFieldsUsage& UsageOf(AffectBindings& bindings, const Text& funcID, const Ref<IFuncTemplateData>& root) {
  const std::string id = root->TemplateIDText().value_or("");
  Ref<AffectBindingTemplate> binding;
  bindings.FuncIDAffects->TryGetOrCreate(funcID, binding,
                                         [](const Text& key) { return New<AffectBindingTemplate>(key); });
  Ref<AffectBindingTemplate::AffectsById> byId;
  binding->TypeTemplateIDAffects->TryGetOrCreate(Any(root).GetType(), byId,
                                                 [](const Type*) { return New<AffectBindingTemplate::AffectsById>(); });
  Ref<AffectFieldsUsage> usage;
  // The map is keyed by the text, while the usage gets a number: "7" gives 7, and an id that is
  // not a number gives 0. Templates with different text ids therefore stay apart even when both
  // get 0.
  byId->TryGetOrCreate(id, usage, [](const std::string& text) {
    int32_t number = 0;
    return New<AffectFieldsUsage>(ReadNumber(text, number) == NumberReading::Done ? number : 0);
  });
  return *usage;
}

// The node must hold a value, since its type is followed unchecked; the caller comes here only
// after a reference was found in that value.
void NoteFields(AffectFieldsUsage& usage, const UmlValueNode& node, const FuncTable::FuncFields& reference,
                const FuncDataTemplate& row) {
  const auto dtype = Reflection::DynamicTypeFactory::Instance().GetTypeInfo(*node.Value().GetType());
  if (!dtype) return;
  FuncDataManager::ForEachFuncDataFields(
      node.Value(), *dtype, row,
      [&](const Any&, const Reflection::IDynamicFieldInfo& field, const FuncFieldCellData& cell) {
        const auto operation = reference.GetFieldIndex(field.Name());
        if (operation && operation->IsExclude) return;
        usage.FieldsUsage->Add(FormatText("{0}{1} <- {2}{3}", node.GetUMLPath(";"), field.Name(), cell, operation));
      });
}

}  // namespace

Ref<AffectBindingTemplate> FuncDataManager::GetAffectBinding(const Text& funcID) const {
  return funcID ? affects->FuncIDAffects->Get(funcID) : nullptr;
}

void FuncDataManager::LoadAffects(const std::string& func_affect_xml) {
  ClearTemplates();
  const Text text = IO::Resource::LoadAllText(func_affect_xml);
  const auto loaded = text && !text->empty() ? Xml::XmlUtil::XmlTextToObject<Ref<AffectBindings>>(*text) : nullptr;
  // An empty set instead of none, because GetAffectBinding follows `affects` without a check.
  affects = loaded ? loaded : New<AffectBindings>();
}

void FuncDataManager::SavingFromEditor(const Templates& all, const std::string& func_affect_xml) {
  affects = GenAffectBindings(all);
  IO::CFiles::WriteAllText(func_affect_xml, Xml::XmlUtil::ObjectToXmlString(affects));
}

void FuncDataManager::RefreshFromEditor(const Templates& all) {
  ClearTemplates();
  // A copy is passed, since LoadTemplates may append to `loadFiles` while it walks the list it was
  // given. Clearing the rows leaves `loadFiles` alone, which is what makes loading anew possible.
  LoadTemplates(ArrayList<std::string>(loadFiles));
  affects = GenAffectBindings(all);
}

Ref<AffectBindings> FuncDataManager::GenAffectBindings(const Templates& all) const {
  auto bindings = New<AffectBindings>();
  for (const auto& root : all) {
    const Reflection::Modeling::UmlDocument document{Any(root)};
    GenAffectBinding(*bindings, root, *document.DocumentElement);
  }
  return bindings;
}

void FuncDataManager::GenAffectBinding(AffectBindings& bindings, const Ref<IFuncTemplateData>& root,
                                       const UmlValueNode& node) const {
  // A value that holds one of its own ancestors would otherwise be walked without end.
  if (node.IsLeaf() || node.RepeatsAnAncestor()) return;
  References references;
  AddReferencesOf(node.Value(), references);
  for (const auto& reference : references) {
    if (!reference->ID) continue;
    // The usage is made even when no row is loaded for the function: the binding to the template
    // is then still known, only without field lines.
    AffectFieldsUsage& usage = UsageOf(bindings, reference->ID, root);
    if (const Row row = GetTemplate(reference->ID)) NoteFields(usage, node, *reference, *row);
  }
  for (const auto& child : node.ChildNodes()) {
    if (const auto value = As<UmlValueNode>(child)) GenAffectBinding(bindings, root, *value);
  }
}

// ---- Reports ----

Ref<References> FuncDataManager::GetFuncUsageList(const Any& data) {
  if (!data) return nullptr;
  ArrayList<Ref<IFuncData>> carriers;
  Reflection::PropertyUtil::CollectFieldTypeValues(data, carriers);
  auto references = New<References>();
  for (const auto& carrier : carriers) AddReferencesOf(carrier, *references);
  return references;
}

FuncDataManager::OwnerFuncs FuncDataManager::GetFuncUsage(const Any& data) const {
  OwnerFuncs usage;
  const auto references = GetFuncUsageList(data);
  if (!references) return usage;
  for (const auto& reference : *references) {
    // A function that is referenced several times is put again with the same level, as the row
    // does not depend on the level of the reference.
    if (const Row row = GetTemplate(reference->ID)) usage.Put(reference->ID, row->FuncLevel);
  }
  return usage;
}

std::string FuncDataManager::GetFuncUsageVersionText(const Templates& all) {
  std::string text;
  for (const auto& each : all) {
    const Text id = each->TemplateIDText();
    text += FormatText("{0}[{1}]:", Any(each).GetType()->Name(), id);
    const auto references = GetFuncUsageList(each);
    // The list is not none here, because only data that is none gives none; a template without
    // references ends its line after the colon.
    for (int32_t i = 0; i < references->Count(); ++i) text += (i > 0 ? ", " : "") + (*references)[i]->ToString(true);
    text += '\n';
  }
  return text;
}

}  // namespace QuarnCore::FuncData
