#pragma once

#include "gameevent/events/custom_event.h"
#include "gameevent/messages/event_messages.h"

namespace QuarnCore::GameEvent {

// Serves one request of another manager: runs the event that was asked for as its child, and reports that it runs, its
// trigger values and its outcome.
class RemoteServerEvent : public CustomEvent {
 public:
  explicit RemoteServerEvent(Ref<StartEventMessage> msg) : Message(std::move(msg)) {}

  const Ref<StartEventMessage> Message;

  QUARN_DESCRIBED(RemoteServerEvent);

 protected:
  void OnStart() override;
  void OnReceiveMessage(const Ref<EventMessage>& msg) override;
  void OnStop() override;

 private:
  void Follow(const Ref<BaseEvent>& subEvent);
  Ref<BaseEvent> SubEvent();
  void SendSyncMessage(const UnionValue& v, bool isTrigger = false, Text reason = std::nullopt);

  std::atomic<bool> stopByLocal_{false};
  std::mutex subEventMutex_;
  Ref<BaseEvent> subEvent_;
};

}  // namespace QuarnCore::GameEvent
