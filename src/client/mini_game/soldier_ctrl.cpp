/*
 * Runs one soldier from its birth to its death. Birth sets its side and hit points and calls Move,
 * after which OnFixedStep pushes it along the lane; at the front line a tween takes over and leads
 * it to a target. Overlaps arrive through OnOverlap and end in lost hit points, copies or death,
 * which scripts learn of by events. The flag startMove drives the steps and the tween runs by
 * itself, so a stop has to end both.
 */
#include "client/mini_game/soldier_ctrl.h"

#include <algorithm>

#include "client/events/event_manager.h"
#include "client/mini_game/obstruct.h"
#include "engine/frame/frame_time.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Runner {

using Engine::Tween;
using Engine::Vector3;

QUARN_DESCRIBE(SoldierCtrl) {
  d.Class("SoldierCtrl", Base<Engine::Component>);
  QUARN_FIELD(rigidbody);
  QUARN_FIELD(Faction);
  QUARN_FIELD(Hp);
  QUARN_FIELD(targetDir);
  QUARN_FIELD(targetRoot);
  QUARN_FIELD(copyRecord);
  QUARN_FIELD(speed);
  QUARN_FIELD(startMove);
  QUARN_FIELD(dir);
}

namespace {

// What a hit point was lost to.
enum class Loss : int32_t { Soldier = 1, Target = 2, Obstacle = 3 };

// Enter reports a trap as an Obstacle too, so neither adds to the score. The kind goes out as its
// number, so scripts depend on the values of Loss.
void ReportLoss(Loss loss) {
  if (loss != Loss::Obstacle) EventManager::Fire("Event.MiniGame.AddScore", {EventManager::defaultParam()});
  EventManager::Fire("Event.MiniGame.SoldierOffset", {EventManager::SimpleParam("type", static_cast<int32_t>(loss))});
}

}  // namespace

void SoldierCtrl::OnStart() {
  rigidbody = Owner()->Get<Engine::Body>();
  rigidbody->Drag = 1;
  // The handler holds a bare `this`, so the subscription must not outlive the component; OnDestroy
  // drops it.
  onBattleEnd_.emplace("Event.MiniGame.BattleEnd", [this](const Any&) { OnBattleEnd(); });
}

void SoldierCtrl::Birth(const Vector3& birthPos, int32_t hp, int32_t faction, Place targetBoss) {
  GetTransform()->SetLocalPosition(birthPos);
  Faction = faction;
  Hp = hp;
  SetScale();
  targetDir = kAlongLane;
  targetRoot = std::move(targetBoss);
  // Set for the player's way and before Move, which negates it for an enemy. At speed 5, a step of
  // 0.02 s would give z -0.1 for the player and +0.1 for the enemy.
  dir = {0, 0, -Engine::FrameTime::FixedStepSeconds * speed};
  Move();
}

// ---- Running ----

void SoldierCtrl::Move() {
  // A tween left over from an earlier move would pull against the new one.
  Tween::KillAllOf(GetTransform());
  if (targetDir == kAlongLane) {
    if (Faction != kPlayer) dir = -dir;
    GetTransform()->SetForward({0, 0, Faction == kPlayer ? 1.0f : -1.0f});  // the model looks backward
  } else if (targetDir == kToTarget) {
    HeadForTarget();
  }
  startMove = true;
}

// Keeps out while the soldier heads for a target, as the tween moves it then. The velocity is
// cleared so that a push from a collision doesn't add to the step.
void SoldierCtrl::OnFixedStep() {
  if (!startMove || targetDir != kAlongLane) return;
  rigidbody->Velocity = {};
  rigidbody->MoveTo(GetTransform()->Position() + dir);
}

void SoldierCtrl::HeadForTarget() {
  constexpr Vector3 kEndOfLane(0, 0, -50);
  const Place target = GetTarget();
  const Vector3 goal = target ? target->Position() : kEndOfLane;
  const Vector3 here = GetTransform()->Position();
  GetTransform()->LookAt({here.X - goal.X, here.Y, here.Z - goal.Z});
  Tween::MoveLocal(GetTransform(), {goal.X, 0, goal.Z}, Engine::Pace::AtSpeed(speed))
      ->Eased(Engine::Ease::Linear)
      ->Then([self = Engine::RefTo(this)] {
        // The soldier or its targets may be gone by the time it arrives. With a target left, Move
        // chooses the nearest afresh; with none, it stays where the tween ended.
        if (Alive(self) && self->GetTarget()) self->Move();
      });
}

// Compares x alone: from x 1, targets at x 0 and 3 lie 1 and 2 away, so the first is taken
// whatever its z. Of equals the earlier child wins. The count is tested first because min needs at
// least one element.
SoldierCtrl::Place SoldierCtrl::GetTarget() const {
  if (!Alive(targetRoot) || targetRoot->ChildCount() == 0) return nullptr;
  const float x = GetTransform()->Position().X;
  return std::ranges::min(targetRoot->Children(), {}, [x](const Place& t) { return std::abs(t->Position().X - x); });
}

void SoldierCtrl::OnBattleEnd() {
  startMove = false;
  Tween::KillAllOf(GetTransform());
}

// ---- What it meets ----

void SoldierCtrl::OnOverlap(const Engine::Overlap& overlap) {
  if (overlap.When != Engine::Overlap::Stage::Enter || !Alive(overlap.Other)) return;
  overlap.IsTrigger ? OnTriggerEnter(*overlap.Other) : OnCollisionEnter(*overlap.Other);
}

void SoldierCtrl::OnCollisionEnter(const Engine::Collider& other) {
  if (const auto soldier = other.Owner()->Get<SoldierCtrl>()) {
    // Death leaves the object in place for a while, so a soldier without hit points can still turn
    // up here and must not be hurt again.
    if (soldier->Faction == Faction || Hp < 1 || soldier->Hp < 1) return;
    GetHurt();
    soldier->GetHurt();
    ReportLoss(Loss::Soldier);
  } else if (const auto obstruct = other.Owner()->Get<Obstruct>()) {
    if (Faction == kPlayer && obstruct->type == Obstruct::kObstacle) TradeHits(*obstruct);
  }
}

void SoldierCtrl::OnTriggerEnter(const Engine::Collider& other) {
  constexpr float kStandingDrag = 10000;
  if (const auto obstruct = other.Owner()->Get<Obstruct>(); obstruct && Faction == kPlayer) {
    Enter(*obstruct);
  } else if (Faction == kPlayer && other.Name() == "front_line") {
    targetDir = kToTarget;
    // The strong drag holds the body still against pushes while the tween moves it.
    rigidbody->Drag = kStandingDrag;
    Move();
  } else if (Faction == kEnemy && other.Name() == "dead_line") {
    // This soldier is stopped by the same event, through the subscription made in OnStart.
    EventManager::Fire("Event.MiniGame.BattleEnd", {EventManager::SimpleParam("isWin", Any(false))});
  }
}

void SoldierCtrl::Enter(Obstruct& obstruct) {
  if (obstruct.type == Obstruct::kGate) {
    CopySelf(obstruct.Owner()->Id(), obstruct.param);
  } else if (obstruct.type == Obstruct::kTrap) {
    Death();
    // Death leaves Hp as it was, so a soldier of 3 hit points reports three losses.
    for (int32_t point = 0; point < Hp; ++point) ReportLoss(Loss::Obstacle);
  } else if (obstruct.type == Obstruct::kObstacle || obstruct.type == Obstruct::kTarget) {
    TradeHits(obstruct);
  }
}

// Trades one hit a turn until the soldier's Hp or the other's param is used up, or one of them is
// destroyed. The state is read afresh each turn because the events may change it.
void SoldierCtrl::TradeHits(Obstruct& obstruct) {
  const Ref<Obstruct> held = Engine::RefTo(&obstruct);  // scripts hear of each hit, and may destroy either
  while (Hp > 0 && held->param > 0 && Alive(held) && !IsDestroyed()) {
    GetHurt();
    held->GetHurt();
    ReportLoss(held->type == Obstruct::kTarget ? Loss::Target : Loss::Obstacle);
  }
}

// The gate's id is recorded before copying, so a copy that touches the same gate doesn't multiply
// again. This soldier counts as one of `num`, hence num - 1 copies: with num 3 halfRow is 0.06,
// the copies stand at +0.06 and +0.02 and this one moves to -0.06. The event counts hit points, so
// at Hp 2 it carries 4.
void SoldierCtrl::CopySelf(int32_t instId, int32_t num) {
  constexpr float kSpacing = 0.04f;
  if (copyRecord->Contains(instId)) return;
  copyRecord->Add(instId);  // the copies take it along

  const Vector3 here = GetTransform()->LocalPosition();
  const float halfRow = kSpacing / 2 * static_cast<float>(num);
  for (int32_t i = 0; i + 1 < num; ++i) {
    const auto copy = Owner()->Copy(GetTransform()->Parent())->Get<SoldierCtrl>();
    copy->Birth({here.X + halfRow - kSpacing * static_cast<float>(i), 0, here.Z}, Hp, Faction, targetRoot);
  }
  GetTransform()->SetLocalPosition({here.X - halfRow, here.Y, here.Z});
  EventManager::Fire("Event.MiniGame.SoldierCopy", {EventManager::SimpleParam("num", (num - 1) * Hp)});
}

// ---- Its hit points ----

void SoldierCtrl::GetHurt() {
  // Decrements first: from 3 it shrinks to 2, from 1 it reaches 0 and dies without being scaled to
  // nothing.
  --Hp < 1 ? Death() : SetScale();
}

void SoldierCtrl::SetScale() {
  GetTransform()->SetLocalScale(Vector3(static_cast<float>(Hp)));
  // The radius shrinks as the scale grows: 0.5 at Hp 1 and 0.2 at Hp 10. Multiplied by the scale
  // that is 0.5 and 2, so the width grows more slowly than the model.
  Owner()->Get<Engine::CapsuleCollider>()->Radius = 3 / (static_cast<float>(Hp) + 5);
}

// The model must be the first child, and the other two are found by name, so the prefab has to
// keep that layout. The capsule goes without delay, while the object stays long enough to show the
// effect. SetScale needs the capsule, so it must not follow.
void SoldierCtrl::Death() {
  OnBattleEnd();
  const Place transform = GetTransform();
  transform->Child(0)->Owner()->SetActive(false);
  transform->Find("ying")->Owner()->SetActive(false);
  transform->Find("fx_blue")->Owner()->SetActive(true);
  Engine::Destroy(Owner()->Get<Engine::CapsuleCollider>());
  Engine::Destroy(Owner(), 1);
}

}  // namespace QuarnCore::Client::Runner
