#pragma once

#include <type_traits>

#include "lua/convert.h"

namespace QuarnCore::Lua {

// The parts of one call: how its arguments are pushed and its result is read.
struct CallParts {
  int Arguments;
  void (*Push)(lua_State* L, void* context);
  void (*Read)(lua_State* L, void* context);
  void* Context;
};
// Calls the function. Errors, also a wrong thread or a closed machine, go to the machine's error output.
void CallReporting(const Function& function, int results, const CallParts& parts);

template <class Signature>
class Callback;

// A script function as a C++ callback. Two are equal when they are the same script function, so a script may take back
// what it subscribed. An error of the script is reported and ends only this call, which then answers R's default.
template <class R, class... A>
class Callback<R(A...)> {
 public:
  explicit Callback(Ref<Function> function) : function_(std::move(function)) {}

  R operator()(A... arguments) const {
    if constexpr (std::is_void_v<R>) {
      auto push = [&](lua_State* L) { (PushResult<A>(L, static_cast<A&&>(arguments)), ...); };
      CallReporting(*function_, 0, {sizeof...(A), &Run<decltype(push)>, nullptr, &push});
    } else {
      R result{};
      auto push = [&](lua_State* L) { (PushResult<A>(L, static_cast<A&&>(arguments)), ...); };
      struct Context {
        decltype(push)& Push;
        R& Result;
      } context{push, result};
      CallReporting(
          *function_, 1,
          {sizeof...(A), [](lua_State* L, void* c) { static_cast<Context*>(c)->Push(L); },
           [](lua_State* L, void* c) { static_cast<Context*>(c)->Result = Convert<R>::Read(L, -1); }, &context});
      return result;
    }
  }

  explicit operator bool() const { return function_ != nullptr; }
  const Ref<Function>& ScriptFunction() const { return function_; }
  friend bool operator==(const Callback& a, const Callback& b) { return a.function_->SameAs(*b.function_); }

 private:
  template <class F>
  static void Run(lua_State* L, void* push) {
    (*static_cast<F*>(push))(L);
  }

  Ref<Function> function_;
};

}  // namespace QuarnCore::Lua
