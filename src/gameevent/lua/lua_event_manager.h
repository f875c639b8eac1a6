#pragma once

#include "data/lua/lua_system.h"
#include "gameevent/lua/lua_world_event.h"
#include "gameevent/managers/event_manager.h"

namespace QuarnCore::GameEvent {

// What a script passes to `CallSharpApi`, as a table with these names.
struct LuaRpcInfo {
  Text ManagerName;  // none or empty for this manager
  Text UUID;
  Text Rpc;                     // the event's full type name, or the name that the other manager knows it by
  bool IsStartEvent = false;    // remote: start it and don't follow it
  bool IsTriggerEvent = false;  // local: its triggers go to `CallBack`; without one, the first ends it
  bool Broadcast = false;       // remote: to every manager of the name
  int32_t ParentEvent = 0;      // 0 for the current event
  Ref<Lua::ILuaFunction> CallBack;
  UnionValue Config;  // of a broadcast
  UnionValue Arg;     // an argument table

  QUARN_DESCRIBED(LuaRpcInfo);
};

// The manager of event scripts. Each start takes a script system and runs the main script in it; then these globals are
// called, where they exist:
//
//   SetCurrentEventManager(manager, reason)   OnRootEventStop(id)   OnEventManagerBeforeStop()   OnEventManagerStop()
//   CreateServerEventTable(name, argument), for the table of an event that another manager asks for
//
// The public operations are the scripts' interface (see BindGameEvents), and belong to the updating thread. Events are
// named by ID, 0 for none. Lists of values come as argument tables: the values under 1 to n, and n under "len". The
// current event is the one whose script is running; a trigger callback has none.
class LuaEventManager : public EventManager {
 public:
  static inline Ref<Lua::ILuaAdapter> DefaultAdapter;

  // Without an adapter, the default one.
  LuaEventManager(const std::string& name, const Text& uid, Ref<Lua::ILuaAdapter> adapter);

  const Ref<Lua::ILuaAdapter> LuaAdapter;
  // Read at each start. The other two are relative to `RootPath`.
  std::string RootPath;
  Text Config;         // the module that configures the scripts
  Text CustomMainLua;  // none or empty for the built-in runtime, which finds the manager in `CurrentManager`

  // From a start to the next stop.
  const Ref<Lua::ILuaSystem>& LuaSystem() const { return system_; }
  bool IsCurrentManager(const Text& managerName, const Text& uuid) const;
  void LogException(const std::exception_ptr& e) override;

  // ---- Starting events. The first four log their errors and give 0. ----

  int32_t StartLuaEvent(const Any& t);
  int32_t AddLuaEventTo(int32_t id, const Any& t);
  // As a child of the current event.
  int32_t AddLuaEvent(const Any& t);
  // Starts a compiled event, here or in another manager; `p` is a LuaRpcInfo. One that ends within its start runs as a
  // root, and its output is ready at once.
  int32_t CallSharpApi(const Any& p);
  // Calls the function when that event has ended. Gives an event that then ends in the same way.
  int32_t ContinueWith(int32_t id, const Any& fnObj);

  // ---- The current event. Without one, an InvalidOperationError. ----

  int32_t GetCurrentEventID() const;  // 0 without one
  bool IsBeforeStop() const { return Current()->IsBeforeStop(); }
  bool Wait(int32_t id) { return Current()->Wait(id); }
  bool WaitAll() { return Current()->WaitAll(); }
  bool WaitAny(const Any& list) { return Current()->WaitAny(ReadIDs(list)); }
  bool WaitSelect(const Any& list) { return Current()->WaitSelect(ReadIDs(list)); }
  bool WaitParallel(const Any& list) { return Current()->WaitParallel(ReadIDs(list)); }
  // `cb` gets that event's trigger values, until the current event stops or takes it back.
  void ListenEvent(int32_t id, const Any& cb);
  void RemoveEventListen(int32_t id);
  void PushLuaEvent(Ref<LuaWorldEvent> e) { currentStack_.push_back(std::move(e)); }
  void PopLuaEvent();

  // ---- Any event. An unknown ID is no error. ----

  // The first three do nothing to an event that is over, and its sandbox is none.
  void StopEvent(int32_t id, bool success, const Text& reason);
  void TriggerLuaEvent(int32_t eid, const Any& p);
  void SetEventOutput(int32_t id, const Any& obj);
  // A table of `IsSuccess`, `UnpackOutput` and `Output`, which is an argument table when both are true.
  Any GetEventOutput(int32_t id) const;
  Any GetEventSandbox(int32_t id) const;
  int32_t GetParentEventID(int32_t id) const;
  int32_t GetRootEventID(int32_t id) const;
  bool IsEventExists(int32_t id) const { return GetEvent(id) != nullptr; }
  bool IsEventStoped(int32_t id) const;  // true for an unknown one, and for one that will never run
  bool IsEventSuccess(int32_t id) const;

  // ---- The scripts ----

  // Calls a global by its dotted path, under the update lock. Errors are logged, and give none.
  Any CallFunction(const std::string& strFn, const std::vector<Any>& objs);
  // Writes a script module with a function for each event class of a namespace, or of a list of them.
  void GenNamespaceApi(const Any& nameSpaceInfo, const std::string& targetFullPath, const Text& group);
  Any UnionValueToLuaObject(const UnionValue& v) const { return system_->UnionValueToInnerObject(v); }
  void SetFileDirty(const std::string& fileName) { LuaAdapter->RemoveFileCache(fileName); }

  QUARN_DESCRIBED(LuaEventManager);

 protected:
  void Disposing() override;
  std::vector<const Type*> UnionValueKeepTypes() const override { return LuaAdapter->GetInnerTypes(); }
  Ref<BaseEvent> CreateServerEntityEvent(const std::string& eType, const UnionValue& arg) override;
  void OnStart(const Text& reason) override;
  void OnUpdate() override;
  void OnBeforeStop() override;
  void OnStop() override;
  void OnEventStop(BaseEvent& e) override;

  Ref<LuaWorldEvent> CreateLuaEvent(const Any& t) const;
  // None when there is no such function, or no script system.
  Any InvokeLuaGlobalFunction(const std::string& name, std::initializer_list<Any> args = {}) const;
  Ref<LuaWorldEvent> PeekLuaEvent() const { return currentStack_.empty() ? nullptr : currentStack_.back(); }
  void CreateLuaSvr();
  void ClearLuaSvr();

 private:
  Ref<LuaWorldEvent> Current() const;
  LuaWorldEvent::IDs ReadIDs(const Any& list) const;
  // None when it is over.
  Ref<BaseEvent> FindUnended(int32_t id) const;
  // The ID of the event that `start` gives; 0 for none, and after an error.
  int32_t GuardedID(FunctionRef<Ref<BaseEvent>()> start);
  Ref<BaseEvent> AddLuaChild(const Ref<BaseEvent>& parent, const Any& t);
  Ref<BaseEvent> RequireParent(int32_t id);
  Ref<BaseEvent> CallRemote(const LuaRpcInfo& call);
  Ref<BaseEvent> CallLocal(const LuaRpcInfo& call);

  Ref<Lua::ILuaSystem> system_;
  std::vector<Ref<LuaWorldEvent>> currentStack_;
};

}  // namespace QuarnCore::GameEvent
