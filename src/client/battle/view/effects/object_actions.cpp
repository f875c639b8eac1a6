/*
 * Runs timed changes of a model's shapes and files them by class. Begin gathers the shapes, Update
 * counts the time down and shows the share that is left, and Dispose clears the action before it
 * goes to its pool.
 */
#include "client/battle/view/effects/object_actions.h"

#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Client::Battles {

void ObjectAction::Begin(const SceneObject& go, int32_t durationMS) {
  _renderers = go.AllInTree<Engine::ShapeRenderer>(false);
  _durationMaxMS = _durationMS = durationMS;
}

void ObjectAction::Update(int32_t deltaMS) {
  _durationMS = std::max(_durationMS - deltaMS, 0);
  IsDone = IsDone || _durationMS == 0;
  // Zero is answered first, so a duration of 0 never reaches ShareOf as a divisor.
  ShowAll(_durationMS == 0 ? 0 : std::min(Game3D::Slave::ShareOf(_durationMS, _durationMaxMS), 1.0f));
}

void ObjectAction::ShowAll(float left) const {
  for (const auto& renderer : _renderers) {
    if (Alive(renderer)) Show(*renderer, left);
  }
}

void ObjectAction::Clear() {
  // This must come before the shapes are dropped, as the hit action turns them white here.
  OnClear();
  _renderers.clear();
  _durationMS = 0;
  IsDone = false;
}

void ObjectAction::Dispose() {
  Clear();
  Disposing();
}

void ObjectDeadAction::Show(Engine::ShapeRenderer& renderer, float left) const {
  renderer.Dissolve = 1 - left;
}

void ObjectHitBlinAction::Show(Engine::ShapeRenderer& renderer, float left) const {
  // A share of 1 gives pure red, 0.6 gives (1, 0.4, 0.4), and 0 gives white.
  renderer.TintColor = {1, 1 - left, 1 - left, 1};
}

void BattleObjectAction::DoObjectAction(Ref<ObjectAction> action, bool overlay) {
  const ObjectAction& added = *action;
  for (Ref<ObjectAction>& filed : _actions) {
    if (const ObjectAction& old = *filed; typeid(old) != typeid(added)) continue;
    // An action that is filed again must not be disposed, or it would be in the pool and in use at
    // once.
    if (overlay && filed != action) filed->Dispose();
    filed = std::move(action);
    return;
  }
  _actions.push_back(std::move(action));
}

void BattleObjectAction::Update(int32_t deltaMS) {
  for (const auto& action : _actions) action->Update(deltaMS);
  std::erase_if(_actions, [](const Ref<ObjectAction>& action) {
    if (!action->IsDone) return false;
    action->Dispose();
    return true;
  });
}

void BattleObjectAction::Clear() {
  for (const auto& action : _actions) action->Dispose();
  _actions.clear();
}

}  // namespace QuarnCore::Client::Battles
