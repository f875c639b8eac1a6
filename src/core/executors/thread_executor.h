#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "core/values.h"

namespace QuarnCore::Concurrent {

// The handle of a callback that was given to an executor.
class Future {
 public:
  virtual ~Future() = default;
  // From 1, in the order they were given.
  virtual int64_t ID() const = 0;
  // Keeps it from starting again; a run under way goes on. Always true.
  virtual bool Cancel() = 0;
  virtual bool IsCancelled() const = 0;
};

// Times are milliseconds. A first delay of -1 never ends, a period below 1 is none, and anything below -1 is an
// ArgumentOutOfRangeError.
class Executor {
 public:
  using Action = std::function<void()>;

  virtual ~Executor() = default;
  virtual Ref<Future> Execute(Action command) = 0;
  virtual Ref<Future> Schedule(Action r, int32_t delay) = 0;
  // Runs that take longer than the period may overlap.
  virtual Ref<Future> ScheduleAtFixedRate(Action r, int32_t initial, int32_t period) = 0;
};

// Threads of its own that take callbacks from one queue, in order. The error of a callback is logged. Any thread may
// use it. Destroying it stops the workers without waiting for them.
class ThreadExecutor : public Executor {
 public:
  explicit ThreadExecutor(int32_t processorCount);
  ~ThreadExecutor() override;

  Ref<Future> Execute(Action command) override;
  Ref<Future> Schedule(Action r, int32_t delay) override { return ScheduleAtFixedRate(std::move(r), delay, -1); }
  Ref<Future> ScheduleAtFixedRate(Action r, int32_t initial, int32_t period) override;

  // Cancels what is queued, comes due later or is given later, and waits for the runs under way. From one of its own
  // workers that is an InvalidOperationError.
  void Shutdown();

 private:
  class WorkTask;
  class ScheduledWorkTask;
  class WorkQueue;

  void Abandon();

  const Ref<WorkQueue> workQueue;  // shared with the workers, which may outlive this
  std::mutex joining_;
  std::vector<std::thread> processors;
};

// Its callbacks run one at a time.
class SingleThreadExecutor : public ThreadExecutor {
 public:
  SingleThreadExecutor() : ThreadExecutor(1) {}
};

}  // namespace QuarnCore::Concurrent
