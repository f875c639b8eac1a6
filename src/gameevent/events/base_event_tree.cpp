/*
 * Links events into trees and chains and steps them. A child is tied to its parent, started by
 * TryStartChild once its dependencies are over and the parent's hook agrees, updated by
 * UpdateChildren and taken from the list after it has stopped. ContinueWith builds chains from the
 * same parts: a dependency holds the next event back, and a result link ties it to its container.
 * mutex_ guards the lists and the parent link, and is released before hooks or the manager are
 * called.
 */
#include <algorithm>

#include "gameevent/events/base_event.h"
#include "gameevent/managers/event_manager.h"

// An event among others: children, dependencies and continuations.
namespace QuarnCore::GameEvent {
namespace {

// Takes out the first match at most, so an id that was added twice stays once; an absent one
// changes nothing.
template <class T>
void RemoveFirst(std::vector<T>& list, const T& value) {
  if (const auto found = std::ranges::find(list, value); found != list.end()) list.erase(found);
}

}  // namespace

// ---- children ----

Ref<BaseEvent> BaseEvent::Parent() const {
  const Lock lock(mutex_);
  return parent_.lock();
}

Ref<BaseEvent> BaseEvent::RootEvent() {
  Ref<BaseEvent> root = shared_from_this();
  while (auto parent = root->Parent()) root = std::move(parent);
  return root;
}

Ref<BaseEvent> BaseEvent::ChildAt(size_t index) const {
  const Lock lock(mutex_);
  return index < children_.size() ? children_[index] : nullptr;
}

Ref<BaseEvent> BaseEvent::GetLastChild() const {
  const Lock lock(mutex_);
  return children_.empty() ? nullptr : children_.back();
}

int32_t BaseEvent::ChildCount() const {
  const Lock lock(mutex_);
  return static_cast<int32_t>(children_.size());
}

int32_t BaseEvent::GetChildCount(EventState mask) const {
  const Lock lock(mutex_);
  // Counts a child when its state adds no bit to the mask. With Running | Successed (6), a running
  // child gives 2 | 6 = 6 and counts, a failed one gives 8 | 6 = 14 and does not.
  const auto selected = [mask](const Ref<BaseEvent>& child) { return (child->State() | mask) == mask; };
  return static_cast<int32_t>(std::ranges::count_if(children_, selected));
}

void BaseEvent::AddChild(const Ref<BaseEvent>& e) {
  // A null child, or one offered to an ended parent, is dropped silently and stays unlinked.
  if (!e || IsOver()) return;
  // The list comes last: from then on the updating thread may step the child.
  {
    const Lock lock(e->mutex_);
    e->parent_ = weak_from_this();
  }
  if (const auto manager = Mgr(); manager && !e->Mgr()) manager->RegisterEvent(e);
  {
    const Lock lock(mutex_);
    children_.push_back(e);
  }
  if (const auto manager = UpdatingMgr()) {
    const auto updating = manager->LockUpdating();
    TryStartChild(*e);
  }
}

void BaseEvent::AddChild(const Events& events) {
  for (const Ref<BaseEvent>& e : events) AddChild(e);
}

void BaseEvent::UpdateChildren(int32_t ms) {
  // The list is read anew by index and no lock is held while a child runs, so children that a step
  // appends are still reached in this pass. Stopped ones leave only after the loop, or the indexes
  // would shift.
  for (size_t index = 0; const Ref<BaseEvent> child = ChildAt(index); ++index) {
    if (!child->Mgr()) Mgr()->RegisterEvent(child);
    TryStartChild(*child);
    child->InternalUpdate(ms);
  }
  for (const Ref<BaseEvent>& child : TakeStoppedChildren()) {
    // Once true it stays true: the failed child is gone from the list, so later checks of the
    // children cannot see it.
    removedFailedChild_ = removedFailedChild_ || !child->IsSuccessed();
    child->UnRegisterMgr();
  }
}

BaseEvent::Events BaseEvent::TakeStoppedChildren() {
  Events stopped;
  const Lock lock(mutex_);
  std::erase_if(children_, [&](const Ref<BaseEvent>& child) {
    if (!child->IsStoped()) return false;
    stopped.push_back(child);
    return true;
  });
  return stopped;
}

void BaseEvent::TryStartChild(BaseEvent& child) {
  if (!IsRunning() || child.State() != EventState::NotStart) return;
  Guarded([&] {
    // Dependencies are checked first because the hook may have effects: SequenceEvent records the
    // child there as its last running one.
    if (child.CheckHasDepend() && OnTryStartChild(child)) child.SetState(EventState::Running);
  });
}

void BaseEvent::StopChildren(EventState state) {
  for (size_t index = 0; const Ref<BaseEvent> child = ChildAt(index); ++index) {
    // Children that have not started keep their state; only running ones are stopped.
    if (!child->IsRunning()) continue;
    child->Stop(state == EventState::Successed, exception_ ? FormatText("event({0}) exception", id_) : ResultReason());
  }
}

void BaseEvent::UnRegisterMgr() {
  Events children;
  {
    const Lock lock(mutex_);
    // Swapped out under the lock so that the recursion runs without it. The whole subtree leaves
    // the manager before this event does.
    children.swap(children_);
    parent_.reset();
  }
  for (const Ref<BaseEvent>& child : children) child->UnRegisterMgr();
  // One that had ended before it was continued has left already.
  if (const auto manager = Mgr(); manager && manager->IsEventRegistered(*this))
    manager->UnRegisterEvent(shared_from_this());
}

// ---- dependencies and result links ----

void BaseEvent::AddDependEvent(int32_t eId) {
  const Lock lock(mutex_);
  dependEvents_.push_back(eId);
}

void BaseEvent::RemoveDependEvent(int32_t eId) {
  const Lock lock(mutex_);
  RemoveFirst(dependEvents_, eId);
}

void BaseEvent::AddResultLink(int32_t eId) {
  const Lock lock(mutex_);
  linkedEvents_.push_back(eId);
}

void BaseEvent::RemoveResultLink(int32_t eId) {
  const Lock lock(mutex_);
  RemoveFirst(linkedEvents_, eId);
}

// True when nothing is left to wait for.
bool BaseEvent::CheckHasDepend() {
  for (;;) {
    std::unique_lock lock(mutex_);
    if (dependEvents_.empty()) return true;
    // Looks at one id at a time and forgets those that are over or unknown to the manager. With
    // {7, 9}, 7 over and 9 running, 7 is removed and the answer is false; the next call begins at
    // 9.
    const int32_t id = dependEvents_.front();
    lock.unlock();
    if (const auto awaited = Mgr()->GetEvent(id); awaited && !awaited->IsOver()) return false;
    RemoveDependEvent(id);
  }
}

// ---- continuations ----

Ref<BaseEvent> BaseEvent::CreatePlain() {
  struct Plain final : BaseEvent {};
  return New<Plain>();
}

Ref<BaseEvent> BaseEvent::CreateActionEvent(std::function<void(BaseEvent&)> act) {
  Ref<BaseEvent> e = CreatePlain();
  e->OnEventStart.Subscribe([act = std::move(act)](BaseEvent& self) {
    act(self);
    self.Stop(true);
  });
  return e;
}

Ref<BaseEvent> BaseEvent::CreateContinuation(Action act, int32_t before) {
  Ref<BaseEvent> e = CreatePlain();
  e->OnEventStart.Subscribe([act = std::move(act), before](BaseEvent& self) {
    act();
    // Read after the action has run. Without a recorded outcome the continuation counts as
    // successful; a failure is passed on with the output's text as the reason.
    const auto outcome = self.Mgr()->OutcomeOf(before);
    const bool success = !outcome || outcome->IsSuccess;
    if (outcome) self.Output = outcome->Output;
    self.Stop(success, success || self.Output.IsNull() ? Text() : self.Output.ToString());
  });
  return e;
}

// What a continuation waits for: of a container its last child, until the container has ended and holds none.
Ref<BaseEvent> BaseEvent::LastToEnd() {
  Ref<BaseEvent> last = onlyContinue_ ? GetLastChild() : nullptr;
  return last ? std::move(last) : Ref<BaseEvent>(shared_from_this());
}

Ref<BaseEvent> BaseEvent::ContinueWith(Action act) {
  return ContinueWith(CreateContinuation(std::move(act), LastToEnd()->ID()));
}

Ref<BaseEvent> BaseEvent::ContinueWith(const Ref<BaseEvent>& e) {
  Ref<BaseEvent> container;
  Guarded([&] {
    const Ref<BaseEvent> last = LastToEnd();
    if (last.get() == this) {
      container = ContinueInNewContainer(e);
      return;
    }
    // The new event goes to the end of the chain and takes over the link to the container. If B
    // was last and D is added, D waits for B, B loses its link and D now carries it.
    e->AddDependEvent(last->ID());
    last->RemoveResultLink(id_);
    e->AddResultLink(id_);
    AddChild(e);
    container = shared_from_this();
  });
  return container;
}

Ref<BaseEvent> BaseEvent::ContinueInNewContainer(const Ref<BaseEvent>& e) {
  // Set before any AddChild below, which may try to start e at once.
  e->AddDependEvent(id_);
  Ref<BaseEvent> container = CreatePlain();
  container->onlyContinue_ = true;
  e->AddResultLink(container->ID());
  // An event without a parent moves into the container. One that has a parent stays there, so the
  // container is started on its own if this event is already running.
  if (!Parent()) {
    container->AddChild(shared_from_this());
  } else if (IsRunning()) {
    Mgr()->StartEvent(container);
  }
  if (!e->Parent()) container->AddChild(e);
  return container;
}

}  // namespace QuarnCore::GameEvent
