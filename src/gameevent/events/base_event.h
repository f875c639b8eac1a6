#pragma once

#include <array>
#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <vector>

#include "core/event.h"
#include "data/union_value/union_value.h"
#include "gameevent/events/event_state.h"

namespace QuarnCore {
class TypeAllocRecorder;
}

namespace QuarnCore::GameEvent {

class BaseEvent;
class EventManager;
struct EventMessage;

using TriggerHandler = std::function<UnionValue(BaseEvent& trigger, const UnionValue& v)>;

// A piece of work with a lifetime: it starts, runs, and ends once, succeeded or failed. Events are made with `New` and
// form trees under a manager. An error of a hook, handler or action fails the event instead of escaping.
//
// `Stop`, `Trigger` and the start of an added child act at once inside the manager's `Update`, on its thread; from
// anywhere else they wait for the event's next update. The operations may be called from any thread unless they say
// otherwise; the public fields and the hooks belong to the updating one.
class BaseEvent : public Object, public std::enable_shared_from_this<BaseEvent> {
 public:
  using Events = std::vector<Ref<BaseEvent>>;
  using Action = std::function<void()>;

  BaseEvent(const BaseEvent&) = delete;
  BaseEvent& operator=(const BaseEvent&) = delete;
  ~BaseEvent() override;

  // All three are cleared when the event has stopped.
  Event<BaseEvent&> OnEventStart;
  Event<BaseEvent&> OnEventStop;
  AskEvent<UnionValue, BaseEvent&, UnionValue> OnTrigger;

  UnionValue Arg;     // spread over the declared argument fields at the start
  UnionValue Output;  // the last trigger value; at the stop the declared output fields, or the reason of a failure
  UnionValue UserTag;

  // Unique in the process, and never 0.
  int32_t ID() const { return id_; }
  // An event with a description logs its changes of state.
  const Text& Desc() const { return desc_; }
  // None until the event is registered.
  Ref<EventManager> Mgr() const;
  std::string ToString() const;

  // ---- State ----

  EventState State() const { return state_; }
  // Where a change that is under way leads.
  EventState NextState() const { return nextState_; }
  bool IsRunning() const { return State() == EventState::Running; }
  bool IsStoped() const { return IsStopedState(State()); }
  bool IsBeforeStop() const { return IsStopedState(NextState()); }
  bool IsSuccessed() const { return State() == EventState::Successed; }
  // Whether it has stopped, or its parent has before it could start: either way it will never run.
  bool IsOver() const;
  Text ResultReason() const;
  // The updates so far, also those before the start.
  int64_t FrameIndex() const { return frameIndex_; }
  // 0 before the start; it keeps growing after the stop.
  int64_t RunningTimeMS() const;
  // -1 before the stop.
  int64_t StopedPassTimeMS() const;

  // Running children end with the same outcome. A later request replaces one that still waits.
  void Stop(bool success, Text resultReason = std::nullopt, bool forceNextFrame = false);
  // At once, under the manager's update lock.
  void StopNow(bool success, Text resultReason = std::nullopt);

  // ---- The tree ----

  Ref<BaseEvent> Parent() const;
  Ref<BaseEvent> RootEvent();
  // Nothing for none, or when this event is over.
  void AddChild(const Ref<BaseEvent>& e);
  void AddChild(const Events& events);
  // Stopped children count until they are removed, which happens in each update.
  int32_t ChildCount() const;
  // Of those in one of the states of the mask.
  int32_t GetChildCount(EventState mask) const;
  int32_t SuccessChildCount() const { return GetChildCount(EventState::Successed); }
  bool IsChildrenStoped() const { return GetChildCount(EventState::NotStart | EventState::Running) == 0; }
  bool IsChildrenSuccess() const { return SuccessChildCount() == ChildCount(); }
  Ref<BaseEvent> GetLastChild() const;
  // A child that is no T comes as none.
  template <class T = BaseEvent, class F>
  void ForeachChild(F act) const {
    for (size_t index = 0; const Ref<BaseEvent> child = ChildAt(index); ++index) act(As<T>(child));
  }

  // ---- Order among events ----

  // As a child, this event starts only when that one has ended, in whichever way, or is unknown to the manager.
  void AddDependEvent(int32_t eId);
  void RemoveDependEvent(int32_t eId);
  // That event takes over every state that this one enters, with its reason and its output.
  void AddResultLink(int32_t eId);
  void RemoveResultLink(int32_t eId);

  // `e` starts when this event has ended. Gives a container that ends like its last continuation, and may be continued
  // itself; none after an error. The container of a running child is started; that of any other event is the caller's
  // to start. On the updating thread.
  Ref<BaseEvent> ContinueWith(const Ref<BaseEvent>& e);
  // Continues with an event that calls `act`, with this event if it takes one, and ends as this one did; after a
  // container, as its last child did.
  template <class T = BaseEvent, std::invocable<Ref<T>> F>
  Ref<BaseEvent> ContinueWith(F act) {
    return ContinueWith(Action([act, self = As<T>(shared_from_this())] { act(self); }));
  }
  Ref<BaseEvent> ContinueWith(Action act);
  // An event that calls `act` when it starts, and succeeds.
  static Ref<BaseEvent> CreateActionEvent(std::function<void(BaseEvent&)> act);
  // An event that calls `act` when it starts, and ends as the event of that ID did, with its output. It succeeds when
  // the manager has never known that one.
  static Ref<BaseEvent> CreateContinuation(Action act, int32_t before);
  // For the beginning of the next update. What is queued while the actions run is dropped.
  void QueueAction(Action act) { queueActions_.Subscribe(std::move(act)); }

  // ---- Triggers ----
  //
  // No argument raises Null, one raises itself, and several an array.

  template <class... A>
  void Trigger(const A&... args) {
    RaiseOrQueue(TriggerValue({UnionValue(args)...}));
  }
  template <class... A>
  void TriggerNextFrame(const A&... args) {
    QueueTrigger(TriggerValue({UnionValue(args)...}));
  }
  // At once, under the manager's update lock. Gives the last handler's answer.
  template <class... A>
  UnionValue TriggerNow(const A&... args) {
    return RaiseLocked(TriggerValue({UnionValue(args)...}));
  }
  bool IsNextInvokeTrigger() const;

  // Listens to another event until one of the two stops; twice to the same one is a DuplicateKeyError. On the updating
  // thread.
  void BindTrigger(BaseEvent& trigger, TriggerHandler handler);
  void RemoveBindTrigger(const BaseEvent& trigger) { bindings_.erase(trigger.ID()); }

  // ---- Statistics and reuse ----

  // An event counts as a BaseEvent until it is first registered, and from then on under its own class.
  static const TypeAllocRecorder& AllocRecorder();
  // Every event in existence. For diagnostics, while no other thread makes events.
  static std::vector<WeakRef<BaseEvent>> STotalEvents();
  // An event that can be reused leaves its manager and gets a new ID.
  bool PushToObjectPool();

  QUARN_DESCRIBED(BaseEvent);

 protected:
  BaseEvent();

  virtual void InternalUpdate(int32_t ms);
  virtual bool OnTryStartChild(BaseEvent&) { return true; }
  virtual void OnUpdate(int32_t /*ms*/) {}
  // Only when the event runs in the very first update that it gets.
  virtual void OnFirstUpdate(int32_t /*ms*/) {}
  virtual void OnStart() {}
  virtual void OnBeforeStop() {}
  virtual void OnChildStop(BaseEvent&) {}
  // On the sender's thread, without the update lock.
  virtual void OnReceiveMessage(const Ref<EventMessage>&) {}
  virtual void OnStop() {}
  virtual void OnTriggered(const UnionValue& /*eventValue*/) {}
  virtual bool IsCachable() { return false; }

  void SetDesc(Text desc) { desc_ = std::move(desc); }
  // Logs the error, and fails the event with its message.
  void TryFixException(const std::exception_ptr& error);
  template <class F>
  void Guarded(F step) {
    try {
      step();
    } catch (const std::exception&) {
      TryFixException(std::current_exception());
    }
  }
  void RemoveAllBindTriggers() { bindings_.clear(); }
  // Whether one of the children that have left the list had failed.
  bool HasRemovedFailedChild() const { return removedFailedChild_; }

 private:
  friend class EventManager;
  using Lock = std::lock_guard<std::mutex>;

  static Ref<BaseEvent> CreatePlain();
  static UnionValue TriggerValue(std::initializer_list<UnionValue> args);

  void TakeNewID();
  void JoinManager(const WeakRef<EventManager>& manager);
  // The manager, when the caller is inside its update.
  Ref<EventManager> UpdatingMgr() const;
  void SetReason(Text reason);

  void SetState(EventState value, const Text* reason = nullptr);
  bool BeginChange(EventState value, const Text* reason);
  void DriveLinkedEvents(EventState value);
  void LogState(EventState value);
  void RunStartSteps();
  void RunStopSteps(EventState value);
  void RunQueuedActions();
  void ApplyPendingStop();

  Ref<BaseEvent> ChildAt(size_t index) const;
  void UpdateChildren(int32_t ms);
  Events TakeStoppedChildren();
  void TryStartChild(BaseEvent& child);
  bool CheckHasDepend();
  void StopChildren(EventState state);
  void UnRegisterMgr();
  Ref<BaseEvent> LastToEnd();
  Ref<BaseEvent> ContinueInNewContainer(const Ref<BaseEvent>& e);

  void RaiseOrQueue(const UnionValue& value);
  void QueueTrigger(const UnionValue& value);
  UnionValue RaiseLocked(const UnionValue& value);
  UnionValue InvokeTrigger(const UnionValue& value);
  void InternalTrigger();

  int32_t id_ = 0;
  std::atomic<EventState> state_{EventState::NotStart}, nextState_{EventState::None};
  std::atomic<EventState> nextFrameState_{EventState::None};
  std::atomic<int64_t> frameIndex_{0}, startTickMS_{0}, stopTickMS_{0};
  Event<> queueActions_;

  // Of the updating thread.
  Text desc_;
  std::map<int32_t, std::array<Subscription, 2>> bindings_;  // by the watched event's ID, to its triggers and its stop
  std::exception_ptr exception_;
  bool onlyContinue_ = false;
  bool removedFailedChild_ = false;

  // Guards what follows. Nothing is called under it, so hooks may do anything, and managers on different threads can't
  // lock each other out through their events.
  mutable std::mutex mutex_;
  WeakRef<EventManager> manager_;
  WeakRef<BaseEvent> parent_;
  const Type* countedAs_;
  Text resultReason_;
  Events children_;
  std::vector<UnionValue> nextTriggers_;
  std::vector<int32_t> dependEvents_, linkedEvents_;
};

}  // namespace QuarnCore::GameEvent
