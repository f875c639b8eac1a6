/*
 * Registers the event managers, and the objects they give out, with the Lua binder.
 * `BindGameEvents` is the entry and runs three steps: result types, the general manager, then the
 * Lua manager that derives from it. Most members are bound directly by pointer; lambdas stand
 * where a call needs another signature, a wrapped result or a choice between overloads. The quoted
 * strings are the names that scripts use, so changing one breaks the scripts that call it, while
 * renaming a C++ member does not.
 */
#include "gameevent/lua/bindings.h"

#include "core/collections/array.h"
#include "gameevent/lua/lua_event_manager.h"
#include "gameevent/messages/event_messages.h"
#include "lua/binder.h"

// Scripts get the broker as a plain pointer through the static property `MessageBroker`, not as a
// counted reference. The specialization has to stand before the first use of the constant for this
// type, so it precedes the bindings.
template <>
inline constexpr bool QuarnCore::Lua::kOutlivesScripts<QuarnCore::GameEvent::MessageBroker> = true;

namespace QuarnCore::GameEvent {
namespace {

using ScriptTick = std::function<void(Ref<TimeTaskMS>)>;

// A script may keep the task that its handler is given, so it gets a counted reference.
Ref<TimeTaskMS> AddScriptTask(ScriptTick tick, FunctionRef<Ref<TimeTaskMS>(TickHandler)> add) {
  // Checked before wrapping, as the lambda below is never empty and would hide a missing handler
  // until the first tick.
  RequireArgument(tick, "handler");
  // The task does not exist until `add` returns, yet its handler must be able to name it. So both
  // share this slot, which is filled afterwards. The reference in it is weak because a counted
  // one, held by the task's own handler, would keep the task alive for good.
  const auto self = New<WeakRef<TimeTaskMS>>();
  // The manager's tick passes a plain reference, which is ignored; the script is given the counted
  // one from the slot.
  Ref<TimeTaskMS> task = add([self, tick = std::move(tick)](TimeTaskMS&) { tick(self->lock()); });
  *self = task;
  return task;
}

// What the managers hand to scripts.
void BindResults(Lua::Binder& binder) {
  // None of the three classes here gets a constructor. A script obtains them from a manager, for
  // example an event from `CreateEvent`, a task from `AddTimeTask` and the generator from
  // `Random`.
  binder.Class<BaseEvent>("QuarnCore.GameEvent.Events.BaseEvent")
      .Property("ID", &BaseEvent::ID)
      .Property("State", &BaseEvent::State)
      .Property("ResultReason", &BaseEvent::ResultReason);
  binder.Class<TimeTaskMS>("QuarnCore.TimeTaskMS")
      .Method("Dispose", [](TimeTaskMS& self) { self.Dispose(); })
      .Method("Pause", &TimeTaskMS::Pause)
      .Method("Resume", &TimeTaskMS::Resume)
      .Property("TickCount", &TimeTaskMS::TickCount);
  // The two forms of `Next` share one script name and differ in their number of arguments, so each
  // needs a lambda that fixes its signature.
  binder.Class<IRandom>("QuarnCore.IRandom")
      .Method("Next", [](IRandom& self, int32_t n) { return self.Next(n); })
      .Method("Next", [](IRandom& self, int32_t lo, int32_t hi) { return self.Next(lo, hi); })
      .Method("NextDouble", &IRandom::NextDouble);
}

// Binds what all managers share. `RootEventsDesc` is copied into an `Array` object for the script.
// `RemoteAction` is read with `load` and written by assignment, so a script handles a copy of the
// action and not the member itself. `CreateEvent` is bound twice, for a class name and for a
// `Type`; the second goes through `Required` because it arrives as a pointer, while the manager
// takes a reference.
void BindManager(Lua::Binder& binder) {
  using M = EventManager;
  binder.Class<M>("QuarnCore.GameEvent.EventManager")
      .Constructor<std::string, Text>()
      .Static("GetAddress", &M::GetAddress)
      .Constant("AddressSeparatorChar", Any(char16_t{M::AddressSeparatorChar}))
      .StaticProperty("MessageBroker", [] { return &M::MessageBroker(); })
      .ReadOnly("Random", &M::Random)
      .Property("Logger", &M::Logger)
      .Property("Name", &M::Name)
      .Property("UUID", &M::UUID)
      .Property("Address", &M::Address)
      .Property("EventCount", &M::EventCount)
      .Property("CurrentRootEvent", &M::CurrentRootEvent)
      .Property("IsRunning", &M::IsRunning)
      .Property("IsFirstStarting", &M::IsFirstStarting)
      .Property("IsInUpdate", &M::IsInUpdate)
      .Property("LastUpdateTickMS", &M::LastUpdateTickMS)
      .Property("RootEventsDesc", [](M& self) { return New<Array<Text>>(self.RootEventsDesc()); })
      .Property(
          "RemoteAction", [](M& self) { return self.RemoteAction.load(); },
          [](M& self, M::RemoteActionType action) { self.RemoteAction = action; })
      .Method("Start", &M::Start)
      .Method("Update", &M::Update)
      .Method("Stop", &M::Stop)
      .Method("Pause", &M::Pause)
      .Method("ReStart", &M::ReStart)
      .Method("EnterUpdate", &M::EnterUpdate)
      .Method("StartEvent", [](M& self, const Ref<BaseEvent>& e) { return self.StartEvent(e); })
      .Method("QueueAction", &M::QueueAction)
      .Method("CreateEvent", [](M& self, const std::string& name) { return self.CreateEvent(name); })
      .Method("CreateEvent", [](M& self, const Type* type) { return self.CreateEvent(Required(type)); })
      .Method("GetEvent", &M::GetEvent)
      .Method("OnReceiveMessage", &M::OnReceiveMessage)
      .Method("GetObject", [](M& self, const std::string& key) { return self.GetObject(key); })
      .Method("PutObject", &M::PutObject)
      .Method("AddTimeTask",
              [](M& self, int32_t intervalMS, int32_t delayMS, int32_t repeat, ScriptTick tick) {
                // The inner lambda captures by reference, which is enough because `AddScriptTask`
                // calls it before returning and does not keep it.
                return AddScriptTask(tick,
                                     [&](TickHandler h) { return self.AddTimeTask(intervalMS, delayMS, repeat, h); });
              })
      .Method("AddTimeDelayMS",
              [](M& self, int32_t ms, ScriptTick tick) {
                // `h` is the wrapper made in `AddScriptTask`, not the script's own function.
                // Passing `tick` straight to the manager would lose the counted reference.
                return AddScriptTask(tick, [&](TickHandler h) { return self.AddTimeDelayMS(ms, h); });
              })
      .Method("AddTimePeriodicMS",
              [](M& self, int32_t ms, ScriptTick tick) {
                // Here the script chooses only the interval, whereas `AddTimeTask` also takes a
                // delay and a repeat count.
                return AddScriptTask(tick, [&](TickHandler h) { return self.AddTimePeriodicMS(ms, h); });
              })
      .Method("Log", &M::Log)
      .Method("LogWarn", &M::LogWarn)
      .Method("LogError", &M::LogError)
      .Method("LogStackTrace", &M::LogStackTrace)
      .Method("LogException",  // a script's errors are values
              [](M& self, const Any& error) {
                // An empty value logs nothing. Any other is turned into text and wrapped in an
                // `Exception`, since the manager takes an exception pointer: the error value "no
                // target" is logged as an `Exception` with that text.
                if (error) self.LogException(std::make_exception_ptr(Exception(error.ToString())));
              })
      .Method("__tostring", &M::ToString);
}

void BindLuaManager(Lua::Binder& binder) {
  using M = LuaEventManager;
  // `EventManager` is named as the base, so only what the Lua manager adds is listed. Its
  // constructor takes an adapter after the two arguments of the general one. `DefaultAdapter` is
  // static, and so shared by all managers, while `LuaAdapter` belongs to one manager and is bound
  // with a getter alone. `Config`, `RootPath` and `CustomMainLua` are bound as fields.
  binder.Class<M, EventManager>("QuarnCore.GameEvent.Lua.LuaEventManager")
      .Constructor<std::string, Text, Ref<Lua::ILuaAdapter>>()
      .StaticField("DefaultAdapter", &M::DefaultAdapter)
      .Property("LuaAdapter", [](M& self) { return self.LuaAdapter; })
      .Property("LuaSystem", &M::LuaSystem)
      .Field("Config", &M::Config)
      .Field("RootPath", &M::RootPath)
      .Field("CustomMainLua", &M::CustomMainLua)
      .Method("IsCurrentManager", &M::IsCurrentManager)
      .Method("StartLuaEvent", &M::StartLuaEvent)
      .Method("AddLuaEventTo", &M::AddLuaEventTo)
      .Method("AddLuaEvent", &M::AddLuaEvent)
      .Method("CallSharpApi", &M::CallSharpApi)
      .Method("ContinueWith", &M::ContinueWith)
      .Method("GetCurrentEventID", &M::GetCurrentEventID)
      .Method("IsBeforeStop", &M::IsBeforeStop)
      .Method("Wait", &M::Wait)
      .Method("WaitAll", &M::WaitAll)
      .Method("WaitAny", &M::WaitAny)
      .Method("WaitSelect", &M::WaitSelect)
      .Method("WaitParallel", &M::WaitParallel)
      .Method("ListenEvent", &M::ListenEvent)
      .Method("RemoveEventListen", &M::RemoveEventListen)
      .Method("PushLuaEvent", &M::PushLuaEvent)
      .Method("PopLuaEvent", &M::PopLuaEvent)
      .Method("StopEvent", &M::StopEvent)
      .Method("TriggerLuaEvent", &M::TriggerLuaEvent)
      .Method("SetEventOutput", &M::SetEventOutput)
      .Method("GetEventOutput", &M::GetEventOutput)
      .Method("GetEventSandbox", &M::GetEventSandbox)
      .Method("GetParentEventID", &M::GetParentEventID)
      .Method("GetRootEventID", &M::GetRootEventID)
      .Method("IsEventExists", &M::IsEventExists)
      .Method("IsEventStoped", &M::IsEventStoped)
      .Method("IsEventSuccess", &M::IsEventSuccess)
      .Method("CallFunction", &M::CallFunction)
      .Method("GenNamespaceApi", &M::GenNamespaceApi)
      .Method("UnionValueToLuaObject", &M::UnionValueToLuaObject)
      .Method("SetFileDirty", &M::SetFileDirty);
}

}  // namespace

// The types that managers return are registered before the managers, and the base manager before
// the derived one. A new class that serves as a base or a result here should keep to that order.
void BindGameEvents(Lua::Binder& binder) {
  BindResults(binder);
  BindManager(binder);
  BindLuaManager(binder);
}

}  // namespace QuarnCore::GameEvent
