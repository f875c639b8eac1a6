#pragma once

#include "gameevent/events/custom_event.h"
#include "gameevent/messages/event_messages.h"

namespace QuarnCore::GameEvent {

// Runs an event in another manager and stands for it here: it raises that event's trigger values and ends like it, and
// stopping it stops that event. With `IsStartEvent` it only sends the request, and succeeds.
class RemoteLocalEvent : public CustomEvent {
 public:
  // Both count from the start or the last pong. Without a first report, or a pong, the event fails.
  static constexpr int32_t PingPongIntervalMS = 10000;
  static constexpr int32_t PingPongTimeoutMS = 30000;

  explicit RemoteLocalEvent(Ref<StartEventMessage> msg);

  // 0 until the first report.
  int32_t RemoteEventID() const { return remoteEventID_; }

  QUARN_DESCRIBED(RemoteLocalEvent);

 protected:
  void OnStart() override;
  void OnUpdate(int32_t ms) override;
  void OnReceiveMessage(const Ref<EventMessage>& msg) override;
  void OnBeforeStop() override;
  void OnStop() override;

 private:
  void OnReport(const Ref<SyncEventStateMessage>& report);
  Ref<SyncEventStateMessage> FinalReport();

  const Ref<StartEventMessage> request_;
  std::atomic<int32_t> remoteEventID_{0};

  std::mutex reportsMutex_;  // guards what follows: reports and pongs come on the other manager's thread
  Ref<SyncEventStateMessage> finalReport_;
  int64_t pingPongTime_ = 0;
  bool waitPong_ = false;
};

}  // namespace QuarnCore::GameEvent
