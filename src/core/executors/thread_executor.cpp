#include "core/executors/thread_executor.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>

#include "core/log/logger.h"
#include "core/threading/task.h"

namespace QuarnCore::Concurrent {

class ThreadExecutor::WorkTask : public Future {
 public:
  WorkTask(int64_t id, Action action) : id(id), action(std::move(action)) {}

  int64_t ID() const override { return id; }
  bool Cancel() override { return is_cancel = true; }
  bool IsCancelled() const override { return is_cancel; }
  void Run() const {
    if (!is_cancel) action();
  }

 private:
  const int64_t id;
  const Action action;
  std::atomic<bool> is_cancel{false};
};

class ThreadExecutor::WorkQueue {
 public:
  static inline thread_local const WorkQueue* served_here = nullptr;
  const Ref<Log::Logger> log = Log::LoggerFactory::GetLogger("ThreadExecutor");

  int64_t NextID() { return ++idgen; }
  bool IsShutdown() const { return shutdown; }

  void internal_queue_task(const Ref<WorkTask>& task) {
    const std::lock_guard guard(lock_);
    if (shutdown) {
      task->Cancel();
    } else {
      tasks_.push_back(task);
      ready_.notify_one();
    }
  }

  void internal_run() {
    served_here = this;
    try {
      while (const Ref<WorkTask> task = Take()) log->Guarded([&] { task->Run(); });
    } catch (...) {
      LogLastWords(std::current_exception());
    }
  }

  void Stop() {
    std::deque<Ref<WorkTask>> dropped;  // they end outside the lock
    const std::lock_guard guard(lock_);
    shutdown = true;
    dropped.swap(tasks_);
    for (const auto& task : dropped) task->Cancel();
    ready_.notify_all();
  }

 private:
  // None after the shutdown.
  Ref<WorkTask> Take() {
    std::unique_lock guard(lock_);
    ready_.wait(guard, [this] { return shutdown || !tasks_.empty(); });
    if (shutdown) return nullptr;
    Ref<WorkTask> task = std::move(tasks_.front());
    tasks_.pop_front();
    return task;
  }

  void LogLastWords(const std::exception_ptr& error) const {
    try {
      log->Fatal(MessageOf(error), error);
    } catch (...) {  // it may be the log that has failed, and an error must not leave the thread
    }
  }

  std::atomic<int64_t> idgen{0};
  std::atomic<bool> shutdown{false};
  std::mutex lock_;
  std::condition_variable ready_;
  std::deque<Ref<WorkTask>> tasks_;
};

// Its timer holds it. Each firing is counted from when the one before was due, so lateness does not add up.
class ThreadExecutor::ScheduledWorkTask : public WorkTask, public std::enable_shared_from_this<ScheduledWorkTask> {
 public:
  ScheduledWorkTask(const Ref<WorkQueue>& queue, Action action, int32_t period)
      : WorkTask(queue->NextID(), std::move(action)), queue_(queue), period(period) {}

  void FireAfter(int32_t delayMS) {
    due_ += std::chrono::milliseconds(delayMS);
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(due_ - std::chrono::steady_clock::now());
    Threading::RunOnPoolAfter(left.count(), [self = shared_from_this()] { self->timeout(); });
  }

 private:
  void timeout() {
    if (IsCancelled()) return;
    queue_->internal_queue_task(shared_from_this());
    if (period > 0) FireAfter(period);
  }

  const Ref<WorkQueue> queue_;
  const int32_t period;
  std::chrono::steady_clock::time_point due_ = std::chrono::steady_clock::now();
};

ThreadExecutor::ThreadExecutor(int32_t processorCount) : workQueue(New<WorkQueue>()) {
  if (processorCount < 0) throw ArgumentOutOfRangeError("processorCount");
  try {
    for (int32_t i = 0; i < processorCount; ++i)
      processors.emplace_back([queue = workQueue] { queue->internal_run(); });
  } catch (...) {
    Abandon();
    throw;
  }
}

ThreadExecutor::~ThreadExecutor() {
  Abandon();
}

void ThreadExecutor::Abandon() {
  workQueue->Stop();
  for (std::thread& worker : processors) {
    if (worker.joinable()) worker.detach();
  }
}

Ref<Future> ThreadExecutor::Execute(Action command) {
  const auto task = New<WorkTask>(workQueue->NextID(), std::move(command));
  workQueue->internal_queue_task(task);
  return task;
}

Ref<Future> ThreadExecutor::ScheduleAtFixedRate(Action r, int32_t initial, int32_t period) {
  if (initial < -1 || period < -1) throw ArgumentOutOfRangeError("A delay or period can't be below -1");
  const auto task = New<ScheduledWorkTask>(workQueue, std::move(r), period);
  if (workQueue->IsShutdown()) {
    task->Cancel();
  } else if (initial >= 0) {
    task->FireAfter(initial);
  }
  return task;
}

void ThreadExecutor::Shutdown() {
  if (WorkQueue::served_here == workQueue.get()) throw InvalidOperationError("A worker can't wait for its own end");
  workQueue->log->Debug("processors shutting down ...");
  workQueue->Stop();
  const std::lock_guard guard(joining_);
  for (std::thread& worker : processors) {
    if (worker.joinable()) worker.join();
  }
  workQueue->log->Debug("processors shutdown !");
}

}  // namespace QuarnCore::Concurrent
