/*
 * Keeps the client's main Lua state: sets it up, runs the start script, passes on each frame and
 * replaces the state on request. `Init` comes first, then `NotifyStarting`, which looks up the
 * frame function once the start script has run; until then frames reach no script. `RestartLuaEnv`
 * drops that function along with the old state, so `NotifyStarting` has to follow it again.
 * `LuaSystem` and `mUpdateFunc` belong to the current state and must be renewed together with it.
 */
#include "client/scripting/lua_mgr.h"

#include "client/events/event_manager.h"
#include "client/startup/start_failure.h"
#include "data/lua/lua_data_center.h"
#include "data/lua/vexa_adapter.h"
#include "data/lua/vexa_system.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "engine/scene/scene_object.h"
#include "lua/arguments.h"
#include "lua/callback.h"
#include "lua/references.h"

namespace QuarnCore::Client {
namespace {

// The ids are listed anew only after a change, so that a frame makes no table and a callback may add and remove any.
// The chunk's argument calls a function so that an error of it is reported and ends only that call.
constexpr const char* kFrameUpdaters = R"(
local call = ...
local callbacks, lastId, listed = {}, 0, nil

function AddFrameUpdater(cb)
  lastId = lastId + 1
  callbacks[lastId], listed = cb, nil
  return lastId
end

function RemoveFrameUpdater(id)
  callbacks[id], listed = nil, nil
end

local function update(id)
  local cb = callbacks[id]
  if cb then cb(QuarnCore.Engine.FrameTime.Seconds) end
end

function OnFrameUpdate()
  if not listed then
    listed = {}
    for id in pairs(callbacks) do listed[#listed + 1] = id end
    table.sort(listed)
  end
  local ids = listed
  for i = 1, #ids do call(update, ids[i]) end
end
)";

bool IsWindows() {
  using enum Engine::PlatformKind;
  const Engine::PlatformKind platform = Engine::Device::Settings().Platform;
  // True for the Mac editor as well, so scripts that ask "IsWindows" treat it like the Windows
  // platforms.
  return platform == WindowsEditor || platform == WindowsPlayer || platform == MacEditor;
}

}  // namespace

// Lets the engine's frame reach the manager, which is no component itself. The handler is assigned
// only after the component has been added, hence the check before the call.
class LuaMgr::FrameUpdate final : public Engine::Component {
 public:
  std::function<void()> OnUpdateHandler;

  int32_t ExecutionOrder() const override { return 10; }

 private:
  void OnUpdate() override {
    if (OnUpdateHandler) OnUpdateHandler();
  }
};

LuaMgr& LuaMgr::Instance() {
  return Engine::PerEngine<LuaMgr>();
}

void LuaMgr::Init() {
  // Needed before the environment is set up: if a state exists already, its "OnLuaDisposing" is
  // called through this system.
  TakeSystem();
  SetUpEnvironment("LuaMgr.New", false);
  const auto updater = Engine::SceneObject::Create("LuaFrameUpdater");
  // Otherwise a scene change would remove the object, and the scripts' frame updates would end.
  updater->SurvivesSceneLoads = true;
  updater->Add<FrameUpdate>()->OnUpdateHandler = [this] { OnFrameUpdate(); };
}

void LuaMgr::NotifyStarting() {
  Engine::EngineLog::Info("----------------------- NotifyLuaStarting-----------------------");
  RunStartScript("Startup/StartupCtrl.lua");
  // Looked up after the start script, so that a version it defines itself is the one found. The
  // function is kept, so a later change of the global goes unnoticed.
  mUpdateFunc = FindFunction("OnFrameUpdate");
  CallFunction("OnLuaStarting", {mLastStartReason});
  EventManager::Fire("EVENT.UPDATE.ADAPTER_EFFECT");
}

void LuaMgr::RestartLuaEnv(const Text& reason) {
  SetUpEnvironment(reason, true);
}

void LuaMgr::RunStartScript(const std::string& file) const {
  try {
    As<ClientLua::VexaSystem>(LuaSystem)->RunFile(file);
  } catch (...) {
    // Any exception of the start script ends up here as a reported start failure instead of
    // passing to the caller.
    StartFailure::Report(std::current_exception());
  }
}

Ref<Lua::ILuaFunction> LuaMgr::FindFunction(const std::string& name) const {
  return LuaSystem->CastToLuaFunction(LuaSystem->GetGlobalValue(name));
}

Any LuaMgr::CallFunction(const std::string& name, const std::vector<Any>& args) const {
  const Ref<Lua::ILuaFunction> function = FindFunction(name);
  // A script need not define the function; without it the result is an empty `Any`.
  return function ? function->Call(args) : Any();
}

void LuaMgr::OnFrameUpdate() const {
  // The local reference keeps the function alive during the call, as a callback may restart the
  // environment and so clear the member.
  if (const Ref<Lua::ILuaFunction> update = mUpdateFunc) update->Call({Engine::FrameTime::Seconds()});
}

void LuaMgr::LogHandler(const std::string& text) {
  Hollen3D::Debugger::Log(text);
}

void LuaMgr::ErrorHandler(const std::string& text) {
  Hollen3D::Debugger::LogError(text);
}

void LuaMgr::TakeSystem() {
  LuaSystem = Required(ClientLua::VexaAdapter::Instance).CreateLuaSystem(&LogHandler, &ErrorHandler, {});
}

void LuaMgr::SetUpEnvironment(const Text& reason, bool restart) {
  mLastStartReason = reason.value_or("");
  const bool hasState = ClientLua::VexaAdapter::ExistMainState();
  // Runs while the old state can still answer, and also when that state is kept.
  if (hasState) CallFunction("OnLuaDisposing", {mLastStartReason});
  if (restart || !hasState) {
    Required(ClientLua::VexaAdapter::Instance).ReStartMainState();
    // These hold functions of the state that has gone.
    mUpdateFunc = nullptr;
    // Done before the new system is taken and any script runs in it, so that no event calls into
    // the state that has gone.
    EventManager::UnsubscribeAllLua();
    if (Lua::LuaDataCenter::Instance) Lua::LuaDataCenter::Instance->ResetLuaSystem();
    TakeSystem();
  }
  const auto call = [](Lua::Arguments& a) { a.Get<std::function<void(int32_t)>>(0)(a.Get<int32_t>(1)); };
  // Running the chunk defines its three global functions with an empty list, so updaters added
  // earlier are forgotten even if the state was kept. `call` arrives as the chunk's `...`.
  As<ClientLua::VexaSystem>(LuaSystem)->Svr->Load(kFrameUpdaters, "chunk")->Call({Any(New<Lua::HostFunction>(call))});
  LuaSystem->SetGlobalValue("IsWindows", IsWindows());
}

}  // namespace QuarnCore::Client
