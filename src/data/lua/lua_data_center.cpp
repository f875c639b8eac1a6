/*
 * Answers table queries by calling the hook script inside one Lua system, which is made on demand
 * and kept until a reset. A call that needs Lua first goes through TakeLuaSystem, which locks,
 * makes the system if there is none, and hands out references that stay locked while the script
 * runs. The lock is recursive because some methods call others that take it again. Callers from
 * another Lua system get their query and result carried across. After a reset the next call starts
 * over with a new system and empty fields.
 */
#include "data/lua/lua_data_center.h"

#include "core/collections/array.h"
#include "core/collections/support/present.h"
#include "core/log/logger.h"
#include "data/lua/data_center_script.h"
#include "data/union_value/union_value.h"
#include "lua/binder.h"

namespace QuarnCore::Lua {
namespace {

Log::Logger& sLog() {
  static Log::LazyLogger logger("LuaDataCenter");
  return logger;
}

}  // namespace

LuaDataCenter::LuaDataCenter(Ref<ILuaAdapter> adapter, std::string root)
    : RootPath(std::move(root)), mAdapter(std::move(adapter)) {
  // Tests the member because the parameter has been moved from. A failure here comes before
  // Instance is set, so the former data center stays in place.
  if (!mAdapter) throw ArgumentNullError("A data center needs a Lua adapter");
  Instance = this;
}

LuaDataCenter::~LuaDataCenter() {
  // If A and then B are constructed, destroying A must leave Instance on B.
  if (Instance == this) Instance = nullptr;
}

LuaDataCenter::Taken LuaDataCenter::TakeLuaSystem() {
  NormalLocker guard(mLuaLocker);
  EnsureLuaSystem();
  // The lock moves into the result and is held as long as that lives. Locker is the first member
  // and so is destroyed last: the references are released while the lock is still held.
  return {std::move(guard), mLuaSystem, mHooks, mFindHandler};
}

void LuaDataCenter::EnsureLuaSystem() {
  if (mLuaSystem) return;
  auto system = mAdapter->CreateLuaSystem([](const std::string& text) { sLog().Info(text); },
                                          [](const std::string& text) { sLog().Error(text); }, {});
  // If the adapter shares globals between systems, the script finds the existing hooks and returns
  // early; they are then used with whatever they have cached.
  system->DoString(std::string(kDataCenterScript));
  auto hooks = system->CastToLuaTable(system->GetGlobalValue("__globalhooks_datacenter"));
  if (!hooks) throw InvalidOperationError("The data hooks could not be made");
  // Must be set before any table is loaded. The script joins prefix and name as they are, so the
  // root "data/" and the table "hero" give "data/hero", and the root has to bring its own
  // separator.
  hooks->Set("path_prefix", RootPath);
  // Lets get_source answer, and keeps the module in package.loaded so that a removed table can be
  // rebuilt from it.
  hooks->Set("store_source", true);
  mFindHandler = system->CastToLuaFunction(hooks->Get("find"));
  mHooks = std::move(hooks);
  // Set last, since EnsureLuaSystem takes a non-null system as the sign that everything is ready.
  // A failure above leaves it null, and the next call tries again.
  mLuaSystem = std::move(system);
}

Any LuaDataCenter::CallLuaFunction(const std::string& key, std::initializer_list<Any> args) {
  const Taken lua = TakeLuaSystem();
  return lua.System->CastToLuaFunction(lua.Hooks->Get(key))->Call(args);
}

Any LuaDataCenter::GetData(const std::string& tbKey, const Any& id, int32_t limitCount) {
  // The temporary lives to the end of the full expression, so the lock covers the whole script
  // call.
  return TakeLuaSystem().Finder->Call({tbKey, id, limitCount});
}

Any LuaDataCenter::GetData(const Ref<ILuaSystem>& lua, const std::string& tbKey, const Any& id, int32_t limitCount) {
  const Taken own = TakeLuaSystem();
  // A raw reference is bound to its own Lua state, so the query is carried into this system before
  // the call and the result back to the caller's system after it.
  const Any result = own.Finder->Call({tbKey, Present(lua).ConvertToTargetInnerObject(id, own.System), limitCount});
  return own.System->ConvertToTargetInnerObject(result, lua);
}

UnionValue LuaDataCenter::GetCLRData(const std::string& tbKey, const UnionValue& args, int32_t limitCount) {
  const Taken lua = TakeLuaSystem();
  const Any query = lua.System->UnionValueToInnerObject(args);
  return lua.System->InnerObjectToUnionValue(lua.Finder->Call({tbKey, query, limitCount}));
}

Any LuaDataCenter::GetSourceTable(const std::string& key) {
  return CallLuaFunction("get_source", {key});
}

Any LuaDataCenter::GetSourceTable(const Ref<ILuaSystem>& lua, const std::string& key) {
  const Taken own = TakeLuaSystem();
  // GetSourceTable locks a second time on this thread, which the recursive mutex allows.
  return own.System->ConvertToTargetInnerObject(GetSourceTable(key), lua);
}

void LuaDataCenter::PreLoad(const std::string& key) {
  CallLuaFunction("pre_load", {key});
}

void LuaDataCenter::RemoveCache(const std::string& key) {
  CallLuaFunction("remove_cache", {key});
}

void LuaDataCenter::ClearCache() {
  CallLuaFunction("clear_cache", {});
}

void LuaDataCenter::ResetLuaSystem() {
  const NormalLocker guard(mLuaLocker);
  // Runs first because shared globals can let the hooks outlive this system. ClearCache goes
  // through TakeLuaSystem and makes a system if there is none, so the null check below matters
  // only when that did not succeed.
  sLog().Guarded([this] { ClearCache(); });  // the state may be gone, and the caches with it
  if (!mLuaSystem) return;
  // The function and the table refer into the system, so they are released before it.
  mFindHandler->Dispose();
  mHooks->Dispose();
  mLuaSystem->Dispose();
  mFindHandler = nullptr;
  mHooks = nullptr;
  mLuaSystem = nullptr;
}

Ref<Array<uint8_t>> LuaDataCenter::GetFileBytes(const std::string& key) {
  // Both "hero" and "hero.lua" lead to "hero.lua" under the root. Needs neither the lock nor a Lua
  // system.
  return mAdapter->GetOrLoadFileBytes(RootPath + (key.ends_with(".lua") ? key : key + ".lua"));
}

void LuaDataCenter::SetVirtualData(const std::string&, const UnionValue&, const UnionValue&) {
  throw NotImplementedError("SetVirtualData");
}

// The aliases are needed because the address of an overloaded method is ambiguous without a cast.
void BindLuaDataCenter(Binder& binder) {
  using GetData = Any (LuaDataCenter::*)(const std::string&, const Any&, int32_t);
  using GetDataFor = Any (LuaDataCenter::*)(const Ref<ILuaSystem>&, const std::string&, const Any&, int32_t);
  using GetSource = Any (LuaDataCenter::*)(const std::string&);
  using GetSourceFor = Any (LuaDataCenter::*)(const Ref<ILuaSystem>&, const std::string&);

  binder.Struct<UnionValue>("QuarnCore.UnionValue")
      .Constructor([](Any value) { return UnionValue::Create(std::move(value)); })
      .Property("Value", &UnionValue::Value)
      .Method("ToString", &UnionValue::ToString);
  binder.Class<LuaDataCenter>("QuarnCore.Lua.LuaDataCenter")
      .Constructor<Ref<ILuaAdapter>, std::string>()
      .StaticField("Instance", &LuaDataCenter::Instance)
      .ReadOnly("RootPath", &LuaDataCenter::RootPath)
      .Method("GetData", static_cast<GetData>(&LuaDataCenter::GetData))
      .Method("GetData", static_cast<GetDataFor>(&LuaDataCenter::GetData))
      .Method("GetCLRData", &LuaDataCenter::GetCLRData)
      .Method("GetSourceTable", static_cast<GetSource>(&LuaDataCenter::GetSourceTable))
      .Method("GetSourceTable", static_cast<GetSourceFor>(&LuaDataCenter::GetSourceTable))
      .Method("PreLoad", &LuaDataCenter::PreLoad)
      .Method("RemoveCache", &LuaDataCenter::RemoveCache)
      .Method("ClearCache", &LuaDataCenter::ClearCache)
      .Method("ResetLuaSystem", &LuaDataCenter::ResetLuaSystem)
      .Method("GetFileBytes", &LuaDataCenter::GetFileBytes)
      .Method("SetVirtualData", &LuaDataCenter::SetVirtualData)
      .Method("Dispose", &LuaDataCenter::Dispose);
}

}  // namespace QuarnCore::Lua
