#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <mutex>

#include "core/disposable.h"
#include "core/event.h"
#include "core/pools/collection_pool.h"
#include "core/time/date_time.h"

namespace QuarnCore {

class TimeSpanTask;
// With the moment at which the fire was due, on the task's own clock.
using TimeSpanTickHandler = std::function<void(TimeSpanTask&, TimeSpan)>;

// A task that fires once after its delay, then every interval. It belongs to the thread that updates its queue. Unlike
// a TimeTaskMS, one that is disposed loses its exit callbacks.
class TimeSpanTask : public Disposable, public std::enable_shared_from_this<TimeSpanTask> {
 public:
  struct Fire {
    Ref<TimeSpanTask> task;
    TimeSpan time;
  };

  TimeSpanTask(TimeSpan interval, TimeSpan delay, int32_t repeat, bool missfire, TimeSpanTickHandler handler);

  TimeSpan IntervalTime;  // not above zero: no periodic firing
  TimeSpan DelayTime;     // not above zero: none
  int32_t RepeatCount;    // of the periodic fires; below 1: no limit
  bool MissFire;          // whether missed periods are caught up; else the next one counts from the late fire
  Ref<void> UserData;
  Event<TimeSpanTask&> OnExit;

  // Starts over, delay included. A finished task stays finished, and its clock runs on.
  void Reset();
  void Start() { mPassTime = {}, mRunning = true; }
  void Pause() { mRunning = false; }
  void Resume() { mRunning = true; }
  bool IsRunning() const { return mRunning; }
  bool IsExit() const { return mExit; }
  int32_t TickCount() const { return mTickCount; }

  virtual std::string ToString() const;
  // The longer interval first.
  virtual int32_t CompareTo(const TimeSpanTask& other) const;

  // The three steps of the queue: note the fires that come due, call the handler for one, run the exit callbacks.
  void Update(TimeSpan interval, ArrayList<Fire>& invoking);
  void TryInvoke(TimeSpan time);
  void DoExit();

 protected:
  void Disposing() override;

 private:
  bool TakePeriod(TimeSpan period, ArrayList<Fire>& invoking);

  Ref<TimeSpanTickHandler> mHandler;  // counted, as it may dispose its own task
  TimeSpan mTotalTime;
  TimeSpan mPassTime;
  TimeSpan mDelayTime;
  int32_t mRepeatTick = 0;
  int32_t mTickCount = 0;
  bool mRunning = false;
  bool mExit = false;
};

// Tasks in the order of falling intervals. Any thread may add one; the owner passes the elapsed time, and the handlers
// run on its thread, outside the lock. A task added by a handler is first advanced by the next update.
class TimeSpanTaskQueue {
 public:
  // The pool lends the working lists and outlives the queue.
  explicit TimeSpanTaskQueue(AbstractCollectionPool& pool = CollectionPool::Shared()) : mPool(pool) {}

  // Of the updates in which it had tasks.
  TimeSpan TotalTime() const;

  Ref<TimeSpanTask> AddTimeTask(TimeSpan interval, TimeSpan delay, int32_t repeat, bool missfire,
                                TimeSpanTickHandler handler);
  Ref<TimeSpanTask> AddTimeTask(TimeSpan interval, TimeSpan delay, bool missfire, TimeSpanTickHandler handler) {
    return AddTimeTask(interval, delay, 0, missfire, std::move(handler));
  }
  Ref<TimeSpanTask> AddTimeDelay(TimeSpan delay, bool missfire, TimeSpanTickHandler handler) {
    return AddTimeTask({}, delay, 0, missfire, std::move(handler));
  }
  Ref<TimeSpanTask> AddTimePeriodic(TimeSpan interval, bool missfire, TimeSpanTickHandler handler) {
    return AddTimeTask(interval, {}, 0, missfire, std::move(handler));
  }
  // Does not start it.
  void AddTimeTaskInternal(Ref<TimeSpanTask> task);

  // Makes the calls that came due, then runs the exit callbacks of the finished tasks. An error passes to the caller,
  // and what was still to be called is lost.
  void Update(TimeSpan interval);
  // Drops all tasks; nothing is called.
  void Dispose();

 private:
  mutable std::recursive_mutex lock_;
  std::list<Ref<TimeSpanTask>> mTimeTasks;
  std::atomic<int32_t> mTaskCount{0};
  AbstractCollectionPool& mPool;
  TimeSpan passTime;
};

}  // namespace QuarnCore
