#pragma once

namespace QuarnCore {

// Runs at the end of a scope, also when an error leaves it.
template <class F>
struct Finally {
  F f;
  ~Finally() { f(); }
};
template <class F>
Finally(F) -> Finally<F>;

}  // namespace QuarnCore
