#include "client/scripting/lua_bridge.h"

#include "reflection/type.h"

namespace QuarnCore::Client::LuaBridge {

QUARN_DESCRIBE(QueltSimple) {
  d.Class("LuaBridge.QueltSimple", Base<Engine::Component>);
}

QUARN_DESCRIBE(QueltUpdate) {
  d.Class("LuaBridge.QueltUpdate", Base<Engine::Component>);
}

// A script's function mostly holds the component that holds it; destruction opens that ring.
void QueltSimple::OnDestroy() {
  Forward(std::exchange(actionDestroyed, nullptr));
  data = nullptr;
  actionCreated = actionStarted = actionEnabled = actionDisabled = actionQuitting = nullptr;
  actionPaused = actionFocused = nullptr;
}

void QueltUpdate::OnUpdate() {
  if (const ObjectAction action = actionUpdate) action(Owner());
}

void QueltUpdate::OnDestroy() {
  data = nullptr;
  actionUpdate = nullptr;
}

}  // namespace QuarnCore::Client::LuaBridge
