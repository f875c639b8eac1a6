/*
 * Lets compiled code read script values without caring where they came from. A table is tried
 * first as a script's own, wrapped or bare, and then as a compiled map through the operations that
 * its type provides. Row lookups build a query and go through `LuaTemplateManager`, so their rows
 * are shared with its cache.
 */
#include "client/scripting/script_values.h"

#include "client/scripting/lua_template_manager.h"
#include "core/numbers/numbers.h"
#include "core/text/strict_numbers.h"
#include "data/lua/lua_system.h"
#include "data/union_value/union_value.h"
#include "lua/references.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

// Null for a value that is no table of a script's, wrapped or not.
Ref<Lua::Table> ScriptTableIn(const Any& value) {
  Ref<Lua::Table> table;
  // The wrapper is tried first and opened, so callers deal with one table type.
  if (Ref<Lua::ILuaTable> wrapped; value.TryGet(wrapped) && wrapped) return wrapped->InnerTable().As<Ref<Lua::Table>>();
  value.TryGet(table);
  return table;
}

const MapOps* MapOpsOf(const Any& value) {
  return value ? value.GetType()->Map() : nullptr;
}

// The error names the script table as the wanted type, although a compiled map would do as well.
const MapOps& RequiredMapOps(const Any& value) {
  if (!MapOpsOf(value)) value.ThrowInvalidCast(TypeOf<Lua::Table>());
  return *MapOpsOf(value);
}

}  // namespace

bool IsTable(const Any& value) {
  return ScriptTableIn(value) || MapOpsOf(value);
}

Any FieldOf(const Any& table, const Any& key) {
  if (const auto own = ScriptTableIn(table)) return own->Get(key);
  return RequiredMapOps(table).get(table.Address(), key);
}

// The result is a list of its own, so the caller may change the table while going through it.
std::vector<std::pair<Any, Any>> PairsOf(const Any& table) {
  if (const auto own = ScriptTableIn(table)) return own->Pairs();
  std::vector<std::pair<Any, Any>> pairs;
  RequiredMapOps(table).ForEach(table.Address(),
                                [&](const Any& key, const Any& value) { pairs.emplace_back(key, value); });
  return pairs;
}

double NumberOf(const Any& value) {
  const UnionValue number = UnionValue::Create(value);
  if (!number.IsInteger() && !number.IsFloat()) value.ThrowInvalidCast(TypeOf<double>());
  return number.ToDouble();
}

// 2.9 gives 2, and -2.9 gives -2.
int32_t IntegerOf(const Any& value) {
  return TruncateToInt(NumberOf(value));
}

// Goes by the text, so it also suits cells of data tables, which are texts: "12" and 12 both give
// 12.
std::optional<int32_t> WholeNumberIn(const Any& value) {
  int32_t number = 0;
  return ReadNumber(value.ToString(), number) == NumberReading::Done ? std::optional(number) : std::nullopt;
}

Ref<TableRow> FindRow(const std::string& table, const std::string& column, const Any& key,
                      const std::string& cacheKey) {
  UnionValue query = UnionValue::NewMap();
  query.SetElement(column, UnionValue::Create(key));
  return LuaTemplateManager::GetSingleDBDataByUnionValue(table, query, cacheKey);
}

// An empty map sets no condition. The list returned is a copy, but its rows are the cached ones
// and must not be changed.
ArrayList<Ref<TableRow>> AllRows(const std::string& table) {
  const auto rows = LuaTemplateManager::GetDBDataByUnionValue(table, UnionValue::NewMap(), "");
  return rows ? *rows : ArrayList<Ref<TableRow>>();
}

}  // namespace QuarnCore::Client
