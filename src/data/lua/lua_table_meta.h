#pragma once

#include "core/collections/hash_map.h"
#include "data/lua/lua_system.h"
#include "reflection/type.h"

namespace QuarnCore::Lua {

class LuaTemplateLoader;
class Nesting;

// A sheet table seen by row key and column name.
class LuaTableMeta {
 public:
  // A table inside a cell. Keys are 32-bit integers and texts.
  class ValueTable : public Object {
   public:
    ValueTable(ILuaTable& table, Nesting& nesting);

    const HashMap<Any, Any>& Values() const { return values; }
    // The value of the first pair met.
    const Any& FirstValue() const { return firstValue; }
    int32_t Count() const { return values.Count(); }
    bool ContainsKey(const Any& key) const { return values.ContainsKey(key); }
    bool TryGetValue(const Any& key, Any& value) const { return values.TryGetValue(key, value); }
    // A missing key is a KeyNotFoundError.
    const Any& operator[](const Any& key) const { return values.At(key); }

    const Type& RuntimeType() const override;
    template <class D>
    static void Describe(D& d) {
      d.Class("QuarnCore.Lua.LuaTableMeta+ValueTable", Base<Object>);
    }

   private:
    HashMap<Any, Any> values;
    Any firstValue;
  };

  // Cells by column name. A cell that is a table is a ValueTable.
  class Row {
   public:
    Row(LuaTableMeta& parent, ILuaTable& table);

    LuaTableMeta& Parent() const { return parent; }
    const HashMap<std::string, Any>& Cells() const { return cells; }
    int32_t Count() const { return cells.Count(); }
    // None when the row has no such column; with [] that is a KeyNotFoundError.
    Any Get(const std::string& name) const { return cells.Get(name); }
    const Any& operator[](const std::string& name) const { return cells.At(name); }
    bool ContainsKey(const std::string& name) const { return cells.ContainsKey(name); }
    bool TryGetValue(const std::string& name, Any& value) const { return cells.TryGetValue(name, value); }

   private:
    LuaTableMeta& parent;
    HashMap<std::string, Any> cells;
  };

  // `loader` does the conversions of those who read the cells.
  LuaTableMeta(LuaTemplateLoader& loader, ILuaTable& table);
  LuaTableMeta(const LuaTableMeta&) = delete;
  LuaTableMeta& operator=(const LuaTableMeta&) = delete;

  LuaTemplateLoader& LuaLoader;

  const HashMap<std::string, Ref<Row>>& Rows() const { return rows; }
  const HashMap<int32_t, std::string>& HeadIndex() const { return head; }

 private:
  HashMap<std::string, Ref<Row>> rows;
  HashMap<int32_t, std::string> head;
};

}  // namespace QuarnCore::Lua
