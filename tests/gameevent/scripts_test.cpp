/*
 * Runs Lua scripts as events, from short bodies to files that call, wait for and listen to one
 * another, and compares what they return or log. Finish spawns a body and lets ten seconds pass in
 * steps of 250 ms; Spawn with an explicit Step serves tests that count updates or look at an event
 * midway. Run executes a chunk directly and hands back its result as text. Globals set through Run
 * or Spawn are visible to later chunks of the same world, which is how tests pass on counters and
 * IDs. Several tests create further worlds for remote calls and restarts.
 */
#include <malloc.h>

#include <thread>

#include "gameevent/event_fixture.h"
#include "support/gameevent/script_world.h"

namespace QuarnCore::GameEvent {
namespace {

// Lua fields for a world's configuration. They name the module made.lua, whose text one test reads
// back, and give scripts the global extra.
constexpr const char* kGeneratedApi = R"(
  GenNameSpaceApi = {{NameSpace = 'QuarnCore.GameEvent.Events', FileName = 'made.lua', Group = 'core'}},
  ApiList = {'made'}, SanboxAppendEnv = {extra = 'appended'})";

// The base fixture is built first, so its clock and log are in place before the world exists. The
// world's manager starts in the constructor, and Step updates it along with the others.
class ScriptTest : public EventFixture {
 protected:
  ScriptTest() { world.Manager->Start(); }

  // The outcome and the output values of an event of the body, after ten seconds.
  std::string Finish(const std::string& body) {
    const auto e = world.Spawn(body);
    Step(250, 40);
    std::string text = Outcome(e);
    // A failed event has its reason as output, which Outcome already shows.
    if (e->IsSuccessed())
      e->Output.ForEachElement([&](const auto&, const auto& each) { text += " " + each.ToString(); });
    return text;
  }

  ScriptWorld world{"Scripts", kGeneratedApi};
};

// The branch races a leaf of nine seconds against one of one second. WaitSelect gives the success,
// the winner's ID and then its values, and the loser is stopped.
TEST_F(ScriptTest, RunsATreeOfScriptEvents) {
  world.Write("scripts/leaf.lua", R"(
    function main(sec, value) Api.Task.Sleep(sec) return true, value, extra end
    function clean() Api.AddCacheData({cleaned = ScriptDesc}) end)");
  world.Write("scripts/branch.lua", R"(
    function main()
      local slow, fast = Api.Task.AddEvent('leaf', 9, 'slow'), Api.Task.AddEvent('leaf', 1, 'fast')
      local ok, winner, value, more = Api.Task.WaitSelect(slow, fast)
      Api.Task.Wait()
      return ok, winner == fast, value, more, Api.IsEventSuccess(slow)
    end)");
  EXPECT_EQ(Finish("return Task.Wait(Task.AddEvent('branch'))"), "Successed:main end True fast appended False");
  // The function clean runs for the loser as well as for the winner, which makes two entries.
  EXPECT_EQ(world.Run("return #EventApi.FindCacheData({cleaned = 'leaf'})"), "2");
  EXPECT_EQ(world.Manager->EventCount(), 0);
}

// The first value a body returns decides success, and the rest become its output; a body that
// returns nothing succeeds. The loops that count to 1000 check that a wait which is over at once
// still gives up the current pass. One second holds four updates of 250 ms, so n stays below 9,
// while a loop that never gave way would reach 1000. Sleeps of seven seconds outlast the five for
// which an ended event is still known.
TEST_F(ScriptTest, BodiesEndAsTheySay) {
  const std::pair<const char*, const char*> cases[] = {
      {"", "Successed:main end"},
      {"return false", "Failed:"},
      {"error('broken', 0)", "Failed:broken"},
      {"Api.Stop(false, nil, 'enough') return true", "Failed:enough"},
      {"return true, Api.RandomInteger(5, 5)", "Successed:main end 5"},
      {"Api.SendNamedMessage()", "Failed:QuarnCore.GameEvent.Events.SendNamedMessageEvent not success"},
      {"return true, Task.AddEvent('missing') == nil", "Successed:main end True"},
      // An event that has ended already gives its outcome.
      {"return Task.Wait(Task.AddEvent(function() return true, 1, nil, 3 end))", "Successed:main end 1 null 3"},
      {"return true, Task.Wait(Task.AddEvent(function() error('no', 0) end))", "Successed:main end False no"},
      {"local id = Task.AddEvent(function() end) local at_once = select('#', Task.Wait(id)) Task.Sleep(7) "
       "return true, at_once, select('#', Task.Wait(id))",
       "Successed:main end 1 1"},
      // One that continues itself, and ends in the same step.
      {"local ran Task.StartEvent(function() Task.ContinueWith(Api.GetCurrentEventID(), function() ran = true end) "
       "end) "
       "Task.Sleep(1) return true, ran",
       "Successed:main end True"},
      {"return true, CurrentManager:CreateEvent('QuarnCore.GameEvent.Lua.LuaBaseEvent') ~= nil",
       "Successed:main end True"},
      // Time that is over already still lets the pass end.
      {"local n = 0 Task.StartEvent(function() while n < 1000 do n = n + 1 Task.Sleep(-1) end end) Task.Sleep(1) "
       "return true, n > 1 and n < 9",
       "Successed:main end True"},
      {"return Task.Wait(Task.StartTrunk('return true, arg', 4))", "Successed:main end 4"},
      // The winner is no child, and the loser is one.
      {"local root = Task.StartEvent(function() Task.Sleep(1) end) local ok, id = Task.WaitSelect(Task.DelaySec(9), "
       "root) "
       "return ok, id == root, Task.Sleep(1)",
       "Successed:main end True True"},
      {"local bad = Task.AddEvent(function() Task.Sleep(1) return false end) "
       "CurrentManager:WaitParallel({bad, Task.DelaySec(2)}) local ok, id = coroutine.yield() return true, ok, id == "
       "bad",
       "Successed:main end False True"},
      {"local soon = Task.DelaySec(1) CurrentManager:WaitAny({Task.DelaySec(9), soon}) "
       "return true, select(2, coroutine.yield()) == soon",
       "Successed:main end True"},
      {"local n = 0 Task.Wait(Api.Listen.AddPeriodicSec(1, 3, function(s) n = n + s end)) return true, n",
       "Successed:main end 6"},
      {"return Task.Wait(Api.Listen.AddPeriodicSec(1))", "Successed:main end 1"},
      {"Api.Listen.AddPeriodicSec(1, function() error('x') end) Task.Sleep(2)", "Failed:[string \"chunk\"]:1: x"},
      {"local seen, id = '', Task.StartWaitAlways() "
       "Api.ListenEvent(id, function(a, b) Task.Sleep(0.1) seen = seen .. a .. b end) Api.TriggerEvent(id, 'a', 'b') "
       "Api.Listen.RemoveEventListen(id) Api.TriggerEvent(id, 'c', 'd') Task.Sleep(1) return true, seen",
       "Successed:main end ab"},
      {"local ran local root = Task.StartEvent(function() Task.Sleep(1) return true, 8 end) "
       "local ok, value = Task.Wait(Task.ContinueWith(root, function() ran = true end)) return ok, value, ran",
       "Successed:main end 8 True"},
      {"local ran, root = 0, Task.StartEvent(function() Task.Sleep(1) end) local function more() ran = ran + 1 end "
       "return Task.Wait(Task.ContinueWith(Task.ContinueWith(root, more), more)), ran",
       "Successed:main end 2"},
      // It ends as the event before it did, also when that has ended already.
      {"local bad = Task.AddEvent(function() error('no', 0) end) "
       "return true, Task.Wait(Task.ContinueWith(bad, function() end))",
       "Successed:main end False no"},
      // The second step never runs: nothing waits for it, and nothing can be added to it.
      {"local steps = Api.DoSharpApi('Async', 'QuarnCore.GameEvent.Events.SequenceEvent') "
       "Task.AddEventTo(steps, function() Task.Sleep(1) return false end) "
       "local second = Task.AddEventTo(steps, function() end) Task.ContinueWith(second, function() after = true end) "
       "return true, Task.Wait(second), Task.AddEventTo(second, function() end), Task.Sleep(0.1) and after",
       "Successed:main end False 0 True"},
      // A listener that ends at once still lets the pass end.
      {"local n = 0 Task.StartEvent(function() while n < 1000 do n = n + 1 Task.Wait(Api.Listen.AddPeriodicSec(0)) end "
       "end) Task.Sleep(1) return true, n > 1 and n < 9",
       "Successed:main end True"},
      {"local n = 0 Task.StartEvent(function() while n < 1000 do n = n + 1 Task.Wait(Api.DoSharpApi('Listen', "
       "'QuarnCore.GameEvent.Events.TodayTimeEvent', {{Second = -1}})) end end) Task.Sleep(7) return true, n",
       "Successed:main end 3"},
      {"local n, kind = 0, 'QuarnCore.GameEvent.Events.NamedMessageEvent' Task.StartEvent(function() while n < 1000 do "
       "n = n + 1 local heard = Api.DoSharpApi('Listen', kind) Api.SendNamedMessage('Scripts') Task.Wait(heard) end "
       "end) Task.Sleep(1) return true, n > 1 and n < 1000",
       "Successed:main end True"},
      // Still it hears what comes in the update that begins it.
      {"local heard Api.Listen.NamedMessage('', function(_, content) heard = content end) "
       "Api.SendNamedMessage('Scripts', nil, 'news', 5) Task.WaitSelect(Task.AddEvent(function() end)) "
       "return true, heard",
       "Successed:main end 5"},
      // So does a wait for no events.
      {"return true, Task.WaitSelect()", "Successed:main end True"},
      {"return true, table.concat(Api.string_split('开，始,,终.', '，,'), '|'), #Api.string_split('a.b', '.')",
       "Successed:main end 开|始|终. 2"},
  };
  for (const auto& [body, outcome] : cases) EXPECT_EQ(Finish(body), outcome) << body;
}

// Whoever asks, however, whenever, and whatever was done to the event since.
TEST_F(ScriptTest, AnOutcomeIsFinal) {
  // Defines several ways to learn an event's outcome. After each one, ask tries to reverse the
  // success and overwrite the output, so a change that took effect would show in the next answer.
  // The helper withoutID drops the winner's ID, so that WaitSelect answers in the same form as
  // Wait.
  world.Run(R"(
    local Api, Task, manager = EventApi, EventApi.Task, CurrentManager
    local function withoutID(success, _, ...) return success, ... end
    local ways = {
      function(id) return Task.Wait(id) end,
      function(id) return withoutID(Task.WaitSelect(id)) end,
      function(id) return Task.Wait(Task.ContinueWith(id, function() end)) end,
      function(id)
        local told = manager:GetEventOutput(id)
        return told.IsSuccess, told.IsSuccess and told.Output[1] or told.Output
      end,
      function(id) manager:WaitParallel({id}) return (coroutine.yield()) end,
      function(id) return Api.IsEventSuccess(id) end,
    }
    function ask(id)
      for _, way in ipairs(ways) do
        local success, output = way(id)
        heard = heard .. tostring(success) .. (output and ' ' .. output or '') .. ', '
        Task.StopEvent(id, not success, 'late')
        Api.SetEventOutput(id, 'late')
      end
    end)");
  const struct {
    const char *ending, *success, *output;
  } cases[] = {
      {"id = Task.AddEvent(function() return true, 7 end)", "true", " 7"},
      {"id = Task.StartWaitAlways() Task.StopEvent(id, false, 'why')", "false", " why"},
      {"id = Task.AddEvent(function() error('no', 0) end)", "false", " no"},
      {"id = Task.StartWaitAlways() Task.WaitSelect(Task.DelaySec(0), id) Task.StopEvent(id)", "false",
       " SelectWaitList"},
      // The second step of a sequence whose first fails never runs.
      {"local steps = Api.DoSharpApi('Async', 'QuarnCore.GameEvent.Events.SequenceEvent') "
       "Task.AddEventTo(steps, function() return false end) id = Task.AddEventTo(steps, function() end)",
       "false", ""},
  };
  for (const auto& [ending, success, output] : cases) {
    // The first four ways tell success and output, the last two success alone. An event that
    // returned true and 7 gives "true 7, " four times and then "true, " twice.
    const std::string full = std::string(success) + output + ", ", brief = std::string(success) + ", ";
    const std::string answers = full + full + full + full + brief + brief;
    world.Run("heard = ''");
    // The ID is a local that the inner function fills, and the wait around it ensures this has
    // happened before the first question. The same questions follow after 7 and 14 seconds, when
    // the event itself is long forgotten.
    world.Spawn("local id Task.Wait(Task.StartEvent(function() " + std::string(ending) +
                " end)) ask(id) Task.Sleep(7) ask(id) Task.Sleep(7) ask(id)");
    // 17.5 seconds, enough to cover both sleeps and the last round of questions.
    Step(250, 70);
    EXPECT_EQ(world.Run("return heard"), answers + answers + answers) << ending;
  }
}

// A call through the remote API returns an ID or a value as a local one would. The sleep in
// twice.lua makes the result arrive in a later update, so the wait must span both managers; 4
// comes back as 8.
TEST_F(ScriptTest, CallsTheApiOfAnotherManager) {
  ScriptWorld other("Other", kGeneratedApi);
  other.Write("scripts/twice.lua", "function main(n) Api.Task.Sleep(1) return true, 2 * n end");
  other.Write("scripts/refuse.lua", "function main() return false end");
  other.Manager->Start();
  const std::pair<std::string, const char*> cases[] = {
      {"Task.Wait(far.Task.AddEvent('twice', 4))", "Successed:main end 8"},
      {"true, far.RandomInteger(3, 3)", "Successed:main end 3"},
      {"Task.Wait(far.Task.AddEvent('refuse'))", "Failed:"},
      {"Task.Wait(far.Task.StartEvent('missing'))", "Failed:"},
  };
  for (const auto& [call, outcome] : cases) {
    EXPECT_EQ(Finish("local far = Api.CreateRemoteApi('Other') return " + call), outcome) << call;
  }
}

// Both receivers run the script with the same tone, and both triggers reach the one event of the
// caller before it ends, hence "aa".
TEST_F(ScriptTest, ABroadcastRunsInEveryManagerOfTheName) {
  ScriptWorld first("Other", "", "1"), second("Other", "", "2");
  for (const ScriptWorld* other : {&first, &second}) {
    other->Write("scripts/beep.lua", "function main(tone) Api.Task.Sleep(1) Api.TriggerEvent(ID, tone) end");
    other->Manager->Start();
  }
  // The argument list states its length in len.
  EXPECT_EQ(Finish("local heard, call = '', {ManagerName = 'Other', Broadcast = true, Rpc = 'Task.AddEvent', "
                   "Arg = {'beep', 'a', len = 2}} local id = CurrentManager:CallSharpApi(call) "
                   "Api.ListenEvent(id, function(tone) heard = heard .. tone end) return Task.Wait(id), heard"),
            "Successed:main end aa");
}

TEST_F(ScriptTest, TheGamesLoaderFindsScriptsThatAreNoFiles) {
  world.Install("scripts/installed", "function main(n) return true, n, ScriptDesc, extra end");
  world.Install("scripts/broken", "function main(");
  EXPECT_EQ(Finish("return Task.Wait(Task.AddEvent('installed', 4))"), "Successed:main end 4 installed appended");
  // Both values are nil and add nothing to the text: the body sees no main left over from an
  // installed script, and a script that does not compile gives no event.
  EXPECT_EQ(Finish("return true, main, Task.AddEvent('broken')"), "Successed:main end");
}

TEST_F(ScriptTest, EndlessRecursionFailsItsEvent) {
  // The addition keeps the call from being a tail call. As a tail call it would use no stack and
  // never end.
  EXPECT_NE(Finish("local function again(n) return 1 + again(n) end again(0)").find("stack overflow"),
            std::string::npos);
}

// The script is ended in its second round, once by itself and once by a listener it has triggered.
// It still runs on to its next Sleep, which must not return, so the count stays at 2 although the
// loop allows 9.
TEST_F(ScriptTest, AScriptThatHasEndedGoesNoFurtherThanItsNextWait) {
  const char* const ends[] = {
      "Api.Stop(true)",
      "local bell = Task.StartWaitAlways() "
      "Api.ListenEvent(bell, function() Task.StopEvent(me) end) Api.TriggerEvent(bell)",
  };
  for (const char* end : ends) {
    world.Run("rounds = 0");
    const auto e =
        world.Spawn("me = Api.GetCurrentEventID() while rounds < 9 do rounds = rounds + 1 if rounds == 2 then " +
                    std::string(end) + " end Task.Sleep(1) end");
    Step(1001, 3);
    EXPECT_TRUE(e->IsSuccessed()) << end;
    EXPECT_EQ(world.Run("return rounds"), "2") << end;
  }
  EXPECT_TRUE(log.Contains("cannot use Wait or Sleep"));

  // A script may also wait in a coroutine of its own, which it resumes until that is dead.
  world.Spawn(
      "inner = coroutine.create(function() while true do Task.Sleep(1) end end) Api.Stop(true) "
      "coroutine.resume(inner) coroutine.resume(inner)");
  Step();
  EXPECT_EQ(world.Run("return coroutine.status(inner)"), "dead");
}

// The script waits for one frame, so its mark must be missing after the first update and there
// after the second. A step that the continuation gave the event on top would bring it too early.
// The function clean continues the event once more while it is ending.
TEST_F(ScriptTest, AContinuedEventGetsNoStepOfItsOwn) {
  const std::string next = "Api.Task.Wait(Api.DoSharpApi('Async', 'QuarnCore.GameEvent.Events.NextFrameEvent')) ";
  world.Write("scripts/soon.lua", "function main() " + next + "Api.AddCacheData('soon', {}) end " +
                                      "function clean() Api.Task.ContinueWith(ID, function() end) end");
  world.Spawn("root = Task.StartEvent('soon') Task.ContinueWith(root, function() after = true end)");
  for (const char* isThere : {"False", "True"}) {
    Step();
    EXPECT_EQ(world.Run("return EventApi.GetCacheData('soon') ~= nil"), isThere);
  }
  Step();
  EXPECT_EQ(world.Run("return after"), "True");

  world.Run("EventApi.RemoveCacheData('soon')");
  // The event is cancelled while it waits, and its clean still adds a continuation. That must not
  // wake main, or the mark would be set.
  world.Spawn("Task.StopEvent(Task.StartEvent('soon'), false)");
  Step(0, 3);
  EXPECT_EQ(world.Run("return EventApi.GetCacheData('soon') == nil"), "True") << "resumed while it was cancelled";
}

TEST_F(ScriptTest, ErrorsOfTheRuntimeNameItsFileAndLine) {
  // An empty table is no event ID. The pattern asks for the runtime's own file name and some line
  // number, so the runtime's lines may move without breaking the test.
  EXPECT_EQ(world.Run("return select(2, pcall(EventApi.TriggerEvent, {})):match('^runtime/api.lua:%d+: bad') ~= nil"),
            "True");
}

TEST_F(ScriptTest, CleanMayBeDefinedByMain) {
  // The function clean does not exist when the file is loaded, only after main has run, so it has
  // to be looked up at the end of the event.
  world.Write("scripts/late.lua", "function main() function clean() Api.AddCacheData('late', {}) end end");
  EXPECT_EQ(Finish("Task.AddEvent('late') return true, Api.GetCacheData('late') ~= nil"), "Successed:main end True");
}

// Two messages are sent before the listener has had its update. It ends with the first, and the
// second must not overwrite the output that is read a second later.
TEST_F(ScriptTest, ListenerThatEndsAtItsFirstMessageKeepsThatOne) {
  EXPECT_EQ(Finish("local id = Api.Listen.NamedMessage() "
                   "for _, name in ipairs {'first', 'second'} do Api.SendNamedMessage('Scripts', nil, name, 1) end "
                   "Task.Sleep(1) return true, (select(2, Task.Wait(id)))"),
            "Successed:main end first");
}

TEST_F(ScriptTest, ScriptsUseTimersAndCallsOfTheManager) {
  // Three seconds have room for six ticks of 500 ms; the task disposes itself in its second, so
  // two are counted.
  EXPECT_EQ(Finish("local ticks = 0 CurrentManager:AddTimePeriodicMS(500, function(task) "
                   "ticks = ticks + 1 if ticks == 2 then task:Dispose() end end) "
                   "Task.Sleep(3) return true, ticks, CurrentManager:CallFunction('math.max', 3, 7)"),
            "Successed:main end 2 7");
}

// A trigger with two values must reach the caller's listener as two arguments, not as one table.
TEST_F(ScriptTest, TriggersOfARemoteScriptReachItsCaller) {
  ScriptWorld other("Other", kGeneratedApi);
  other.Write("scripts/beep.lua", "function main() Api.Task.Sleep(1) Api.TriggerEvent(ID, 'a', 'b') end");
  other.Manager->Start();
  EXPECT_EQ(Finish("local seen, id = '', Api.CreateRemoteApi('Other').Task.AddEvent('beep') "
                   "Api.ListenEvent(id, function(a, b) seen = a .. b end) return Task.Wait(id), seen"),
            "Successed:main end ab");
}

TEST_F(ScriptTest, DisposalIsCompleteWhenAGlobalRaises) {
  const auto e = world.Spawn("Task.Sleep(9)");
  Step();
  // Both globals raise, so the disposal meets an error before the events are stopped and another
  // afterwards. The error still reaches the caller, but the event has ended, the manager has let
  // go of its Lua system and no event is known any more.
  world.Run("function OnEventManagerBeforeStop() error('broken') end OnEventManagerStop = OnEventManagerBeforeStop");
  EXPECT_ANY_THROW(world.Manager->Dispose());
  EXPECT_EQ(Outcome(e), "Failed:Dispose");
  EXPECT_FALSE(world.Manager->IsRunning());
  EXPECT_FALSE(world.Manager->LuaSystem());
  EXPECT_FALSE(world.Manager->IsEventExists(e->ID()));
}

TEST_F(ScriptTest, MistakesAreReportedWithoutRaising) {
  // Run works outside an event, so Sleep has nothing to suspend. The log then shows the caller's
  // local variables too, and the chunk goes on. Assigning to the API table is likewise logged and
  // has no effect.
  EXPECT_EQ(world.Run("local secret = 42 EventApi.Task.Sleep(1) EventApi.new = 1 return EventApi.new == nil"), "True");
  world.Manager->CallFunction("EventApi.No.Such", {});
  for (const char* text : {"current parent is null", "cannot use Wait or Sleep", "local secret = 42",
                           "attempt to update a read-only table ", "call lua api EventApi.No.Such error"}) {
    EXPECT_TRUE(log.Contains(text)) << text;
  }
}

// Each call fails to start something, logs exactly one error that names the cause, and leaves the
// calling script to succeed.
TEST_F(ScriptTest, WhatAnEventLacksIsNamed) {
  world.Write("scripts/broken.lua", "no.table = 1 function main() end");
  world.Write("scripts/unfinished.lua", "function main(");
  world.Write("scripts/empty.lua", "");
  const std::string at = "Api.DoSharpApi('Listen', 'QuarnCore.GameEvent.Events.TodayTimeEvent', ";
  const std::pair<std::string, const char*> cases[] = {
      {"CurrentManager:StartLuaEvent('leaf')", "'leaf' is no event's table"},
      {"QuarnCore.GameEvent.Lua.LuaEventManager('Idle', nil, CurrentManager.LuaAdapter):StartLuaEvent({})",
       "[Idle-] is not started"},
      {"Task.StartEvent('missing')", "no event 'missing': cannot open "},
      {"Task.StartEvent('broken')", "broken.lua:1: attempt to index a nil value (global 'no')"},
      {"Task.StartEvent('unfinished')", "unfinished.lua:1: <name>"},
      {"Task.StartEvent('empty')", "empty defines no function main"},
      {at + "{{hour = 8, Minute = 0}})", "TodayTime has no hour, only Hour, Minute, Second"},
      {"Api.DoSharpApi('listen', 'QuarnCore.GameEvent.Events.PeriodicSecEvent', 1, function() end)",
       "PeriodicSecEvent' calls its function only as \"Listen\""},
      {at + "{{0, 0, 8}})", "TodayTime has no value without a name, only Hour, Minute, Second"},
  };
  for (const auto& [call, told] : cases) {
    // Drops the errors of the round before, so that the count below belongs to this call.
    log.TakeErrors();
    EXPECT_EQ(Finish(call), "Successed:main end") << call;
    const std::vector<std::string> errors = log.TakeErrors();
    ASSERT_EQ(errors.size(), 1u) << call;
    EXPECT_NE(errors[0].find(told), std::string::npos) << errors[0];
  }
  // The correctly spelled name logs nothing, which shows that the refusals above come from the
  // names and not from the call.
  Finish(at + "{{Hour = 8}})");
  EXPECT_TRUE(log.TakeErrors().empty());
}

TEST_F(ScriptTest, GeneratedModuleDocumentsItsFunctions) {
  // The generated function does no work of its own: it passes its arguments on to DoSharpApi, with
  // its comment taken along for editors of scripts.
  EXPECT_NE(world.Run("return io.open('" + world.Root + "made.lua'):read('a')")
                .find("--! @brief 延迟\n--! @param Sec \nfunction Task.DelaySec(...)\n"
                      "\treturn EventApi.DoSharpApi('Async','QuarnCore.GameEvent.Events.DelaySecEvent',...)\nend\n"),
            std::string::npos);
}

TEST_F(ScriptTest, RestartTellsTheGlobalsAndStopWithoutScriptsSkipsThem) {
  // The variable told keeps its text across the restart, so the globals live on and collect the
  // order of the calls: before the stop, the root event's end, the stop, then the new start with
  // its reason.
  world.Run(R"(told = ''
    for _, name in ipairs {'OnEventManagerBeforeStop', 'OnRootEventStop', 'OnEventManagerStop'} do
      _G[name] = function() told = told .. name .. ' ' end
    end
    function SetCurrentEventManager(manager, reason) told = told .. manager.Name .. ' ' .. reason end)");
  world.Spawn("Api.ReStart() Task.Sleep(1)");
  Step(0, 2);
  EXPECT_EQ(world.Run("return told"), "OnEventManagerBeforeStop OnRootEventStop OnEventManagerStop Scripts restart");
  // The second Stop finds the manager stopped already and must not fail on the globals.
  world.Manager->Stop();
  EXPECT_NO_THROW(world.Manager->Stop());
}

// One plus sign is added at each start. Start gives the first and the ReStart below the last; a
// request made in the first start adds the one between, and two requests add no more than one.
// Requests made during a restart, at its stop or its new start, are refused with an error, or the
// manager would restart without end.
TEST_F(ScriptTest, ARestartAsksForNoOther) {
  const struct {
    const char *atEachStart, *starts;
  } cases[] = {
      {"restart() restart()", "+++"},
      {"begin {Start = restart}", "+++"},
      {"begin {BeforeStop = restart}", "++"},
      {"OnEventManagerStop = restart", "++"},
  };
  for (const auto& [atEachStart, starts] : cases) {
    ScriptWorld other("Other");
    // The metatable answers a missing field with an empty function, so the event needs just the
    // hook under test. The count is kept in the manager.
    other.Install("main.lua", std::string(R"(function SetCurrentEventManager(manager)
      local function restart() manager:ReStart() end
      local function begin(event)
        manager:StartLuaEvent(setmetatable(event, {__index = function() return function() end end}))
      end
      manager:PutObject('starts', (manager:GetObject('starts') or '') .. '+') )") +
                                  atEachStart + " end");
    other.Manager->CustomMainLua = "main.lua";
    log.TakeErrors();
    other.Manager->Start();
    Step();
    other.Manager->ReStart();
    Step(0, 3);
    EXPECT_EQ(other.Manager->GetObject<Text>("starts"), starts) << atEachStart;
    EXPECT_FALSE(log.TakeErrors().empty()) << atEachStart;
  }
}

TEST_F(ScriptTest, AnotherThreadMayAskForARestartDuringOne) {
  world.Run("starts = 0 function SetCurrentEventManager() starts = starts + 1 end");
  const auto e = New<Scripted>();
  // The join waits inside the stop hook, so a ReStart that waited for the manager would block both
  // threads for good. Unlike a request from the restart itself, this one is carried out: one start
  // from the outer restart and one from the thread make 2.
  e->stopping = [this](Scripted&) { std::thread([this] { world.Manager->ReStart(); }).join(); };
  world.Manager->StartEvent(e);
  Step();
  world.Manager->ReStart();
  Step(0, 2);
  EXPECT_EQ(world.Run("return starts"), "2");
}

TEST_F(ScriptTest, EndedEventsLeaveNothingBehind) {
  const size_t before = BaseEvent::STotalEvents().size();
  // Weak keys do not keep the sandboxes alive, so an entry that remains after a collection betrays
  // a reference held somewhere else.
  world.Run("scripts = setmetatable({}, {__mode = 'k'})");
  world.Spawn(R"(for i = 1, 100 do
    scripts[CurrentManager:GetEventSandbox(Task.StartEvent(function() Task.Sleep(1) end))] = true end)");
  // Fifteen seconds let the sleeps end and the five seconds of remembering pass.
  Step(3000, 5);
  EXPECT_EQ(BaseEvent::STotalEvents().size(), before);
  EXPECT_EQ(world.Run("collectgarbage() return next(scripts) == nil and #_total_global._historyIds <= 10"), "True");

  // Nor do those that a script which goes on has started, waited for and listened to.
  world.Spawn(R"(for i = 1, 300 do
    local heard = function() end
    scripts[heard] = true
    local ended = Task.AddEvent(function() end)
    Task.Wait(ended)
    Api.ListenEvent(ended, heard)
    Task.WaitSelect(Api.Listen.AddPeriodicSec(0, 0, heard), Task.DelaySec(60)) end Task.Sleep(60))");
  // 900 short updates carry the 300 rounds. With the 15 seconds that follow, 24 have passed, so
  // the script is still in its last sleep of 60 and accounts for the two events left.
  Step(10, 900);
  Step(3000, 5);
  EXPECT_EQ(BaseEvent::STotalEvents().size(), before + 2) << "the script and its sleep";
  EXPECT_EQ(world.Run("collectgarbage() return next(scripts) == nil"), "True");
}

TEST_F(ScriptTest, AnEventForgetsThoseThatHaveCeasedToListen) {
  world.Spawn("bell = Task.StartWaitAlways() Task.Wait(bell)");
  Step();
  // Measures the bytes malloc has handed out, after the listening scripts have ended, been
  // forgotten and been collected.
  const auto bytesAfter = [&](int32_t listeners) {
    for (int32_t i = 0; i < listeners; ++i) world.Spawn("Api.ListenEvent(bell, function() end)");
    Step(3000, 5);
    world.Run("collectgarbage()");
    return ::mallinfo2().uordblks;
  };
  // The first hundred listeners let buffers and tables reach their usual size, so they do not
  // count as growth. The next thousand may add 500,000 bytes, about 500 for each.
  const size_t before = bytesAfter(100);
  EXPECT_LT(bytesAfter(1000), before + 500'000);
}

}  // namespace
}  // namespace QuarnCore::GameEvent
