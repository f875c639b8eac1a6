/*
 * Forwards requests to the SDK's Java plug-in through one static entry, Ask, turning records into
 * JSON texts and enum values into plain integers on the way.
 */
#include "client/sdk/channel/tolva_game_imp.h"

#include "engine/platform/bridge.h"
#include "reflection/type.h"

namespace QuarnCore::Client::tolvaGame {

using Engine::Bridge;

void TolvaGameImp::updateRoleInfoWith(const GameRoleInfo& info, bool isCreateRole) {
  Ask("updateRoleInfo", {ToJson(info), isCreateRole});
}

std::string TolvaGameImp::getExtrasConfig(const std::string& key) {
  if (key.empty()) return "";
  // The extras belong to an instance of another Java class, so this call bypasses Ask and fetches
  // that instance each time.
  const auto extras = Bridge::CallStatic("com.tolvasdk.Extend", "getInstance").As<Ref<Engine::BridgeObject>>();
  return Bridge::Call(extras, "getExtrasConfig", {key}).As<Text>().value_or("");
}

bool TolvaGameImp::isFunctionSupported(FuncType type) {
  return Ask("isFunctionSupported", {static_cast<int32_t>(type)}).As<bool>();
}

Any TolvaGameImp::Ask(const char* method, std::initializer_list<Any> arguments) {
  return Bridge::CallStatic(PluginClass, method, arguments);
}

}  // namespace QuarnCore::Client::tolvaGame
