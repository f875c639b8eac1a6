#include "gameevent/events/base_event.h"

#include "core/collections/hash_map.h"
#include "core/cutils.h"
#include "gameevent/managers/event_manager.h"
#include "reflection/statistics/type_alloc_recorder.h"

// An event's identity, its changes of state and its update.
namespace QuarnCore::GameEvent {

QUARN_DESCRIBE_ENUM(EventState) {
  d.Enum("QuarnCore.GameEvent.Events.EventState");
  QUARN_VALUE(None);
  QUARN_VALUE(NotStart);
  QUARN_VALUE(Running);
  QUARN_VALUE(Successed);
  QUARN_VALUE(Failed);
}

QUARN_DESCRIBE(BaseEvent) {
  d.Class("QuarnCore.GameEvent.Events.BaseEvent", Base<Object>);
}

// ---- identity ----

namespace {

struct LivingEvents {
  std::mutex mutex;
  int32_t lastID = 0;
  HashMap<int32_t, BaseEvent*> byID;
};

LivingEvents& Living() {
  static LivingEvents& living = *new LivingEvents;
  return living;
}

}  // namespace

BaseEvent::BaseEvent() : countedAs_(&TypeOf<BaseEvent>()) {
  AllocRecorder().RecordConstructor(*countedAs_);
  TakeNewID();
}

BaseEvent::~BaseEvent() {
  AllocRecorder().RecordDestructor(*countedAs_);
  const Lock lock(Living().mutex);
  Living().byID.Remove(id_);
}

void BaseEvent::TakeNewID() {
  LivingEvents& living = Living();
  const Lock lock(living.mutex);
  living.byID.Remove(id_);
  if (++living.lastID == 0) ++living.lastID;
  id_ = living.lastID;
  living.byID.Put(id_, this);
}

const TypeAllocRecorder& BaseEvent::AllocRecorder() {
  static const TypeAllocRecorder recorder("BaseEvent");
  return recorder;
}

std::vector<WeakRef<BaseEvent>> BaseEvent::STotalEvents() {
  std::vector<WeakRef<BaseEvent>> events;
  const Lock lock(Living().mutex);
  for (const auto& entry : Living().byID) {
    if (auto weak = entry.Value->weak_from_this(); !weak.expired()) events.emplace_back(std::move(weak));
  }
  return events;
}

bool BaseEvent::PushToObjectPool() {
  if (!IsCachable()) return false;
  JoinManager({});
  TakeNewID();
  return true;
}

void BaseEvent::JoinManager(const WeakRef<EventManager>& manager) {
  const Type& type = RuntimeType();  // which the constructor could not know
  const Lock lock(mutex_);
  manager_ = manager;
  if (countedAs_ == &type) return;
  AllocRecorder().RecordDispose(*countedAs_);
  AllocRecorder().RecordDestructor(*countedAs_);
  AllocRecorder().RecordConstructor(type);
  countedAs_ = &type;
}

Ref<EventManager> BaseEvent::Mgr() const {
  const Lock lock(mutex_);
  return manager_.lock();
}

Ref<EventManager> BaseEvent::UpdatingMgr() const {
  Ref<EventManager> manager = Mgr();
  return manager && manager->IsInUpdate() ? manager : nullptr;
}

std::string BaseEvent::ToString() const {
  return FormatText("{0}({1})", desc_, id_);
}

// ---- state ----

Text BaseEvent::ResultReason() const {
  const Lock lock(mutex_);
  return resultReason_;
}

void BaseEvent::SetReason(Text reason) {
  const Lock lock(mutex_);
  resultReason_ = std::move(reason);
}

bool BaseEvent::IsOver() const {
  if (State() != EventState::NotStart) return IsStoped();
  const auto manager = Mgr();
  const auto parent = Parent();
  return (manager && !manager->IsEventRegistered(*this)) || (parent && parent->IsOver());
}

int64_t BaseEvent::RunningTimeMS() const {
  return State() < EventState::Running ? 0 : CUtils::TickTimeMS() - startTickMS_;
}

int64_t BaseEvent::StopedPassTimeMS() const {
  return IsStoped() ? CUtils::TickTimeMS() - stopTickMS_ : -1;
}

void BaseEvent::Stop(bool success, Text resultReason, bool forceNextFrame) {
  const EventState target = success ? EventState::Successed : EventState::Failed;
  if (const auto manager = UpdatingMgr(); manager && !forceNextFrame) {
    const auto updating = manager->LockUpdating();
    return SetState(target, &resultReason);
  }
  const Lock lock(mutex_);
  if (IsBeforeStop() || IsStoped()) return;
  resultReason_ = std::move(resultReason);
  nextFrameState_ = target;
}

void BaseEvent::StopNow(bool success, Text resultReason) {
  const auto manager = Mgr();
  const auto updating = manager->LockUpdating();
  SetReason(resultReason);
  SetState(success ? EventState::Successed : EventState::Failed, &resultReason);
}

void BaseEvent::TryFixException(const std::exception_ptr& error) {
  exception_ = error;
  if (const auto manager = Mgr()) manager->LogException(error);
  Stop(false, MessageOf(error));
}

// Outcome and reason are decided together, so that another thread's request can't slip between them.
bool BaseEvent::BeginChange(EventState value, const Text* reason) {
  const Lock lock(mutex_);
  if (value == State() || IsStoped() || IsBeforeStop()) return false;
  nextState_ = value;
  if (reason) resultReason_ = *reason;
  return true;
}

void BaseEvent::SetState(EventState value, const Text* reason) {
  if (!BeginChange(value, reason)) return;
  const auto self = shared_from_this();  // a hook may dispose the manager that holds it
  if (IsStopedState(value)) {
    Guarded([&] { StopChildren(value); });
    Guarded([&] { OnBeforeStop(); });
    Guarded([&] { Mgr()->OnFixOutput(*this); });
    stopTickMS_ = CUtils::TickTimeMS();
  } else {
    startTickMS_ = CUtils::TickTimeMS();
  }
  state_ = value;
  Guarded([&] {
    DriveLinkedEvents(value);
    LogState(value);
  });
  if (IsStopedState(value)) {
    RunStopSteps(value);
  } else if (IsRunning()) {
    Guarded([&] { RunStartSteps(); });
  }
  nextState_ = EventState::None;
}

void BaseEvent::DriveLinkedEvents(EventState value) {
  std::unique_lock lock(mutex_);
  const std::vector<int32_t> links = linkedEvents_;
  lock.unlock();
  for (const int32_t id : links) {
    const auto linked = Mgr()->GetEvent(id);
    if (!linked) continue;
    linked->SetReason(ResultReason());
    if (!linked->IsOver() && !linked->IsBeforeStop()) linked->Output = Output;
    linked->SetState(value);
  }
}

void BaseEvent::LogState(EventState value) {
  if (!desc_ || exception_) return;
  Mgr()->Log(IsStoped() ? FormatText("{0} {1} {2}. Time:{3}ms", *this, value, ResultReason(), RunningTimeMS())
                        : FormatText("{0} {1} ", *this, value));
}

void BaseEvent::RunStartSteps() {
  const auto manager = Mgr();
  manager->OnFixArgument(*this);
  OnStart();
  OnEventStart(*this);
  manager->OnEventStart(*this);
}

// Each step is made whatever became of those before it: a parent that is not told would wait for ever.
void BaseEvent::RunStopSteps(EventState value) {
  const auto manager = Mgr();
  if (value == EventState::Failed) Output = ResultReason();
  Guarded([&] { StopChildren(value); });
  Guarded([&] { OnStop(); });
  Guarded([&] { OnEventStop(*this); });
  if (const auto parent = Parent(); parent && parent->IsRunning()) Guarded([&] { parent->OnChildStop(*this); });
  Guarded([&] { manager->OnEventStop(*this); });

  RemoveAllBindTriggers();
  queueActions_.Clear();
  OnTrigger.Clear();
  OnEventStart.Clear();
  OnEventStop.Clear();
}

// ---- the update ----

void BaseEvent::InternalUpdate(int32_t ms) {
  const Ref<EventManager> managerOfRoot = Parent() ? nullptr : Mgr();
  if (managerOfRoot) managerOfRoot->currentRootEvent_ = id_;
  ++frameIndex_;
  Guarded([&] {
    RunQueuedActions();
    if (managerOfRoot && State() == EventState::NotStart) SetState(EventState::Running);
    ApplyPendingStop();
    UpdateChildren(ms);
    if (IsRunning() && FrameIndex() == 1) OnFirstUpdate(ms);
    if (IsRunning()) InternalTrigger();
    if (IsRunning()) OnUpdate(ms);
    if (managerOfRoot && IsStoped() && !Parent()) UnRegisterMgr();  // the step itself may have given it a parent
  });
  if (managerOfRoot) managerOfRoot->currentRootEvent_ = 0;
}

void BaseEvent::RunQueuedActions() {
  if (queueActions_.Empty()) return;
  Guarded([&] { queueActions_(); });
  queueActions_.Clear();
}

void BaseEvent::ApplyPendingStop() {
  if (nextFrameState_ == EventState::None) return;
  InternalTrigger();
  std::unique_lock lock(mutex_);
  const EventState target = nextFrameState_.exchange(EventState::None);
  const Text reason = resultReason_;
  lock.unlock();
  if (target != EventState::None) SetState(target, &reason);
}

}  // namespace QuarnCore::GameEvent
