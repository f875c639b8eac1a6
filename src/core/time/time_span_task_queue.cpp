/*
 * Moves timed tasks forward by the time the owner passes in and calls their handlers. One update
 * runs in a fixed order: under the lock, running tasks add the time and append their due fires to
 * a shared list, and finished ones are moved aside; after unlocking, the noted fires are called,
 * and last the finished tasks run their exit callbacks. A noted fire holds a reference to its
 * task, so the task lives until its call is made.
 */
#include "core/time/time_span_task_queue.h"

#include "core/collections/linked_list.h"
#include "core/errors.h"
#include "core/finally.h"
#include "core/text/text_arg.h"

namespace QuarnCore {

TimeSpanTask::TimeSpanTask(TimeSpan interval, TimeSpan delay, int32_t repeat, bool missfire,
                           TimeSpanTickHandler handler)
    : IntervalTime(interval), DelayTime(delay), RepeatCount(repeat), MissFire(missfire) {
  if (handler) mHandler = New<TimeSpanTickHandler>(std::move(handler));
  Reset();
}

void TimeSpanTask::Reset() {
  mRunning = IntervalTime > TimeSpan() || DelayTime > TimeSpan();
  // With neither time above zero nothing could fire, so the task is finished at once. `Start` does
  // not undo that: the queue's next update takes it out and runs its exit callbacks.
  if (!mRunning) {
    mExit = true;
    return;
  }
  mRepeatTick = mTickCount = 0;
  mPassTime = {};
  mDelayTime = DelayTime;
}

std::string TimeSpanTask::ToString() const {
  return FormatText("d-{0} i-{1} r-{2}", DelayTime.ToString(), IntervalTime.ToString(), RepeatCount);
}

int32_t TimeSpanTask::CompareTo(const TimeSpanTask& other) const {
  return (other.IntervalTime > IntervalTime) - (other.IntervalTime < IntervalTime);
}

// Notes a fire if that much time has gathered.
bool TimeSpanTask::TakePeriod(TimeSpan period, ArrayList<Fire>& invoking) {
  if (mPassTime < period) return false;
  mPassTime -= period;
  // With catching up on, an interval of 10 and one step of 35 from zero, the noted times are
  // 35-25=10, 35-15=20 and 35-5=30, and 5 stays gathered.
  invoking.Add({shared_from_this(), mTotalTime - mPassTime});
  return true;
}

void TimeSpanTask::Update(TimeSpan interval, ArrayList<Fire>& invoking) {
  if (mExit || !mRunning) return;
  mTotalTime += interval;
  mPassTime += interval;
  const bool periodic = IntervalTime > TimeSpan();
  if (mDelayTime > TimeSpan()) {
    if (!TakePeriod(mDelayTime, invoking)) return;
    mDelayTime = {};
    mExit = !periodic;
  }
  while (periodic && !mExit && TakePeriod(IntervalTime, invoking)) {
    // The delay's fire is not counted, so a delay with a repeat of 3 gives up to four calls.
    mExit = RepeatCount >= 1 && ++mRepeatTick >= RepeatCount;
    // In that step of 35, this drops the remaining 25, which ends the loop after one fire.
    if (!MissFire) mPassTime = {};
  }
}

void TimeSpanTask::TryInvoke(TimeSpan time) {
  // Counts the call even if the handler throws; inside the handler, `TickCount` still covers the
  // earlier calls alone.
  const Finally counted{[this] { ++mTickCount; }};
  if (const auto handler = mHandler) (*handler)(*this, time);
}

void TimeSpanTask::DoExit() {
  OnExit(*this);
  OnExit.Clear();
  mHandler = nullptr;
  UserData = nullptr;
}

void TimeSpanTask::Disposing() {
  mExit = true;
  OnExit.Clear();
  mHandler = nullptr;
}

TimeSpan TimeSpanTaskQueue::TotalTime() const {
  const std::lock_guard guard(lock_);
  return passTime;
}

Ref<TimeSpanTask> TimeSpanTaskQueue::AddTimeTask(TimeSpan interval, TimeSpan delay, int32_t repeat, bool missfire,
                                                 TimeSpanTickHandler handler) {
  auto task = New<TimeSpanTask>(interval, delay, repeat, missfire, std::move(handler));
  task->Start();  // before the owner's thread can see it
  AddTimeTaskInternal(task);
  return task;
}

void TimeSpanTaskQueue::AddTimeTaskInternal(Ref<TimeSpanTask> task) {
  RequireArgument(task, "task");
  const std::lock_guard guard(lock_);
  CollectionsExt::SortedInsert(mTimeTasks, std::move(task),
                               [](const auto& a, const auto& b) { return a->CompareTo(*b); });
  ++mTaskCount;
}

void TimeSpanTaskQueue::Update(TimeSpan interval) {
  if (mTaskCount < 1) return;
  const auto due = mPool.AllocList<TimeSpanTask::Fire>();
  std::list<Ref<TimeSpanTask>> finished;
  {
    const std::lock_guard guard(lock_);
    passTime += interval;
    for (auto next = mTimeTasks.begin(); next != mTimeTasks.end();) {
      // Stepped on first, as a spliced node belongs to the other list.
      const auto node = next++;
      (*node)->Update(interval, *due);
      if ((*node)->IsExit()) finished.splice(finished.end(), mTimeTasks, node);
    }
    mTaskCount = static_cast<int32_t>(mTimeTasks.size());
  }
  for (const auto& fire : *due) fire.task->TryInvoke(fire.time);
  for (const auto& task : finished) task->DoExit();
}

void TimeSpanTaskQueue::Dispose() {
  std::list<Ref<TimeSpanTask>> dropped;  // they end outside the lock
  const std::lock_guard guard(lock_);
  dropped.swap(mTimeTasks);
  mTaskCount = 0;
}

}  // namespace QuarnCore
