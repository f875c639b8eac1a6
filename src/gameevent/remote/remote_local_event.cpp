/*
 * Sends a start request to another manager and mirrors the remote event from its reports. OnUpdate
 * watches the connection with pings, OnReceiveMessage takes in reports and pongs, and a final
 * report is stored before the local stop, so that OnBeforeStop can take its output and OnStop
 * knows that the other side needs no notice.
 */
#include "gameevent/remote/remote_local_event.h"

#include "gameevent/managers/event_manager.h"

namespace QuarnCore::GameEvent {

QUARN_DESCRIBE(RemoteLocalEvent) {
  d.Class("QuarnCore.GameEvent.Events.RemoteLocalEvent", Base<CustomEvent>);
}

RemoteLocalEvent::RemoteLocalEvent(Ref<StartEventMessage> msg) : request_(std::move(msg)) {
  // Reports are addressed to this ID, so it has to be set before OnStart sends the request.
  request_->FromEvent = ID();
}

void RemoteLocalEvent::OnStart() {
  Mgr()->Send(request_);
  if (request_->IsStartEvent) Stop(true);
}

void RemoteLocalEvent::OnUpdate(int32_t ms) {
  if (request_->IsStartEvent) return;
  std::unique_lock lock(reportsMutex_);
  if (finalReport_) return;
  pingPongTime_ += ms;
  const bool awaiting = remoteEventID_ == 0 || waitPong_;
  // The time runs on after a ping. With updates of 100 ms and a known remote event, the ping goes
  // out at 10100 and, without a pong, the event fails at 30100.
  if (pingPongTime_ <= (awaiting ? PingPongTimeoutMS : PingPongIntervalMS)) return;
  waitPong_ = true;
  // Stop can lead to FinalReport, which locks this mutex again.
  lock.unlock();
  if (awaiting) return Stop(false, "ping pong timeout");
  Mgr()->Send(NewMessage<PingPongMessage>(request_->From, ID(), request_->To, remoteEventID_));
}

void RemoteLocalEvent::OnReceiveMessage(const Ref<EventMessage>& msg) {
  if (request_->IsStartEvent || IsStoped()) return;
  if (const auto report = As<SyncEventStateMessage>(msg)) {
    OnReport(report);
  } else if (As<PingPongMessage>(msg)) {
    const std::lock_guard lock(reportsMutex_);
    waitPong_ = false;
    pingPongTime_ = 0;
  }
}

void RemoteLocalEvent::OnReport(const Ref<SyncEventStateMessage>& report) {
  remoteEventID_ = report->FromEvent;
  if (report->IsTrigger) return Trigger(report->Content);
  if (!IsStopedState(report->State)) return;
  {
    const std::lock_guard lock(reportsMutex_);
    finalReport_ = report;
  }
  Stop(report->State == EventState::Successed, report->ResultReason, IsNextInvokeTrigger());
}

Ref<SyncEventStateMessage> RemoteLocalEvent::FinalReport() {
  const std::lock_guard lock(reportsMutex_);
  return finalReport_;
}

// Only now: the trigger values that were still queued have each passed through `Output`.
void RemoteLocalEvent::OnBeforeStop() {
  if (const auto report = FinalReport()) Output = report->Content;
}

void RemoteLocalEvent::OnStop() {
  if (request_->IsStartEvent || FinalReport()) return;
  // With no report yet there is no remote ID to address, so the request is withdrawn by its
  // message id. Otherwise the remote event is sent this event's own final state.
  if (remoteEventID_ == 0) {
    const auto withdrawal = NewMessage<ExceptionStopEventMessage>(request_->From, ID(), request_->To);
    withdrawal->MessageID = request_->MessageID;
    withdrawal->ResultReason = "lose message";
    return Mgr()->Send(withdrawal);
  }
  const auto outcome = NewMessage<SyncEventStateMessage>(request_->From, ID(), request_->To, remoteEventID_);
  outcome->State = State();
  outcome->ResultReason = ResultReason();
  Mgr()->Send(outcome);
}

}  // namespace QuarnCore::GameEvent
