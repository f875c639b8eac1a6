#pragma once

#include "core/threading/task_ext.h"
#include "reflection/access/conversions.h"

// The readers of a task's result that need to know its type. They give the empty value unless `HasResult`.
namespace QuarnCore::Threading::TaskExt {

// Converted between numbers, booleans and texts; fails as CUtils::ConvertTo does.
template <class T, class R>
R GetResultAs(const Task<T>& task) {
  return HasResult(task) ? CUtils::ConvertTo(Any(task.Result()), TypeOf<R>()).template As<R>() : R{};
}

// An InvalidCastError when the result is no R.
template <class R>
requires(!std::same_as<R, Any>) R GetResultAs(const Task<Any>& task) {
  return HasResult(task) ? task.Result().As<R>() : R{};
}

}  // namespace QuarnCore::Threading::TaskExt
