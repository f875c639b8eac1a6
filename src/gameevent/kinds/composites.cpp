/*
 * Decides when a group of child events is over and with what result. The base checks on its first
 * update and, from then on, whenever a child stops; the derived classes change only what a stopped
 * child means or when the next may start.
 */
#include "gameevent/kinds/composites.h"

#include "gameevent/events/declarations.h"

namespace QuarnCore::GameEvent {

QUARN_DESCRIBE(CompositeEvent) {
  d.Class("QuarnCore.GameEvent.Events.CompositeEvent", Base<BaseEvent>, Mark::Abstract);
}

void CompositeEvent::OnUpdate(int32_t) {
  // Runs once, for a composite that has no children or whose children ended too early for
  // OnChildStop to act on them.
  if (!std::exchange(updated_, true)) StopIfChildrenStopped();
}

void CompositeEvent::OnChildStop(BaseEvent&) {
  if (FrameIndex() > 0) StopIfChildrenStopped();
}

void CompositeEvent::StopIfChildrenStopped() {
  if (IsChildrenStoped()) Stop(IsChildrenSuccess() && !HasRemovedFailedChild());
}

QUARN_DESCRIBE(ParallelEvent) {
  d.Class("QuarnCore.GameEvent.Events.ParallelEvent", Base<CompositeEvent>,
          EventAttribute("并发事件，事件以所有事件结束作为结束，结果为所有子事件全部成功", "Async"));
}

QUARN_DESCRIBE(SelectorEvent) {
  d.Class("QuarnCore.GameEvent.Events.SelectorEvent", Base<CompositeEvent>,
          EventAttribute("同时执行所有子事件，直到成功NeedSuccessCount个", "Async"));
  QUARN_FIELD(SuccessCount, EventArgumentAttribute("需要成功的数量，默认为1", 0));
  QUARN_FIELD(SuccessEventsID, EventOutputAttribute("成功事件列表", 0));
}

void SelectorEvent::OnChildStop(BaseEvent& e) {
  if (e.IsSuccessed()) {
    if (!SuccessEventsID) SuccessEventsID = New<ArrayList<int32_t>>();
    SuccessEventsID->Add(e.ID());
    // With SuccessCount 2, the first success leaves a list of one and the second ends the event,
    // even if other children still run.
    if (SuccessEventsID->Count() == SuccessCount) return Stop(true);
  }
  if (FrameIndex() > 0 && IsChildrenStoped()) Stop(false, "all stop");
}

QUARN_DESCRIBE(SequenceEvent) {
  d.Class("QuarnCore.GameEvent.Events.SequenceEvent", Base<CompositeEvent>,
          EventAttribute("一个个顺序执行，直到全部结束", "Async"));
}

bool SequenceEvent::OnTryStartChild(BaseEvent& e) {
  if (!IsRunning()) return false;
  if (lastRunningEvent_ && !lastRunningEvent_->IsSuccessed()) {
    if (lastRunningEvent_->IsStoped()) Stop(false, "!mLastRunningEvent.IsSuccessed");
    return false;
  }
  // Held by reference because a finished child leaves the list, yet its result decides whether the
  // next one starts.
  lastRunningEvent_ = e.shared_from_this();
  return true;
}

}  // namespace QuarnCore::GameEvent
