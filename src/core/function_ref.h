#pragma once

#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>

#include "core/collections/support/present.h"

namespace QuarnCore {

template <class Signature>
class FunctionRef;

// A callback that is used only while the call it was passed to runs. It costs two words and no allocation, and does
// not keep the callable alive. An empty callable fails with NullReferenceError.
template <class R, class... Args>
class FunctionRef<R(Args...)> {
 public:
  template <class F>
  requires(!std::same_as<std::remove_cvref_t<F>, FunctionRef> && std::is_invocable_r_v<R, F&, Args...>)
      FunctionRef(F&& callable) {
    using Callable = std::remove_reference_t<F>;
    if constexpr (std::is_function_v<Callable>) {
      callable_ = reinterpret_cast<void*>(&callable);
      call_ = [](void* it, Args... args) -> R { return reinterpret_cast<Callable*>(it)(std::forward<Args>(args)...); };
    } else {
      RequireCallback(callable);
      callable_ = const_cast<void*>(static_cast<const void*>(std::addressof(callable)));
      call_ = [](void* it, Args... args) -> R { return (*static_cast<Callable*>(it))(std::forward<Args>(args)...); };
    }
  }

  R operator()(Args... args) const { return call_(callable_, std::forward<Args>(args)...); }

 private:
  void* callable_;
  R (*call_)(void*, Args...);
};

}  // namespace QuarnCore
