/*
 * Owns the main script state that the client's systems share, and finds the scripts for it.
 * CreateLuaSystem starts the state on first use, and the loader installed by InitMainState sends
 * script requests to LoadFile. Host has to be filled before that, since its handlers and classes
 * are read when the state is made.
 */
#include "data/lua/vexa_adapter.h"

#include "data/lua/lua_data_center.h"
#include "data/lua/vexa_system.h"
#include "files/join_inside.h"
#include "files/resource.h"
#include "lua/core_classes.h"

namespace ClientLua {

using namespace QuarnCore;

namespace {

// A file among the scripts that came with the program.
Text ReadInstalled(const std::string& name, std::string& path) {
  const std::string full = IO::JoinInside(VexaAdapter::Host.StreamingAssetsPath + "/ClientScript", name);
  const Ref<Array<uint8_t>> bytes = IO::Resource::LoadData("file://" + full);
  if (!bytes) return std::nullopt;
  // Set only once the data was read, so a failed attempt leaves the caller's path alone.
  path = full;
  return std::string(bytes->begin(), bytes->end());
}

}  // namespace

VexaAdapter::VexaAdapter() : mInnerTypes{&TypeOf<Lua::Reference>()} {
  Instance = this;
}

VexaAdapter::~VexaAdapter() {
  if (Instance == this) Instance = nullptr;
}

void VexaAdapter::InitMainState() {
  auto state = New<Lua::Machine>(Lua::Machine::Outputs{Host.Log, Host.LogWarning, Host.LogError});
  std::vector<Lua::BindClasses> classes{&Lua::BindCoreClasses, &Lua::BindLuaDataCenter};
  classes.insert(classes.end(), Host.Classes.begin(), Host.Classes.end());
  state->Bind(classes);
  state->SetLoader([](const std::string& name, std::string& path) {
    if (!path.ends_with(".lua")) path += ".lua";  // what error texts call a script that is no file
    return LoadFile(name, path);
  });
  // Assigned last, so that an error while binding leaves the former state in place.
  mainState = std::move(state);
}

void VexaAdapter::CloseMainState() {
  // If Close throws, the reset below is not reached and the state stays in use.
  if (mainState) mainState->Close();
  mainState = nullptr;
}

void VexaAdapter::ReStartMainState() {
  CloseMainState();
  InitMainState();
}

// Script output goes to the handlers of Host, not to the ones passed here.
Ref<Lua::ILuaSystem> VexaAdapter::CreateLuaSystem(const TextHandler&, const TextHandler&,
                                                  const std::vector<const Type*>&) {
  if (!mainState) InitMainState();
  return New<VexaSystem>(mainState);
}

Ref<Array<uint8_t>> VexaAdapter::GetOrLoadFileBytes(const std::string& file) {
  return IO::Resource::LoadData(file);
}

Text VexaAdapter::LoadFile(const std::string& name, std::string& path) {
  const std::string file = name.ends_with(".lua") ? name : name + ".lua";
  // These are left to the machine's own search.
  if (file.find("LuaConfig") != std::string::npos || file.find("lpeg") != std::string::npos) return std::nullopt;
  // For "HotUpdate/" scripts the installed file wins over the host's asset; for others it is the
  // last resort.
  if (file.starts_with("HotUpdate/")) {
    if (Text text = ReadInstalled(file, path)) return text;
  }
  // Text from the host leaves `path` unchanged, as it has no file of its own.
  if (Text text = Host.LoadScript ? Host.LoadScript("lua/" + file) : std::nullopt) return text;
  try {
    return ReadInstalled(file, path);
  } catch (const std::exception& error) {
    if (mainState) mainState->ReportWarning(std::string("VexaAdapter raw lua fallback error: ") + error.what());
    return std::nullopt;
  }
}

}  // namespace ClientLua
