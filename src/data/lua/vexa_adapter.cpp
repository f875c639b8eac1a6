#include "data/lua/vexa_adapter.h"

#include <filesystem>
#include <fstream>
#include <sstream>

#include "data/lua/lua_data_center.h"
#include "data/lua/vexa_system.h"
#include "files/resource.h"
#include "lua/core_classes.h"

namespace ClientLua {

using namespace QuarnCore;

namespace {

Text ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw IOError("Could not read " + path.string());
  std::ostringstream text;
  text << file.rdbuf();
  return std::move(text).str();
}

// A file among the scripts that came with the program; a name can't lead out of their folder.
Text ReadInstalled(const std::string& name, std::string& path) {
  const std::filesystem::path relative = std::filesystem::path(name).lexically_normal();
  if (relative.is_absolute() || *relative.begin() == "..") return std::nullopt;
  const auto full = std::filesystem::path(VexaAdapter::Host.StreamingAssetsPath) / "ClientScript" / relative;
  if (!std::filesystem::is_regular_file(full)) return std::nullopt;
  Text text = ReadFile(full);
  path = full.string();
  return text;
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
  state->SetLoader(&LoadFile);
  mainState = std::move(state);
}

void VexaAdapter::ReStartMainState() {
  if (mainState) mainState->Close();
  mainState = nullptr;
  InitMainState();
}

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
  if (file.starts_with("HotUpdate/")) {
    if (Text text = ReadInstalled(file, path)) return text;
  }
  if (Text text = Host.LoadScript ? Host.LoadScript("lua/" + file) : std::nullopt) return text;
  try {
    return ReadInstalled(file, path);
  } catch (const std::exception& error) {
    if (mainState) mainState->ReportWarning(std::string("VexaAdapter raw lua fallback error: ") + error.what());
    return std::nullopt;
  }
}

}  // namespace ClientLua
