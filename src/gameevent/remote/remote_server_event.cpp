/*
 * Runs the requested event as a child and mirrors its life to the requester. OnStart creates the
 * child, Follow ties its end and its triggers to this event, and OnStop sends the final report. An
 * outcome from the requester takes the opposite way: it stops the child, and no report goes back.
 * A manager set to a forced result skips the child altogether.
 */
#include "gameevent/remote/remote_server_event.h"

#include "gameevent/managers/event_manager.h"

namespace QuarnCore::GameEvent {

using Forced = EventManager::RemoteActionType;

QUARN_DESCRIBE(RemoteServerEvent) {
  d.Class("QuarnCore.GameEvent.Events.RemoteServerEvent", Base<CustomEvent>);
}

void RemoteServerEvent::OnStart() {
  const Forced forced = Mgr()->RemoteAction;
  if (forced == Forced::Fail) return Stop(false, "RemoteActionType.Fail");
  if (forced == Forced::Success) return Stop(true);

  const Ref<BaseEvent> subEvent = Mgr()->CreateServerEntityEvent(Message->EventDesc.value_or(""), Message->Argument);
  if (!subEvent) return Stop(false, "invalid message");
  // Follow comes before AddChild, so that a child that ends while it is being added is already
  // noticed. This event may then be over as well, hence the check before the running report.
  Follow(subEvent);
  AddChild(subEvent);
  if (IsRunning()) SendSyncMessage(UnionValue::Null);
}

void RemoteServerEvent::Follow(const Ref<BaseEvent>& subEvent) {
  // The weak reference keeps the subscription from holding this event alive, and a child that ends
  // later finds nothing to stop.
  subEvent->OnEventStop.Subscribe([weak = weak_from_this()](BaseEvent& stopped) {
    if (const auto self = weak.lock()) self->Stop(stopped.IsSuccessed(), stopped.ResultReason());
  });
  BindTrigger(*subEvent, [this](BaseEvent&, const UnionValue& value) {
    if (!Message->IsStartEvent) SendSyncMessage(value, true);
    return UnionValue();
  });
  const std::lock_guard lock(subEventMutex_);
  subEvent_ = subEvent;
}

Ref<BaseEvent> RemoteServerEvent::SubEvent() {
  const std::lock_guard lock(subEventMutex_);
  // The caller gets its own reference and can stop the child without holding the mutex.
  return subEvent_;
}

void RemoteServerEvent::OnReceiveMessage(const Ref<EventMessage>& msg) {
  if (As<PingPongMessage>(msg)) {
    Mgr()->Send(NewMessage<PingPongMessage>(Mgr()->Address(), ID(), Message->From, Message->FromEvent));
  } else if (const auto outcome = As<SyncEventStateMessage>(msg); outcome && IsStopedState(outcome->State)) {
    // Must be set before the child stops: the child's end stops this event too, and OnStop would
    // otherwise report the outcome to the side that sent it.
    stopByLocal_ = true;
    if (const auto subEvent = SubEvent())
      subEvent->Stop(outcome->State == EventState::Successed, outcome->ResultReason);
  }
}

void RemoteServerEvent::OnStop() {
  if (stopByLocal_) return;
  // A forced result has no child and so no output to send. In normal mode a missing child means
  // that the request could not be turned into an event.
  if (Mgr()->RemoteAction != Forced::Doing) {
    SendSyncMessage(UnionValue::Null, false, ResultReason());
  } else if (const auto subEvent = SubEvent()) {
    SendSyncMessage(subEvent->Output, false, ResultReason());
  } else {
    SendSyncMessage(UnionValue::Null, false, "invalid message");
  }
}

void RemoteServerEvent::SendSyncMessage(const UnionValue& v, bool isTrigger, Text reason) {
  // A request without a sender address has nobody to report to, yet its event runs all the same.
  if (!Message->From || Message->From->empty()) return;
  const auto report = NewMessage<SyncEventStateMessage>(Mgr()->Address(), ID(), Message->From, Message->FromEvent);
  report->State = State();
  report->IsTrigger = isTrigger;
  report->ResultReason = std::move(reason);
  report->Content = v;
  Guarded([&] { Mgr()->Send(report); });
}

}  // namespace QuarnCore::GameEvent
