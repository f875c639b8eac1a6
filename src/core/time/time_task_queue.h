#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>

#include "core/collections/array_list.h"
#include "core/disposable.h"
#include "core/event.h"
#include "core/function_ref.h"
#include "core/pools/collection_pool.h"
#include "core/time/elapsed_clock.h"
#include "core/values.h"

namespace QuarnCore {

class TimeTaskMS;
using TickHandler = std::function<void(TimeTaskMS&)>;
// Makes the call that it is given, and may keep its error to that one.
using CallGuard = FunctionRef<void(FunctionRef<void()> call)>;

// A delayed, periodic or repeat-limited task: it fires once after its delay, then every interval, `RepeatCount` times
// or without end. It belongs to the thread that updates its queue.
//
// Only `Dispose` may come from any thread. It waits for a handler call under way, except within that call; once it has
// returned, no further call starts. So do not dispose a task while holding a lock that its handler takes.
class TimeTaskMS : public Disposable {
 public:
  TimeTaskMS(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler);

  int32_t IntervalTimeMS;  // below 1: no periodic firing
  int32_t DelayTimeMS;     // below 1: none
  int32_t RepeatCount;     // below 1: no limit
  Ref<void> UserData;
  Event<TimeTaskMS&> OnExit;

  // Starts over, delay included, and drops the calls that are still to be made. A finished task stays finished.
  void Reset();
  void Start() { mPassTimeMS = 0, mRunning = true; }
  // What came due before is called once it goes on, also when that was the last time.
  void Pause() { mRunning = false; }
  void Resume() { mRunning = true; }

  bool IsRunning() const { return mRunning; }
  // Finished: the queue drops it at its next update, or when its last calls have been made.
  bool IsExit() const { return mExit.load(std::memory_order_relaxed); }
  int32_t TickCount() const { return mTickCount; }
  // Whether a fire came due whose handler call is still to be made.
  bool IsInvoking() const { return mInvokingCount > 0; }

  // The three steps of the queue: count the fires that come due, make their handler calls, run the exit callbacks.
  void Update(int32_t intervalMS);
  void TryInvoke(CallGuard guard);
  void DoExit();

 protected:
  void Disposing() override;

 private:
  friend class TimeTaskQueue;

  bool IsHeldBack() const { return IsInvoking() && !mRunning && !IsDisposed(); }
  void CallHandler();
  void ReleaseHandler();

  std::recursive_mutex lock_;  // held while the handler runs
  TickHandler mHandler;
  int calling_ = 0;
  bool released_ = false;

  std::atomic<bool> mExit{false};
  bool mRunning = false;
  bool queued_ = false;
  int64_t mPassTimeMS = 0;
  int64_t mInvokingCount = 0;
  int32_t mDelayTimer = 0;
  int32_t mRepeatTick = 0;
  int32_t mTickCount = 0;
};

// Timed tasks in the order they were added. Any thread may add one; the owner passes the elapsed milliseconds, and the
// handlers run on its thread, outside the queue's lock. A task added by a handler is first advanced by the next update.
class TimeTaskQueue {
 public:
  // The pool lends the working lists and outlives the queue.
  explicit TimeTaskQueue(AbstractCollectionPool& pool) : mPool(pool) {}
  TimeTaskQueue(const TimeTaskQueue&) = delete;
  TimeTaskQueue& operator=(const TimeTaskQueue&) = delete;

  Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler,
                              Ref<void> userData = nullptr);
  Ref<TimeTaskMS> AddTimeDelayMS(int32_t delayMS, TickHandler handler);
  Ref<TimeTaskMS> AddTimePeriodicMS(int32_t intervalMS, TickHandler handler);

  // Makes all calls that came due, task by task, then runs the exit callbacks of the finished tasks; each through the
  // guard. An error that this lets out passes to the caller; what has not been called yet is called by the next update.
  void Update(int32_t intervalMS, CallGuard guard);
  void Update(int32_t intervalMS) { Update(intervalMS, &Unguarded); }
  // Makes the calls an error has left over, then drops all tasks without their exit callbacks.
  void CleanInvoke();
  // Drops all tasks; nothing is called.
  void Dispose();

 private:
  using Tasks = ArrayList<Ref<TimeTaskMS>>;

  static void Unguarded(FunctionRef<void()> call) { call(); }
  bool Remove(TimeTaskMS& task);
  void DropAll(std::unique_lock<std::recursive_mutex> guard);

  std::recursive_mutex lock_;
  Tasks mTimeTasks;  // removed tasks leave it at the next update
  std::atomic<int32_t> mTaskCount{0};
  AbstractCollectionPool& mPool;
};

// Measures the elapsed time itself.
class SystemTimeTaskQueue : public TimeTaskQueue {
 public:
  using TimeTaskQueue::TimeTaskQueue;
  using TimeTaskQueue::Update;

  void Update() { Update(clock_.Next()); }

 private:
  ElapsedClock clock_;
};

}  // namespace QuarnCore
