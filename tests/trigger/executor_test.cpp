/*
 * Runs small scripted events in the test world and checks what firing them does: which conditions
 * and actions run, how errors, timers, deactivation and disposal affect a run, and where
 * self-firing is cut off. Start builds and starts an event; then Fire runs it directly, or Pass
 * moves the world's timers until a trigger does. Actions leave traces in the shared notes or in a
 * local counter, while errors and warnings reach the log or the caller. Since notes accumulates,
 * tests with several parts empty it with Taken.
 */
#include "core/time/clock.h"
#include "trigger/test_world.h"

namespace QuarnCore::EventTrigger {
namespace {

using ExecutorTest = ScriptTest;

// Searches in a NULL string. The tests put it where evaluation must not arrive, so a plain false
// from Fire shows that it was passed by.
Any FailingCondition() {
  return Node("BooleanValue.StringContains", {{"String", Node("StringValue.NULL")}});
}

TEST_F(ExecutorTest, TestsConditionsInOrderAndPassesOverMissingNodes) {
  EXPECT_FALSE(Fire(Start({.conditions = {true, false, FailingCondition()}, .actions = {Say("never")}})));
  // An inactive event answers false before it looks at its conditions.
  EXPECT_FALSE(Fire(Start({.conditions = {FailingCondition()}, .actions = {Say("never")}, .active = false})));
  // Any() is a gap in a list. A gap among the conditions does not count as false, so the event
  // still runs and reaches both Say actions.
  EXPECT_TRUE(
      Fire(Start({.locals = {Any()}, .triggers = {Any()}, .conditions = {Any()}, .actions = {Any(), Say(1), Say(2)}})));
  EXPECT_EQ(notes, "1 2 ");
}

TEST_F(ExecutorTest, AnErrorEndsTheRunAndNamesTheEvent) {
  const auto failing = Start({.name = "Boss", .actions = {Say("first"), Broken(), Say("never")}});
  Start({.name = "Before", .triggers = {Node("EventBeginInvoke", {{"EventName", "Boss"}})}, .actions = {Say("begin")}});
  Start({.name = "After", .triggers = {Node("EventEndInvoke", {{"EventName", "Boss"}})}, .actions = {Say("never")}});
  try {
    Fire(failing);
    FAIL();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(), "EventTrigger:\"Boss\" Exception : broken");
    EXPECT_EQ(MessageOf(error.InnerException()), "broken");
  }
  // "begin" precedes "first" because Before listens to the start of Boss's run. After adds
  // nothing, since the error leaves Boss's run without an end.
  EXPECT_EQ(Taken(), "begin first ");

  // Disposing a listener has to take its handler off the event it listened to; otherwise Boss
  // would go on calling a disposed event.
  world->GetEditEvent("Before")->Dispose();
  EXPECT_TRUE(failing->OnActionBegin.Empty());
}

// Each case runs for 23 simulated seconds and notes the seconds at which its trigger fired. A
// period of 8 gives 8 and 16, as 24 lies beyond the end. Periods of 0 and 0.0004 seconds, the
// latter under one millisecond, never fire. The ValuedTimeTask with a delay fires once at 2 and
// then three more times, 5 seconds apart. Broken ends each run with an error, yet the later
// firings still come.
TEST_F(ExecutorTest, TimersFireOnTimeAndLogTheirErrors) {
  const struct {
    Any trigger;
    std::string seconds;
  } cases[] = {
      {Node("TimeElapsed"), "5 "},
      {Node("TimeElapsed", {{"TimeSEC", 0.0f}}), ""},
      {Node("TimePeriodic", {{"EveryTimeSEC", 0.0004f}}), ""},
      {Node("ValuedTimePeriodic", {{"EveryTimeSEC", 8.0f}}), "8 16 "},
      {Node("TimeTask", {{"RepeatCount", 3}}), "5 10 15 "},
      {Node("ValuedTimeTask", {{"DelayTimeSEC", 2.0f}, {"RepeatCount", 3}}), "2 7 12 17 "},
      {Node("CommentTrigger"), ""},
  };
  for (const auto& [trigger, seconds] : cases) {
    int second = 0;
    const auto executor =
        Start({.triggers = {trigger},
               .actions = {Call([&](auto&, auto&) { notes += FormatText("{0} ", second); }), Broken()}});
    while (++second <= 23) Pass(1000);
    // The action holds a reference to this iteration's second, so the timers must be gone before
    // the variable is.
    executor->Dispose();
    EXPECT_EQ(Taken(), seconds) << SentenceOf(trigger);
  }
  EXPECT_TRUE(log.Contains("Exception : broken"));
}

TEST_F(ExecutorTest, DeactivationPausesOnlyTheTimersThatExist) {
  const auto executor = Start({.triggers = {Node("TimeElapsed", {{"TimeSEC", 1.0f}})},
                               .actions = {Call([](EventExecutor& api, auto&) { api.SetIsActive(false); }),
                                           Node("DelayedAction", {{"DelayAction", Say("delayed")}}),
                                           Node("DelayedAction", {{"DelayTimeMS", 0}, {"DelayAction", Say("never")}})},
                               .delayMS = 500,
                               .active = false});
  // Three times the trigger's period, but an inactive event's timer does not advance.
  Pass(3000);
  executor->SetIsActive(true);
  Pass(900);
  // Starts the second over. Without it the trigger would fire 100 ms into the next pass instead of
  // at its end.
  executor->ResetTimeTask();
  Pass(1000);
  executor->SetIsActive(false);  // the event's own delay goes on
  // The actions run 500 ms into this pass, and the default delay of DelayedAction adds 1000, so
  // "delayed" is due at 1500, just after it. The action's own SetIsActive(false) comes before that
  // delay is created and so does not hold it up. A delay of 0 runs nothing.
  Pass(1400);
  EXPECT_EQ(notes, "");
  Pass(100);
  EXPECT_EQ(notes, "delayed ");
}

TEST_F(ExecutorTest, IsHarmlessOnceItsOwnRunHasDisposedIt) {
  Start({.name = "Other"});
  const Any otherIsActive = Node("BooleanValue.SpecifyEventTriggerIsActive", {{"EventName", "Other"}});
  const Any local = Node("GetLocalAsInteger", {{"Key", "LocalVarName"}});
  // Ends the event from inside its own run and drops the world's reference to it, so the remaining
  // actions work on a disposed executor.
  const auto disposeAndDrop = [&](EventExecutor& api, auto&) {
    api.Dispose();
    world->executors.Remove(api.Name());
    EXPECT_FALSE(api.TestAndDoAction(api.CreateEventArguments()));
  };
  Start({.locals = {Node("LocalVarInteger")},
         .triggers = {Node("TimePeriodic"), Watcher(nullptr, [&] { notes += "disposed "; })},
         .actions = {Say(local), Say(otherIsActive), Call(disposeAndDrop),
                     Node("SetLocalInteger", {{"Key", "LocalVarName"}}), Say(local), Say(otherIsActive),
                     Node("DelayedAction", {{"DelayAction", Say("never")}})}});
  // Long enough for more than one period, yet the notes show a single run. After disposal the
  // local reads 0 even though it was just set, the other event reads as inactive, and the new
  // delay never starts.
  Pass(12'000);
  EXPECT_EQ(Taken(), "10 True disposed 0 False ");

  const auto delayed = Start({.actions = {Say("never")}, .delayMS = 200});
  // True means that the run was accepted; its actions still wait for the 200 ms.
  EXPECT_TRUE(Fire(delayed));
  delayed->Dispose();
  Pass(1000);
  EXPECT_EQ(notes + log.Text(), "");
}

// With two self-firings per run, a limit on depth alone would let the runs double at each level.
// Exactly 64 runs show that reaching the limit ends the outer levels too, before their second
// firing. The second round adds another 64, so the depth starts from zero again.
TEST_F(ExecutorTest, AnEventThatFiresItselfTwiceComesToAnEnd) {
  int runs = 0;
  const Any again = Call([](EventExecutor& api, auto&) { api.Fire(api.CreateEventArguments()); });
  const auto executor = Start({.actions = {Call([&](auto&, auto&) { ++runs; }), again, again}});
  for (const int expected : {64, 128}) {
    EXPECT_TRUE(Fire(executor));
    EXPECT_EQ(runs, expected);
  }
  EXPECT_TRUE(log.Contains("more than 64 deep"));
  // Ring is triggered by its own end. Here the error reaches the caller of Fire and not just the
  // log.
  EXPECT_THROW(Fire(Start({.name = "Ring", .triggers = {Node("EventEndInvoke", {{"EventName", "Ring"}})}})), Exception);
}

// As designers write a loop that ends by a condition.
TEST_F(ExecutorTest, AnEventOfManyConditionsAndBranchesMayFireItselfSixtyTimes) {
  // Each pass wraps the previous tree, giving 100 nested conditions and 40 nested branches. Sixty
  // firings stay below the limit of 64, and the nodes passed on the way must not use up the
  // allowance for nesting either.
  Any condition = true;
  for (int part = 0; part < 100; ++part)
    condition = Node("BooleanValue.BooleanOperator", {{"Condition1", condition}, {"Condition2", true}});
  int turns = 0;
  Any next = Call([&](EventExecutor& api, auto&) {
    if (++turns < 60) api.Fire(api.CreateEventArguments());
  });
  for (int branch = 0; branch < 40; ++branch)
    next = Node("ConditionAction", {{"Condition", false}, {"ElseAction", next}});
  Fire(Start({.conditions = {condition}, .actions = {next}}));
  EXPECT_EQ(turns, 60);
}

// Each firing goes through the whole tree, so the two depths multiply.
TEST_F(ExecutorTest, DeepTreesThatFireThemselvesComeToAnEnd) {
  int runs = 0;
  Any tree = Call([&](EventExecutor& api, auto&) {
    ++runs;
    api.FindEvent("Deep")->Fire(api.CreateEventArguments());
  });
  // Each loop has a single pass, so a firing adds 400 levels without multiplying the runs. The
  // stop comes after 8 runs, far below 64 firings, so it is the depth in nodes that ends them.
  for (int level = 0; level < 400; ++level)
    tree = Node("IteratorForInt32Action", {{"EndIndex", 1}, {"Action", std::move(tree)}});
  const auto deep = Start({.name = "Deep", .actions = {tree}});
  const auto late = Start({.name = "Late", .actions = {tree}, .delayMS = 100});
  const auto delaying =
      Start({.name = "Delaying",
             .actions = {Node("DelayedAction", {{"DelayTimeMS", 100}, {"DelayAction", std::move(tree)}})}});
  // The three starts are a direct run, a delayed event and a delayed action. Each goes on by
  // firing Deep, and the count must be 8 wherever the chain began.
  for (const auto& first : {deep, late, delaying}) {
    Fire(first);
    Pass(100);
    EXPECT_EQ(std::exchange(runs, 0), 8) << first->Name();
  }
  EXPECT_TRUE(log.Contains("levels of their nodes"));
}

// The action itself advances the manual clock, so the measured time is exact. A run of 10 ms is
// still within the limit; 15 ms is logged and kept as the maximum.
TEST_F(ExecutorTest, TimesEveryPhaseAndWarnsOfSlowOnes) {
  ManualClock clock;
  int32_t takes = 10;
  const auto executor = Start({.name = "Slow", .actions = {Call([&](auto&, auto&) { clock.AdvanceMS(takes); })}});
  const std::string key = "scene event [RunInternal] at scene[TestWorld] -> event[Slow]";
  Fire(executor);
  EXPECT_EQ(log.Text(), "");
  takes = 15;
  Fire(executor);
  EXPECT_TRUE(log.Contains(key + " : stopwatch time 15 > 10ms"));
  EXPECT_EQ(Required(EventExecutor::Statistics().Find(key)).MaxUseTime(), 15);
}

}  // namespace
}  // namespace QuarnCore::EventTrigger
