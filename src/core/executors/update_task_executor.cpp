/*
 * Both queues here hand work over by swapping: any thread appends to a list under the queue's
 * lock, and an update takes the whole list and runs it with the lock released. Plain callbacks let
 * their errors out of the update, while scheduler work goes through a guard that lets it start
 * once and logs what it throws. The executor joins the two queues, and its task factory feeds the
 * scheduler.
 */
#include "core/executors/update_task_executor.h"

namespace QuarnCore::Threading {

namespace {

template <class T>
AutoReleaseList<T> TakeBatch(std::mutex& lock, ArrayList<T>& waiting, AbstractCollectionPool& pool) {
  auto batch = pool.AllocList<T>();
  const std::lock_guard guard(lock);
  std::swap(*batch, waiting);
  return batch;
}

bool RunOnce(UpdateTaskScheduler::Work& work) {
  // The exchange lets one caller win when an update and an inline run meet on the same work. False
  // means started elsewhere, not finished.
  if (work.started.exchange(true)) return false;
  try {
    work.run();
  } catch (...) {
    TaskExt::LogError(std::current_exception());
  }
  return true;
}

}  // namespace

void UpdateActionTaskQueue::QueueTask(std::function<void()> action) {
  const std::lock_guard guard(lock_);  // so that the disposal either runs it or refuses it
  if (IsDisposed()) throw ObjectDisposedError("Cannot access a disposed object. Object name: '" + name_ + "'.");
  actionBlock.Add(std::move(action));
}

void UpdateActionTaskQueue::Update() {
  const auto batch = TakeBatch(lock_, actionBlock, collectionPool);
  for (const auto& action : *batch) action();
}

void UpdateActionTaskQueue::Disposing() {
  Update();
  collectionPool.Clear();
}

void UpdateTaskScheduler::QueueTask(Ref<Work> task) {
  const std::lock_guard guard(lock_);
  _tasks.Add(std::move(task));
}

bool UpdateTaskScheduler::TryDequeue(const Ref<Work>& task) {
  const std::lock_guard guard(lock_);
  return _tasks.Remove(task);
}

bool UpdateTaskScheduler::TryExecuteTaskInline(const Ref<Work>& task, bool taskWasPreviouslyQueued) {
  // Queued work must first be removed from the list. Once an update has swapped it into its batch,
  // the removal fails and nothing runs here.
  return (!taskWasPreviouslyQueued || TryDequeue(task)) && RunOnce(*task);
}

ArrayList<Ref<UpdateTaskScheduler::Work>> UpdateTaskScheduler::GetScheduledTasks() {
  const std::unique_lock guard(lock_, std::try_to_lock);
  if (!guard) throw NotSupportedError("The scheduler is busy");
  return _tasks;
}

void UpdateTaskScheduler::Update() {
  const auto batch = TakeBatch(lock_, _tasks, _collectionPool);
  for (const auto& task : *batch) RunOnce(*task);
}

UpdateTaskExecutor::UpdateTaskExecutor()
    : scheduler(New<UpdateTaskScheduler>(actions_.ObjectPool())),
      factory([owner = WeakRef<UpdateTaskScheduler>(scheduler)](std::function<void()> work) {
        if (const auto alive = owner.lock()) alive->QueueTask(New<UpdateTaskScheduler::Work>(std::move(work)));
      }) {}

void UpdateTaskExecutor::Update() {
  // A callback queued by a task still runs in this update, but a task queued by a callback waits
  // for the next.
  scheduler->Update();
  actions_.Update();
}

}  // namespace QuarnCore::Threading
