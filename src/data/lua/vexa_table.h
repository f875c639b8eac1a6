#pragma once

#include "data/lua/vexa_system.h"
#include "reflection/type.h"

namespace ClientLua {

using QuarnCore::Type;

// The wrappers around raw references. Each owns its reference, and lets go of it when disposed or destroyed.
class VexaTable : public QuarnCore::Object, public QuarnCore::Lua::ILuaTable {
 public:
  VexaTable(Ref<VexaSystem> system, Ref<QuarnCore::Lua::Table> table)
      : Table(std::move(table)), system_(std::move(system)) {}

  Ref<QuarnCore::Lua::Table> Table;

  Any Get(const Any& key) override;
  void Set(const Any& key, const Any& value) override;
  Any InnerTable() override { return Any(Table); }
  UnionValue ToUnionValue() override;
  Ref<QuarnCore::Lua::ILuaSystem> System() override { return system_; }
  int32_t Length() override;
  std::vector<Pair> Pairs() override;
  const Pair& First() override;
  Any ConvertTo(const Type& type) override;
  bool ContainsKey(const Any& key) override { return !Get(key).IsNull(); }
  bool TryGetValue(const Any& key, Any& value) override;
  void Dispose() override { Table = nullptr; }

  const Type& RuntimeType() const override;
  template <class D>
  static void Describe(D& d) {
    d.Class("ClientLua.VexaTable", QuarnCore::Base<QuarnCore::Object>,
            QuarnCore::Implements<QuarnCore::Lua::ILuaTable>);
  }

 private:
  QuarnCore::Lua::Table& Open() const;

  const Ref<VexaSystem> system_;
  std::optional<Pair> mLazyFirst;
};

class VexaFunction : public QuarnCore::Object, public QuarnCore::Lua::ILuaFunction {
 public:
  VexaFunction(Ref<VexaSystem> system, Ref<QuarnCore::Lua::Function> func)
      : Func(std::move(func)), system_(std::move(system)) {}

  Ref<QuarnCore::Lua::Function> Func;

  using ILuaFunction::Call;
  Any Call(std::span<const Any> args) override;
  Any InnerFunction() override { return Any(Func); }
  Ref<QuarnCore::Lua::ILuaSystem> System() override { return system_; }
  void Dispose() override { Func = nullptr; }

  const Type& RuntimeType() const override;
  template <class D>
  static void Describe(D& d) {
    d.Class("ClientLua.VexaFunction", QuarnCore::Base<QuarnCore::Object>,
            QuarnCore::Implements<QuarnCore::Lua::ILuaFunction>);
  }

 private:
  const Ref<VexaSystem> system_;
};

// The raw reference inside a wrapper; any other value as it is.
Any Unwrap(const Any& value);
// What a call gives as one object: none, the value, or an array of several.
Any ResultOf(std::vector<Any> results);

}  // namespace ClientLua
