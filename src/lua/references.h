#pragma once

#include <functional>
#include <initializer_list>
#include <span>
#include <utility>
#include <vector>

#include "core/values.h"
#include "reflection/type.h"

struct lua_State;

namespace QuarnCore::Lua {

class Arguments;
struct Core;

// A script's own value, held by compiled code: it lives at least as long as this object. Any thread may let go of it.
// References outlive their machine; what needs the closed machine then fails with an InvalidOperationError.
class Reference : public Object {
 public:
  Reference(lua_State* L, int index);
  ~Reference() override;
  Reference(const Reference&) = delete;
  Reference& operator=(const Reference&) = delete;

  // Whether both are the very same value of one machine.
  bool SameAs(const Reference& other) const { return value_ == other.value_ && core_ == other.core_; }
  // The script's value itself, as an identity; unique while a reference to it exists.
  const void* Identity() const { return value_; }
  Core* Owner() const { return core_.get(); }

  const Type& RuntimeType() const override;
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Lua.Reference", Base<Object>);
  }

  void Push(lua_State* L) const;

 protected:
  const Ref<Core> core_;
  const void* const value_;
  const int slot_;
};

class Table : public Reference {
 public:
  using Reference::Reference;

  // As scripts index the table, its metatable included. Errors of metamethods are ScriptErrors.
  Any Get(const Any& key) const;
  void Set(const Any& key, const Any& value);
  int64_t Length() const;
  // All pairs as they stand, in the table's own order, which Lua leaves open.
  std::vector<std::pair<Any, Any>> Pairs() const;

  const Type& RuntimeType() const override;
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Lua.Table", Base<Reference>);
  }
};

class Function : public Reference {
 public:
  using Reference::Reference;

  // All results. A script error becomes a ScriptError.
  std::vector<Any> Call(std::span<const Any> arguments) const;
  std::vector<Any> Call(std::initializer_list<Any> arguments) const {
    return Call(std::span<const Any>(arguments.begin(), arguments.size()));
  }

  const Type& RuntimeType() const override;
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Lua.Function", Base<Reference>);
  }
};

// Compiled code that scripts may call like a function of their own.
class HostFunction : public Object {
 public:
  using Body = std::function<void(Arguments& arguments)>;

  explicit HostFunction(Body body) : Run(std::move(body)) {}

  const Body Run;

  const Type& RuntimeType() const override;
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Lua.HostFunction", Base<Object>);
  }
};

}  // namespace QuarnCore::Lua
