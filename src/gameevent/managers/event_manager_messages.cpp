#include "gameevent/managers/event_manager.h"
#include "gameevent/messages/event_messages.h"
#include "gameevent/remote/remote_server_event.h"

// How messages reach a manager. All of it runs on the sender's thread.
namespace QuarnCore::GameEvent {

// What the channel holds in place of the manager, which has no counted reference yet when it subscribes, and may be
// gone when a delivery under way arrives.
struct EventManager::Mailbox {
  std::mutex mutex;
  EventManager* owner = nullptr;
  EventToken subscription = EventToken::None;

  Ref<EventManager> Owner() {
    const std::lock_guard lock(mutex);
    return owner ? owner->weak_from_this().lock() : nullptr;
  }
};

MessageBroker& EventManager::MessageBroker() {
  static auto& broker = *new GameEvent::MessageBroker;
  return broker;
}

void EventManager::OpenMailbox() {
  mailbox_ = New<Mailbox>();
  mailbox_->owner = this;
  mailbox_->subscription =
      MessageBroker().CreateChannel(Address())->Subscribe([mailbox = mailbox_](const IMessagePayload& payload) {
        Ref<EventMessage> message;
        if (!payload.WhatObject.TryGet(message)) throw ArgumentError("only support EventMessage");
        if (const auto owner = mailbox->Owner()) owner->OnReceiveMessage(message);
      });
}

void EventManager::CloseMailbox() {
  MessageBroker().Unsubscribe(Address(), mailbox_->subscription);
  const std::lock_guard lock(mailbox_->mutex);
  mailbox_->owner = nullptr;
}

void EventManager::OnReceiveMessage(const Ref<EventMessage>& msg) {
  if (const auto request = As<StartEventMessage>(msg)) {
    Serve(request);
  } else if (const auto withdrawal = As<ExceptionStopEventMessage>(msg)) {
    if (const auto e = served_.Get(withdrawal->MessageID.value_or(""))) e->Stop(false, withdrawal->ResultReason);
  } else if (const auto targeted = As<TargetEventMessage>(msg)) {
    const Ref<BaseEvent> e = GetEvent(targeted->ToEvent);
    if (!e) return LogWarn(FormatText("not found message owner {0}", targeted->ToEvent));
    e->OnReceiveMessage(msg);
  } else if (const auto named = As<NamedEventMessage>(msg)) {
    OnNamedMessage(named);
  }
}

void EventManager::Serve(const Ref<StartEventMessage>& request) {
  const auto e = New<RemoteServerEvent>(request);
  served_.Add(request->MessageID.value_or(""), e);
  StartEvent(e);
}

}  // namespace QuarnCore::GameEvent
