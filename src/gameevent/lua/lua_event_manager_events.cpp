/*
 * Carries out what scripts ask of events, which they name by ID and to which they pass argument
 * tables. Starting a script's table or calling a compiled event runs inside `GuardedID`, which
 * turns errors into 0; `CallSharpApi` goes on from there to a local or a remote event. Waits and
 * listeners belong to the current event, the top of the stack that LuaWorldEvent pushes to around
 * its script calls. Lookups by ID use `FindUnended` where only a live event will do, and
 * `OutcomeOf` where the result counts.
 */
#include "data/union_value/union_value_serializer.h"
#include "gameevent/events/decorator.h"
#include "gameevent/kinds/immediates.h"
#include "gameevent/lua/lua_event_manager.h"
#include "gameevent/lua/script_calls.h"
#include "gameevent/remote/remote_local_event.h"
#include "gameevent/remote/remote_multi_local_event.h"

// What scripts do with events.
namespace QuarnCore::GameEvent {
namespace {

// The values of an argument table as an array, or its first one: a map, for fields that go by name.
UnionValue FromArgumentTable(const UnionValue& table, bool indexed) {
  return indexed ? table.TryMapToArray(true, 1, true) : table[1];
}

UnionValue ToArgumentTable(const UnionValue& values) {
  // An array of 5 and 6 becomes {1: 5, 2: 6, len: 2}; a lone 7 becomes {1: 7, len: 1}. A map
  // counts as lone too, so its keys stay one level down.
  const bool isSingle = !values.IsArray() && !values.IsNull();
  UnionValue table = values.IsArray() ? values.TryArrayToMap(1) : UnionValue::NewMap();
  if (isSingle) table.SetElement(1, values);
  table.SetElement("len", isSingle ? 1 : values.ElementCount());
  return table;
}

bool HasIndexedOutput(const Type* eventType) {
  const auto* record = eventType ? Decorator::Get(*eventType) : nullptr;
  // No type, or one without a record, counts as indexed; only a record with `OutputIndex` off
  // makes the output go by name.
  return !record || record->OutputIndex;
}

// Without a callback the first trigger ends the event. Under a script event the binding belongs to
// that parent, which removes it at its stop and takes the callback's errors; under other parents
// the callback is subscribed directly.
void PassTriggers(BaseEvent& e, const Ref<BaseEvent>& parent, const Ref<Lua::ILuaFunction>& callback) {
  if (!callback) {
    e.OnTrigger.Subscribe([](BaseEvent& trigger, const UnionValue&) {
      trigger.Stop(true, "trigger once");
      return UnionValue();
    });
  } else if (const auto script = As<LuaWorldEvent>(parent)) {
    script->BindTrigger(e, callback);
  } else {
    e.OnTrigger.Subscribe([callback](BaseEvent&, const UnionValue& v) { return SafeCallWithValue(callback, v); });
  }
}

}  // namespace

QUARN_DESCRIBE(LuaRpcInfo) {
  d.Struct("QuarnCore.GameEvent.Lua.LuaRpcInfo");
  QUARN_FIELD(ManagerName);
  QUARN_FIELD(UUID);
  QUARN_FIELD(Rpc);
  QUARN_FIELD(IsStartEvent);
  QUARN_FIELD(IsTriggerEvent);
  QUARN_FIELD(Broadcast);
  QUARN_FIELD(ParentEvent);
  QUARN_FIELD(CallBack);
  QUARN_FIELD(Config);
  QUARN_FIELD(Arg);
}

// ---- starting events ----

int32_t LuaEventManager::GuardedID(FunctionRef<Ref<BaseEvent>()> start) {
  try {
    // Checked here, so that the functions given as `start` can use `system_` unchecked.
    if (!system_) throw InvalidOperationError("The event manager " + ToString() + " is not started");
    const Ref<BaseEvent> e = start();
    return e ? e->ID() : 0;
  } catch (const std::exception&) {
    TryFixException(std::current_exception());
    return 0;
  }
}

Ref<LuaWorldEvent> LuaEventManager::CreateLuaEvent(const Any& t) const {
  if (!t) throw Exception("t is null");
  auto table = system_->CastToLuaTable(t);
  if (!table) {
    throw ArgumentError(
        FormatText("'{0}' is no event's table. EventApi.Task.StartEvent starts a script by its name", t));
  }
  auto e = New<LuaWorldEvent>();
  // This writes the event's ID into the table, so a table given to a second event would carry that
  // event's ID instead.
  e->SetTable(std::move(table));
  return e;
}

// The event of that ID, or the current one for 0. Logs when there is none.
Ref<BaseEvent> LuaEventManager::RequireParent(int32_t id) {
  Ref<BaseEvent> parent = id != 0 ? GetEvent(id) : Ref<BaseEvent>(PeekLuaEvent());
  if (!parent) LogError("current parent is null");
  return parent;
}

Ref<BaseEvent> LuaEventManager::AddLuaChild(const Ref<BaseEvent>& parent, const Any& t) {
  if (!parent || parent->IsOver()) return nullptr;
  const Ref<BaseEvent> e = CreateLuaEvent(t);
  parent->AddChild(e);
  return e;
}

int32_t LuaEventManager::StartLuaEvent(const Any& t) {
  return GuardedID([&] { return StartEvent(CreateLuaEvent(t)); });
}

int32_t LuaEventManager::AddLuaEventTo(int32_t id, const Any& t) {
  return GuardedID([&] { return AddLuaChild(GetEvent(id), t); });
}

int32_t LuaEventManager::AddLuaEvent(const Any& t) {
  return GuardedID([&] { return AddLuaChild(RequireParent(0), t); });
}

bool LuaEventManager::IsCurrentManager(const Text& managerName, const Text& uuid) const {
  // The UUID has to match along with the name: this manager's name with another UUID, or without
  // one while this manager has one, makes a remote call.
  return !managerName || managerName->empty() || (*managerName == Name() && uuid == UUID());
}

int32_t LuaEventManager::CallSharpApi(const Any& p) {
  return GuardedID([&] {
    const auto call = UnionValueSerializer::Deserialize<LuaRpcInfo>(system_->InnerObjectToUnionValue(p));
    // A broadcast with no manager name is local too, so `CallRemote` can count on a name being
    // there.
    return IsCurrentManager(call.ManagerName, call.UUID) ? CallLocal(call) : CallRemote(call);
  });
}

Ref<BaseEvent> LuaEventManager::CallRemote(const LuaRpcInfo& call) {
  const Text to = call.Broadcast ? Text() : GetAddress(*call.ManagerName, call.UUID);
  const auto request = NewMessage<StartEventMessage>(Address(), 0, to);
  request->EventDesc = call.Rpc;
  request->Argument = call.Arg;
  request->IsStartEvent = call.IsStartEvent;
  const Ref<BaseEvent> e = call.Broadcast
                               ? Ref<BaseEvent>(New<RemoteMultiLocalEvent>(*call.ManagerName, request, call.Config))
                               : Ref<BaseEvent>(New<RemoteLocalEvent>(request));
  if (call.IsStartEvent) return StartEvent(e);
  const Ref<BaseEvent> parent = RequireParent(call.ParentEvent);
  if (!parent) return nullptr;
  parent->AddChild(e);
  return e;
}

Ref<BaseEvent> LuaEventManager::CallLocal(const LuaRpcInfo& call) {
  const Ref<BaseEvent> e = CreateEvent(call.Rpc.value_or(""));
  const auto& record = Required(Decorator::Get(e->RuntimeType()));
  // The function is used only for triggers below, so one given without `IsTriggerEvent` would
  // silently never be called.
  if (record.IsListenEvent() && call.CallBack && !call.IsTriggerEvent) {
    throw ArgumentError(FormatText("'{0}' calls its function only as \"Listen\"", call.Rpc));
  }
  e->Arg = FromArgumentTable(call.Arg, record.ArgIndex);
  // As a root, the one synchronous event that works on its parent would do nothing.
  const bool needsParent = As<StopParentEvent>(e) && (call.ParentEvent != 0 || PeekLuaEvent());
  // StopParentEvent called from a running script goes on to become a child; with `ParentEvent` 0
  // and no current event it starts as a root like the others.
  if (record.IsSyncEvent() && !needsParent) return StartEvent(e, true);

  const Ref<BaseEvent> parent = RequireParent(call.ParentEvent);
  if (!parent) return nullptr;
  // Before `AddChild`, so that a trigger raised while the event is added is not missed.
  if (call.IsTriggerEvent) PassTriggers(*e, parent, call.CallBack);
  parent->AddChild(e);
  return e;
}

int32_t LuaEventManager::ContinueWith(int32_t id, const Any& fnObj) {
  // Holds the script system itself, as the manager may have let go of it by the time the action
  // runs.
  const BaseEvent::Action action = [system = system_, fnObj] {
    SafeCallFunction(system->CastToLuaFunction(fnObj), {});
  };
  if (const Ref<BaseEvent> before = FindUnended(id)) {
    const Ref<BaseEvent> container = before->ContinueWith(action);
    if (!container->Mgr()) StartEvent(container);  // scripts only get its ID, so they could not
    return container->ID();
  }
  // The event is over or unknown, so nothing is left to wait for. The continuation runs under the
  // current event, and without one `Current` throws.
  const Ref<BaseEvent> e = BaseEvent::CreateContinuation(action, id);
  Current()->Do(e);
  return e->ID();
}

// ---- the current event ----

Ref<LuaWorldEvent> LuaEventManager::Current() const {
  // A trigger callback has none on top of the stack, so this throws there even when another
  // event's script call lies beneath it.
  Ref<LuaWorldEvent> current = PeekLuaEvent();
  if (!current) throw InvalidOperationError("There is no current event");
  return current;
}

void LuaEventManager::PopLuaEvent() {
  if (!currentStack_.empty()) currentStack_.pop_back();  // a script may have disposed the manager
}

int32_t LuaEventManager::GetCurrentEventID() const {
  const auto current = PeekLuaEvent();
  return current ? current->ID() : 0;
}

LuaWorldEvent::IDs LuaEventManager::ReadIDs(const Any& list) const {
  LuaWorldEvent::IDs ids;
  system_->InnerObjectToUnionValue(list).ForEachElement(
      [&](const UnionValue&, const UnionValue& id) { ids.push_back(id.ToInt32()); });
  return ids;
}

void LuaEventManager::ListenEvent(int32_t id, const Any& cb) {
  const Ref<BaseEvent> e = GetEvent(id);
  if (!e) return LogError(FormatText("not found event {0}", id));
  const auto function = system_->CastToLuaFunction(cb);
  if (!function) throw Exception("cb == null");
  Current()->BindTrigger(*e, function);
}

void LuaEventManager::RemoveEventListen(int32_t id) {
  if (const auto e = GetEvent(id)) Current()->RemoveBindTrigger(*e);
}

// ---- any event ----

Ref<BaseEvent> LuaEventManager::FindUnended(int32_t id) const {
  Ref<BaseEvent> e = GetEvent(id);
  return e && !e->IsOver() ? e : nullptr;
}

void LuaEventManager::StopEvent(int32_t id, bool success, const Text& reason) {
  if (const auto e = FindUnended(id)) e->Stop(success, reason);
}

void LuaEventManager::TriggerLuaEvent(int32_t eid, const Any& p) {
  const Ref<BaseEvent> e = FindUnended(eid);
  if (!e || e->IsBeforeStop()) return;
  const UnionValue table = system_->InnerObjectToUnionValue(p);
  // {1: 5, 2: 6, len: 2} triggers with the array of 5 and 6; where the table gives no array, the
  // value under 1 is passed by itself.
  const UnionValue values = FromArgumentTable(table, true);
  e->Trigger(values.IsArray() ? values : FromArgumentTable(table, false));
}

void LuaEventManager::SetEventOutput(int32_t id, const Any& obj) {
  if (const auto e = FindUnended(id)) {
    // The event's type decides the form here by the same rule that `GetEventOutput` uses to pack
    // it again.
    e->Output = FromArgumentTable(system_->InnerObjectToUnionValue(obj), HasIndexedOutput(&e->RuntimeType()));
  }
}

Any LuaEventManager::GetEventOutput(int32_t id) const {
  const auto outcome = OutcomeOf(id);
  if (!outcome) return Any();
  const bool unpack = HasIndexedOutput(outcome->EventType);
  UnionValue told = UnionValue::NewMap();
  told.SetElement("IsSuccess", outcome->IsSuccess);
  told.SetElement("UnpackOutput", unpack);
  // A success with the indexed output 7 tells the script {1: 7, len: 1}; a failure's output goes
  // out as it is.
  told.SetElement("Output", unpack && outcome->IsSuccess ? ToArgumentTable(outcome->Output) : outcome->Output);
  return UnionValueToLuaObject(told);
}

Any LuaEventManager::GetEventSandbox(int32_t id) const {
  const auto e = As<LuaWorldEvent>(FindUnended(id));
  return e ? e->GetSandbox() : Any();
}

int32_t LuaEventManager::GetParentEventID(int32_t id) const {
  const Ref<BaseEvent> e = GetEvent(id);
  const Ref<BaseEvent> parent = e ? e->Parent() : nullptr;
  return parent ? parent->ID() : 0;
}

int32_t LuaEventManager::GetRootEventID(int32_t id) const {
  const Ref<BaseEvent> e = GetEvent(id);
  return e ? e->RootEvent()->ID() : 0;
}

bool LuaEventManager::IsEventStoped(int32_t id) const {
  // Also true for 0, which `LuaWorldEvent::WaitFor` puts into an empty list to end the wait.
  return !FindUnended(id);
}

bool LuaEventManager::IsEventSuccess(int32_t id) const {
  const auto outcome = OutcomeOf(id);
  return outcome && outcome->IsSuccess;
}

}  // namespace QuarnCore::GameEvent
