/*
 * Lets tests talk to the client's Lua machine. Run, Eval and the note functions all reach it
 * through LuaMgr, which must be initialized first. Scripts append lines to the global `notes`, and
 * TakeNotes joins them and starts a new list.
 */
#include "support/client/scripted_world.h"

#include "client/client_types.h"
#include "client/scripting/lua_mgr.h"
#include "data/lua/vexa_system.h"
#include "reflection/access/reflection_util.h"
#include "resources/driver/hollen_driver.h"

namespace Support {

using namespace QuarnCore;

ScriptedWorld::ScriptedWorld() {
  Reflection::ReflectionUtil::RegistAssembly(Client::ClientTypes());
}

ScriptedWorld::~ScriptedWorld() {
  Restart();  // ends the network's thread, which uses the driver's loggers
  Hollen3D::Impl::HollenDriver::Uninstall();
}

Lua::Machine& ScriptedWorld::Scripts() {
  return *Cast<ClientLua::VexaSystem>(Client::LuaMgr::Instance().LuaSystem)->Svr;
}

std::string ScriptedWorld::Eval(const std::string& expression) {
  // Calling `line` turns several values into one string: "1, nil" gives "1 nil".
  return Scripts().DoString("return line(" + expression + ")")[0].As<std::string>();
}

std::string ScriptedWorld::TakeNotes() {
  return Scripts().DoString("local all = table.concat(notes, '; ') notes = {} return all")[0].As<std::string>();
}

std::string ScriptedWorld::AwaitNotes(int count) {
  // Counts all notes not yet taken, including those from before this call.
  StepUntil([&] { return std::stoi(Eval("#notes")) >= count; }, 0.002f);
  return TakeNotes();
}

std::string ScriptedWorld::WholeLog() const {
  std::string text;
  for (const Engine::LogLine& line : Lines) text += line.Message + "\n" + line.StackTrace + "\n";
  return text;
}

void ScriptedWorld::DefineNotes() {
  // table.pack records the count in `n`, so nil arguments in the middle or at the end are kept.
  Run(R"(notes = {}
    function line(...)
      local words = table.pack(...)
      for i = 1, words.n do words[i] = tostring(words[i]) end
      return table.concat(words, " ")
    end
    function note(...) notes[#notes + 1] = line(...) end)");
}

}  // namespace Support
