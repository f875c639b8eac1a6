#include "core/threading/task_completion_source_pool.h"

#include <algorithm>
#include <list>

#include "core/log/exception_ext.h"
#include "core/log/logger.h"

namespace QuarnCore::Threading {

namespace {

int32_t WholeMilliseconds(TimeSpan span) {
  return static_cast<int32_t>(std::clamp<int64_t>(span.Ticks() / TimeSpan::TicksPerMillisecond, INT32_MIN, INT32_MAX));
}

}  // namespace

// The tasks whose time-out is running, oldest first. Each takes itself out when it ends.
struct TaskCompletionSourcePool::Watched {
  std::mutex lock;
  std::list<Ref<TaskState>> tasks;
};

TaskCompletionSourcePool::TaskCompletionSourcePool(const std::string& name, AbstractCollectionPool& cpool)
    : log(Log::LoggerFactory::GetLogger(name)), mTimeTasks(cpool), watched_(New<Watched>()) {}

void TaskCompletionSourcePool::Watch(const Ref<TaskState>& task, const std::string& name, const Text& stack,
                                     TimeSpan timeoutMS, std::function<void()> timeout) {
  if (WholeMilliseconds(timeoutMS) < 1) return;
  const std::string warning = name + " : Async Task Timeout, Canceled!!!\n" + stack.value_or("");
  const auto fire = [log = log, task, warning, timeout = std::move(timeout)](TimeTaskMS&) {
    if (task->TryCancel()) log->Warn(warning);
    timeout();
  };
  const Ref<TimeTaskMS> timer = CreateTimeout(timeoutMS, fire, task);

  std::unique_lock guard(watched_->lock);
  const auto place = watched_->tasks.insert(watched_->tasks.end(), task);
  guard.unlock();
  task->OnComplete([watched = watched_, place, timer] {
    // Disposing waits for a handler under way, which whoever ends the task must not have to.
    RunOnPoolAfter(0, [timer] { timer->Dispose(); });
    std::lock_guard erasing(watched->lock);
    watched->tasks.erase(place);
  });
  if (IsDisposed()) task->TryCancel();
}

Ref<TimeTaskMS> TaskCompletionSourcePool::CreateTimeout(TimeSpan delayMS, TickHandler handler, Ref<void> state) {
  return mTimeTasks.AddTimeTask(0, WholeMilliseconds(delayMS), 0, std::move(handler), std::move(state));
}

Ref<TimeTaskMS> TaskCompletionSourcePool::CreateTimer(TimeSpan intervalMS, TickHandler handler, Ref<void> state) {
  return mTimeTasks.AddTimeTask(WholeMilliseconds(intervalMS), 0, 0, std::move(handler), std::move(state));
}

void TaskCompletionSourcePool::Update() {
  if (!mLastUpdateTime) mLastUpdateTime.emplace();
  mTimeTasks.Update(mLastUpdateTime->Next());
}

void TaskCompletionSourcePool::Disposing() {
  mTimeTasks.CleanInvoke();
  mTimeTasks.Dispose();
  std::unique_lock guard(watched_->lock);
  const std::list<Ref<TaskState>> running = watched_->tasks;
  guard.unlock();
  for (const Ref<TaskState>& task : running) task->TryCancel();
}

// The next tick is asked for when one has ended, so two updates never overlap.
struct TimerTaskCompletionSourcePool::Timer {
  static void Tick(const Ref<Timer>& timer) {
    std::lock_guard guard(timer->lock);
    if (!timer->pool) return;
    ExceptionExt::Logger().Guarded([&] { timer->pool->OnTick(); });
    if (timer->intervalMS > 0) RunOnPoolAfter(timer->intervalMS, [timer] { Tick(timer); });
  }
  void Stop() {
    std::lock_guard guard(lock);
    pool = nullptr;
  }

  std::recursive_mutex lock;
  TimerTaskCompletionSourcePool* pool = nullptr;
  int32_t intervalMS = 0;
};

TimerTaskCompletionSourcePool::TimerTaskCompletionSourcePool(const std::string& name, AbstractCollectionPool& cpool,
                                                             int32_t intervalMS)
    : TaskCompletionSourcePool(name, cpool), mTimer(New<Timer>()) {
  mTimer->pool = this;
  mTimer->intervalMS = intervalMS;
  RunOnPoolAfter(0, [timer = mTimer] { Timer::Tick(timer); });
}

TimerTaskCompletionSourcePool::~TimerTaskCompletionSourcePool() {
  mTimer->Stop();
}

void TimerTaskCompletionSourcePool::Disposing() {
  mTimer->Stop();
  TaskCompletionSourcePool::Disposing();
}

}  // namespace QuarnCore::Threading
