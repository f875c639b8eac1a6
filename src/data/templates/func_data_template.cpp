/*
 * Answers whether a function's cells apply to a type and which fields a function touches on a
 * template. AcceptField looks up the cells by field name and asks them one by one until one
 * accepts the type.
 */
#include "data/templates/func_data_template.h"

#include <algorithm>

namespace QuarnCore::FuncData {

bool FuncFieldCellData::Accepts(const Type& ownerType) const {
  // A plain suffix test: "UnitInfo" accepts "Game.UnitInfo", but also "Game.BigUnitInfo".
  return !FieldType || ownerType.FullName().ends_with(*FieldType);
}

std::string FuncFieldCellData::ToString() const {
  return FieldName + (FieldType.value_or("").empty() ? "" : "@" + *FieldType);
}

bool FuncDataTemplate::AcceptField(const Type& ownerType, std::string_view fieldName) const {
  const auto cells = FieldsTable.Get(fieldName);
  return cells && std::any_of(cells->begin(), cells->end(), [&](const auto& cell) { return cell->Accepts(ownerType); });
}

std::string FuncDataTemplate::ToString() const {
  return FuncName.value_or("") + "(" + FuncID.value_or("") + ")";
}

bool AffectBindingTemplate::TryGetTemplateRootAffectFieldsUsage(const Type& type, const std::string& templateID,
                                                                Ref<AffectsById>& affects,
                                                                Ref<AffectFieldsUsage>& usage) const {
  const bool is_bound = TypeTemplateIDAffects && TypeOf<IFuncTemplateData>().Accepts(type);
  affects = is_bound ? TypeTemplateIDAffects->Get(&type) : nullptr;
  usage = affects ? affects->Get(templateID) : nullptr;
  // A type that has entries, but none for this id, gives back null for both, so a caller can't
  // mistake the map for a hit.
  if (!usage) affects = nullptr;
  return usage != nullptr;
}

}  // namespace QuarnCore::FuncData
