/*
 * Lets managers start events in one another, by a call to one address or a broadcast to a kind.
 * All of them live in this process and exchange messages when they are updated, so Step drives
 * caller and receivers alike. The caller holds a local event that takes over the triggers and the
 * outcome of the one served elsewhere, and that fails by itself when answers stop coming.
 */
#include "gameevent/event_fixture.h"
#include "gameevent/remote/remote_local_event.h"
#include "gameevent/remote/remote_multi_local_event.h"

namespace QuarnCore::GameEvent {
namespace {

// Without a receiver the request suits a broadcast, which finds its receivers by kind.
Ref<StartEventMessage> Request(const EventManager& from, Text to, const std::string& name, const UnionValue& arg = {}) {
  const auto request = NewMessage<StartEventMessage>(from.Address(), 0, std::move(to));
  request->EventDesc = "QuarnCore.GameEvent.Events." + name;
  request->Argument = arg;
  return request;
}

class RemoteTest : public EventFixture {
 protected:
  Ref<BaseEvent> Call(const std::string& name, const UnionValue& arg = {}) {
    return manager->StartEvent(New<RemoteLocalEvent>(Request(*manager, "Far#1", name, arg)));
  }
  Ref<BaseEvent> Broadcast(const std::string& kind, const std::string& name, const UnionValue& config = {}) {
    return manager->StartEvent(New<RemoteMultiLocalEvent>(kind, Request(*manager, std::nullopt, name), config));
  }

  // Both belong to the kind "Far", so a broadcast reaches the two, while Call addresses the first
  // alone.
  const Ref<EventManager> far = Started("Far", "1"), farther = Started("Far", "2");
};

TEST_F(RemoteTest, CallerGetsTriggersAndOutcome) {
  const auto periodic = Call("PeriodicSecEvent", ArrayOf(1, 2)), unknown = Call("NoSuchEvent");
  const auto seen = RecordTriggers(*periodic);
  Step(1000, 4);
  EXPECT_EQ(*seen + Outcome(periodic), "1 2 Successed:");
  EXPECT_EQ(Outcome(unknown), "Failed:invalid message");
}

TEST_F(RemoteTest, QueuedTriggersDoNotReplaceTheOutput) {
  const auto call = Call("RandomIntegerEvent", ArrayOf(5, 5));
  Step();
  call->Trigger("late");
  Step();
  EXPECT_EQ(call->Output[0].ToInt32(), 5);
}

// In one round the call has been through an update before it is stopped, in the other it has not.
// Neither may leave an event behind in the receiver.
TEST_F(RemoteTest, StoppingTheCallerStopsTheServedEvent) {
  for (const bool reported : {true, false}) {
    const auto call = Call("WaitAlwaysEvent");
    if (reported) Step();
    call->Stop(false);
    Step(0, 2);
    EXPECT_EQ(far->EventCount(), 0) << reported;
  }
}

TEST_F(RemoteTest, PongsKeepCallersAliveAndSilenceFailsThem) {
  const auto call = Call("WaitAlwaysEvent"), all = Broadcast("Far", "WaitAlwaysEvent");
  // 150 seconds in all, far beyond the 60 after which an unanswered broadcast fails.
  Step(5000, 30);
  EXPECT_EQ(Outcome(call) + Outcome(all), "RunningRunning");
  EventManager::MessageBroker().CloseChannel("Far#1");
  EventManager::MessageBroker().CloseChannel("Far#2");
  // 65 seconds with the receivers' channels closed are enough for both kinds of timeout.
  Step(5000, 13);
  EXPECT_EQ(Outcome(call), "Failed:ping pong timeout");
  EXPECT_EQ(Outcome(all), "Failed:timeout");
}

TEST_F(RemoteTest, BroadcastWaitsForEveryReceiver) {
  UnionValue onlyFirst = UnionValue::NewMap();
  // Limits the second broadcast to Far#1, so it ends while the paused Far#2 still holds up the
  // first.
  onlyFirst.SetElement("UUID", ArrayOf("1"));
  farther->RemoteAction = EventManager::RemoteActionType::Fail;
  farther->Pause();
  const auto both = Broadcast("Far", "ActionEvent"), one = Broadcast("Far", "ActionEvent", onlyFirst);
  Step(0, 3);
  EXPECT_EQ(Outcome(both) + Outcome(one), "RunningSuccessed:");
  farther->Start();
  Step();
  EXPECT_EQ(Outcome(both), "Failed:RemoteActionType.Fail");
}

TEST_F(RemoteTest, BroadcastWithoutAnswerTimesOut) {
  farther->Pause();
  const auto unanswered = Broadcast("Far", "ActionEvent"), unheard = Broadcast("Nobody", "ActionEvent");
  // Begins the broadcasts, so that the 60 seconds count from here: at exactly 60000 ms they still
  // run, one more fails them.
  Step();
  Step(60000);
  EXPECT_EQ(Outcome(unanswered) + Outcome(unheard), "RunningRunning");
  Step(1);
  EXPECT_EQ(Outcome(unanswered) + Outcome(unheard), "Failed:timeoutFailed:timeout");
}

TEST_F(RemoteTest, ManagersOnTwoThreadsStartEventsInEachOther) {
  constexpr int kCalls = 150;
  std::atomic<int> ended{0}, right{0};
  const auto run = [&](const Ref<EventManager>& own, const std::string& other) {
    const auto start = [&](const Ref<BaseEvent>& e, std::function<bool(BaseEvent&)> isRight) {
      // The verdict is added before the end is counted, so right is complete once ended reaches
      // its total.
      e->OnEventStop.Subscribe([&, isRight](BaseEvent& stopped) { right += isRight(stopped), ++ended; });
      own->StartEvent(e);
    };
    // Two threads start 150 times three events, 900 together. Each goes on updating its manager
    // until all have ended, because the other needs it as a server; the bound ends the loop if an
    // event gets lost.
    for (int i = 0; i < 20'000'000 && ended < 6 * kCalls; ++i) {
      if (i < kCalls) {
        // Equal bounds make i the one correct answer, so a reply that reached the wrong call would
        // show.
        start(New<RemoteLocalEvent>(Request(*own, other, "RandomIntegerEvent", ArrayOf(i, i))),
              [i](BaseEvent& e) { return e.Output[0].ToInt32() == i; });
        start(New<RemoteLocalEvent>(Request(*own, other, "PeriodicSecEvent", ArrayOf(0, 0))), &BaseEvent::IsSuccessed);
        start(New<RemoteMultiLocalEvent>("Far", Request(*own, std::nullopt, "NextFrameEvent"), UnionValue()),
              &BaseEvent::IsSuccessed);
      }
      own->Update();
      std::this_thread::yield();
    }
  };
  std::thread second(run, farther, "Far#1");
  run(far, "Far#2");
  second.join();
  EXPECT_EQ(right, 6 * kCalls);
}

}  // namespace
}  // namespace QuarnCore::GameEvent
