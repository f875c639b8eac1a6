#pragma once

#include <condition_variable>
#include <cstdint>
#include <exception>
#include <functional>
#include <mutex>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/errors.h"
#include "core/function_ref.h"
#include "core/values.h"

namespace QuarnCore::Threading {

QUARN_ERROR(TaskCanceledError, Exception);

// Runs the work on one of the process's background threads, which do not keep the process alive. An error that leaves
// it is logged.
void RunOnPool(std::function<void()> work);
// The same once the delay, in real time, has passed. No thread is taken up meanwhile, and however much work waits on
// the pool's threads, this comes in time: it takes further threads, without a bound. So what takes long goes on with
// `RunOnPool`.
void RunOnPoolAfter(int64_t delayMS, std::function<void()> work);
// What it takes for a delay of which -1 is endless.
constexpr int64_t EndlessAtMinusOne(int64_t delayMS) {
  return delayMS == -1 ? INT64_MAX : delayMS;
}

enum class TaskStatus : uint8_t { Pending, RanToCompletion, Faulted, Canceled };

enum class TaskCreationOptions : uint8_t {
  None,
  RunContinuationsAsynchronously,  // on the pool, not on the thread that ends the task
};

// The part of a task that does not depend on its result.
class TaskState {
 public:
  explicit TaskState(TaskCreationOptions options) : options_(options) {}

  TaskStatus Status() const;
  // Waits for the end; the error of a faulted task, else none.
  std::exception_ptr Wait() const;
  // Waits for the end, and raises the task's error or a TaskCanceledError.
  void WaitForSuccess() const;
  // Calls `next` once: on the thread that ends the task, or here and now when it has ended.
  void OnComplete(std::function<void()> next);

  // Only the first of these ends the task; the later ones give false.
  bool TrySucceed(FunctionRef<void()> store_result);
  bool TryFail(std::exception_ptr error);
  bool TryCancel();

 private:
  bool TryEnd(TaskStatus status, FunctionRef<void()> store);

  const TaskCreationOptions options_;
  mutable std::mutex lock_;
  mutable std::condition_variable ended_;
  TaskStatus status_ = TaskStatus::Pending;
  std::exception_ptr error_;
  std::vector<std::function<void()>> next_;
};

// The result of a task that has none: `Task<>`.
struct NoResult {
  bool operator==(const NoResult&) const = default;
};

template <class T>
class TaskCompletionSource;

// A handle on work that ends once: with a result, with an error, or cancelled. Copies stand for the same work.
template <class T = NoResult>
class Task {
 public:
  static Task FromResult(T result = {}) {
    return Made([&](auto& source) { source.TrySetResult(std::move(result)); });
  }
  static Task FromException(std::exception_ptr error) {
    return Made([&](auto& source) { source.TrySetException(std::move(error)); });
  }
  static Task FromCanceled() {
    return Made([](auto& source) { source.TrySetCanceled(); });
  }
  // Starts `work` on a background thread.
  template <class Work>
  static Task Run(Work work) {
    return Made([&](auto& source) { RunOnPool([source, work = std::move(work)]() mutable { source.TryRun(work); }); });
  }
  // Ends on a background thread once the delay has passed. A delay of -1 is endless.
  static Task Delay(int64_t delayMS) {
    return Made(
        [&](auto& source) { RunOnPoolAfter(EndlessAtMinusOne(delayMS), [source] { source.TrySetResult({}); }); });
  }

  TaskStatus Status() const { return state_->Status(); }
  bool IsCompleted() const { return Status() != TaskStatus::Pending; }
  bool IsFaulted() const { return Status() == TaskStatus::Faulted; }
  bool IsCanceled() const { return Status() == TaskStatus::Canceled; }
  void OnComplete(std::function<void()> next) const { state_->OnComplete(std::move(next)); }

  // These wait for the end. A cancelled task has no error.
  std::exception_ptr Error() const { return state_->Wait(); }
  // Raises the task's error, or a TaskCanceledError.
  const T& Result() const {
    state_->WaitForSuccess();
    return state_->result;
  }

 private:
  friend class TaskCompletionSource<T>;

  struct State : TaskState {
    using TaskState::TaskState;
    T result{};
  };

  explicit Task(TaskCreationOptions options) : state_(New<State>(options)) {}

  template <class Start>
  static Task Made(Start start) {
    const TaskCompletionSource<T> source;
    start(source);
    return source.GetTask();
  }

  Ref<State> state_;
};

// Ends a task by hand, from any thread. Whoever comes first ends it; the others get false. Copies end the same task.
template <class T = NoResult>
class TaskCompletionSource {
 public:
  explicit TaskCompletionSource(TaskCreationOptions options = TaskCreationOptions::None) : task_(options) {}

  const Task<T>& GetTask() const { return task_; }
  Ref<TaskState> State() const { return task_.state_; }

  bool TrySetResult(T result = {}) const {
    return task_.state_->TrySucceed([&] { task_.state_->result = std::move(result); });
  }
  bool TrySetException(std::exception_ptr error) const { return task_.state_->TryFail(std::move(error)); }
  bool TrySetCanceled() const { return task_.state_->TryCancel(); }
  // Calls `work` here and now, and ends the task with what it gives or raises.
  template <class Work>
  bool TryRun(Work&& work) const {
    T result{};
    try {
      if constexpr (std::is_void_v<std::invoke_result_t<Work>>) {
        work();
      } else {
        result = work();
      }
    } catch (...) {
      return TrySetException(std::current_exception());
    }
    return TrySetResult(std::move(result));
  }

 private:
  Task<T> task_;
};

}  // namespace QuarnCore::Threading
