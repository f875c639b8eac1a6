#pragma once

#include <string>
#include <vector>

#include "data/lua/lua_system.h"

namespace QuarnCore::Client {

// The host of the scripts that run screens and game flow. Main thread only; it lasts as long as the engine.
class LuaMgr {
 public:
  // Calls the scripts once a frame, after the components of the default order and so after the network.
  class FrameUpdate;

  static LuaMgr& Instance();

  // None until `Init`.
  Ref<Lua::ILuaSystem> LuaSystem;

  // Needs the adapter: see StartScriptServices.
  void Init();
  // Runs "Startup/StartupCtrl.lua". Whatever `OnFrameUpdate` is after that is called in every frame from now on.
  void NotifyStarting();
  // Tells the scripts, and replaces their state by a new one in which none has run. Not from inside a script.
  void RestartLuaEnv(const Text& reason);

  // A script's error is logged, and the result is none.
  Any DoFile(const std::string& file) const { return LuaSystem->DoFile(file); }
  // For the scripts that the start can't go on without: an error, and a missing script, is a StartFailure.
  void RunStartScript(const std::string& file) const;
  // A global function by its dotted name; none when there is no such function.
  Ref<Lua::ILuaFunction> FindFunction(const std::string& name) const;
  // Finds one and calls it. The result is none when there is no such function, else as `ILuaFunction` gives it; a
  // script's error is logged and raised as "lua call error".
  Any CallFunction(const std::string& name, const std::vector<Any>& args = {}) const;
  void OnFrameUpdate() const;

  static void LogHandler(const std::string& text);
  static void ErrorHandler(const std::string& text);

 private:
  void TakeSystem();
  void SetUpEnvironment(const Text& reason, bool restart);

  Ref<Lua::ILuaFunction> mUpdateFunc;
  std::string mLastStartReason;
};

}  // namespace QuarnCore::Client
