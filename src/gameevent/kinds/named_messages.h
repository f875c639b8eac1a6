#pragma once

#include "gameevent/events/custom_event.h"

namespace QuarnCore::GameEvent {

struct NamedEventMessage;

// Sends a message to a manager, and succeeds whether or not there is one at that address.
class SendNamedMessageEvent : public CustomEvent {
 public:
  Text ManagerName;
  Text UUID;
  Text MessageName;
  UnionValue Content;

  QUARN_DESCRIBED(SendNamedMessageEvent);

 protected:
  void OnStart() override;
};

// Raises name, content, sender's name and sender's id of the messages that reach its manager: those of one name, or all
// when that is empty. They are raised in its own update, whichever thread sent them.
class NamedMessageEvent : public CustomEvent {
 public:
  Text MessageName;

  QUARN_DESCRIBED(NamedMessageEvent);

 protected:
  void OnStart() override;
  void OnUpdate(int32_t ms) override;
  void OnStop() override;

 private:
  // Shared with the handler, which a sender may still be in when the event is gone.
  struct Inbox {
    std::mutex mutex;
    std::vector<Ref<NamedEventMessage>> messages;
  };

  const Ref<Inbox> inbox_ = New<Inbox>();
  EventToken listening_ = EventToken::None;
  int32_t answersBefore_ = 0;  // of this pass, which led to its start
};

}  // namespace QuarnCore::GameEvent
