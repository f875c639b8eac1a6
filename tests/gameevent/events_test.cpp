/*
 * Runs scripted and built-in events under a manual clock and compares their outcome, output and
 * triggers with fixed texts. Begin hands over an event without advancing it, so a test can still
 * subscribe to it or add children; Step then moves the time and updates the managers. Triggers
 * gather in a string that the subscriber and the test share. The two described types serve the
 * check on how declared arguments and outputs are read.
 */
#include "gameevent/event_fixture.h"
#include "gameevent/events/decorator.h"
#include "gameevent/kinds/composites.h"
#include "gameevent/kinds/waits.h"

namespace QuarnCore::GameEvent {

struct DeclaringEvent : CustomEvent {
  int32_t zeta = 0, hidden = 0, alpha = 0;
  QUARN_DESCRIBED(DeclaringEvent);
};
QUARN_DESCRIBE(DeclaringEvent) {
  d.Class("Test.DeclaringEvent", Base<CustomEvent>, EventAttribute("", "Camera.Sync"));
  QUARN_FIELD(zeta, EventArgumentAttribute("", 0), EventOutputAttribute("", 2));
  QUARN_PRIVATE_FIELD(hidden, EventArgumentAttribute(""));
  QUARN_FIELD(alpha, EventArgumentAttribute(""), EventOutputAttribute("", 0));
}

// The argument without an index is declared ahead of the one with index 0, whereas DeclaringEvent
// has its indexed one first.
struct MixingEvent : CustomEvent {
  int32_t named = 0, indexed = 0;
  QUARN_DESCRIBED(MixingEvent);
};
QUARN_DESCRIBE(MixingEvent) {
  d.Class("Test.MixingEvent", Base<CustomEvent>);
  QUARN_PRIVATE_FIELD(named, EventArgumentAttribute(""));
  QUARN_FIELD(indexed, EventArgumentAttribute("", 0));
}

namespace {

using EventTest = EventFixture;

// Just one of the three arguments has an index, so they come by name and ArgIndex is false. Both
// outputs have one, 0 and 2, so OutputIndex is true; the gap at 1 does no harm.
TEST(DecoratorTest, SortsDeclarationsAndRefusesIndexAfterName) {
  const auto record = Decorator::Read(TypeOf<DeclaringEvent>());
  std::string names;
  for (const auto& list : {record.Arg, record.Output}) {
    for (const auto& each : list) names += std::string(each.Declaration.Name) + " ";
  }
  EXPECT_EQ(names, "alpha hidden zeta alpha zeta ");
  EXPECT_TRUE(!record.ArgIndex && record.OutputIndex && record.IsSyncEvent());
  EXPECT_THROW(Decorator::Read(TypeOf<MixingEvent>()), NotSupportedError);
}

// Neither Trigger nor Stop acts when called. The next update raises the queued trigger first and
// ends the event afterwards, with the later stop replacing the earlier one and its reason becoming
// the output.
TEST_F(EventTest, StopFromOutsideWaitsForTheUpdateAndItsQueuedTriggers) {
  const auto e = Begin("WaitAlwaysEvent");
  const auto seen = RecordTriggers(*e);
  e->Trigger(1, "a");
  e->Stop(true, "first");
  e->Stop(false, "second");
  EXPECT_EQ(Outcome(e), "NotStart");
  Step();
  EXPECT_EQ(*seen, "1,a, ");
  EXPECT_EQ(Outcome(e), "Failed:second");
  EXPECT_EQ(e->Output, UnionValue("second"));
}

TEST_F(EventTest, ErrorFailsTheEventAndItsChildren) {
  const auto e = New<Scripted>(), child = New<Scripted>();
  e->starting = [&](Scripted& self) {
    // The child is handed over before the throw, so it has to end with its parent; its reason
    // names the parent's ID instead of "broken".
    self.Do(child);
    throw Exception("broken");
  };
  manager->StartEvent(e);
  Step();
  EXPECT_EQ(Outcome(e), "Failed:broken");
  EXPECT_EQ(Outcome(child), FormatText("Failed:event({0}) exception", e->ID()));
  EXPECT_EQ(manager->EventCount(), 0);
}

// If either exception kept the news of the stop from the parallel, it would stay Running. Both are
// logged instead, and the child still counts as a success.
TEST_F(EventTest, ErrorsWhileStoppingStillReachTheParent) {
  const auto parallel = Begin("ParallelEvent");
  const auto child = New<Scripted>();
  child->stopping = [](Scripted&) { throw Exception("in the hook"); };
  child->OnEventStop.Subscribe([](BaseEvent&) { throw Exception("in the handler"); });
  parallel->AddChild(child);
  Step();
  child->Stop(true);
  Step();
  EXPECT_EQ(Outcome(parallel), "Successed:");
  EXPECT_TRUE(log.Contains("in the hook") && log.Contains("in the handler"));
}

TEST_F(EventTest, StoppedChildrenLeaveInTheSameUpdate) {
  const auto parent = Begin("WaitAlwaysEvent");
  parent->AddChild({EndingAtOnce(true), EndingAtOnce(false), New<Scripted>()});
  Step();
  EXPECT_EQ(parent->ChildCount(), 1);
}

// The continuation runs although the first event failed, and that failure does not carry over to
// the container.
TEST_F(EventTest, ContinuationsRunInOrderAndEndTheirContainer) {
  std::string order;
  const auto first = New<Scripted>();
  const auto container = first->ContinueWith([&] { order += "a"; })->ContinueWith(New<DelaySecEvent>(1));
  manager->StartEvent(container);
  Step();
  EXPECT_EQ(order, "");
  first->Stop(false);
  Step();
  EXPECT_EQ(order + Outcome(container), "aRunning");
  // One millisecond over, because a delay is still running at exactly its time.
  Step(1001);
  EXPECT_EQ(Outcome(container), "Successed:");

  const auto late = container->ContinueWith([&] { order += "b"; });  // of one that has ended
  manager->StartEvent(late);
  Step(0, 2);
  EXPECT_EQ(order + Outcome(late), "abSuccessed:");
  EXPECT_EQ(log.Text(), "");
}

// A sequence ends at its first failure, and a selector as soon as its count of successes is
// reached. With {false, true, false} a count of 1 is met by the second child, while 2 fails once
// all three have stopped. Stopping a child after that changes nothing.
TEST_F(EventTest, CompositesEndByTheirRule) {
  const struct {
    const char* kind;
    int count;
    std::vector<bool> children;  // they end one in each update
    const char* outcome;
  } cases[] = {
      {"ParallelEvent", 0, {}, "Successed:"},
      {"ParallelEvent", 0, {true, true}, "Successed:"},
      {"ParallelEvent", 0, {false, true}, "Failed:"},
      {"SequenceEvent", 0, {true, true}, "Successed:"},
      {"SequenceEvent", 0, {false, true}, "Failed:!mLastRunningEvent.IsSuccessed"},
      {"SelectorEvent", 1, {false, true, false}, "Successed:"},
      {"SelectorEvent", 2, {false, true, false}, "Failed:all stop"},
  };
  for (const auto& each : cases) {
    const auto composite = Begin(each.kind, ArrayOf(each.count));
    BaseEvent::Events children;
    for (size_t i = 0; i < each.children.size(); ++i) children.push_back(New<Scripted>());
    composite->AddChild(children);
    Step();
    for (size_t i = 0; i < children.size(); ++i) {
      children[i]->Stop(each.children[i]);
      Step();
    }
    EXPECT_EQ(Outcome(composite), each.outcome) << each.kind << " of " << children.size();
  }
}

// The empty parallel begins in the middle of a run, after the delay, and must still end by itself;
// waiting for a child to stop would hold the sequence forever.
TEST_F(EventTest, EmptyCompositeThatStartsLateEnds) {
  const auto sequence = Begin("SequenceEvent");
  sequence->AddChild({New<DelaySecEvent>(1), New<ParallelEvent>()});
  Step(600, 3);
  EXPECT_EQ(Outcome(sequence), "Successed:");
}

TEST_F(EventTest, DelayNeedsMoreThanItsTimeAndPeriodsDoNotCatchUp) {
  const auto delay = Begin("DelaySecEvent", ArrayOf(1.5)), periodic = Begin("PeriodicSecEvent", ArrayOf(1, 3));
  const auto seen = RecordTriggers(*periodic);
  Step();
  Step(500, 3);
  EXPECT_EQ(Outcome(delay), "Running");
  Step(1000);
  EXPECT_EQ(Outcome(delay), "Successed:");
  Step(500, 2);
  // The values are seconds since the start. The update at 2500 ms raises the period due at 2 as
  // 2.5, and the third still falls due at 3.
  EXPECT_EQ(*seen + Outcome(periodic), "1 2.5 3 Successed:");
}

// Both readings share the day number 15, and the second has the earlier time of day, 12:00:21
// after 12:00:40. Comparing just the day or just the time would miss the change.
TEST_F(EventTest, WallClockEventsCompareWholeDatesAndTimes) {
  const auto setClock = [&](int month, int second) {
    clock.SetUtcTicks(DateTime(2024, month, 15, 12, 0, second, 0, DateTimeKind::Local).ToUniversalTime().Ticks());
    Step();
  };
  UnionValue noon = UnionValue::NewMap();
  noon.SetElement("Hour", 12);
  noon.SetElement("Second", 20);
  const auto days = RecordTriggers(*Begin("NewDayEvent")),
             times = RecordTriggers(*Begin("TodayTimeEvent", ArrayOf(ArrayOf(noon))));
  setClock(1, 40);
  EXPECT_EQ(*days + *times, "");
  setClock(2, 21);
  EXPECT_EQ(*days, "2024,2,15,4, ");
  EXPECT_NE(*times, "");
}

TEST_F(EventTest, TimeOfDayComesOnce) {
  clock.SetUtcTicks(DateTime(2024, 1, 15, 4, 59, 50, 0, DateTimeKind::Local).ToUniversalTime().Ticks());
  std::map<int, int> raised;
  for (const int second : {0, 1, 2, 30, 58, 59}) {
    UnionValue time = UnionValue::NewMap();
    time.SetElement("Hour", 5);
    time.SetElement("Minute", 0);
    time.SetElement("Second", second);
    Begin("TodayTimeEvent", ArrayOf(ArrayOf(time)))->OnTrigger.Subscribe([&, second](BaseEvent&, const UnionValue&) {
      ++raised[second];
      return UnionValue();
    });
  }
  // 200 steps of 500 ms run from 4:59:50 to 5:01:30 with two updates in each second, so a time
  // that matched by its second alone would be raised twice.
  Step(500, 200);
  EXPECT_EQ(raised, (std::map<int, int>{{0, 1}, {1, 1}, {2, 1}, {30, 1}, {58, 1}, {59, 1}}));
}

TEST_F(EventTest, ImmediateEventsFillTheirOutputs) {
  // Equal bounds make the random result certain, and bounds in reverse order fail the event.
  const auto five = Begin("RandomIntegerEvent", ArrayOf(5, 5)), wrong = Begin("RandomIntegerEvent", ArrayOf(6, 5));
  const auto sure = Begin("RandomPercentEvent", ArrayOf(100)), addresses = Begin("GetAllEventManagerAddressEvent");
  Step();
  EXPECT_EQ(five->Output[0].ToInt32(), 5);
  EXPECT_EQ(wrong->State(), EventState::Failed);
  EXPECT_TRUE(sure->Output[0].ToBoolean());
  EXPECT_TRUE(addresses->Output[0].DeepEquals(ArrayOf("Home")));
}

TEST_F(EventTest, NamedMessagesReachListenersOfTheirName) {
  const auto all = RecordTriggers(*Begin("NamedMessageEvent")),
             some = RecordTriggers(*Begin("NamedMessageEvent", ArrayOf("b")));
  // Lets both listeners begin before the message is sent.
  Step();
  Begin("SendNamedMessageEvent", ArrayOf("Home", "", "a", 7));
  Step(0, 2);
  EXPECT_EQ(*all, "a,7,Home,null, ");
  EXPECT_EQ(*some, "");
}

}  // namespace
}  // namespace QuarnCore::GameEvent
