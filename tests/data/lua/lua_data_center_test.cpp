/*
 * Checks the data center from both sides: C++ calls on the center and script calls on the global
 * hooks table that it works through. Scripts come from a map in memory, and each request for one
 * is counted, so a test can tell a cached table from a loaded one. Log text and error text are
 * gathered apart, because a failed call throws one general message and the details go to the logs.
 */
#include "data/lua/lua_data_center.h"

#include <gtest/gtest.h>

#include "data/lua/vexa_adapter.h"
#include "data/union_value/union_value.h"
#include "lua/script_error.h"

using namespace QuarnCore;
using ClientLua::VexaAdapter;

namespace {

// Gives each test a fresh main state, a center on it and a script system of the same adapter. The
// host callbacks write into this object's members.
class LuaDataCenterTest : public testing::Test {
 protected:
  LuaDataCenterTest() {
    VexaAdapter::Host = {};
    VexaAdapter::Host.Log = [this](const std::string& text) { output += text + "\n"; };
    VexaAdapter::Host.LogError = [this](const std::string& text) { errors += text + "\n"; };
    // The map is searched when a script is asked for, so tests may add files after the center
    // exists. A path that isn't in the map still counts as a load.
    VexaAdapter::Host.LoadScript = [this](const std::string& path) -> Text {
      ++loads[path];
      const auto found = scripts.find(path);
      return found == scripts.end() ? std::nullopt : Text(found->second);
    };
    // The state has to run before the center and the system are made on it.
    adapter->ReStartMainState();
    center = New<Lua::LuaDataCenter>(adapter, "Data/");
    system = adapter->CreateLuaSystem(nullptr, nullptr, {});
    scripts["lua/Data/hero.lua"] =
        "return {_key_ = {'Id', 'Name', 'Camp'}, [1] = {1, 'Ann', 7}, [2] = {2, 'Bob', 7}, [9] = {9, 'Cid', 8}}";
    scripts["lua/Data/rows.lua"] = "return {{'a', 'b'}, {1, 2}, {3, 4, 5}}";
  }

  // Runs a chunk that may use `find(table, query, limit)` and gives its results as text.
  std::string Run(const std::string& code) {
    // Errors are dropped first, so that after a call they belong to that call alone.
    errors.clear();
    system->DoString(
        "center = QuarnCore.Lua.LuaDataCenter.Instance function find(...) return __globalhooks_datacenter.find(...) "
        "end "
        "function ids(rows) local t = {} for i, row in ipairs(rows) do t[i] = row.Id end table.sort(t) "
        "return '[' .. table.concat(t, ',') .. ']' end");
    // The code runs inside a function so that its own return ends only that function. table.pack
    // keeps the count in t.n, so nil results survive as the text nil: two nils give "nil nil". A
    // script that fails gives an empty value, which becomes "failed".
    const Any result = system->DoString("local t = table.pack((function() " + code +
                                        " end)()) for i = 1, t.n do t[i] = tostring(t[i]) end "
                                        "return table.concat(t, ' ')");
    return result ? result.As<std::string>() : "failed";
  }

  std::string output, errors;
  std::map<std::string, std::string> scripts;
  std::map<std::string, int> loads;
  Ref<VexaAdapter> adapter = New<VexaAdapter>();
  Ref<Lua::LuaDataCenter> center;
  Ref<Lua::ILuaSystem> system;
};

// Covers queries by key, by field values and by function. A number limit cuts a field query at 0,
// 1 or 2 rows, but a function query with limit 0 still gives one row. The table rows has no _key_,
// so its first row names the columns: row 2 has a = 1, row 3 has b = 4, and row 1 is no record.
TEST_F(LuaDataCenterTest, AnswersQueries) {
  center->PreLoad("hero");
  const struct {
    const char* code;
    const char* result;
  } cases[] = {
      {"return find('hero', 2).Name, find('hero', 2)._mt_parent_path, find('hero', '2'), find('hero', 'Id')",
       "Bob hero nil nil"},
      {"return find('hero', nil), find('hero', false)", "nil nil"},
      {"return find('hero', {})[9].Name", "Cid"},
      {"return ids(find('hero', {Camp = 7})), ids(find('hero', {Camp = 7, Name = 'Bob'})), #find('hero', {Camp = 1})",
       "[1,2] [2] 0"},
      {"return ids(find('hero', {Camp = 7, Id = function(id) return id > 1 end}))", "[2]"},
      {"return #find('hero', {Camp = 7}, 0), #find('hero', {Camp = 7}, 1), #find('hero', {Camp = 7}, 5)", "0 1 2"},
      {"return ids(find('hero', function(row) return row.Id > 1 end)), #find('hero', function() return true end, 0)",
       "[2,9] 1"},
      {"return #find('hero', {Nothing = 1, More = 2})", "0"},
      {"return find('rows', 2).a, find('rows', 3).b, find('rows', 1)", "1 4 nil"},
      {"return find('hero', 1) == find('hero', {Name = 'Ann'})[1]", "true"},
      {"return __globalhooks_datacenter.get_source('hero')[9][2]", "Cid"},
  };
  for (const auto& each : cases) EXPECT_EQ(Run(each.code), each.result) << each.code << errors;
  EXPECT_NE(output.find("key not found\tNothing\n"), std::string::npos);
  // The preload and all the queries above share one load of the file.
  EXPECT_EQ(loads["lua/Data/hero.lua"], 1);
}

// Both broken rows sit under key 5, the key asked for below, and "short.lua" shows that a table
// may be named with its extension.
TEST_F(LuaDataCenterTest, ReportsTablesThatDoNotLoad) {
  scripts["lua/Data/gap.lua"] = "return {_key_ = {'a', 'b', 'c'}, [5] = {1, nil, 3}}";
  scripts["lua/Data/short.lua"] = "return {_key_ = {'a', 'b'}, [5] = {1}}";
  scripts["lua/Data/empty.lua"] = "";
  scripts["lua/Data/syntax.lua"] = "return {";
  const struct {
    const char* table;
    const char* error;
  } cases[] = {{"gap", "Data/gap.lua: 3 -- b is nil\n"},
               {"short.lua", "Data/short.lua: row 5 has no b\n"},
               {"empty", "Data/empty.lua: "},
               {"none", "the data table Data/none.lua can't be loaded: module 'Data/none' not found"},
               {"syntax", "the data table Data/syntax.lua can't be loaded: "}};
  for (const auto& each : cases) {
    // The check below looks at the start of the text, so errors of the case before must be gone.
    errors.clear();
    try {
      center->GetData(each.table, 5, 1);
      ADD_FAILURE() << each.table;
    } catch (const Exception& error) {
      // The exception is the same for every case; what went wrong is found in the error log.
      EXPECT_EQ(error.Message(), "lua call error");
    }
    EXPECT_TRUE(errors.starts_with(each.error)) << errors;
  }
  EXPECT_NE(output.find("require error"), std::string::npos);
  EXPECT_NE(output.find("Data/syntax.lua:1: unexpected symbol"), std::string::npos) << output;
  // A good table still loads after all these failures.
  EXPECT_TRUE(center->GetData("hero", 1, 1));
}

// With enable_readonly unset, a write to a new field goes through and is just logged. Once it is
// set, the same kind of write fails until EnableWriteAccess(true) is called.
TEST_F(LuaDataCenterTest, GuardsRecordsWhenAsked) {
  center->PreLoad("hero");
  EXPECT_EQ(Run("local r = find('hero', 1) r.extra = 1 return r.extra"), "1");
  EXPECT_NE(output.find("try set readonly field\textra"), std::string::npos);
  Run("__globalhooks_datacenter.enable_readonly = true");
  EXPECT_EQ(Run("find('hero', 2).extra = 1"), "failed");
  EXPECT_NE(errors.find("attempt to update a read-only table . you must call EnableWriteAccess first"),
            std::string::npos);
  EXPECT_EQ(
      Run("local r = find('hero', 2) r.Name = 'Bea' r:EnableWriteAccess(true) r.extra = 1 return r.Name, r.extra"),
      "Bea 1");
  // Access given through a query's result also holds for record 9 when it is looked up by key
  // afterwards.
  EXPECT_EQ(Run("find('hero', {}):EnableWriteAccess(true) find('hero', 9).extra = 3 return find('hero', 9).extra"),
            "3");
}

TEST_F(LuaDataCenterTest, ForgetsAndStartsAgain) {
  EXPECT_TRUE(center->GetData("hero", 1, 1));
  center->RemoveCache("hero");
  EXPECT_TRUE(center->GetData("hero", 1, 1));
  center->ResetLuaSystem();
  EXPECT_EQ(Run("return next(__globalhooks_datacenter.cache)"), "nil");
  EXPECT_TRUE(center->GetData("hero", 1, 1));
  EXPECT_NE(output.find("__globalhooks_datacenter already exists"), std::string::npos);
  // Neither RemoveCache nor ResetLuaSystem led to a second request for the file, though the cache
  // was emptied both times.
  EXPECT_EQ(loads["lua/Data/hero.lua"], 1);

  // A query's own function may reset the data center.
  const Any reset =
      system->DoString("return function() QuarnCore.Lua.LuaDataCenter.Instance:ResetLuaSystem() return true end");
  // The reset happens in the middle of the query, yet the function says true for each row and all
  // 3 heroes come back.
  EXPECT_EQ(center->GetCLRData("hero", UnionValue::Create(reset), 9).ElementCount(), 3);
  EXPECT_EQ(Run("return pcall(center.GetData, center, nil, 'hero', 1, 1)"),
            "false Object reference not set to an instance of an object.");

  // After a restart the center throws until ResetLuaSystem is called on it.
  adapter->ReStartMainState();
  EXPECT_THROW(center->GetData("hero", 1, 1), Exception);
  center->ResetLuaSystem();
  EXPECT_TRUE(center->GetData("hero", 1, 1));
}

// Replaces one hook with nil and one with a number. Both must surface as an exception in C++, and
// the first GetData shows that the center worked before.
TEST_F(LuaDataCenterTest, AMissingHookFailsAsACall) {
  EXPECT_TRUE(center->GetData("hero", 1, 1));
  Run("__globalhooks_datacenter.pre_load = nil __globalhooks_datacenter.clear_cache = 5");
  EXPECT_THROW(center->PreLoad("hero"), Exception);
  EXPECT_THROW(center->ClearCache(), Exception);
}

}  // namespace
