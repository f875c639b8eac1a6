#include "support/client/screen_world.h"

#include "client/bindings/widget_bindings.h"
#include "client/from_shell.h"
#include "client/red_dots/red_dot_bindings.h"
#include "client/screen_types.h"
#include "client/sdk/sdk_bindings.h"
#include "client/sound/sound_bindings.h"
#include "client/tools/developer/developer_bindings.h"
#include "client/ui/window_bindings.h"
#include "engine/scene/scene.h"
#include "reflection/access/reflection_util.h"

namespace Support {

using namespace QuarnCore;
using namespace QuarnCore::Client;

ScreenWorld::ScreenWorld() : Scripts({.Error = [](const std::string& text) { Engine::EngineLog::Error(text); }}) {
  Reflection::ReflectionUtil::RegistAssembly(ScreenTypes());
  for (const auto bind : {BindWidgets, BindWindows, BindSound, BindSdks, BindRedDots, BindDeveloperTools}) {
    Scripts.Bind(bind);
  }
  Run(R"(notes = {}
    function note(...)
      local words = table.pack(...)
      for i = 1, words.n do words[i] = tostring(words[i]) end
      notes[#notes + 1] = table.concat(words, " ")
    end)");

  FromShell::isDebug = FromShell::IsFileResType = true;
  FromShell::DoString = [this](const std::string& chunk) { Run(chunk); };
  FromShell::CallFunction = [this](const std::string& name, const std::vector<Any>& args) {
    Ref<Lua::Function> function;
    const auto results =
        Scripts.GetGlobal(name).TryGet(function) && function ? function->Call(args) : std::vector<Any>();
    return results.empty() ? Any() : results[0];
  };
  FromShell::Fire = [this](const std::string& name, const std::vector<Any>& data) { Bus(name, data); };
  FromShell::Subscribe = [this](const std::string& name, std::function<void()> handler) {
    const EventToken token =
        Bus.Subscribe([=](const std::string& fired, auto&) { fired == name ? handler() : void(); });
    return [this, token] { Bus.Unsubscribe(token); };
  };
  FromShell::GetFontPath = [](const std::string& name) { return "font/" + name + ".ttf"; };
  FromShell::AddFpsLogic = [](auto&) {};
}

ScreenWorld::~ScreenWorld() {
  Engine::Scene::Current().DestroyAll();  // while the bus and the scripts are still there
}

std::string ScreenWorld::TakeNotes() {
  return Scripts.DoString("local all = table.concat(notes, '; ') notes = {} return all")[0].As<std::string>();
}

std::string ScreenWorld::WholeLog() const {
  std::string text;
  for (const Engine::LogLine& line : Lines) text += line.Message + "\n" + line.StackTrace + "\n";
  return text;
}

}  // namespace Support
