/*
 * Drives one Lua machine from C++ and checks what crosses the border between them: values,
 * containers, functions, errors and output. The fixture catches printed text, warnings and errors
 * in three strings and serves scripts from a map instead of a disk. Run executes a chunk and
 * converts its first result. Later tests cover coroutines, calls from another thread, finalizers
 * that run at awkward moments, and references that outlive their machine.
 */
#include "lua/machine.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <thread>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/time/date_time.h"
#include "lua/arguments.h"
#include "lua/callback.h"
#include "lua/core_classes.h"
#include "lua/script_error.h"

using namespace QuarnCore;

namespace {

class MachineTest : public testing::Test {
 protected:
  MachineTest()
      : machine({[this](const std::string& text) { log += text + "\n"; },
                 [this](const std::string& text) { warnings += text + "\n"; },
                 [this](const std::string& text) { errors += text + "\n"; }}) {
    // Returning nullopt means that there is no such script. The path is an output and becomes the
    // name shown in error messages, such as disk/fails:2.
    machine.SetLoader([this](const std::string& name, std::string& path) -> Text {
      const auto found = scripts.find(name);
      if (found == scripts.end()) return std::nullopt;
      path = "disk/" + name;
      return found->second;
    });
  }

  template <class T>
  T Run(const std::string& code) {
    // at(0) throws when the chunk returns nothing, so a forgotten return ends the test instead of
    // reading past the end.
    return machine.DoString(code).at(0).As<T>();
  }

  // These are declared before machine and so destroyed after it. Closing runs finalizers, which
  // may still write warnings through the callbacks.
  std::string log, warnings, errors;
  std::map<std::string, std::string> scripts;
  Lua::Machine machine;
};

TEST_F(MachineTest, KeepsValuesWhole) {
  const auto function = Run<Ref<Object>>("return function(...) return ... end");
  const auto& echo = dynamic_cast<const Lua::Function&>(*function);
  // 9007199254740993 is 2^53 + 1, which a double can't hold, so integers must not pass through
  // one. The length 3 keeps the zero byte inside the text.
  const Any values[] = {Any(INT64_MIN),
                        Any(INT64_C(9007199254740993)),
                        Any(0.1),
                        Any(true),
                        Any(std::string("a\0b", 3)),
                        Any("\xED\xA0\x80"),  // half of a pair
                        Any(),
                        Any(function)};
  const auto results = echo.Call(values);
  ASSERT_EQ(results.size(), std::size(values));
  // Stops before the last value. The function comes back as another reference, so it is compared
  // by SameAs below.
  for (size_t i = 0; i + 1 < results.size(); ++i) EXPECT_EQ(results[i], values[i]) << i;
  EXPECT_TRUE(results.back().As<Ref<Lua::Function>>()->SameAs(echo));

  // Lua has one integer and one float type, both of 64 bits. Smaller numbers come back widened,
  // and UINT64_MAX keeps its bits and reads as -1.
  EXPECT_EQ(echo.Call({Any(int32_t{-5}), Any(UINT64_MAX), Any(1.5f)}),
            (std::vector<Any>{Any(int64_t{-5}), Any(int64_t{-1}), Any(1.5)}));
  const std::string large(17 << 20, 'x');
  EXPECT_EQ(echo.Call({Any(large)}).at(0).As<std::string>().size(), large.size());
}

TEST_F(MachineTest, SharesContainersAndBytes) {
  machine.Bind(&Lua::BindCoreClasses);
  auto list = New<ArrayList<Text>>();
  list->Add("a");
  auto map = New<HashMap<std::string, Any>>();
  map->Put("Count", 5);
  machine.SetGlobal("list", Any(list));
  machine.SetGlobal("map", Any(map));
  machine.SetGlobal("bytes", Any(New<Array<uint8_t>>(3)));
  machine.SetGlobal("ids", Any(New<HashMap<int32_t, int32_t>>()));
  // The containers are shared, not copied, so C++ sees the changes. map.Count finds the entry 5
  // and not the size, which makes y 6, and pairs then visits Count, x and y. A list counts from 0,
  // so the last index of its two items is 1. TryGetOrCreate calls the function for the missing key
  // 8 and gets 16.
  machine.DoString(R"(
      list[0] = list[0] .. "b"  list:Add(nil)
      map.x = {}  map.y = map.Count + 1
      count = 0
      for k, v in pairs(map) do count = count + 1 end
      for i, v in pairs(list) do last = i end
      ids:Put(3, 4)
      found, made = ids:TryGetOrCreate(8, function(key) return key * 2 end))");
  EXPECT_EQ((*list)[0], "ab");
  EXPECT_EQ((*list)[1], std::nullopt);
  EXPECT_EQ(map->Get("y"), Any(int64_t{6}));
  EXPECT_EQ(Run<std::string>("return table.concat({count, last, #list, #map, #bytes, ids:Get(3), made}, ' ')"),
            "3 1 2 3 3 4 16");
  EXPECT_EQ(machine.GetGlobal("list"), Any(list));
  // A method taken from one container and called on another must be refused by its real type.
  // Position 0 means that the message starts with no file and line, as pcall calls the method
  // directly.
  EXPECT_EQ(Run<std::string>("return select(2, pcall(map.Get, list, 0))").find("calling 'Get' on a wrong object"), 0u);
  EXPECT_EQ(Run<std::string>("return select(2, pcall(list.Add, map, 0))").find("calling 'Add' on a wrong object"), 0u);
  // The script returns a plain table, and the callback's declared result type makes it a HashMap.
  const Lua::Callback<Ref<HashMap<std::string, int32_t>>()> count{
      Run<Ref<Lua::Function>>("return function() return {a = 1, b = 2} end")};
  EXPECT_EQ(count()->Count(), 2);
  // 2020 is a leap year, so two days after February 28 is March 1.
  EXPECT_EQ(Run<DateTime>("return System.DateTime(2020, 2, 28):AddDays(2)"), DateTime(2020, 3, 1));
}

TEST_F(MachineTest, MapsAnswerAlikeWhetherTheirClassIsBoundOrNot) {
  machine.Bind(&Lua::BindCoreClasses);
  machine.SetGlobal("maps", Any(New<Lua::HostFunction>([](Lua::Arguments& arguments) {
                      arguments.Return(Any(New<HashMap<int32_t, int32_t>>()));  // bound
                      arguments.Return(Any(New<HashMap<int32_t, int16_t>>()));
                    })));
  // The same steps run on both maps. With 3 = 30, 4 = 40 and 5 = 50 the sum of key times value is
  // 90 + 160 + 250 = 500. Values that may be nil go through tostring at once, since a hole would
  // end ipairs early. AddAll fails because 7 was just created. When the creating function raises
  // an error, no entry is left behind, so the final size is 0. If the answers differ, both are
  // returned and the failure shows them side by side.
  EXPECT_EQ(Run<std::string>(R"(
      local answers = {}
      for i, m in ipairs({maps()}) do
        m[3] = 30  m:Put(4, 40)  m:PutAll({[5] = 50})
        local sum, said = 0, {#m, m.Count, m[3], tostring(m[9]), m:Get(9), tostring(m.word)}
        for key, value in pairs(m) do sum = sum + key * value end
        for _, value in ipairs {sum, m:TryAdd(3, 1), m:TryAddOrUpdate(3, 31), m:RemoveByKey(3)} do said[#said + 1] = value end
        for _, value in ipairs {m:TryRemove(3)} do said[#said + 1] = value end
        for _, value in ipairs {m:TryGetOrCreate(7, function(key) return key * 2 end)} do said[#said + 1] = value end
        said[#said + 1] = pcall(m.AddAll, m, {[7] = 1})
        m:Clear()
        said[#said + 1] = m:ContainsKey(7)
        said[#said + 1] = pcall(m.TryGetOrCreate, m, 8, error)
        said[#said + 1] = #m
        for place, value in ipairs(said) do said[place] = tostring(value) end
        answers[i] = table.concat(said, ' ')
      end
      return answers[1] == answers[2] and answers[1] or answers[1] .. ' | ' .. answers[2])"),
            "3 3 30 nil 0 nil 500 false false 31 false 0 false 14 false false false 0");

  // Count gives the size until an entry of that name exists. After the assignment the entry wins,
  // and # still tells the size, now 1.
  EXPECT_EQ(Run<std::string>(R"(
      local texts = QuarnCore.HashMap_String_String()
      local before = texts.Count
      texts.Count = 'fifty'
      return before .. texts.Count .. #texts .. tostring(texts:Get('none')))"),
            "0fifty1nil");

  machine.SetGlobal("days", Any(New<HashMap<int32_t, DateTime>>()));
  machine.SetGlobal("owners", Any(New<HashMap<Ref<ArrayList<int32_t>>, int32_t>>()));
  machine.SetGlobal("list", Any(New<ArrayList<int32_t>>()));
  // A missing key reads as the default of the value type, which for DateTime is the first day of
  // year 1. The second map uses a list object itself as key, and a word that can't be such a key
  // reads as nil.
  EXPECT_EQ(Run<std::string>(R"(
      owners[list] = 5
      return tostring(days:Get(1) == System.DateTime(1, 1, 1)) .. owners[list] .. owners:Get(list) .. tostring(owners.word))"),
            "true55nil");
}

TEST_F(MachineTest, FindsScriptsThroughTheLoader) {
  // Starts with the three bytes of a UTF-8 byte order mark, which must be skipped for the script
  // to compile. Counting runs shows that a second require does not run the script again.
  scripts["game/start"] = "\xEF\xBB\xBFlocal name, path = ...  runs = (runs or 0) + 1  return path";
  scripts["bad"] = "x = = 1";
  scripts["fails"] = "\nerror('boom')";
  EXPECT_EQ(Run<std::string>("require 'game/start' return require 'game/start'"), "disk/game/start");
  EXPECT_EQ(machine.GetGlobal("runs"), Any(int64_t{1}));
  // LoadFile answers null for an unknown script, while require raises an error that names it.
  EXPECT_EQ(machine.LoadFile("nowhere"), nullptr);
  EXPECT_NE(Run<std::string>("return select(2, pcall(require, 'nowhere'))").find("no script 'nowhere'"),
            std::string::npos);
  EXPECT_NE(Run<std::string>("return select(2, pcall(require, 'bad'))").find("disk/bad:1: unexpected symbol"),
            std::string::npos);
  // The script requires itself before it has returned, so there is no kept result yet and it
  // starts anew until the stack is full. This must end as a script error, not a crash.
  scripts["ring"] = "require 'ring'";
  try {
    machine.LoadFile("ring")->Call({});
    ADD_FAILURE();
  } catch (const Lua::ScriptError& error) {
    EXPECT_NE(std::string_view(error.what()).find("stack overflow"), std::string_view::npos) << error.what();
  }
  try {
    machine.LoadFile("fails")->Call({});
    ADD_FAILURE();
  } catch (const Lua::ScriptError& error) {
    EXPECT_EQ(error.Message(), "disk/fails:2: boom");
    EXPECT_NE(error.StackTrace().find("disk/fails:2: in"), std::string::npos);
  }
  // string.dump yields precompiled code, which Load must refuse; it takes source text.
  EXPECT_THROW(machine.Load(Run<std::string>("return string.dump(function() end)"), "compiled"), Lua::ScriptError);
}

// One script calls another through compiled code.
TEST_F(MachineTest, AnErrorNamesItsPlaceOnce) {
  // Calls its first argument with the remaining ones. When that argument is call itself, the
  // arguments move up by one and another host call is stacked.
  machine.SetGlobal("call", Any(New<Lua::HostFunction>([](Lua::Arguments& arguments) {
                      std::vector<Any> rest;
                      for (int i = 1; i < arguments.Count(); ++i) rest.push_back(arguments[i]);
                      arguments.Get<Ref<Lua::Function>>(0)->Call(rest);
                    })));
  scripts["inner"] = "\nreturn function(...) error(...) end";
  // The error passes three nested host calls on its way out, and none of them may add a place of
  // its own to the message.
  scripts["outer"] = "local fail = require 'inner'\n\nreturn function(...) call(call, call, fail, ...) end";
  const auto fail = machine.LoadFile("outer")->Call({}).at(0).As<Ref<Lua::Function>>();
  const std::pair<std::vector<Any>, const char*> cases[] = {
      {{"boom"}, "disk/inner:2: boom"},
      {{"boom", 0}, "disk/outer:3: boom"},  // it names none itself
      {{"at 12: boom"}, "disk/inner:2: at 12: boom"},
  };
  for (const auto& [arguments, message] : cases) {
    try {
      fail->Call(arguments);
      ADD_FAILURE() << message;
    } catch (const Lua::ScriptError& error) {
      EXPECT_EQ(error.Message(), message);
      EXPECT_NE(error.StackTrace().find("disk/inner:2: in"), std::string::npos) << error.StackTrace();
      EXPECT_NE(error.StackTrace().find("disk/outer:3: in"), std::string::npos) << error.StackTrace();
    }
  }

  // The same error again, by another way.
  try {
    // The message equals that of the third case, so a trace kept from that case would show
    // disk/outer.
    machine.DoString("require 'inner'('at 12: boom')");
    ADD_FAILURE();
  } catch (const Lua::ScriptError& error) {
    EXPECT_EQ(error.StackTrace().find("disk/outer"), std::string::npos) << error.StackTrace();
  }
}

TEST_F(MachineTest, ReachesGlobalsByPath) {
  // The __index function of b makes up a value for a missing key, so these paths show whether
  // metamethods are respected.
  machine.DoString("a = {b = setmetatable({}, {__index = function(_, key) return key .. '!' end})}");
  EXPECT_EQ(machine.GetGlobal("a.b.c"), Any("c!"));
  EXPECT_EQ(machine.GetGlobal("a.x.c"), Any());
  // The path goes on beyond the text "c!", which has no member d, and gives null instead of an
  // error.
  EXPECT_EQ(machine.GetGlobal("a.b.c.d"), Any());
  machine.SetGlobal("a.b.c", 5);
  EXPECT_EQ(machine.GetGlobal("a.b.c"), Any(int64_t{5}));
  // Setting does not create missing tables on the way, so x must exist first.
  EXPECT_THROW(machine.SetGlobal("x.y", 5), InvalidOperationError);
  EXPECT_THROW(machine.Globals()->Set(Any(), 1), Lua::ScriptError);
}

TEST_F(MachineTest, ShowsWhatScriptsSay) {
  // print joins its values with tabs and ends the line, while warn joins its pieces with nothing
  // between them.
  machine.DoString("print('a', nil, 1)  warn('b', 'c')");
  EXPECT_EQ(log, "a\tnil\t1\n");
  EXPECT_EQ(warnings, "bc\n");
}

TEST_F(MachineTest, RunsCompiledCodeInCoroutines) {
  // Returns two values, the function's result and the number of arguments. The script puts the
  // call in extra parentheses to keep the first one.
  const auto add = [](Lua::Arguments& arguments) {
    const auto step = arguments.Get<Ref<Lua::Function>>(0);
    arguments.Return(step->Call({arguments[1]}).at(0));
    arguments.Return(arguments.Count());
  };
  machine.SetGlobal("apply", Any(New<Lua::HostFunction>(add)));
  // co(1) gives 2 and co(10) gives 11, so the answer begins with 211. The second coroutine yields
  // from inside apply, where a host function stands on the stack, and Lua refuses that with the
  // message that follows.
  EXPECT_EQ(Run<std::string>(R"(
      local co = coroutine.wrap(function(n)
        while true do n = coroutine.yield((apply(function(x) return x + 1 end, n))) end
      end)
      local _, message = coroutine.wrap(function() return pcall(apply, function() coroutine.yield() end) end)()
      return co(1) .. co(10) .. message)"),
            "211attempt to yield across a C-call boundary");
}

TEST_F(MachineTest, BelongsToOneThread) {
  auto function = Run<Ref<Lua::Function>>("return function() called = true end");
  // The other thread both calls the function and drops its last reference. Neither may touch the
  // Lua state: the call must not run, and the release must not disturb the machine.
  std::thread([&] {
    Lua::Callback<void()>{function}();
    function.reset();
  }).join();
  EXPECT_EQ(machine.GetGlobal("called"), Any());
  EXPECT_NE(errors.find("thread"), std::string::npos);
}

// Scripts' finalizers run whenever Lua asks for memory, and once more when the machine closes.
TEST_F(MachineTest, StandsWhatFinalizersDo) {
  machine.Bind(&Lua::BindCoreClasses);
  machine.SetGlobal("close", Any(New<Lua::HostFunction>([&](Lua::Arguments&) { machine.Close(); })));
  // The finalizer runs when Lua collects the table, so the loop below creates tables until the
  // warning arrives. Closing in the middle of a script's own call must be refused, and the machine
  // stays usable.
  machine.DoString("setmetatable({}, {__gc = function() close() end})");
  while (warnings.empty()) machine.CreateTable();
  EXPECT_NE(warnings.find("can't be closed by its own script"), std::string::npos) << warnings;

  // The collector is set to work in small, frequent steps, so that a finalizer is likely to run
  // while PutAll reads t. That finalizer empties the table and fills it with other keys. The
  // reading flag limits this to the time of the call. PutAll must notice the change and fail
  // rather than take a mixture.
  const std::string empty_while_read = R"(
      collectgarbage('incremental', 1, 1000, 1)
      local texts, reading = QuarnCore.HashMap_String_String(), false
      for i = 1, 100000 do
        local t = {a = 1, b = 2, c = 3}
        setmetatable({}, {__gc = function()
          if not reading then return end
          for key in pairs(t) do t[key] = nil end
          for key = 1, 9 do t[key] = key end
        end})
        reading = true
        local ok, message = pcall(texts.PutAll, texts, t)
        reading = false
        if not ok then return message end
      end)";
  EXPECT_EQ(Run<std::string>(empty_while_read), "bad argument #1 to 'PutAll' (the table changed while it was read)");

  // Drops the earlier warnings, so the checks below see what closing adds.
  warnings.clear();
  // Lua runs finalizers in the reverse order of their marking. This one was marked before late was
  // set, so at closing it runs after that host function has been released and finds it gone. The
  // table in more is finalized first and tries to make a new map while the machine shuts down.
  machine.DoString("last = setmetatable({}, {__gc = function() late() end})");
  machine.SetGlobal("late", Any(New<Lua::HostFunction>([](Lua::Arguments&) {})));
  machine.DoString("more = setmetatable({}, {__gc = function() QuarnCore.HashMap_Int32_Int32() end})");
  machine.Close();
  EXPECT_NE(warnings.find("The host function is gone"), std::string::npos) << warnings;
  EXPECT_NE(warnings.find("The script machine is closing"), std::string::npos) << warnings;
}

TEST(MachineLifeTest, ClosesUnderItsReferences) {
  auto machine = std::make_unique<Lua::Machine>();
  auto table = machine->CreateTable();
  machine->SetGlobal("close", Any(New<Lua::HostFunction>([&](Lua::Arguments&) { machine->Close(); })));
  // The refused Close reaches C++ as a script error. The machine stays open, so the table can
  // still be read on the next line.
  EXPECT_THROW(machine->DoString("close()"), Lua::ScriptError);
  EXPECT_TRUE(table->Pairs().empty());
  // The table reference outlives its machine. Using it must then throw instead of reaching into
  // the closed state.
  machine.reset();
  EXPECT_THROW(table->Pairs(), InvalidOperationError);
  Lua::Machine other;
  // A table belongs to the machine that made it and can't be handed to another one.
  EXPECT_THROW(other.SetGlobal("t", Any(table)), NotSupportedError);
}

}  // namespace
