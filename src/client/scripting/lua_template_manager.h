#pragma once

#include <string>

#include "core/collections/array_list.h"
#include "core/collections/text_map.h"
#include "data/union_value/union_value.h"

namespace QuarnCore::Lua {
class Table;
}

namespace QuarnCore::Client {

// Rows of the game's data tables for compiled code. Each distinct question is asked once in an engine's life, and
// callers share the answers: they must not change them. Main thread only.
struct LuaTemplateManager {
  using Row = HashMap<std::string, Any>;
  using Rows = ArrayList<Ref<Row>>;

  // The query is the data center's: a map from column to wanted value. Every value of these rows is a text, or another
  // Row. None for an empty name, no query or no result, and after an error, which is logged.
  static Ref<Row> GetSingleDBDataByUnionValue(const std::string& tablename, const UnionValue& value,
                                              const std::string& cachekey);
  static Ref<Rows> GetDBDataByUnionValue(const std::string& tablename, const UnionValue& value,
                                         const std::string& cachekey);
  // From the scripts' "DataCenter.DB.GetFullTable", with the values as scripts hand them over. Errors are the caller's.
  static Ref<Rows> GetDBDataFull(const std::string& table);

  // None for what is neither map nor array. An array's keys count from "0".
  static Ref<Row> UnionValue2Dictionary(const UnionValue& value);
  static Ref<Row> LuaTableToDictionary(const Ref<Lua::Table>& table);
  // Pairs the texts of the table's list "key" with those of its list "value".
  static Ref<TextMap> LuaDicToDictionary(const Ref<Lua::Table>& table);
};

}  // namespace QuarnCore::Client
