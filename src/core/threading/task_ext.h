#pragma once

#include "core/threading/task.h"

namespace QuarnCore::Threading {

struct TaskExt {
  // Calls `callback` once with the result and no error, or with an empty result and the error: on the thread that ends
  // the task, or here and now when it has ended.
  template <class T, class Callback>
  static void ContinueWithCallback(const Task<T>& task, Callback callback) {
    task.OnComplete([task, callback = std::move(callback)] {
      const std::exception_ptr error = task.Error();
      callback(error ? T{} : task.Result(), error);
    });
  }
};

}  // namespace QuarnCore::Threading
