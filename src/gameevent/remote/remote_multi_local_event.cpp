/*
 * Sends one start request to the managers of a kind and gathers the reports of the events that
 * serve it into a single outcome. Reports fill served_ through Record, while PassTime ages the
 * entries and picks those to ping. OnStart, OnUpdate and OnReceiveMessage each finish with
 * CheckStop, which ends the event once the outcome is settled. reportsMutex_ is held only while
 * that state is read or changed, and released before messages, triggers or Stop go out.
 */
#include "gameevent/remote/remote_multi_local_event.h"

#include "gameevent/managers/event_manager_factory.h"

namespace QuarnCore::GameEvent {

QUARN_DESCRIBE(RemoteMultiLocalEvent) {
  d.Class("QuarnCore.GameEvent.Events.RemoteMultiLocalEvent", Base<CustomEvent>);
}

RemoteMultiLocalEvent::RemoteMultiLocalEvent(std::string managerName, Ref<StartEventMessage> message, UnionValue config)
    : targetManagerName_(std::move(managerName)), request_(std::move(message)), config_(std::move(config)) {
  // Reports and pings come back addressed to this ID, so it must be in the request before OnStart
  // broadcasts it.
  request_->FromEvent = ID();
}

void RemoteMultiLocalEvent::OnStart() {
  // The broadcast runs without the lock because reports may already arrive during it. They wait in
  // served_, and the CheckStop below counts them once receivers_ is known.
  auto receivers = EventManagerFactory::Instance()->BroadcastMessage(targetManagerName_, request_, config_, Mgr());
  {
    const std::lock_guard lock(reportsMutex_);
    receivers_ = std::move(receivers);
  }
  CheckStop();
}

void RemoteMultiLocalEvent::OnUpdate(int32_t ms) {
  for (const ServerEventInfo& info : PassTime(ms)) {
    Mgr()->Send(NewMessage<PingPongMessage>(Mgr()->Address(), ID(), info.RemoteAddress, info.EventID));
  }
  CheckStop();
}

RemoteMultiLocalEvent::Infos RemoteMultiLocalEvent::PassTime(int32_t ms) {
  Infos duePing;
  const std::lock_guard lock(reportsMutex_);
  sinceStartMS_ += ms;
  if (request_->IsStartEvent) return duePing;
  for (auto& entry : served_) {
    ServerEventInfo& info = entry.Value;
    if (IsStopedState(info.State)) continue;
    info.PingPassTime += ms;
    // The ping leaves PingPassTime running, so one silence covers both limits: with ticks of 100
    // ms the ping goes out at 20,100 ms and the entry fails at 60,100 ms, unless a pong sets it
    // back to 0.
    if (!info.WaitPong && info.PingPassTime > PingPongIntervalMS) {
      info.WaitPong = true;
      duePing.push_back(info);
    } else if (info.WaitPong && info.PingPassTime > PingPongTimeoutMS) {
      info.State = EventState::Failed;
      info.ResultReason = "timeout";
    }
  }
  return duePing;
}

void RemoteMultiLocalEvent::OnReceiveMessage(const Ref<EventMessage>& msg) {
  if (IsStoped()) return;
  if (const auto report = As<SyncEventStateMessage>(msg)) {
    Record(*report);
    if (report->IsTrigger) Trigger(report->Content);
    CheckStop();
  } else if (As<PingPongMessage>(msg)) {
    const std::lock_guard lock(reportsMutex_);
    if (ServerEventInfo* info = served_.Find(msg->FromEvent)) {
      info->PingPassTime = 0;
      info->WaitPong = false;
    }
  }
}

void RemoteMultiLocalEvent::Record(const SyncEventStateMessage& report) {
  const std::lock_guard lock(reportsMutex_);
  served_.TryAdd(report.FromEvent, {});
  ServerEventInfo& info = served_.At(report.FromEvent);
  info.EventID = report.FromEvent;
  info.RemoteAddress = report.From;
  // Running and trigger reports only register the event and its address, which is enough for
  // HaveAllReported and for pings.
  if (report.IsTrigger || !IsStopedState(report.State)) return;
  info.State = report.State;
  info.ResultReason = report.ResultReason;
}

// Each receiver serves the request with one event.
bool RemoteMultiLocalEvent::HaveAllReported() const {
  // Call with reportsMutex_ held. An empty receivers_ never counts as complete, so a broadcast
  // that reached nobody runs into the time limit.
  return !receivers_.empty() && static_cast<size_t>(served_.Count()) >= receivers_.size();
}

void RemoteMultiLocalEvent::CheckStop() {
  std::unique_lock lock(reportsMutex_);
  if (stopByRemote_ || (!HaveAllReported() && sinceStartMS_ <= PingPongTimeoutMS)) return;
  const ServerEventInfo* lastFailed = nullptr;
  for (const auto& entry : served_) {
    // One event that still runs holds back the end, even after the time limit. If two of three
    // receivers reported and both succeeded, the result past 60,000 ms is still a failure with
    // "timeout".
    if (!IsStopedState(entry.Value.State)) return;
    if (entry.Value.State == EventState::Failed) lastFailed = &entry.Value;
  }
  const bool success = HaveAllReported() && !lastFailed;
  const Text reason = !HaveAllReported() ? Text("timeout") : lastFailed ? lastFailed->ResultReason : Text("");
  // Set under the lock, so that only one thread goes on to Stop and OnStop sends no outcome back.
  // The lock must go first, since OnStop takes the same mutex.
  stopByRemote_ = true;
  lock.unlock();
  Stop(success, reason, IsNextInvokeTrigger());
}

void RemoteMultiLocalEvent::OnStop() {
  Infos running;
  {
    const std::lock_guard lock(reportsMutex_);
    if (stopByRemote_ || request_->IsStartEvent) return;
    for (const auto& entry : served_) {
      // Only events that have reported can be told, because their address and ID come from the
      // report.
      if (!IsStopedState(entry.Value.State)) running.push_back(entry.Value);
    }
  }
  for (const ServerEventInfo& info : running) {
    const auto outcome = NewMessage<SyncEventStateMessage>(Mgr()->Address(), ID(), info.RemoteAddress, info.EventID);
    outcome->State = State();
    outcome->ResultReason = ResultReason();
    Mgr()->Send(outcome);
  }
}

}  // namespace QuarnCore::GameEvent
