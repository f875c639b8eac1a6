/*
 * Sends messages by name between event managers and turns received ones into triggers. A
 * listener's subscription only puts matching messages into its inbox; OnUpdate takes them out and
 * raises them. The counter answers limits how long a chain of replies can grow within one pass.
 */
#include "gameevent/kinds/named_messages.h"

#include "core/finally.h"
#include "gameevent/managers/event_manager.h"
#include "gameevent/managers/event_manager_address.h"
#include "gameevent/messages/event_messages.h"

namespace QuarnCore::GameEvent {
namespace {

// Scripts that answer each other, and listen anew after each message, would never let a pass end.
constexpr int32_t kMostAnswersInAPass = 100;
// How many messages of this pass have led, each to the next, to what runs now.
thread_local int32_t answers = 0;

}  // namespace

QUARN_DESCRIBE(SendNamedMessageEvent) {
  d.Class("QuarnCore.GameEvent.Events.SendNamedMessageEvent", Base<CustomEvent>,
          EventAttribute("发送带消息名称的消息", "Sync"));
  QUARN_FIELD(ManagerName, EventArgumentAttribute("需要发送到的EventManager名称", 0));
  QUARN_FIELD(UUID, EventArgumentAttribute("需要发送到的EventManager的UUID", 1));
  QUARN_FIELD(MessageName, EventArgumentAttribute("消息名", 2));
  QUARN_FIELD(Content, EventArgumentAttribute("消息内容", 3));
}

void SendNamedMessageEvent::OnStart() {
  // Only the manager's name is required; the UUID is passed on as it is.
  if (!ManagerName || ManagerName->empty()) return Stop(false, "ManagerName null");
  const auto message =
      NewMessage<NamedEventMessage>(Mgr()->Address(), ID(), EventManager::GetAddress(*ManagerName, UUID));
  message->Name = MessageName;
  message->Content = Content;
  Mgr()->Send(message);
  Stop(true);
}

QUARN_DESCRIBE(NamedMessageEvent) {
  d.Class("QuarnCore.GameEvent.Events.NamedMessageEvent", Base<CustomEvent>,
          EventAttribute("监听某事件的消息", "Listen"));
  QUARN_FIELD(MessageName, EventArgumentAttribute("消息名", 0));
}

void NamedMessageEvent::OnStart() {
  // A listener started from a message handler inherits the length of the chain that led to it;
  // elsewhere this is 0.
  answersBefore_ = answers;
  listening_ = Mgr()->OnNamedMessage.Subscribe(
      [inbox = inbox_, name = MessageName.value_or("")](const Ref<NamedEventMessage>& message) {
        if (!name.empty() && message->Name != name) return;
        const std::lock_guard lock(inbox->mutex);
        inbox->messages.push_back(message);
      });
}

void NamedMessageEvent::OnUpdate(int32_t) {
  if (FrameIndex() > 1) answersBefore_ = 0;
  // At the limit the messages stay in the inbox until a later frame sets the count back to 0. A
  // listener with 99 still runs its handlers, with answers at 100; one started by them waits.
  if (answersBefore_ == kMostAnswersInAPass) return;
  std::vector<Ref<NamedEventMessage>> messages;
  {
    const std::lock_guard lock(inbox_->mutex);
    messages.swap(inbox_->messages);
  }
  // The count is raised here and put back on every way out, so that neighbouring events do not
  // inherit it.
  const Finally restored{[before = std::exchange(answers, answersBefore_ + 1)] { answers = before; }};
  for (const auto& message : messages) {
    if (IsStoped()) break;  // by a handler: its `Output` is final
    // A sender that cannot be parsed still triggers, with null name and UUID.
    const auto sender = EventManagerAddress::Parse(message->From.value_or(""));
    Trigger(message->Name, message->Content, sender ? Text(sender->Name) : Text(), sender ? sender->UUID : Text());
  }
}

void NamedMessageEvent::OnStop() {
  Mgr()->OnNamedMessage.Unsubscribe(listening_);
}

}  // namespace QuarnCore::GameEvent
