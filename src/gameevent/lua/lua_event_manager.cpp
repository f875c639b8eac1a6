/*
 * Ties the life of a script system to the run of a manager. A start creates the system, runs the
 * main script in it and hands over the manager; updates, root event stops and the manager's own
 * stop are then passed on, and that stop also disposes the system. The calls into scripts go
 * through `system_`, which is empty before a start and after a stop, so code that can run at such
 * times has to check it.
 */
#include "gameevent/lua/lua_event_manager.h"

#include "core/log/exception_ext.h"
#include "core/text/text_utils.h"
#include "gameevent/lua/api_module.h"
#include "gameevent/lua/lua_string_code.h"
#include "gameevent/lua/script_calls.h"
#include "io/files/cfiles.h"

// The manager's script system, and its calls into the scripts.
namespace QuarnCore::GameEvent {

QUARN_DESCRIBE(LuaEventManager) {
  d.Class("QuarnCore.GameEvent.Lua.LuaEventManager", Base<EventManager>);
}

LuaEventManager::LuaEventManager(const std::string& name, const Text& uid, Ref<Lua::ILuaAdapter> adapter)
    : EventManager(name, uid, TypeOf<LuaEventManager>()), LuaAdapter(adapter ? std::move(adapter) : DefaultAdapter) {}

void LuaEventManager::OnStart(const Text& reason) {
  CreateLuaSvr();
  const Any self(StaticCast<LuaEventManager>(shared_from_this()));
  if (CustomMainLua && !CustomMainLua->empty()) {
    system_->DoFile(RootPath + *CustomMainLua);
  } else {
    // Set before the chunk runs, since the built-in runtime finds its manager there; a custom main
    // script gets it only from the call below.
    system_->SetGlobalValue("CurrentManager", self);
    system_->DoString(std::string(LuaStringCode::Code));
  }
  InvokeLuaGlobalFunction("SetCurrentEventManager", {self, reason});
}

void LuaEventManager::CreateLuaSvr() {
  // The loggers hold the manager weakly, as a strong reference kept by the system that it owns
  // would be a cycle. Text logged after the manager is gone is dropped.
  const auto logWith = [weak = weak_from_this()](void (EventManager::*log)(const std::string&)) {
    return [weak, log](const std::string& text) {
      if (const auto self = weak.lock()) ((*self).*log)(text);
    };
  };
  auto system = LuaAdapter->CreateLuaSystem(logWith(&EventManager::Log), logWith(&EventManager::LogError),
                                            {&TypeOf<LuaEventManager>()});
  // No separator is added, so `RootPath` has to end with one: with "data/", `require "a"` looks
  // for a.lua and then data/event_script/a.lua.
  system->CastToLuaTable(system->GetGlobalValue("package"))->Set("path", "?.lua;" + RootPath + "event_script/?.lua");
  system_ = std::move(system);
}

void LuaEventManager::ClearLuaSvr() {
  // `system_` is empty before `Dispose` runs, so that calls made meanwhile find no system, and a
  // second call here does nothing.
  if (const auto system = std::exchange(system_, nullptr)) system->Dispose();
}

void LuaEventManager::OnUpdate() {
  if (system_) system_->Update();  // a script may have stopped the manager in this pass
}

void LuaEventManager::OnBeforeStop() {
  InvokeLuaGlobalFunction("OnEventManagerBeforeStop");
}

void LuaEventManager::OnStop() {
  InvokeLuaGlobalFunction("OnEventManagerStop");
  ClearLuaSvr();
}

void LuaEventManager::OnEventStop(BaseEvent& e) {
  if (!e.Parent()) InvokeLuaGlobalFunction("OnRootEventStop", {e.ID()});
}

void LuaEventManager::Disposing() {
  // Keeps the manager alive to the end, where the stack is still to be cleared.
  const auto self = shared_from_this();
  try {
    EventManager::Disposing();
  } catch (const std::exception&) {
    ClearLuaSvr();  // the error may have kept `OnStop` from it
    currentStack_.clear();
    throw;
  }
  currentStack_.clear();
}

void LuaEventManager::LogException(const std::exception_ptr& e) {
  std::string text;
  try {
    // Rethrown only to get at the error's object. Without an error or a system `text` stays empty,
    // and the base class logs instead.
    if (e && system_) std::rethrow_exception(e);
  } catch (const std::exception& error) {
    text = system_->FormatException(error);
  }
  if (text.empty()) return EventManager::LogException(e);
  LogError(text);
}

Any LuaEventManager::InvokeLuaGlobalFunction(const std::string& name, std::initializer_list<Any> args) const {
  if (!system_) return Any();
  return SafeCallFunction(system_->CastToLuaFunction(system_->GetGlobalValue(name)), args);
}

Ref<BaseEvent> LuaEventManager::CreateServerEntityEvent(const std::string& eType, const UnionValue& arg) try {
  return CreateLuaEvent(InvokeLuaGlobalFunction("CreateServerEventTable", {eType, UnionValueToLuaObject(arg)}));
} catch (const std::exception&) {
  return nullptr;  // the caller is told "invalid message"
}

Any LuaEventManager::CallFunction(const std::string& strFn, const std::vector<Any>& objs) {
  const auto updating = LockUpdating();
  try {
    // With "Api.Task.Run", `Api` is read from the globals, `Task` from that table and `Run` from
    // the next.
    const std::vector<std::string_view> path = CUtils::Split(strFn, '.');
    Any value = system_->GetGlobalValue(std::string(path.front()));
    for (const std::string_view name : std::span(path).subspan(1)) value = system_->CastToLuaTable(value)->Get(name);
    return system_->CastToLuaFunction(value)->Call(objs);
  } catch (const std::exception&) {
    LogError(FormatText("call lua api {0} error,LuaSystem: {1}", strFn, system_ ? "ILuaSystem" : ""));
    TryFixException(std::current_exception());
    return Any();
  }
}

void LuaEventManager::GenNamespaceApi(const Any& nameSpaceInfo, const std::string& targetFullPath, const Text& group) {
  std::string text;
  try {
    std::vector<std::string> namespaces;
    if (const UnionValue given = system_->InnerObjectToUnionValue(nameSpaceInfo); given.IsArray()) {
      given.ForEachElement([&](const UnionValue&, const UnionValue& name) { namespaces.push_back(name.ToString()); });
    } else {
      namespaces.push_back(nameSpaceInfo.As<std::string>());
    }
    text = MakeApiModule(namespaces, group.value_or(""), *this);
    IO::CFiles::WriteAllText(targetFullPath, text);
  } catch (const std::exception& error) {
    // `text` is declared outside the try so that this line can show it: it holds the module when
    // the write failed, and is empty when an earlier step did.
    LogWarn("GenNamespaceApi targetFullPath::::" + targetFullPath + " ret.ToString():::: " + text + "   " +
            ExceptionExt::MessageAndStack(error));
  }
}

}  // namespace QuarnCore::GameEvent
