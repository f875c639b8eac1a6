/*
 * Passes jobs from the main thread to a worker and their results back. DoAction queues a job and
 * starts the worker and the delivery routine where they aren't running; the worker moves each
 * finished job to the second queue, which the routine empties frame by frame. The lock covers the
 * queues and the flag, while `undelivered_` belongs to the main thread and decides when the helper
 * goes.
 */
#include "resources/hotupdate/thread_helper.h"

#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace AssetMgr {

QUARN_DESCRIBE(ThreadHelper) {
  d.Class("AssetMgr.ThreadHelper", Base<Engine::Component>);
}

void ThreadAction::DoTarget() {
  try {
    if (target) target();
  } catch (...) {
    // An exception that left the thread's function would end the process.
    exception = std::current_exception();
  }
}

void ThreadAction::DoComplte() const {
  if (onComplete) onComplete(exception);
}

Ref<ThreadHelper> ThreadHelper::instance() {
  const Ref<ThreadHelper> live = SceneSingleton::instance();
  return live ? live : Engine::SceneObject::Create("ThreadHelper")->Add<ThreadHelper>();
}

void ThreadHelper::DoAction(Ref<ThreadAction> action) {
  Required(action.get());
  if (SceneSingleton::instance().get() != this) return instance()->DoAction(std::move(action));
  std::unique_lock guard(lock_);
  _waitQueue.push_back(std::move(action));
  // The worker clears the flag under the same lock in which it finds the queue empty, so no job is
  // left without a worker.
  const bool idle = !std::exchange(_isProcessing, true);
  guard.unlock();

  ++undelivered_;
  if (idle) _processThread = std::jthread([this] { ProcessThread(); });
  if (!delivery_) delivery_ = StartRoutine(DeliverCompletions());
}

void ThreadHelper::ProcessThread() {
  std::unique_lock guard(lock_);
  while (!_waitQueue.empty()) {
    Ref<ThreadAction> action = std::move(_waitQueue.front());
    _waitQueue.pop_front();
    guard.unlock();
    action->DoTarget();
    guard.lock();
    _completeQueue.push_back(std::move(action));  // so what it holds is let go on the main thread
  }
  _isProcessing = false;
}

Engine::Routine ThreadHelper::DeliverCompletions() {
  const Ref<ThreadHelper> self = Engine::RefTo(this);
  while (undelivered_ > 0) {
    co_await Engine::Wait::NextFrame();
    std::unique_lock guard(lock_);
    // Completions run without the lock, as one that calls DoAction would otherwise block on it.
    const Queue finished = std::exchange(_completeQueue, {});
    guard.unlock();
    for (const Ref<ThreadAction>& action : finished) {
      --undelivered_;
      Engine::Guarded([&] { action->DoComplte(); });
    }
  }
  CeaseToBeInstance();
  Engine::Destroy(Owner());
}

void ThreadHelper::OnDestroy() {
  CeaseToBeInstance();
  delivery_.Stop();
  std::unique_lock guard(lock_);
  // Emptied before the join, so that the worker stops after its current job.
  const Queue lost = std::exchange(_waitQueue, {});
  guard.unlock();
  if (_processThread.joinable()) _processThread.join();
  _completeQueue.clear();
}

}  // namespace AssetMgr
