/*
 * Counts the fires that come due under the queue's lock, then makes the handler calls and finally
 * the exit callbacks outside it. Owed calls live in the task as a number, so those left over by an
 * error or a pause are found again by a later update. A task's own lock orders its handler calls
 * against a disposal from another thread, while `queued_` tells whether the task still belongs to
 * the queue.
 */
#include "core/time/time_task_queue.h"

#include <algorithm>
#include <memory_resource>
#include <utility>

#include "core/finally.h"

namespace QuarnCore {
namespace {

// Tasks come and go all the time, so their memory is kept. Never destroyed: a task may outlive everything.
std::pmr::memory_resource& TaskMemory() {
  static auto& memory = *new std::pmr::synchronized_pool_resource;
  return memory;
}

}  // namespace

TimeTaskMS::TimeTaskMS(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler)
    : IntervalTimeMS(intervalMS), DelayTimeMS(delayMS), RepeatCount(repeat), mHandler(std::move(handler)) {
  AsSynchronizedDisposing();
  Reset();
}

void TimeTaskMS::Reset() {
  mInvokingCount = 0;
  if (IntervalTimeMS > 0 || DelayTimeMS > 0) {
    Start();
    mDelayTimer = DelayTimeMS;
    mRepeatTick = 0;
    mTickCount = 0;
  } else {
    mRunning = false;
    mExit = true;
  }
}

void TimeTaskMS::Update(int32_t intervalMS) {
  if (IsExit() || !mRunning) return;
  mPassTimeMS += intervalMS;
  if (mDelayTimer >= 1) {
    if (mPassTimeMS < mDelayTimer) return;
    // Time beyond the delay counts toward the interval: with a delay of 100, an interval of 30 and
    // a step of 170, 70 is left, which gives two more fires and leaves 10.
    mPassTimeMS -= std::exchange(mDelayTimer, 0);
    ++mInvokingCount;
    if (IntervalTimeMS < 1) mExit = true;
  }
  if (IntervalTimeMS < 1 || mPassTimeMS < IntervalTimeMS) return;

  int64_t fires = mPassTimeMS / IntervalTimeMS;
  if (RepeatCount >= 1) {
    // The floor of 1 matters if `RepeatCount` is lowered below the fires already counted: one more
    // fire then finishes the task, where a negative number would take owed calls away.
    fires = std::min<int64_t>(fires, std::max(RepeatCount - mRepeatTick, 1));
    mRepeatTick += static_cast<int32_t>(fires);
    if (mRepeatTick >= RepeatCount) mExit = true;
  }
  mPassTimeMS -= fires * IntervalTimeMS;
  mInvokingCount += fires;
}

void TimeTaskMS::TryInvoke(CallGuard guard) {
  while (IsInvoking() && !IsHeldBack()) {
    // Lowered before the call: a call that throws is not made again, and a handler that calls
    // `Reset` leaves 0, not -1.
    --mInvokingCount;
    guard([this] { CallHandler(); });
    ++mTickCount;
  }
}

void TimeTaskMS::CallHandler() {
  TickHandler released;  // what a handler holds goes after the lock
  std::lock_guard guard(lock_);
  if (IsDisposed() || released_ || !mHandler) return;
  ++calling_;
  const Finally done{[&] {
    if (--calling_ == 0 && released_) released.swap(mHandler);
  }};
  mHandler(*this);
}

// A handler that ends its own task goes only after it has returned.
void TimeTaskMS::ReleaseHandler() {
  TickHandler released;
  std::lock_guard guard(lock_);
  released_ = true;
  // Other threads wait at the lock while the handler runs, so a count above 0 means that this call
  // comes from within it; `CallHandler` then does the release.
  if (calling_ == 0) released.swap(mHandler);
}

void TimeTaskMS::DoExit() {
  const Finally done{[this] {
    OnExit.Clear();
    ReleaseHandler();
    UserData.reset();
  }};
  OnExit(*this);
}

void TimeTaskMS::Disposing() {
  ReleaseHandler();
  // Leaves `OnExit` alone, so a task still queued gets its exit callbacks from the next update.
  mExit = true;
}

Ref<TimeTaskMS> TimeTaskQueue::AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler,
                                           Ref<void> userData) {
  auto task = std::allocate_shared<TimeTaskMS>(std::pmr::polymorphic_allocator<TimeTaskMS>(&TaskMemory()), intervalMS,
                                               delayMS, repeat, std::move(handler));
  task->UserData = std::move(userData);
  task->Start();
  task->queued_ = true;
  std::lock_guard guard(lock_);
  mTimeTasks.Add(task);
  ++mTaskCount;
  return task;
}

Ref<TimeTaskMS> TimeTaskQueue::AddTimeDelayMS(int32_t delayMS, TickHandler handler) {
  return AddTimeTask(0, delayMS, 0, std::move(handler));
}

Ref<TimeTaskMS> TimeTaskQueue::AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) {
  return AddTimeTask(intervalMS, 0, 0, std::move(handler));
}

void TimeTaskQueue::Update(int32_t intervalMS, CallGuard guard) {
  if (mTaskCount.load(std::memory_order_relaxed) < 1) return;
  const auto calls = mPool.AllocList<Ref<TimeTaskMS>>();
  const auto exits = mPool.AllocList<Ref<TimeTaskMS>>();
  {
    std::lock_guard guard(lock_);
    // Closes the gaps in place: from A, a removed B and C, C moves to index 1 and the tail from 2
    // is cut. The working lists take their copies before the move empties `task`.
    Ref<TimeTaskMS>* kept = mTimeTasks.begin();
    for (Ref<TimeTaskMS>& task : mTimeTasks) {
      if (!task->queued_) continue;
      task->Update(intervalMS);
      if (task->IsInvoking()) calls->Add(task);
      if (task->IsExit()) exits->Add(task);
      if (kept != &task) *kept = std::move(task);
      ++kept;
    }
    const auto count = static_cast<int32_t>(kept - mTimeTasks.begin());
    mTimeTasks.RemoveRange(count, mTimeTasks.Count() - count);
  }
  for (const Ref<TimeTaskMS>& task : *calls) {
    if (task->queued_) task->TryInvoke(guard);
  }
  // A task leaves the queue just before its own exit callbacks, so that an error before them loses no task.
  for (const Ref<TimeTaskMS>& task : *exits) {
    // A paused task with calls still owed stays queued for a later update. `Remove` succeeds once,
    // so the exit callbacks do not run twice when a handler updates the queue itself.
    if (!task->IsHeldBack() && Remove(*task)) guard([&] { task->DoExit(); });
  }
}

bool TimeTaskQueue::Remove(TimeTaskMS& task) {
  std::lock_guard guard(lock_);
  if (!task.queued_) return false;
  task.queued_ = false;
  --mTaskCount;
  return true;
}

void TimeTaskQueue::CleanInvoke() {
  std::unique_lock guard(lock_);
  // A copy, as a handler may add tasks and so change the list being walked.
  const auto calls = mPool.AllocList<Ref<TimeTaskMS>>(mTimeTasks);
  for (const Ref<TimeTaskMS>& task : *calls) {
    if (task->queued_) task->TryInvoke(&Unguarded);
  }
  DropAll(std::move(guard));
}

void TimeTaskQueue::Dispose() {
  DropAll(std::unique_lock(lock_));
}

void TimeTaskQueue::DropAll(std::unique_lock<std::recursive_mutex> guard) {
  const Tasks dropped = std::exchange(mTimeTasks, {});
  mTaskCount = 0;
  // An update whose handler dropped the queue sees this flag and skips the tasks left on its
  // working lists.
  for (const Ref<TimeTaskMS>& task : dropped) task->queued_ = false;
  guard.unlock();
  // Handlers often hold what holds their task.
  for (const Ref<TimeTaskMS>& task : dropped) {
    task->OnExit.Clear();
    task->ReleaseHandler();
  }
}

}  // namespace QuarnCore
