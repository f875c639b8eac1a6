/*
 * Reads function rows from Lua tables and turns their cells into field values. Loading makes one
 * row object for each table row: columns that start with a dot become field cells, the others
 * attributes. Field cells keep their Lua value until filling, when GetLuaValue picks an element
 * and converts it to the field's type, so a cell that does not fit its field fails there and not
 * on loading. FillDataFieldInternal then sets the result, or adds it to or subtracts it from what
 * the field holds.
 */
#include "data/functions/lua_func_data_manager.h"

#include "core/numbers/decimal.h"
#include "core/text/strict_numbers.h"
#include "data/lua/lua_table_meta.h"
#include "data/lua/lua_template_loader.h"
#include "io/files/cfiles.h"
#include "reflection/access/conversions.h"
#include "reflection/access/reflection_ext.h"
#include "reflection/primitives.h"

namespace QuarnCore::FuncData {

namespace {

using Lua::LuaTableMeta;
using Operation = FuncTable::FieldOperation;

// "Hp" or "Hp@Skill".
void AddFieldCell(const Ref<FuncDataTemplate>& row, std::string_view column, const Any& value) {
  // Split at the last '@': "Hp@Skill" gives the name "Hp" and the suffix "Skill". Without one, the
  // name is the whole column and the suffix is none, which differs from the empty suffix of "Hp@".
  const size_t at = column.rfind('@');
  const std::string name(column.substr(0, at));
  const Text suffix = at == std::string_view::npos ? Text() : Text(column.substr(at + 1));
  // Cells of one name share a list in the order they are added, which matters because the first
  // that accepts a class is used.
  row->FieldsTable.TryAdd(name, New<ArrayList<Ref<FuncFieldCellData>>>());
  row->FieldsTable.At(name)->Add(New<FuncFieldCellData>(row, name, suffix, value));
}

Ref<FuncDataTemplate> ReadFuncRow(const LuaTableMeta::Row& cells, const std::string& file) {
  const Any id = cells.Get("FuncID");
  if (!id) throw Exception("FuncID not exist");
  const auto cellOr = [&](const char* column, const Any& otherwise) {
    return cells.Get(column) ? cells.Get(column) : otherwise;
  };
  // Read ahead of the try block, since the error message below names them.
  const Any level = cellOr("FuncLevel", 0), name = cellOr("FuncName", id);
  try {
    Lua::LuaTemplateLoader& loader = cells.Parent().LuaLoader;
    auto row = New<FuncDataTemplate>();
    row->FuncID = loader.LuaValueToObject<Text>(id);
    row->FuncLevel = loader.LuaValueToObject<int32_t>(cells.Get("FuncLevel"));
    row->FuncName = loader.LuaValueToObject<Text>(name);
    row->FuncDesc = loader.LuaValueToObject<Text>(cellOr("FuncDesc", id));
    row->FilePath = file;
    for (const auto& [column, value] : cells.Cells()) {
      if (column == "FuncID" || column == "FuncLevel" || column == "FuncName" || column == "FuncDesc") continue;
      // ".Hp@Skill" is passed on as "Hp@Skill".
      if (column.starts_with('.')) {
        AddFieldCell(row, std::string_view(column).substr(1), value);
      } else {
        row->Attributes.Add(column, loader.LuaValueToObject(value));
      }
    }
    return row;
  } catch (const std::exception& error) {
    throw Exception(FormatText("FuncID={0} FuncLevel={1} FuncName={2} FuncFile={3}: {4}", id.ToString(),
                               level.ToString(), name.ToString(), file, error.what()),
                    std::current_exception());
  }
}

// None when the cell holds a single value.
Ref<LuaTableMeta::ValueTable> SeveralValuesOf(const FuncFieldCellData& cell) {
  Ref<LuaTableMeta::ValueTable> table;
  cell.FieldData.TryGet(table);
  return table;
}

Decimal ToDecimal(const Any& value) {
  if (!value) return {};
  // Booleans and enums are taken by their bits, so true becomes 1; other values are parsed from
  // their text, which avoids a detour through floating point.
  const bool named = value.Is<bool>() || value.GetType()->IsEnum();
  return named ? Decimal(static_cast<int64_t>(value.Bits())) : Decimal::Parse(value.ToString());
}

Any FromDecimal(const Decimal& number, const Type& type) {
  if (&type == &TypeOf<Decimal>()) return number;
  if (type.IsString()) return number.ToString();
  Any value;
  const auto parse = [&]<class T>(std::type_identity<T>) { value = ParseNumber<T>(number.ToString()); };
  // A type that VisitNumberType does not handle is converted from the whole number instead.
  return VisitNumberType(type, parse) ? value : CUtils::ConvertTo(number.ToInt64(), type);
}

}  // namespace

LuaFuncDataManager::LuaFuncDataManager(const IO::IExternalizableFactory* codec, Ref<Lua::LuaTemplateLoader> loader)
    : FuncDataManager(codec), luaLoader(std::move(loader)) {
  // The manager made last becomes the current one.
  Instance = this;
}

LuaFuncDataManager::~LuaFuncDataManager() {
  // A manager made later may have taken the place; it must stay current when this one goes.
  if (Instance == this) Instance = nullptr;
}

void LuaFuncDataManager::LoadTemplatesInternal(const std::string& file, OnLoadRow onLoad) {
  // A folder goes by its last name, so a folder "data/Skill.xlsx" gives "Skill.xlsx"; any other
  // path is kept whole.
  const std::string workbook =
      IO::CFiles::DirectoryExists(file) ? IO::CFiles::FileName(IO::CFiles::FullPath(file)) : file;
  luaLoader->LoadLuaTable(file, [&](const std::string& sheetName, const Ref<Lua::ILuaTable>& table) {
    const LuaTableMeta sheet(*luaLoader, *table);
    for (const auto& cells : sheet.Rows().Values()) {
      const Row row = ReadFuncRow(*cells, file);
      // The names must be set before the row is handed on, as LoadSheet selects rows by their
      // sheet name.
      row->SheetName = sheetName;
      row->FileName = workbook;
      onLoad(row);
    }
  });
  luaLoader->CheckLuaGC();
}

Any LuaFuncDataManager::GetLuaValue(const Reflection::IDynamicFieldInfo& field, const FuncFieldCellData& fieldValue,
                                    const FuncTable::FuncFieldIndex* fieldIndex) const {
  try {
    Any value = fieldValue.FieldData;
    if (const auto several = SeveralValuesOf(fieldValue)) {
      // A primitive field cannot take a whole table, so without an index it gets the first value.
      // Other fields get the table itself.
      if (!fieldIndex && ReflectionExt::IsPrimitiveData(field.MemberType())) value = several->FirstValue();
      // Indexes count from 0 but Lua keys from 1: index 0 reads key 1.
      if (fieldIndex && fieldIndex->IsInclude) value = (*several)[fieldIndex->Index + 1];
    }
    return luaLoader->LuaValueToFieldValue(value, field);
  } catch (const std::exception& error) {
    // The cell refers to its row weakly, as the row holds its cells and a counted reference back
    // would keep both alive. If the row is gone, the message has no file name.
    const Row row = fieldValue.Table.lock();
    throw Exception(FormatText("data={0} fieldName={1} fieldType={2} fieldValue={3} xls={4}: {5}",
                               field.Field().DeclaringType->FullName(), field.Name(), field.MemberType().FullName(),
                               fieldValue.FieldData.ToString(), row ? row->FileName : Text(), error.what()),
                    std::current_exception());
  }
}

void LuaFuncDataManager::FillDataFieldInternal(const Any& data, const Reflection::IDynamicFieldInfo& field,
                                               const FuncFieldCellData& cell, const FuncFields* ffields) {
  // Without a reference, or when it has no entry for this field, the operation is null and the
  // value is simply set.
  const auto operation = ffields ? ffields->GetFieldIndex(field.Name()) : nullptr;
  if (operation && operation->IsExclude) return;
  Any value = GetLuaValue(field, cell, operation.get());
  if (operation && (operation->OP == Operation::ADD || operation->OP == Operation::SUB)) {
    const Decimal change = ToDecimal(value);
    // With 100 in the field and 30 in the cell, ADD gives 130 and SUB gives 70. The result builds
    // on the present value, so filling the same object twice changes it twice.
    value = FromDecimal(ToDecimal(field.GetValue(data)) + (operation->OP == Operation::ADD ? change : -change),
                        field.MemberType());
  }
  field.SetValue(data, value);
}

void LuaFuncDataManager::FillFromFuncInternal(const Any& data, const Reflection::IDynamicFieldInfo& field,
                                              const FuncFieldCellData& cell, const FuncFields* ffields) {
  const auto operation = ffields ? ffields->GetFieldIndex(field.Name()) : nullptr;
  // Additions and subtractions are passed over, so a repeated filling does not pile them up. The
  // qualified call goes to this class's own writer, even if a derived class overrides it.
  if (!operation || operation->OP == Operation::SET)
    LuaFuncDataManager::FillDataFieldInternal(data, field, cell, ffields);
}

bool LuaFuncDataManager::ForEachFuncCellData(const FuncFieldCellData& fieldValue,
                                             FunctionRef<void(int32_t index, const Any& value)> list) {
  const auto several = SeveralValuesOf(fieldValue);
  if (!several) return false;
  for (const auto& [key, value] : several->Values()) {
    // Each element is guarded on its own, so an error in one is logged and the next is still
    // offered. Key 1 is offered as index 0.
    log->Guarded([&] { list(CUtils::ConvertTo(key, TypeOf<int32_t>()).As<int32_t>() - 1, value); });
  }
  return true;
}

}  // namespace QuarnCore::FuncData
