#pragma once

#include "lua/convert.h"

namespace QuarnCore::Lua {

// What a script passed to compiled code that looks at its arguments itself, and what it gets back.
class Arguments {
 public:
  explicit Arguments(lua_State* L);

  int Count() const { return count_; }
  // From 0; none beyond the last.
  Any operator[](int index) const { return ReadAny(L_, Place(index)); }
  // As the binder reads a parameter of this type. `T` is a value, a Ref or a callback.
  template <class T>
  T Get(int index) const {
    return Convert<T>::Read(L_, Place(index));
  }

  // Adds one result.
  template <class T>
  void Return(T&& value) {
    BeforeResult();
    PushResult(L_, std::forward<T>(value));
  }

  int Results() const { return results_; }

 private:
  int Place(int index) const { return index < count_ ? index + 1 : count_ + 1; }
  void BeforeResult();

  lua_State* const L_;
  const int count_;  // above them lies a nil, which stands for every missing one; then the results
  int results_ = 0;
};

}  // namespace QuarnCore::Lua
