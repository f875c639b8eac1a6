/*
 * Checks what managers do around events: hooks, timers, the memory of ended events, disposal and
 * addresses, and also the locking dictionary. Most tests use the fixture's "Home" manager and move
 * its clock with Step. An ended event passes through two stages: for five seconds the manager
 * still finds it by ID, and after that its outcome remains, while its output may give way to newer
 * ones.
 */
#include "gameevent/event_fixture.h"
#include "gameevent/kinds/composites.h"
#include "gameevent/messages/event_messages.h"

namespace QuarnCore::GameEvent {
namespace {

using ManagerTest = EventFixture;

// Writes its hooks into one string in the order they run. The tests make it with New, not through
// the factory, and so start, update and dispose it themselves.
struct TellingManager : EventManager {
  TellingManager() : EventManager("Telling", std::nullopt) {}

  std::string told;
  bool failToStart = false;

  void OnStart(const Text& reason) override {
    if (failToStart) throw Exception("no start");
    told += "start:" + reason.value_or("") + " ";
  }
  void OnBeforeStop() override { told += "before "; }
  void OnStop() override { told += "stop "; }
  void OnEventStart(BaseEvent&) override { told += "+ "; }
  void OnEventStop(BaseEvent&) override { told += "- "; }
};

TEST_F(ManagerTest, HooksRunInOrder) {
  const auto telling = New<TellingManager>();
  // Both events are handed over before the manager starts and begin with it.
  telling->StartEvent(EndingAtOnce(true));
  const auto waiting = telling->StartEvent(New<Scripted>());
  telling->Start();
  EXPECT_EQ(std::exchange(telling->told, ""), "start: + - + ");  // newest first; a stop inside a start is told first
  telling->ReStart();
  telling->Update();
  // The running event stops between OnBeforeStop and OnStop. The text "restart" is both its reason
  // and the one the new start receives.
  EXPECT_EQ(telling->told, "before - stop start:restart ");
  EXPECT_EQ(Outcome(waiting), "Failed:restart");
  telling->Dispose();
  telling->Start();
  EXPECT_TRUE(log.Contains("[Telling-]IsDisposed"));
}

TEST_F(ManagerTest, CompositeOfRunningEventsStepsAtOnce) {
  const auto running = Begin("WaitAlwaysEvent"),
             composite = manager->CreateEvent("QuarnCore.GameEvent.Events.ParallelEvent");
  Step();
  // A queued action runs inside the update, where StartEvent begins the composite at once; outside
  // one the event would remain NotStart until the next update.
  manager->QueueAction([&] {
    composite->AddChild(running);
    manager->StartEvent(composite);
    EXPECT_EQ(Outcome(composite), "Running");
  });
  Step();
  running->Stop(false);
  Step();
  EXPECT_EQ(Outcome(composite), "Failed:");
}

// The hook's error comes out as a FixedException and leaves the manager not running. A later
// mistake, here a null event, yields null and does not raise.
TEST_F(ManagerTest, FailedStartLeavesLaterErrorsLogged) {
  const auto telling = New<TellingManager>();
  telling->failToStart = true;
  EXPECT_THROW(telling->Start(), EventManager::FixedException);
  EXPECT_FALSE(telling->IsRunning());
  EXPECT_EQ(telling->StartEvent(nullptr), nullptr);
  telling->Dispose();
}

TEST_F(ManagerTest, AFailingTimerNeitherHoldsTheOthersBackNorHurriesThem) {
  int fired = 0;
  manager->AddTimePeriodicMS(10, [](TimeTaskMS&) { throw Exception("timer"); });
  manager->AddTimeDelayMS(150, [&](TimeTaskMS&) { ++fired; });
  Step(100);
  // The delay has 49 ms left at 101 ms, and the failing timer before it must not shorten that.
  Step(1);
  EXPECT_EQ(fired, 0);
  Step(50);
  EXPECT_EQ(fired, 1);
}

TEST_F(ManagerTest, TimersDoNotCatchUpOnAPause) {
  int fired = 0;
  manager->AddTimePeriodicMS(100, [&](TimeTaskMS&) { ++fired; });
  // The pause spans 200 periods, yet the single update after it fires twice, and the next firing
  // comes 50 ms later.
  Step(20'000);
  EXPECT_EQ(fired, 2);
  Step(50);
  EXPECT_EQ(fired, 3);
}

// The sequence fails at its first child, so the second leaves without having run. Both are found
// at exactly 5000 ms and gone one millisecond later.
TEST_F(ManagerTest, EventsAreForgottenFiveSecondsAfterTheyLeave) {
  const auto sequence = Begin("SequenceEvent"), neverStarted = Ref<BaseEvent>(New<Scripted>());
  sequence->AddChild({EndingAtOnce(false), neverStarted});
  const auto known = [&](const Ref<BaseEvent>& e) { return manager->GetEvent(e->ID()) != nullptr; };
  Step();
  Step(5000);
  EXPECT_TRUE(known(sequence) && known(neverStarted));
  Step(1);
  EXPECT_FALSE(known(sequence) || known(neverStarted));

  // A forgotten event can run again and succeed, but the outcome recorded under its ID stays the
  // failure.
  As<Scripted>(neverStarted)->starting = [](Scripted& self) { self.Stop(true); };
  manager->StartEvent(neverStarted);
  Step();
  EXPECT_TRUE(neverStarted->IsSuccessed());
  EXPECT_FALSE(manager->OutcomeOf(neverStarted->ID())->IsSuccess) << "the first outcome stands";
}

TEST_F(ManagerTest, OutputsGoWhenTwentyThousandNewerValuesHaveComeAndOutcomesNever) {
  const auto leave = [&](const UnionValue& output) {
    const auto e = New<Scripted>();
    e->starting = [&](Scripted& self) {
      self.Output = output;
      self.Stop(true);
    };
    manager->StartEvent(e);
    Step();
    return e->ID();
  };
  const int32_t first = leave(ArrayOf(7));
  const auto output = [&] { return manager->OutcomeOf(first)->Output; };
  for (int i = 0; i < 20'000; ++i) leave(UnionValue::NewArray());  // holds no value
  UnionValue list = UnionValue::NewArray();
  // An element at index 4999 makes the list count as 5000 values, so one output of two lists
  // weighs 10,000. Two such outputs leave the 7 in place; four drive it out.
  list.SetElement(4999, 1);
  const UnionValue lists = ArrayOf(list, list);
  leave(lists);
  leave(lists);
  EXPECT_EQ(output()[0].ToInt32(), 7);
  leave(lists);
  leave(lists);
  EXPECT_TRUE(output().IsNull());
  EXPECT_TRUE(manager->OutcomeOf(first)->IsSuccess);
  EXPECT_FALSE(manager->OutcomeOf(0));
}

TEST_F(ManagerTest, EventMayDisposeItsManager) {
  const auto older = Begin("WaitAlwaysEvent");
  Step();
  manager->QueueAction([&] { manager->Dispose(); });
  Step();
  EXPECT_EQ(Outcome(older), "Failed:Dispose");
  EXPECT_EQ(factory->GetEventManager("Home"), nullptr);
}

// The duplicate is refused before the registered function is called, hence made stays 1. Names are
// case-sensitive, and parsing skips empty parts and ignores the surplus one, so "#Twice##1#2"
// reads as Twice#1.
TEST_F(ManagerTest, SecondManagerOnAnAddressIsNeverMade) {
  int made = 0;
  EventManagerFactory own;
  own.RegisterName("Twice",
                   [&](const std::string& kind, const Text& id) { return ++made, New<EventManager>(kind, id); });
  const auto first = own.CreateEventManager("Twice", "1");
  EXPECT_THROW(own.CreateEventManager("Twice", "1"), DuplicateKeyError);
  EXPECT_EQ(made, 1);
  EXPECT_EQ(own.CreateEventManager("twice", "1"), nullptr);
  EXPECT_EQ(EventManagerAddress::Parse("#Twice##1#2")->Address, first->Address());
  EXPECT_THROW(EventManager::MessageBroker().Publish("Twice#1", "me", std::string("text")), ArgumentError);
  first->Dispose();
  EXPECT_FALSE(EventManager::MessageBroker().Publish("Twice#1", "me", New<PingPongMessage>()));
}

TEST(SafeCollectionsTest, RefuseRecursionAndStayUsable) {
  SafeDictionary<int32_t, int32_t> map;
  std::atomic<int32_t> runs{0};
  const auto ask = [&] { map.GetOrAdd(1, [&](int32_t) { return ++runs; }); };
  std::thread other(ask);
  ask();
  // Whichever thread comes second finds the value and does not run the function again.
  other.join();
  EXPECT_EQ(runs, 1);
  EXPECT_THROW(map.Foreach([&](int32_t, int32_t) { map.Get(1); }), LockRecursionError);
  EXPECT_THROW(map[2], KeyNotFoundError);
  map.Add(2, 2);
  map.Remove([](int32_t key, int32_t) { return key == 1; });
  EXPECT_EQ(map.Keys(), std::vector{2});
  {
    // Dispose is refused while a read lock is held; the block ends so that the next call succeeds.
    const auto reading = map.LockRead();
    EXPECT_THROW(map.Dispose(), SynchronizationLockError);
  }
  map.Dispose();
  EXPECT_THROW(map.Count(), ObjectDisposedError);
}

}  // namespace
}  // namespace QuarnCore::GameEvent
