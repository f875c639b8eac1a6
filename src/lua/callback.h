#pragma once

#include <type_traits>

#include "lua/convert.h"

namespace QuarnCore::Lua {

// A piece of a call that works on the stack.
struct Step {
  void (*Run)(lua_State* L, void* context) = nullptr;
  void* Context = nullptr;

  template <class F>
  static Step Of(F& f) {
    return {[](lua_State* L, void* context) { (*static_cast<F*>(context))(L); }, &f};
  }
};
// Calls the function with what `push` leaves on the stack; `read` finds the result on its top. Errors, also a wrong
// thread or a closed machine, go to the machine's error output.
void CallReporting(const Function& function, int arguments, Step push, Step read = {});

template <class Signature>
class Callback;

// A script function as a C++ callback. Two are equal when they are the same script function, so a script may take back
// what it subscribed. An error of the script is reported and ends only this call, which then answers R's default.
template <class R, class... A>
class Callback<R(A...)> {
 public:
  explicit Callback(Ref<Function> function) : function_(std::move(function)) {}

  R operator()(A... arguments) const {
    auto push = [&]([[maybe_unused]] lua_State* L) { (PushResult<A>(L, static_cast<A&&>(arguments)), ...); };
    if constexpr (std::is_void_v<R>) {
      CallReporting(*function_, sizeof...(A), Step::Of(push));
    } else {
      R result{};
      auto read = [&](lua_State* L) { result = Convert<R>::Read(L, -1); };
      CallReporting(*function_, sizeof...(A), Step::Of(push), Step::Of(read));
      return result;
    }
  }

  explicit operator bool() const { return function_ != nullptr; }
  const Ref<Function>& ScriptFunction() const { return function_; }
  friend bool operator==(const Callback& a, const Callback& b) { return a.function_->SameAs(*b.function_); }

 private:
  Ref<Function> function_;
};

// Whether both callbacks are the same script function.
template <class Signature>
bool SameCallback(const std::function<Signature>& a, const std::function<Signature>& b) {
  const auto* left = a.template target<Callback<Signature>>();
  const auto* right = b.template target<Callback<Signature>>();
  return left && right && *left == *right;
}

}  // namespace QuarnCore::Lua
