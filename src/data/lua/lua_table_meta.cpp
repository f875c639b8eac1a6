/*
 * Copies a sheet table out of Lua into maps that are read by row key and column name. The header
 * is read first, then each row turns its positions into column names through it, and tables inside
 * cells are copied recursively.
 */
#include "data/lua/lua_table_meta.h"

#include "data/lua/lua_keys.h"
#include "data/lua/lua_template_loader.h"
#include "data/lua/nesting.h"

namespace QuarnCore::Lua {

LuaTableMeta::ValueTable::ValueTable(ILuaTable& table, Nesting& nesting) {
  // Lasts to the end of the constructor, and so spans the nested tables built in the loop.
  const Nesting::Level level(nesting, table);
  for (auto& [key, value] : table.Pairs()) {
    const Type& type = *key.GetType();
    if (!type.IsValueType() && !type.IsString()) {
      throw Exception("Unexpect key : " + TextOf(key) + " type=" + type.FullName());
    }
    Ref<ILuaTable> nested;
    Any held = value.TryGet(nested) && nested ? Any(New<ValueTable>(*nested, nesting)) : std::move(value);
    // Has to come before Put, which fills the map and moves the value away.
    if (values.Count() == 0) firstValue = held;
    values.Put(type.IsString() ? key : Any(ToInt32(key)), std::move(held));
  }
}

const Type& LuaTableMeta::ValueTable::RuntimeType() const {
  return TypeOf<ValueTable>();
}

LuaTableMeta::Row::Row(LuaTableMeta& parent, ILuaTable& table) : parent(parent) {
  Nesting nesting;
  for (auto& [key, value] : table.Pairs()) {
    // With the head 1 = "id", 2 = "hp", the cell at position 2 is stored as "hp". A position that
    // the head lacks fails.
    const std::string& column = parent.head.At(ToInt32(key));
    Ref<ILuaTable> nested;
    cells.Add(column, value.TryGet(nested) && nested ? Any(New<ValueTable>(*nested, nesting)) : std::move(value));
  }
}

LuaTableMeta::LuaTableMeta(LuaTemplateLoader& loader, ILuaTable& table) : LuaLoader(loader) {
  const std::string& keyText = LuaTemplateLoader::KEY_TEXT;
  Ref<ILuaTable> header;
  if (!table.Get(keyText).TryGet(header) || !header) throw Exception("No Key Field '" + keyText + "'");
  // Must be complete before any Row is made, because Row looks up its column names here.
  for (const auto& [index, name] : header->Pairs()) head.Add(ToInt32(index), TextOf(name));
  for (const auto& [key, value] : table.Pairs()) {
    const std::string name = TextOf(key);
    // The header sits in the same table as the rows and is not one of them.
    if (name == keyText) continue;
    Ref<ILuaTable> row;
    if (!value.TryGet(row) || !row) throw Exception("The row " + name + " is no table");
    rows.Add(name, New<Row>(*this, *row));
  }
}

}  // namespace QuarnCore::Lua
