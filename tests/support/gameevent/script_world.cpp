/*
 * Sets up a Lua event manager for one test, with a folder below /tmp and a Lua machine of its own.
 * The constructor creates the manager through the shared factory and writes its configuration
 * module. Tests then add scripts on disk or in the adapter's memory and execute code in the
 * manager's Lua system. On destruction the manager is disposed before its machine is closed, and
 * the folder goes last.
 */
#include "support/gameevent/script_world.h"

#include <unistd.h>

#include <filesystem>

#include "data/lua/vexa_system.h"
#include "gameevent/lua/bindings.h"
#include "gameevent/managers/event_manager_factory.h"
#include "io/files/cfiles.h"

using namespace QuarnCore;
using namespace QuarnCore::GameEvent;

namespace {

class OwnMachineAdapter : public Lua::ILuaAdapter {
 public:
  OwnMachineAdapter() {
    machine_->Bind(&BindGameEvents);
    // The map is searched at each request, so scripts that are installed after this constructor
    // are found too.
    machine_->SetLoader([this](const std::string& name, std::string&) { return Installed.Get(name); });
  }

  Ref<Lua::ILuaSystem> CreateLuaSystem(const TextHandler&, const TextHandler&,
                                       const std::vector<const Type*>&) override {
    return New<ClientLua::VexaSystem>(machine_);
  }
  void ClearFileCache() override {}
  void RemoveFileCache(const std::string&) override {}
  std::vector<const Type*> GetInnerTypes() override { return {&TypeOf<Lua::Reference>()}; }
  void Close() { machine_->Close(); }

  HashMap<std::string, Text> Installed;

 private:
  const Ref<Lua::Machine> machine_ = New<Lua::Machine>();
};

}  // namespace

// The process id keeps the folders of test processes that run side by side apart.
ScriptWorld::ScriptWorld(const std::string& name, const std::string& settings, const Text& id)
    : Root("/tmp/script_world_" + std::to_string(getpid()) + "_" + name + id.value_or("") + "/") {
  const auto factory = EventManagerFactory::Instance();
  // The factory is shared and the name stays registered when a world ends, so a later world of the
  // same name must not register it again.
  if (!factory->ContainsName(name)) {
    factory->RegisterName(name, [](const std::string& kind, const Text& id) {
      return New<LuaEventManager>(kind, id, New<OwnMachineAdapter>());
    });
  }
  Manager = Cast<LuaEventManager>(factory->CreateEventManager(name, id));
  Manager->RootPath = Root;
  Manager->Config = "config";
  // `name` becomes a bare Lua key and has to be a valid identifier: "Zone" with the settings "A =
  // 1" gives Managers = {Zone = {A = 1}}.
  Write("config.lua", "return {ScriptRootPath = 'scripts/', Managers = {" + name + " = {" + settings + "}}}");
}

ScriptWorld::~ScriptWorld() {
  Manager->Dispose();
  Cast<OwnMachineAdapter>(Manager->LuaAdapter)->Close();
  std::filesystem::remove_all(Root);
}

void ScriptWorld::Write(const std::string& file, const std::string& text) const {
  IO::CFiles::WriteAllText(Root + file, text);
}

void ScriptWorld::Install(const std::string& name, const std::string& text) const {
  Cast<OwnMachineAdapter>(Manager->LuaAdapter)->Installed.Put(Root + name, text);
}

std::string ScriptWorld::Run(const std::string& code) const {
  return Manager->LuaSystem()->DoString(code).ToString();
}

Ref<BaseEvent> ScriptWorld::Spawn(const std::string& body) const {
  const std::string id =
      Run("local Api, Task = EventApi, EventApi.Task return Task.StartEvent(function() " + body + " end)");
  // The chunk returns the event's id as text. stoi throws when that text doesn't begin with a
  // number.
  return Manager->GetEvent(std::stoi(id));
}
