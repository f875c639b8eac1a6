/*
 * Adds scene and event helpers to the scripted client. Hear subscribes to an event and turns each
 * firing into one line of text, which stays in `heard_` until TakeHeard empties it.
 */
#include "support/client/stage_world.h"

#include "client/scripting/lua_mgr.h"
#include "client/scripting/script_values.h"
#include "data/lua/lua_system.h"
#include "engine/assets/object_template.h"

namespace Support {

using namespace QuarnCore;

StageWorld::StageWorld(const FileTree& assets) {
  // With no assets, neither step runs and the asset layer stays unstarted.
  if (!assets.empty()) Install(assets), Start();
  Run(R"(V2, V3 = QuarnCore.Geometry.Vector2, QuarnCore.Geometry.Vector3
    function fire(name, payload) EventManager.Fire(name, payload or {}) end)");
}

void StageWorld::Package(const std::string& name, std::string_view xml) {
  Put("data/Resources/" + name + ".prefab", xml);
}

Ref<Engine::SceneObject> StageWorld::Make(std::string_view xml) {
  const auto source = Engine::ReadObjectTemplate(xml);
  const auto copy = source->Copy();
  // The name is set from the source, so this has to come before the source is destroyed.
  copy->SetName(source->Name());
  Engine::DestroyNow(source);
  return copy;
}

void StageWorld::SetGlobal(const std::string& name, const Any& value) {
  Client::LuaMgr::Instance().LuaSystem->SetGlobalValue(name, value);
}

void StageWorld::Hear(const std::string& eventName) {
  // "Event.Battle.EnterBattle" is written as "EnterBattle". A name without a dot stays whole,
  // because npos + 1 is 0.
  subscriptions_.emplace_back(eventName, [this, name = eventName.substr(eventName.rfind('.') + 1)](const Any& payload) {
    std::string line = name;
    if (Client::IsTable(payload)) {
      for (const auto& [key, value] : Client::PairsOf(payload)) line += " " + key.ToString() + "=" + value.ToString();
    } else if (payload) {
      line += " " + payload.ToString();
    }
    heard_.push_back(line);
  });
}

}  // namespace Support
