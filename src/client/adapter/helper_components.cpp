/*
 * Runs callbacks at a later point of the engine's frame: after a wait in a coroutine, or from two
 * locked queues that OnUpdate empties. The queues are kept per engine, so what is enqueued doesn't
 * depend on which dispatcher runs it, or on whether one exists yet. The third component requires
 * the other two and looks them up on its own object when it is created.
 */
#include "client/adapter/helper_components.h"

#include <deque>
#include <mutex>

#include "engine/frame/per_engine.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Hollen3D {

QUARN_DESCRIBE(HollenDelayInvoke) {
  d.Class("QuarnCore.Hollen3D.HollenDelayInvoke", Base<Component>);
}

QUARN_DESCRIBE(HollenMainThreadDispatcher) {
  d.Class("QuarnCore.Hollen3D.HollenMainThreadDispatcher", Base<Component>);
}

QUARN_DESCRIBE(HollenTotalComponent) {
  d.Class("QuarnCore.Hollen3D.HollenTotalComponent", Base<Component>);
  QUARN_FIELD(DelayInvoke);
  QUARN_FIELD(MainThreadDispatcher);
}

namespace {

// First in, first out. The mutex is recursive because RunAll still holds it while an action runs,
// and that action may call Add on the same thread.
class LockedActions {
 public:
  void Add(std::function<void()> action) {
    const std::lock_guard guard(lock_);
    actions_.push_back(std::move(action));
  }
  void RunAll() {
    const std::lock_guard guard(lock_);
    while (!actions_.empty()) {
      // Taken out before the call: an action that throws is already gone and isn't run again, and
      // Add may change the deque meanwhile.
      const std::function<void()> action = std::move(actions_.front());
      actions_.pop_front();
      action();
    }
  }

 private:
  std::recursive_mutex lock_;
  std::deque<std::function<void()>> actions_;
};

struct DispatcherQueues {
  LockedActions _executionQueue;
  LockedActions _executionStateQueue;
};

struct CallBackSnap {
  std::function<void(const Any&)> CallBack;
  Any State;

  void operator()() const { CallBack(State); }
};

}  // namespace

// Both parameters are values, since the coroutine must still own them after the wait.
Engine::Routine HollenDelayInvoke::StartNew(float sec, std::function<void()> cb) {
  // Compared as double: 0.0001f widens to about 0.00009999999747, which is not above 0.0001, so it
  // waits for the end of the frame. Negative values and NaN do the same.
  const Engine::Wait wait = static_cast<double>(sec) > 0.0001 ? Engine::Wait::Seconds(sec) : Engine::Wait::EndOfFrame();
  co_await wait;
  cb();
}

void HollenMainThreadDispatcher::Enqueue(std::function<void()> action) {
  Engine::PerEngine<DispatcherQueues>()._executionQueue.Add(std::move(action));
}

void HollenMainThreadDispatcher::Enqueue(std::function<void(const Any&)> action, Any state) {
  Engine::PerEngine<DispatcherQueues>()._executionStateQueue.Add(CallBackSnap{std::move(action), std::move(state)});
}

void HollenMainThreadDispatcher::Enqueue(Engine::Routine routine) {
  // Goes through the plain queue, so StartRoutine is called from OnUpdate and not on the thread
  // that enqueues.
  Enqueue([self = Engine::RefTo(this), routine = std::move(routine)] { self->StartRoutine(routine); });
}

void HollenMainThreadDispatcher::OnUpdate() {
  DispatcherQueues& queues = Engine::PerEngine<DispatcherQueues>();
  // The order matters to nested work: a plain action can queue one with a state and have it run in
  // this call, but the reverse waits for another OnUpdate.
  queues._executionQueue.RunAll();
  queues._executionStateQueue.RunAll();
}

std::vector<const Type*> HollenTotalComponent::Requires() const {
  return {&TypeOf<HollenMainThreadDispatcher>(), &TypeOf<HollenDelayInvoke>()};
}

void HollenTotalComponent::OnCreate() {
  DelayInvoke = Owner()->Get<HollenDelayInvoke>();
  MainThreadDispatcher = Owner()->Get<HollenMainThreadDispatcher>();
}

}  // namespace QuarnCore::Hollen3D
