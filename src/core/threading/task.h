#pragma once

#include <condition_variable>
#include <exception>
#include <functional>
#include <mutex>
#include <utility>
#include <vector>

#include "core/values.h"

namespace QuarnCore::Threading {

// Runs the work on one of the process's background threads, which do not keep the process alive. An error that leaves
// it is logged.
void RunOnPool(std::function<void()> work);

// The part of a task that does not depend on its result.
class TaskState {
 public:
  bool IsCompleted() const;
  void Wait() const;
  // Calls `next` once: on the thread that ends the task, or here and now when it has ended.
  void OnComplete(std::function<void()> next);
  void End(std::exception_ptr failure = nullptr);

  std::exception_ptr error;  // read only after the end

 private:
  mutable std::mutex lock_;
  mutable std::condition_variable ended_;
  bool completed_ = false;
  std::vector<std::function<void()>> next_;
};

// A handle on work that ends once, with a result or an error. Copies stand for the same work.
template <class T>
class Task {
 public:
  static Task FromResult(T result) {
    Task task;
    task.state_->result = std::move(result);
    task.state_->End();
    return task;
  }
  // Starts `work` on a background thread.
  static Task Run(std::function<T()> work) {
    Task task;
    RunOnPool([state = task.state_, work = std::move(work)] {
      std::exception_ptr error;
      try {
        state->result = work();
      } catch (...) {
        error = std::current_exception();
      }
      state->End(error);
    });
    return task;
  }

  bool IsCompleted() const { return state_->IsCompleted(); }
  void OnComplete(std::function<void()> next) const { state_->OnComplete(std::move(next)); }
  // These wait for the end.
  std::exception_ptr Error() const {
    state_->Wait();
    return state_->error;
  }
  // Raises the task's error.
  const T& Result() const {
    if (std::exception_ptr error = Error()) std::rethrow_exception(error);
    return state_->result;
  }

 private:
  struct State : TaskState {
    T result{};
  };
  Ref<State> state_ = New<State>();
};

}  // namespace QuarnCore::Threading
