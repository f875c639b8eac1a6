#pragma once

#include <functional>
#include <type_traits>

#include "core/threading/task_ext.h"
#include "core/time/date_time.h"

namespace QuarnCore::Threading {

// Hands a callback to the place where it is to run.
using TaskFactory = std::function<void(std::function<void()>)>;

namespace Detail {

// The task that stands for work which returns an R.
template <class R>
struct TaskFor {
  using Result = std::conditional_t<std::is_void_v<R>, NoResult, R>;
  static constexpr bool kIsTask = false;
};
template <class T>
struct TaskFor<Task<T>> {
  using Result = T;
  static constexpr bool kIsTask = true;
};

// Cancels its task when the work that was to end it is dropped.
template <class T>
struct Promise : TaskCompletionSource<T> {
  ~Promise() { this->TrySetCanceled(); }
};

}  // namespace Detail

// Runs work somewhere and gives a task for it. Its kinds differ only in where. Any thread may use one.
class ITaskExecutor {
 public:
  virtual ~ITaskExecutor() = default;

  template <class T>
  Task<T> FromResult(T result) const {
    return Task<T>::FromResult(std::move(result));
  }

  // Calls `work(state...)`. The task ends with what that returns or raises; work that returns a task is followed to
  // the end of that one.
  template <class Work, class... State>
  requires std::invocable<Work&, State&...>
  auto Execute(Work work, State... state) const {
    using Returned = std::invoke_result_t<Work&, State&...>;
    using T = typename Detail::TaskFor<Returned>::Result;
    auto call = [work = std::move(work), ... state = std::move(state)]() mutable { return work(state...); };
    const TaskFactory start = Starter();
    if (!start) return RunHere<T>(call);
    const auto promise = New<Detail::Promise<T>>();
    start([promise, call = std::move(call), finish = Finisher()]() mutable {
      if constexpr (Detail::TaskFor<Returned>::kIsTask) {
        try {
          Follow(call(), promise, finish);
        } catch (...) {
          promise->TrySetException(std::current_exception());
        }
      } else {
        promise->TryRun(call);
      }
    });
    return promise->GetTask();
  }

  // A task that ends after the given one.
  template <class T>
  Task<T> Execute(const Task<T>& task) const {
    const TaskFactory finish = Finisher();
    if (!finish) return task;
    const auto promise = New<Detail::Promise<T>>();
    Follow(task, promise, finish);
    return promise->GetTask();
  }

  // The time counts in whole milliseconds; -1 of them is endless.
  Task<> Delay(TimeSpan dueTime) const { return Execute(Task<>::Delay(Milliseconds(dueTime))); }
  // Calls `callback(state)` after it.
  template <class Callback, class State>
  auto Delay(Callback callback, State state, TimeSpan dueTime) const {
    using T = typename Detail::TaskFor<std::invoke_result_t<Callback&, State&>>::Result;
    const auto promise = New<Detail::Promise<T>>();
    auto run = [=]() mutable { promise->TryRun([&] { return callback(state); }); };
    const auto go_on = [run, finish = Finisher()]() mutable { finish ? finish(run) : run(); };
    RunOnPoolAfter(EndlessAtMinusOne(Milliseconds(dueTime)), go_on);
    return promise->GetTask();
  }

 protected:
  // Where work starts; none for here and now, with its error passing to the caller.
  virtual TaskFactory Starter() const = 0;
  // Where what has waited goes on; none for the thread on which the wait ends.
  virtual TaskFactory Finisher() const { return nullptr; }

 private:
  static int64_t Milliseconds(TimeSpan time) { return time.Ticks() / TimeSpan::TicksPerMillisecond; }

  template <class T, class Call>
  static Task<T> RunHere(Call& call) {
    if constexpr (std::is_void_v<decltype(call())>) {
      call();
      return Task<T>::FromResult();
    } else if constexpr (Detail::TaskFor<decltype(call())>::kIsTask) {
      return call();
    } else {
      return Task<T>::FromResult(call());
    }
  }

  // A result that is handed to a finisher's thread arrives empty when it is missing, and the failure is logged.
  template <class T>
  static void Follow(const Task<T>& task, const Ref<Detail::Promise<T>>& promise, const TaskFactory& finish) {
    auto end = [task, promise, lenient = finish && !std::is_same_v<T, NoResult>] {
      if (lenient) {
        promise->TrySetResult(TaskExt::GetResultAs(task));
      } else {
        TaskExt::TrySetCompletionFrom<T>(*promise, task);
      }
    };
    task.OnComplete([end, finish] { finish ? finish(end) : end(); });
  }
};

// On the process's background threads, in no order.
class DefaultTaskExecutor : public ITaskExecutor {
 protected:
  TaskFactory Starter() const override { return RunOnPool; }
};

// At once, on the calling thread; only what is delayed runs on a background thread.
class SyncTaskExecutor : public ITaskExecutor {
 protected:
  TaskFactory Starter() const override { return nullptr; }
};

}  // namespace QuarnCore::Threading
