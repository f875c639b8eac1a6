/*
 * Shows each number as a copy of one template text that rises a little in each update until its
 * count runs out. Play puts the copy into Gos, OnUpdate first drops the finished ones and then
 * moves the rest, and Clear removes them all at once.
 */
#include "client/battle/hud/battle_number.h"

#include "client/battle/view/placement.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(BattleNumber) {
  d.Class("BattleNumber", Base<Engine::Component>);
  QUARN_FIELD(num);
  QUARN_FIELD(BattleCamera);
  QUARN_FIELD(isPause);
}

void BattleNumber::Play(int32_t n, const Vector3& p) {
  constexpr Vector2 kOffset(50, 250);
  constexpr int32_t kFrames = 60;
  const Vector2 place = FromScreenMiddle(*BattleCamera, p) + kOffset;
  const Ref<SceneObject> copy = num->Owner()->Copy(num->GetTransform()->Parent());
  copy->Get<Engine::CanvasText>()->Content = std::to_string(n);
  copy->GetTransform()->SetLocalPosition({place, 0});
  Gos.push_back({copy, kFrames});
}

void BattleNumber::OnUpdate() {
  if (isPause) return;
  // This has to come before the loop below, which uses each copy without a test, although one may
  // have been destroyed elsewhere.
  std::erase_if(Gos, [](const NumUnit& unit) {
    if (unit.TimeCount < 0) Engine::Destroy(unit.t);
    return unit.TimeCount < 0 || !Alive(unit.t);
  });
  for (NumUnit& unit : Gos) {
    Engine::Transform& transform = *unit.t->GetTransform();
    transform.SetLocalPosition(transform.LocalPosition() + Vector3::UnitY);
    // Removal waits for a count below 0, so a count of 60 gives 61 moves, and the copy goes in the
    // update after them.
    --unit.TimeCount;
  }
}

void BattleNumber::Clear() {
  isPause = false;
  for (const NumUnit& unit : Gos) Engine::Destroy(unit.t);
  Gos.clear();
}

}  // namespace QuarnCore::Client::Battles
