/*
 * Runs an obstacle of the runner game: Init sets its kind, number and motion, DoMove starts a
 * tween or a routine for it, and GetHurt counts the number down until DestroySelf ends both the
 * motion and the object. DoMove stops the old motion before a new one, as both would work on the
 * same transform.
 */
#include "client/mini_game/obstruct.h"

#include <cmath>
#include <utility>

#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Runner {

using Engine::Ease;
using Engine::Pace;
using Engine::Tween;

QUARN_DESCRIBE(Obstruct) {
  d.Class("Obstruct", Base<Engine::Component>);
  QUARN_FIELD(numText);
  QUARN_FIELD(fx_hurt);
  QUARN_FIELD(type);
  QUARN_FIELD(param);
  QUARN_FIELD(moveType);
  QUARN_FIELD(moveParam);
  QUARN_FIELD(moveSpeed);
  QUARN_FIELD(rotateSpeed);
}

void Obstruct::OnStart() {
  fx_hurt = GetTransform()->Find("fx_boss");
}

void Obstruct::Init(int32_t newType, int32_t newParam, int32_t newMoveType, int32_t newMoveParam) {
  type = newType;
  param = newParam;
  moveType = newMoveType;
  moveParam = newMoveParam;
  const auto label = GetTransform()->Find("numText");
  numText = label ? label->Owner()->Get<Engine::TextMesh>() : nullptr;
  ShowNumber();
  DoMove();
}

void Obstruct::ShowNumber() {
  // A gate with 3 shows "X3", other types just the number.
  if (Alive(numText)) numText->Content = (type == kGate ? "X" : "") + std::to_string(param);
}

// ---- Motion ----

void Obstruct::StopMoving() {
  // The routine of the swing goes too, as it could otherwise start another tween after the kill.
  StopRoutines();
  Tween::KillAllOf(GetTransform());
}

void Obstruct::DoMove() {
  // With 0, a motion that is already running isn't stopped.
  if (moveType == 0) return;
  StopMoving();
  const Ref<Engine::Transform> transform = GetTransform();
  if (moveType == kSpin) {
    transform->SetLocalAngles({});
    Tween::TurnLocalBy(transform, {0, 360, 0}, Pace::AtSpeed(rotateSpeed))
        ->Eased(Ease::Linear)
        ->Looped(Tween::Endless, Tween::Loop::Restart);
  } else if (moveType == kSwing) {
    // With `moveParam` 90 it starts at -45, where the routine's first swing to 45 begins; at 30
    // degrees a second that takes 3 seconds. The half is a whole number, so 45 gives 22.
    transform->SetLocalAngles({0, -HalfSwing(), 0});
    StartRoutine(DoRotateIE());
  } else if (moveType == kSway) {
    Tween::MoveLocalX(transform, transform->LocalPosition().X - static_cast<float>(moveParam), Pace::AtSpeed(moveSpeed))
        ->Eased(Ease::QuadInOut)
        ->Looped(Tween::Endless, Tween::Loop::Swing);
  }
}

// By the angle itself: of two rotations, only the shorter way between them is known.
Ref<Tween> Obstruct::SwingTo(float end) {
  const Ref<Engine::Transform> transform = GetTransform();
  return Tween::Start(transform, std::abs(2 * end), Pace::AtSpeed(rotateSpeed),
                      [end, place = transform.get()](float share) {
                        place->SetLocalAngles({0, std::lerp(-end, end, share), 0});
                      })
      ->Eased(Ease::Linear);
}

Engine::Routine Obstruct::DoRotateIE() {
  for (float end = HalfSwing();; end = -end) {
    co_await SwingTo(end);
    co_await Engine::Wait::Seconds(1);
  }
}

// ---- Hits ----

void Obstruct::GetHurt() {
  if (type != kObstacle && type != kTarget) return;
  --param;
  ShowNumber();
  ShowHit();
  if (param < 1) DestroySelf();
}

void Obstruct::ShowHit() {
  if (!Alive(fx_hurt)) return;
  const Ref<Engine::SceneObject> effect = fx_hurt->Owner();
  if (!effect->Active()) return effect->SetActive(true);
  for (const auto& particles : effect->AllInTree<Engine::Particles>(false)) particles->Play();
}

void Obstruct::DestroySelf() {
  StopMoving();
  // The field is emptied before the call, so a function that leads back here isn't called twice,
  // and the local one stays alive while it runs. The object is destroyed only afterwards.
  if (const auto tell = std::exchange(OnDestory, nullptr)) tell();
  Engine::Destroy(Owner());
}

}  // namespace QuarnCore::Client::Runner
