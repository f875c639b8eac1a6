/*
 * Answers questions about data tables with rows held in maps, and remembers the answers. A query
 * is written out as a text key; only when the cache lacks that key does the data center get the
 * question, and a shape function then turns its result into one row or a list. Whole tables come
 * from a script function instead, but are kept in the same list cache. The stored object itself is
 * handed out, so a change by one caller would show up in every later answer.
 */
#include "client/scripting/lua_template_manager.h"

#include <algorithm>

#include "client/scripting/lua_mgr.h"
#include "core/nesting.h"
#include "data/lua/lua_data_center.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "lua/references.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

using Row = LuaTemplateManager::Row;
using Rows = LuaTemplateManager::Rows;

constexpr int32_t kMostRows = 10000;
// Bounds the recursion of both `AppendQuery` and `RowOf`, which count from 0. A value that
// contained itself would end in an ArgumentError and not in a stack overflow.
constexpr int32_t kMostLevels = 65;

// Two maps, because the same question may be asked for a single row and for a list, and the
// answers differ in type.
struct TemplateCaches {
  HashMap<std::string, Ref<Row>> DBDataCache;
  HashMap<std::string, Ref<Rows>> DBDataListCache;
  std::vector<Any> namedByAddress;  // kept, so that no other object gets an address that a key holds
};

TemplateCaches& Caches() {
  return Engine::PerEngine<TemplateCaches>();
}

// Each part has its length in front, so that no two lists of parts give the same key.
void AppendKeyPart(std::string& key, std::string_view part) {
  // "ab" and "c" give "2:ab1:c", while "a" and "bc" give "1:a2:bc".
  key.append(std::to_string(part.size())).append(":").append(part);
}

// Writes the type's name first, so that a number and a text that look alike stay apart, and then
// the content in a form that depends on its kind.
void AppendQuery(std::string& key, const UnionValue& query, int32_t depth) {
  CheckNesting<ArgumentError>(depth, kMostLevels);
  const Any& content = query.Value();
  AppendKeyPart(key, content ? content.GetType()->Name() : "");
  if (query.IsMap() || query.IsArray()) {
    // The count marks where a nested map ends, so its last entries can't be taken for the next
    // ones of the map around it. Equal maps that are walked in a different order get different
    // keys, which costs a second query but never a wrong answer.
    AppendKeyPart(key, std::to_string(query.ElementCount()));
    query.ForEachElement([&](const UnionValue& column, const UnionValue& wanted) {
      AppendQuery(key, column, depth + 1);
      AppendQuery(key, wanted, depth + 1);
    });
  } else if (query.IsPrimitive()) {
    // The bits and not the text, so that two reals which print alike keep separate keys.
    AppendKeyPart(key, std::to_string(content.Bits()));
  } else if (query.IsNative() && !query.IsBinary()) {
    AppendKeyPart(key, query.ToString());
  } else {
    // Anything else, binary data included, is known by its address alone: two equal arrays count
    // as two questions.
    AppendKeyPart(key, std::to_string(reinterpret_cast<uintptr_t>(content.Address())));
    std::vector<Any>& kept = Caches().namedByAddress;
    if (std::ranges::find(kept, content) == kept.end()) kept.push_back(content);
  }
}

template <class Answer>
Ref<Answer> LookUp(HashMap<std::string, Ref<Answer>>& cache, const std::string& table, const UnionValue& query,
                   const std::string& callersKey, Ref<Answer> (*shape)(const UnionValue& found)) {
  if (table.empty() || query.IsNull()) return nullptr;
  // Building the key and shaping the answer are covered as well, so a query that is nested too
  // deeply is also logged and gives none.
  try {
    std::string key;
    AppendKeyPart(key, table);
    AppendQuery(key, query, 0);
    AppendKeyPart(key, callersKey);
    // `Find` gives a pointer to the stored reference, so a remembered none is told apart from a
    // question not asked yet.
    if (const Ref<Answer>* cached = cache.Find(key)) return *cached;

    const UnionValue found = Required(Lua::LuaDataCenter::Instance).GetCLRData(table, query, kMostRows);
    // Not remembered: the next call with this query asks the data center again.
    if (found.IsNull()) return nullptr;
    const Ref<Answer> answer = shape(found);
    cache.Put(key, answer);
    return answer;
  } catch (const std::exception&) {
    Engine::EngineLog::Error("load" + table + " is error");
    return nullptr;
  }
}

// Native elements become their text, and maps and arrays become rows of their own, one level
// deeper. For a plain value there is no row.
Ref<Row> RowOf(const UnionValue& value, int32_t depth) {
  if (!value.IsMap() && !value.IsArray()) return nullptr;
  CheckNesting<ArgumentError>(depth, kMostLevels);
  const auto row = New<Row>();
  value.ForEachElement([&](const UnionValue& key, const UnionValue& element) {
    row->Put(key.ToString(), element.IsNative() ? Any(element.ToString()) : Any(RowOf(element, depth + 1)));
  });
  return row;
}

// A list answers with its first element, a map with itself.
Ref<Row> FirstRowOf(const UnionValue& found) {
  return RowOf(found.IsArray() ? found[0] : found, 0);
}

// An element that is neither map nor array stays in the list as none, so positions match the
// result. When the result is no list, the none returned here is cached by `LookUp`.
Ref<Rows> RowsOf(const UnionValue& found) {
  if (!found.IsArray()) return nullptr;
  const auto rows = New<Rows>();
  found.ForEachElement([&](const UnionValue&, const UnionValue& row) { rows->Add(RowOf(row, 0)); });
  return rows;
}

// The texts of a table that are not empty.
ArrayList<std::string> TextsOf(const Any& table, bool distinct) {
  ArrayList<std::string> texts;
  if (!table) return texts;
  for (const auto& pair : table.As<Ref<Lua::Table>>()->Pairs()) {
    std::string text;
    if (pair.second.TryGet(text) && !text.empty() && !(distinct && texts.Contains(text))) texts.Add(text);
  }
  return texts;
}

}  // namespace

Ref<Row> LuaTemplateManager::GetSingleDBDataByUnionValue(const std::string& tablename, const UnionValue& value,
                                                         const std::string& cachekey) {
  return LookUp(Caches().DBDataCache, tablename, value, cachekey, &FirstRowOf);
}

Ref<Rows> LuaTemplateManager::GetDBDataByUnionValue(const std::string& tablename, const UnionValue& value,
                                                    const std::string& cachekey) {
  return LookUp(Caches().DBDataListCache, tablename, value, cachekey, &RowsOf);
}

Ref<Rows> LuaTemplateManager::GetDBDataFull(const std::string& table) {
  if (table.empty()) return nullptr;
  std::string key;
  // For "Item" the key is "9:Item_Full". It has a single part, whereas the keys of `LookUp` go on
  // after the table's name, so the two can share a cache.
  AppendKeyPart(key, table + "_Full");
  if (const Ref<Rows>* cached = Caches().DBDataListCache.Find(key)) return *cached;

  const Any found = LuaMgr::Instance().CallFunction("DataCenter.DB.GetFullTable", {table});
  if (!found) return nullptr;
  const auto rows = New<Rows>();
  for (const auto& pair : found.As<Ref<Lua::Table>>()->Pairs()) {
    Ref<Lua::Table> row;
    // A row that is no table keeps its place as none.
    rows->Add(pair.second.TryGet(row) ? LuaTableToDictionary(row) : nullptr);
  }
  Caches().DBDataListCache.Put(key, rows);
  return rows;
}

Ref<Row> LuaTemplateManager::UnionValue2Dictionary(const UnionValue& value) {
  return RowOf(value, 0);
}

// Only the outer level is converted: nested tables stay script tables. Keys turn into text, so the
// number 1 is found under "1".
Ref<Row> LuaTemplateManager::LuaTableToDictionary(const Ref<Lua::Table>& table) {
  if (!table) return nullptr;
  const auto row = New<Row>();
  for (const auto& [key, value] : table->Pairs()) row->Put(key.ToString(), value);
  return row;
}

Ref<TextMap> LuaTemplateManager::LuaDicToDictionary(const Ref<Lua::Table>& table) {
  const Ref<Row> lists = LuaTableToDictionary(table);
  if (!lists) return nullptr;
  const ArrayList<std::string> keys = TextsOf(lists->Get("key"), true);
  const ArrayList<std::string> values = TextsOf(lists->Get("value"), false);
  const auto pairs = New<TextMap>();
  // Pairs by position after the filtering: empty texts are gone from both lists, and repeated ones
  // from the keys. What the longer list has left over is dropped.
  for (int32_t i = 0; i < std::min(keys.Count(), values.Count()); ++i) pairs->Add(keys[i], values[i]);
  return pairs;
}

}  // namespace QuarnCore::Client
