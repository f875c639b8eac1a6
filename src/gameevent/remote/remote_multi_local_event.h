#pragma once

#include "core/collections/hash_map.h"
#include "gameevent/events/custom_event.h"
#include "gameevent/messages/event_messages.h"

namespace QuarnCore::GameEvent {

// Runs an event in every manager of a kind, raises the trigger values of all, and ends when all have ended: with
// success, or with the reason of the last that failed. A manager that does not answer, and a broadcast that reaches
// nobody, count as failed with "timeout".
class RemoteMultiLocalEvent : public CustomEvent {
 public:
  static constexpr int32_t PingPongIntervalMS = 20000;
  static constexpr int32_t PingPongTimeoutMS = 60000;

  // `config` may choose among the managers: see EventManagerFactory::BroadcastMessage.
  RemoteMultiLocalEvent(std::string managerName, Ref<StartEventMessage> message, UnionValue config);

  QUARN_DESCRIBED(RemoteMultiLocalEvent);

 protected:
  void OnStart() override;
  void OnUpdate(int32_t ms) override;
  void OnReceiveMessage(const Ref<EventMessage>& msg) override;
  void OnStop() override;

 private:
  struct ServerEventInfo {
    Text RemoteAddress;
    int32_t EventID = 0;
    int64_t PingPassTime = 0;
    bool WaitPong = false;
    EventState State = EventState::Running;
    Text ResultReason;
  };
  using Infos = std::vector<ServerEventInfo>;

  void Record(const SyncEventStateMessage& report);
  // Counts the time, fails those whose time is over, and gives those that are due a ping.
  Infos PassTime(int32_t ms);
  bool HaveAllReported() const;
  void CheckStop();

  const std::string targetManagerName_;
  const Ref<StartEventMessage> request_;
  const UnionValue config_;

  std::mutex reportsMutex_;  // guards what follows: reports and pongs come on the other managers' threads
  HashMap<int32_t, ServerEventInfo> served_;  // by event ID, in the order of their first reports
  std::vector<std::string> receivers_;        // empty until the broadcast is through
  int64_t sinceStartMS_ = 0;
  bool stopByRemote_ = false;
};

}  // namespace QuarnCore::GameEvent
