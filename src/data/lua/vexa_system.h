#pragma once

#include <optional>

#include "core/disposable.h"
#include "data/lua/lua_system.h"
#include "data/lua/nesting.h"
#include "lua/machine.h"

namespace ClientLua {

using QuarnCore::Any;
using QuarnCore::Ref;
using QuarnCore::UnionValue;
using QuarnCore::Lua::Nesting;

class VexaSystem : public QuarnCore::Lua::ILuaSystem, public std::enable_shared_from_this<VexaSystem> {
 public:
  explicit VexaSystem(Ref<QuarnCore::Lua::Machine> svr) : Svr(std::move(svr)) {}

  const Ref<QuarnCore::Lua::Machine> Svr;

  // A script error goes to the error output, and the result is none.
  using ILuaSystem::DoString;
  Any DoString(const std::string& code, const std::string& file) override;
  Any DoFile(const std::string& file) override;
  // The same, but every error reaches the caller, and so does that of a missing script.
  Any RunFile(const std::string& file);
  Ref<QuarnCore::Lua::ILuaTable> CreateTable() override;
  Ref<QuarnCore::Lua::ILuaTable> CastToLuaTable(const Any& obj) override;
  // A function of another state fails with a NotSupportedError.
  Ref<QuarnCore::Lua::ILuaFunction> CastToLuaFunction(const Any& obj) override;
  // Globals by dotted path.
  void SetGlobalValue(const std::string& key, const Any& value) override;
  Any GetGlobalValue(const std::string& key) override;
  Any UnionValueToInnerObject(const UnionValue& value) override;
  UnionValue InnerObjectToUnionValue(const Any& obj) override;
  Any CLRToInnerObject(const Any& obj) override;
  Any InnerObjectToCLR(const Any& innerObj) override;
  std::vector<Any> UnpackInnerArray(const Any& t) override;
  std::string FormatException(const std::exception&) override { return {}; }
  void Update() override {}
  // Fails for a target of another implementation.
  Any ConvertToTargetInnerObject(const Any& obj, const Ref<ILuaSystem>& targetSystem) override;
  void Dispose() override {}

  // Queues a table for `DoDisposeNext`.
  void DisposeNext(Ref<QuarnCore::Lua::ILuaTable> obj) { mDisposes.push_back(std::move(obj)); }
  void DoDisposeNext();

  // A raw table or function becomes a new wrapper; every other value stays as it is.
  Any Wrap(const Any& value);

  Nesting nesting;  // of the conversion that is under way

 private:
  std::vector<Ref<QuarnCore::Lua::ILuaTable>> mDisposes;
};

}  // namespace ClientLua
