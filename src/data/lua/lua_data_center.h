#pragma once

#include <memory>
#include <mutex>

#include "core/disposable.h"
#include "data/lua/lua_system.h"

namespace QuarnCore::Lua {

class Binder;

// The data-table service. A table is a Lua module under the root; it is loaded on its first use, indexed by column, and
// then answers queries. A query is
// - a row key: that row, or none
// - a map from column to wanted value (or to a condition): the list of the rows that match all of them
// - an empty map: all rows by their keys
// - a Lua function that judges a row: the list of the rows it accepts
// A failure inside Lua leaves as "lua call error"; the error itself goes to the system's error output.
class LuaDataCenter : public Disposable, public std::enable_shared_from_this<LuaDataCenter> {
 public:
  // The new data center becomes `Instance`. The Lua system is made by the first call that needs it.
  LuaDataCenter(Ref<ILuaAdapter> adapter, std::string root);
  ~LuaDataCenter() override;

  static inline LuaDataCenter* Instance = nullptr;
  const std::string RootPath;

  // The rows are the cached tables themselves. The second form is for callers that work in another Lua system.
  Any GetData(const std::string& tbKey, const Any& id, int32_t limitCount);
  Any GetData(const Ref<ILuaSystem>& lua, const std::string& tbKey, const Any& id, int32_t limitCount);
  // The same for the compiled side: a row is a map from column to value, a list of rows an array.
  UnionValue GetCLRData(const std::string& tbKey, const UnionValue& args, int32_t limitCount);

  // The table's module as loaded.
  Any GetSourceTable(const std::string& key);
  Any GetSourceTable(const Ref<ILuaSystem>& lua, const std::string& key);
  void PreLoad(const std::string& key);
  // The table is made anew, by its next use, from the module already loaded.
  void RemoveCache(const std::string& key);
  void ClearCache();
  void ResetLuaSystem();
  // The bytes of the table's file, or none.
  Ref<Array<uint8_t>> GetFileBytes(const std::string& key);
  void SetVirtualData(const std::string& tbKey, const UnionValue& vKey, const UnionValue& vValue);

 protected:
  void Disposing() override { ResetLuaSystem(); }

 private:
  using NormalLocker = std::unique_lock<std::recursive_mutex>;

  // The three fields below, locked. They last through a call whose script resets the data center.
  struct Taken {
    NormalLocker Locker;
    Ref<ILuaSystem> System;
    Ref<ILuaTable> Hooks;
    Ref<ILuaFunction> Finder;
  };
  Taken TakeLuaSystem();
  void EnsureLuaSystem();
  Any CallLuaFunction(const std::string& key, std::initializer_list<Any> args);

  Ref<ILuaSystem> mLuaSystem;
  Ref<ILuaTable> mHooks;
  Ref<ILuaFunction> mFindHandler;
  const Ref<ILuaAdapter> mAdapter;
  std::recursive_mutex mLuaLocker;
};

void BindLuaDataCenter(Binder& binder);

}  // namespace QuarnCore::Lua
