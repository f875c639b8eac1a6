/*
 * Exercises the script system that stands between C++ and a Lua state: running code, reading
 * tables, and converting values in both directions and from one state to another. Conversions
 * return new values or throw when a value has no counterpart or contains itself. Errors in a
 * running chunk are logged, while a failing function call throws. The last test covers how the
 * adapter picks a script from the disk or from the host's assets.
 */
#include "data/lua/vexa_system.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <thread>

#include "core/collections/array.h"
#include "data/lua/vexa_adapter.h"
#include "data/lua/vexa_table.h"
#include "data/union_value/union_value_containers.h"
#include "lua/script_error.h"

using namespace QuarnCore;
using ClientLua::VexaAdapter;

namespace {

// Each test gets a restarted main state with a system on it, and the log callbacks write into this
// object.
class VexaSystemTest : public testing::Test {
 protected:
  VexaSystemTest() {
    VexaAdapter::Host = {};
    VexaAdapter::Host.LogError = [this](const std::string& text) { errors += text + "\n"; };
    VexaAdapter::Host.LogWarning = [this](const std::string& text) { warnings += text + "\n"; };
    adapter->ReStartMainState();
    system = adapter->CreateLuaSystem(nullptr, nullptr, {});
  }

  Any Run(const std::string& code) { return system->DoString(code); }
  // Takes an expression, not a chunk, since the return is added here.
  UnionValue Convert(const std::string& code) { return system->InnerObjectToUnionValue(Run("return " + code)); }

  std::string errors, warnings;
  Ref<VexaAdapter> adapter = New<VexaAdapter>();
  Ref<Lua::ILuaSystem> system;
};

// No result gives an empty value, one result gives itself, and several give an array that keeps a
// nil at its end. Code that can't be parsed throws, but an error raised while it runs is logged
// and gives an empty value.
TEST_F(VexaSystemTest, GivesResultsAndReportsErrors) {
  EXPECT_EQ(Run("x = 1"), Any());
  EXPECT_EQ(Run("return 5"), Any(int64_t{5}));
  EXPECT_EQ(*Run("return 1, 'a', nil").As<Ref<Array<Any>>>(), (Array<Any>{Any(int64_t{1}), Any("a"), Any()}));
  EXPECT_THROW(Run("return ="), Lua::ScriptError);
  EXPECT_EQ(Run("error('boom')"), Any());
  EXPECT_NE(errors.find("boom\nstack traceback:"), std::string::npos) << errors;
  EXPECT_EQ(system->DoFile("nowhere"), Any());
  EXPECT_NE(errors.find("nowhere"), std::string::npos);

  errors.clear();
  const auto works = system->CastToLuaFunction(Run("return function() return 1 end"));
  // Calls from another thread are turned away with an empty value and a logged error. The join
  // comes before errors is read, so the two threads don't use it at once.
  std::thread([&] {
    EXPECT_EQ(works->Call({}), Any());
    EXPECT_EQ(Run("return 1"), Any());
  }).join();
  EXPECT_NE(errors.find("thread"), std::string::npos) << errors;

  // A call through a function handle throws on failure, unlike DoString. The table is empty, so
  // t.x is nil and reading y from it fails.
  const auto fails = system->CastToLuaFunction(Run("return function(t) return t.x.y end"));
  try {
    fails->Call({system->CreateTable()});
    ADD_FAILURE();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(), "lua call error");
  }
  EXPECT_NE(errors.find("attempt to index a nil value (field 'x')"), std::string::npos) << errors;
}

TEST_F(VexaSystemTest, ReadsAndWritesTables) {
  const auto table = system->CastToLuaTable(Run("t = {10, 20, sub = {}, f = print} return t"));
  EXPECT_EQ(table->Get(2), Any(int64_t{20}));
  EXPECT_TRUE(table->Get("sub").Is<Ref<Lua::ILuaTable>>());
  EXPECT_TRUE(table->Get("f").Is<Ref<Lua::ILuaFunction>>());
  // Count covers the list part, 10 and 20, while Pairs also includes sub and f.
  EXPECT_EQ(table->Count(), 2);
  EXPECT_EQ(table->Pairs().size(), 4u);
  EXPECT_FALSE(table->ContainsKey("no"));
  // An empty value, a float and a boolean aren't accepted as keys. Get and Set throw, but
  // TryGetValue returns false and also clears the value that was passed in.
  for (const Any& key : {Any(), Any(1.0), Any(true)}) {
    EXPECT_THROW(table->Get(key), ArgumentError);
    EXPECT_THROW(table->Set(key, 1), ArgumentError);
    Any value(5);
    EXPECT_FALSE(table->TryGetValue(key, value));
    EXPECT_EQ(value, Any());
  }
  table->Set("sub", system->GetGlobalValue("t"));
  // The table is stored by reference, so the script sees the very same table and not a copy.
  EXPECT_EQ(Run("return t.sub == t"), Any(true));

  const auto empty = system->CreateTable();
  EXPECT_EQ(empty->First().first, Any());
  empty->Set("a", 1);
  // The entry under the text key "a" doesn't show up in First.
  EXPECT_EQ(empty->First().first, Any());
}

// A float without a fraction equals the integer, and 0/0, which is not a number, becomes an empty
// value.
TEST_F(VexaSystemTest, TurnsScriptValuesIntoDynamicOnes) {
  EXPECT_EQ(Convert("nil"), UnionValue());
  EXPECT_EQ(Convert("3.0"), UnionValue(3));
  EXPECT_EQ(Convert("3.5"), UnionValue(3.5));
  EXPECT_EQ(Convert("0/0"), UnionValue());
  EXPECT_EQ(Convert("1 << 40"), UnionValue(INT64_C(1) << 40));
  EXPECT_TRUE(Convert("print").Value().Is<Ref<Lua::ILuaFunction>>());

  // Lua counts from 1 and the dynamic array from 0, so the third item is found at index 2.
  UnionValue array = Convert("{10, 20, {x = 1}}");
  ASSERT_TRUE(array.IsArray());
  EXPECT_EQ(array.ElementCount(), 3);
  EXPECT_EQ(array[2]["x"], UnionValue(1));
  // A table becomes an array if its keys are 1 to n and nothing else. Each of these breaks that
  // rule: a text key beside a number, a list starting at 2, one very large key, and a list with an
  // extra field.
  for (const char* map : {"{a = 1, [2] = 5}", "{[2] = 1, [3] = 2}", "{[1 << 33] = 1}", "{1, 2, len = 2}"}) {
    EXPECT_TRUE(Convert(map).IsMap()) << map;
  }
  EXPECT_EQ(Convert("{[1 << 33] = 1}")[INT64_C(1) << 33], UnionValue(1));
  // The global table contains itself under the name _G, so converting it would never end.
  EXPECT_THROW(Convert("_G"), InvalidOperationError);
  EXPECT_EQ(Convert("{{}, {}}").ElementCount(), 2);
}

TEST_F(VexaSystemTest, TurnsDynamicValuesIntoScriptOnes) {
  UnionValue array = UnionValue::NewArray(), map = UnionValue::NewMap();
  array.SetElement(0, "x");
  array.SetElement(1, map);
  // The map is filled after it was put into the array, and the script still sees the entries,
  // because both refer to one map.
  map.SetElement(7, 1.5);
  map.SetElement("f", UnionValue::Create(system->GetGlobalValue("tostring")));
  map.SetElement("t", UnionValue::Create(Any(system->CreateTable())));
  system->SetGlobalValue("v", system->UnionValueToInnerObject(array));
  // Index 0 becomes v[1] and index 1 becomes v[2]. The parts are "x", then tostring(1.5), then the
  // length 0 of the empty table, which join to "x1.50".
  EXPECT_EQ(Run("return v[1] .. v[2].f(v[2][7]) .. #v[2].t"), Any("x1.50"));

  const auto disposed = system->CastToLuaFunction(Run("return print"));
  const UnionValue held = UnionValue::Create(Any(disposed));
  // A handle that was disposed of converts to an empty value instead of failing.
  disposed->Dispose();
  EXPECT_EQ(system->UnionValueToInnerObject(held), Any());

  // The loop runs through two containers, from the array to the map and back, and is still
  // noticed.
  map.SetElement("self", array);
  EXPECT_THROW(system->UnionValueToInnerObject(array), InvalidOperationError);
  map.SetElement("self", UnionValue());  // lets go of itself
  UnionValue odd = UnionValue::NewMap();
  // Lua tables can't have nil as a key, so an empty key has nothing to turn into.
  odd.SetElement(UnionValue(), 1);
  EXPECT_THROW(system->UnionValueToInnerObject(odd), ArgumentError);
  EXPECT_THROW(system->UnionValueToInnerObject(UnionValue::Create(Any(&TypeOf<int>()))), NotSupportedError);
}

// Anything but a gapless list comes back as a single item holding the value itself, including nil.
TEST_F(VexaSystemTest, UnpacksOnlyPlainArrays) {
  EXPECT_EQ(system->UnpackInnerArray(Run("return {1, 2, 3}")).size(), 3u);
  for (const char* code : {"return {1, [3] = 3}", "return {a = 1}", "return 5", "return nil"}) {
    const Any value = Run(code);
    EXPECT_EQ(system->UnpackInnerArray(value), std::vector<Any>{value}) << code;
  }
  const Any array = Run("return {1, 2}");
  // The array belongs to the state before the restart, so it is handed back whole.
  adapter->ReStartMainState();
  EXPECT_EQ(system->UnpackInnerArray(array), std::vector<Any>{array});
}

// The other system has a machine of its own, so values must be converted before they can enter it.
// A table is copied, while a function stays callable and has its arguments and results carried
// across: x = 4 goes in and a table with 5 comes out.
TEST_F(VexaSystemTest, CarriesValuesBetweenStates) {
  const auto old = system;
  auto other = New<ClientLua::VexaSystem>(New<Lua::Machine>());
  const Any function =
      old->ConvertToTargetInnerObject(Run("return function(t) if t.x then return {t.x + 1} end error() end"), other);
  other->SetGlobalValue("f", function);
  EXPECT_EQ(other->DoString("local ok, t = f({x = 4}) return tostring(ok) .. t[1]"), Any("true5"));
  // An error without a message reaches the other state as "call error".
  EXPECT_EQ(other->DoString("return select(2, pcall(f, {}))"), Any("call error"));
  const Any table = Run("return {1, a = {b = 2}, [print] = 3}");
  EXPECT_THROW(other->SetGlobalValue("t", table), NotSupportedError);
  other->SetGlobalValue("t", old->ConvertToTargetInnerObject(table, other));
  // The entry keyed by a function is dropped from the copy. That leaves two entries, and 2 plus
  // t.a.b, which is 2, gives 4.
  EXPECT_EQ(other->DoString("local n = 0 for _ in pairs(t) do n = n + 1 end return n + t.a.b"), Any(int64_t{4}));
  // Systems of one adapter share the main state, so the table needs no copy.
  EXPECT_EQ(old->ConvertToTargetInnerObject(table, adapter->CreateLuaSystem(nullptr, nullptr, {})), table);
  EXPECT_THROW(old->ConvertToTargetInnerObject(Run("local t = {} t.t = t return t"), other), InvalidOperationError);
}

TEST_F(VexaSystemTest, FindsScripts) {
  const std::filesystem::path root = testing::TempDir() + "/vexa_scripts";
  const auto write = [&](const std::string& name, const std::string& text) {
    const auto path = root / "ClientScript" / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
  };
  write("HotUpdate/Ctrl.lua", "disk hot");
  write("Startup/Ctrl.lua", "disk");
  write("lpeg.lua", "disk");
  // Lies one folder above the scripts, exactly where the two names with ".." below would lead.
  std::ofstream(root / "secret.lua") << "secret";
  VexaAdapter::Host.StreamingAssetsPath = root;
  VexaAdapter::Host.LoadScript = [](const std::string& path) -> Text {
    if (path == "lua/Startup/Packed.lua" || path == "lua/HotUpdate/Ctrl.lua") return "asset";
    return std::nullopt;
  };
  // The path is filled just for text read from disk. HotUpdate/Ctrl exists in both places and the
  // disk wins, lpeg isn't found although its file is there, and names that climb out of the folder
  // are refused.
  const struct {
    const char* name;
    Text text;
    bool fromFile;
  } cases[] = {
      {"Startup/Packed", "asset", false}, {"Startup/Packed.lua", "asset", false},
      {"Startup/Ctrl", "disk", true},     {"HotUpdate/Ctrl", "disk hot", true},
      {"lpeg", std::nullopt, false},      {"No/Such", std::nullopt, false},
      {"../secret", std::nullopt, false}, {"Startup/../../secret", std::nullopt, false},
  };
  for (const auto& each : cases) {
    std::string path;
    EXPECT_EQ(VexaAdapter::LoadFile(each.name, path), each.text) << each.name;
    EXPECT_EQ(!path.empty(), each.fromFile) << each.name;
  }
}

}  // namespace
