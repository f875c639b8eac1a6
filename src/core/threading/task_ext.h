#pragma once

#include "core/text/text_arg.h"
#include "core/threading/task.h"

// Ways to take a task's outcome. Those that convert a result stand in reflection/access/task_results.h.
namespace QuarnCore::Threading::TaskExt {

// Logs a task's error through the logger "Task".
void LogError(const std::exception_ptr& error);

// Logs the error that the task holds now, if any. One that comes later goes unnoticed.
template <class T>
void NoWait(const Task<T>& task) {
  if (task.IsFaulted()) LogError(task.Error());
}

template <class T>
T WaitForResult(const Task<T>& task) {
  return task.Result();
}

// Calls `callback` with the task: on the thread that ends it, or here and now when it has ended.
template <class T, class Callback>
void OnComplete(const Task<T>& task, Callback callback) {
  task.OnComplete([task, callback = std::move(callback)] { callback(task); });
}

// The same with the result and no error, an empty result and the error, or, when cancelled, neither.
template <class T, class Callback>
void ContinueWithCallback(const Task<T>& task, Callback callback) {
  task.OnComplete([task, callback = std::move(callback)] {
    callback(task.Status() == TaskStatus::RanToCompletion ? task.Result() : T{}, task.Error());
  });
}

// Whether the result is there, without waiting for it. An error is logged.
template <class T>
bool HasResult(const Task<T>& task) {
  NoWait(task);
  return task.Status() == TaskStatus::RanToCompletion;
}

// These give the empty value unless `HasResult`.
template <class T>
T GetResultAs(const Task<T>& task) {
  return HasResult(task) ? task.Result() : T{};
}
template <class T>
Text GetResultToString(const Task<T>& task) {
  if (!HasResult(task)) return std::nullopt;
  const TextArg result(task.Result());
  return result.IsNone() ? Text() : result.ToString();
}

// Ends the source as the task has ended. Waits for a task that has not.
template <class T>
void TrySetCompletionFrom(const TaskCompletionSource<T>& source, const Task<T>& task) {
  if (!task.Error() && task.IsCanceled()) {
    source.TrySetCanceled();
  } else {
    source.TryRun([&] { return task.Result(); });
  }
}

}  // namespace QuarnCore::Threading::TaskExt
