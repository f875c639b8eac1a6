/*
 * Describes the common base of all templates and gives them one sort order. Compare looks at the
 * kind first, through RankOfKind, and at the id only within one exact type, because ids are unique
 * per kind and not across kinds.
 */
#include "zone/data/templates/template_data.h"

#include <algorithm>

#include "core/text/compare.h"
#include "zone/data/records/describe.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(ITemplateData) {
  d.Class("QuarnCore.GameData.Zone.ITemplateData", Base<IO::IExternalizable>, TableClassAttribute("ID"),
          Implements<FuncData::IFuncData, FuncData::IFuncTemplateData>);
  QUARN_PRIVATE_FIELD(EditorPath);
  DescribeFuncID<ITemplateData>(d);
  d.Property("EditorPath", &ITemplateData::GetEditorPath, &ITemplateData::SetEditorPath,
             Xml::XmlSerializableAttribute());
  d.Property("TemplateID", &ITemplateData::TemplateID);
  d.Property("TemplateName", &ITemplateData::TemplateName);
  d.Method("GetID", &ITemplateData::GetID);
  d.Method("ToString", &ITemplateData::ToString);
}

Text ITemplateData::TemplateIDText() const {
  return std::to_string(TemplateID());
}

std::string ITemplateData::ToString() const {
  return FormatText("{0}-{1}", TemplateID(), TemplateName());
}

// Derived classes rank with the others, behind all of these.
static int32_t RankOfKind(const Type& type) {
  static const Type* const kinds[] = {&TypeOf<UnitInfo>(),          &TypeOf<SkillTemplate>(),
                                      &TypeOf<SpellTemplate>(),     &TypeOf<BuffTemplate>(),
                                      &TypeOf<AuraTemplate>(),      &TypeOf<ItemTemplate>(),
                                      &TypeOf<UnitEventTemplate>(), &TypeOf<ZoneEditor::SceneData>()};
  // The search compares addresses, so only the exact type matches. An unlisted type yields the end
  // of the array, rank 8, behind SceneData with 7.
  return static_cast<int32_t>(std::ranges::find(kinds, &type) - kinds);
}

int32_t TemplateDataComparer::Compare(const ITemplateData* x, const ITemplateData* y) {
  if (!x) return 1;
  if (!y) return -1;
  const Type& first = x->RuntimeType();
  const Type& second = y->RuntimeType();
  // Subtracting two comparisons gives -1, 0 or 1 and cannot overflow as a difference of ids could:
  // 7 against 3 gives 1 - 0 = 1.
  if (&first == &second) return (x->TemplateID() > y->TemplateID()) - (x->TemplateID() < y->TemplateID());
  // A unit against a buff gives 0 - 3 = -3, so the unit comes first. Two unlisted types tie at 8
  // and are ordered by type name.
  const int32_t ranks = RankOfKind(first) - RankOfKind(second);
  return ranks != 0 ? ranks : CompareText(first.Name(), second.Name());
}

}  // namespace QuarnCore::GameData::Zone
