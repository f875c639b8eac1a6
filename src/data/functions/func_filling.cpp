/*
 * Writes the cells of function rows into objects. A Filling walks one graph, finds the row for
 * each function reference it meets, and hands the matching cells to a virtual writer of the
 * manager. With an owner, the owner's functions decide which rows apply and at which level;
 * without one, the references do. FillTemplates first clones the bound templates and then fills
 * the clones, while CreateData applies a single row to a new object.
 */
#include <algorithm>

#include "core/log/logger.h"
#include "data/functions/func_data_manager.h"
#include "io/codec/clone_utils.h"
#include "reflection/access/reflection_util.h"
#include "reflection/access/walk_path.h"

namespace QuarnCore::FuncData {

using Reflection::DynamicTypeFactory;
using Reflection::IDynamicFieldInfo;
using Reflection::IDynamicTypeInfo;

static bool IsFuncKey(const Ref<IDynamicFieldInfo>& field) {
  return field->Field().Get<FuncKeyFieldAttribute>() != nullptr;
}

// One walk that fills a graph: with an owner's functions, or without an owner with the references' own.
class FuncDataManager::Filling {
 public:
  Filling(FuncDataManager& manager, const OwnerFuncs* owner) : manager_(manager), owner_(owner) {}

  void Fill(const Any& data) {
    if (!data || !data.GetType()->IsClass() || data.GetType()->IsString()) return;
    const Type& type = *data.GetType();
    // The path is a member so that nested calls of Fill see the objects above them; without it, an
    // object that holds itself would recurse without end.
    path_.Enter(data, [&] {
      if (const MapOps* map = type.Map()) {
        // Only the values of a map are walked, not its keys.
        map->ForEach(data.Address(), [this](const Any&, const Any& value) { Fill(value); });
      } else if (const ListOps* list = type.List()) {
        for (int32_t i = 0; i < list->count(data.Address()); ++i) Fill(list->get(data.Address(), i));
      } else if (const auto dtype = DynamicTypeFactory::Instance().GetTypeInfo(type)) {
        FillObject(data, *dtype);
      }
    });
  }

 private:
  void FillObject(const Any& data, const IDynamicTypeInfo& dtype) {
    Ref<IDynamicFieldInfo> keyField;
    for (const auto& field : dtype.GetFields()) {
      if (IsFuncKey(field)) keyField = field;
      // The fields are walked before the object's own cells are written, so a value that a cell
      // puts into a field below is not itself walked.
      Fill(field->GetValue(data));
    }
    Ref<IFuncData> carrier;
    if (!data.TryGet(carrier) || !FuncTableUtil::HasFuncID(*carrier)) return;
    const auto references = carrier->GetFuncID()->FuncID;  // held: a cell may replace the table
    for (const auto& reference : *references) {
      const Row row = reference ? RowOf(*reference) : nullptr;
      if (!row) continue;
      // Written for each row that is found, so with several references the key field ends up with
      // the function of the last one.
      if (keyField) keyField->SetValue(data, row->FuncID);
      // Both are virtual, and a call through a member pointer still reaches the override of the
      // derived manager.
      const auto write = owner_ ? &FuncDataManager::FillDataFieldInternal : &FuncDataManager::FillFromFuncInternal;
      ForEachFuncDataFields(data, dtype, *row,
                            [&](const Any&, const IDynamicFieldInfo& field, const FuncFieldCellData& cell) {
                              (manager_.*write)(data, field, cell, reference.get());
                            });
    }
  }

  Row RowOf(const FuncFields& reference) const {
    if (!reference.ID) return nullptr;
    // With an owner, the reference's own level is ignored: a reference to F1 at level 1 uses the
    // row of level 3 if the owner has F1 at 3. A function the owner lacks gives no row.
    const int32_t* level = owner_ ? owner_->Find(reference.ID) : &reference.Level;
    return level ? manager_.GetTemplate(reference.ID, *level) : nullptr;
  }

  FuncDataManager& manager_;
  const OwnerFuncs* const owner_;
  Reflection::WalkPath path_;
};

void FuncDataManager::FillData(const Any& data, const OwnerFuncs& ownerFuncs) {
  if (ownerFuncs.Count() > 0) Filling(*this, &ownerFuncs).Fill(data);
}

void FuncDataManager::FillFromFuncID(const Any& src) {
  Filling(*this, nullptr).Fill(src);
}

void FuncDataManager::ForEachFuncDataFields(const Any& data, const IDynamicTypeInfo& dtype,
                                            const FuncDataTemplate& temp, FieldAction action) {
  for (const auto& [name, cells] : temp.FieldsTable) {
    const auto field = dtype.GetField(name);
    if (!field) continue;
    // The first cell in the list that accepts the class wins and the rest are passed over, so one
    // row offers a field at most one cell.
    const auto cell = std::ranges::find_if(*cells, [&](const auto& each) { return each->Accepts(dtype.DataType()); });
    if (cell != cells->end()) action(data, *field, **cell);
  }
}

Any FuncDataManager::CreateData(const Type& type, const FuncDataTemplate& temp) {
  Any data = Reflection::ReflectionUtil::CreateInstance(type);
  const auto dtype = DynamicTypeFactory::Instance().GetTypeInfo(type);
  if (!dtype) return data;
  const auto keyField = std::ranges::find_if(dtype->GetFields(), &IsFuncKey);
  if (keyField != dtype->GetFields().end()) (*keyField)->SetValue(data, temp.FuncID);
  ForEachFuncDataFields(data, *dtype, temp,
                        [&](const Any&, const IDynamicFieldInfo& field, const FuncFieldCellData& cell) {
                          // No reference asked for this cell, so null is passed and no field
                          // operation comes with it.
                          FillDataFieldInternal(data, field, cell, nullptr);
                        });
  return data;
}

FuncDataManager::TemplatesByType FuncDataManager::ToTypeIDTemplateMap(const Templates& all) {
  TemplatesByType grouped;
  for (const auto& each : all) {
    const Type* type = Any(each).GetType();
    const std::string id = each->TemplateIDText().value_or("");
    grouped.TryAdd(type, {});
    grouped.At(type).Add(id, each);
  }
  return grouped;
}

void FuncDataManager::FillTemplates(const OwnerFuncs& ownerFuncs, const Templates& all, TemplatesByType& cartridges) {
  // Grouped before `cartridges` is emptied: a duplicate template throws here and leaves the
  // caller's map as it was.
  const TemplatesByType grouped = ToTypeIDTemplateMap(all);
  cartridges = {};
  for (const auto& [id, level] : ownerFuncs) {
    const Row row = GetTemplate(id, level);
    const auto binding = GetAffectBinding(id);
    if (row && binding) CloneBound(*row, *binding, grouped, cartridges);
  }
  // Filling waits until all clones are made. FillData applies all of the owner's functions at
  // once, so filling a clone once for each function bound to it would repeat additions and
  // subtractions.
  log->Guarded([&] {
    for (const auto& ofType : cartridges.Values()) {
      for (const auto& clone : ofType.Values()) FillData(clone, ownerFuncs);
    }
  });
}

void FuncDataManager::CloneBound(const FuncDataTemplate& row, const AffectBindingTemplate& binding,
                                 const TemplatesByType& all, TemplatesByType& cartridges) const {
  for (const auto& [type, usages] : *binding.TypeTemplateIDAffects) {
    const auto* sources = all.Find(type);
    if (!sources) continue;
    // The entry is made before any clone, so a class may end up with an empty map, for instance
    // when there is no codec.
    cartridges.TryAdd(type, {});
    auto& clones = cartridges.At(type);
    for (const std::string& id : usages->Keys()) {
      // Another function has already brought in this template; both share the one clone.
      if (clones.ContainsKey(id)) continue;
      const auto source = sources->Get(id);
      if (!source) {
        log->Info(FormatText("{0} : Can not found Binding {1} : {2}", row, type->Name(), id));
      } else if (Codec) {
        clones.Add(id, IO::CloneUtils::Clone(*Codec, source));
      }
    }
  }
}

}  // namespace QuarnCore::FuncData
