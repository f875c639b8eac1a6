/*
 * Predicts on the client what a skill does to the actor: its steps, its turns and the moves its
 * key frames start. PreSkillByClient creates such a move through the actor's PreSkillMove, and
 * both then hold it; the actor's tick updates it, while the skill passes on settings and can stop
 * it through IsEnd. Stick input arrives by controlMoveTo before StepAction, which walks to the
 * point stored there and turns towards the target.
 */
#include "zone/mirror/actor/skill_prediction.h"

#include <cmath>

#include "geometry/vectors/vector_helper.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {

namespace MoveHelper = Helper::MoveHelper;

PreSkillStartMove::PreSkillStartMove(LayerPlayer& owner, const Zone::StartMove& move)
    : IsNoneTouch(move.IsNoneTouch),
      owner(owner),
      startDirection(owner.Direction() + move.Direction),
      moveSpeedAdd(move.SpeedAdd),
      moveSpeedAcc(move.SpeedAcc / 100),
      RotateSpeedSEC(move.RotateSpeedSEC),
      hasFly(move.HasFly()),
      startPos(owner.Position()),
      moveSpeedSEC(move.SpeedSEC),
      hitMoveTime(move.KeepTimeMS) {
  // The direction was fixed above from the old facing, so turning the actor here does not add the
  // move's angle twice.
  if (move.Direction != 0) owner.PreFaceTo(startDirection);
  owner.StartFly(move.ZSpeedSEC, move.OverrideGravity, kUnset);
}

void PreSkillStartMove::SetMoveTarget(const Ref<LayerUnit>& target, bool targetBodyBlock, float targetKeepRange) {
  moveTarget = target;
  // A range of 0 switches the stop at the target off, and the move then runs for its full time.
  moveTargetKeepRange = targetBodyBlock ? targetKeepRange : 0;
}

bool PreSkillStartMove::Update(int32_t intervalMS) {
  // This turns the body alone. The path keeps startDirection and stays straight.
  if (RotateSpeedSEC != 0) owner.PreTurn(MoveHelper::GetDistance(intervalMS, RotateSpeedSEC));
  if (const Ref<LayerUnit> target = moveTarget.lock(); target && moveTargetKeepRange > 0) {
    // The step of this tick is part of the range, so the actor stops before it would run into the
    // target. A range of 1, a step of 0.5 and two bodies of 0.5 give 2.5, compared squared as
    // 6.25.
    const float range = moveTargetKeepRange + MoveHelper::GetDistance(intervalMS, moveSpeedSEC) +
                        target->BodyBlockSize() + owner.BodyBlockSize();
    if (Vector3::DistanceSquared(owner.Position(), target->Position()) <= range * range) return true;
  }
  if (hasFly || IsNoneTouch) {
    owner.Moves().PreJumpTo(startDirection, moveSpeedSEC, intervalMS);
  } else {
    owner.Moves().PreMoveTo(startDirection, moveSpeedSEC, intervalMS);
  }
  // The speed changes after the step, so the first step runs at the starting speed.
  MoveHelper::UpdateSpeed(intervalMS, moveSpeedSEC, moveSpeedAdd, moveSpeedAcc);
  if (hitMoveTime.Update(intervalMS)) IsEnd = true;
  total_distance_ = Vector3::Distance(startPos, owner.Position());
  return IsEnd;
}

PreSkillByClient::PreSkillByClient(LayerPlayer& actor, Ref<SkillState> state)
    : ISkillAction(actor, std::move(state)), ownerUnit(actor) {}

void PreSkillByClient::onLaunch(const Ref<Zone::UnitLaunchSkillEvent>& e) {
  targetUnit = ownerUnit.Parent().Objects().GetUnit(e->target_object_id);
  if (e->IsSpellTargetPos() && e->spell_target_pos) {
    targetPos = Vector2(*e->spell_target_pos);
    ownerUnit.PreFaceTo(targetPos->X, targetPos->Y);
  }
  // A skill with a single action starts at the action that the event names, any other at its
  // first.
  Start(e, SkillData()->IsSingleAction ? e->action_index : 0);
}

void PreSkillByClient::onStop() {
  EndMove();
  Finish();
  if (StopFaceTo) ownerUnit.PreFaceTo(StopFaceTo->faceto);
}

void PreSkillByClient::EndMove() {
  // Stop just marks the move; the actor lets go of it after its next update.
  if (const auto move = std::exchange(action_move_time, nullptr)) move->Stop();
}

bool PreSkillByClient::TurnsGradually() const {
  return CurrentAction()->TurnSpeedSEC != 0 && !std::isnan(CurrentAction()->TurnSpeedSEC);
}

std::optional<Vector2> PreSkillByClient::TargetUnitPlace() const {
  // A skill aimed at the actor itself has no direction to turn to, so it counts as having no
  // target.
  if (!targetUnit || targetUnit.get() == &ownerUnit) return std::nullopt;
  return Vector2(targetUnit->Position());
}

bool PreSkillByClient::nextAction(int32_t index) {
  // The old move ends before the change, or it would run on into the next action.
  EndMove();
  if (!ISkillAction::nextAction(index)) return false;
  const auto target = TargetUnitPlace();
  // This turns the actor at once, and just for actions without a turn speed; the others turn step
  // by step in StepAction.
  if (target && (IsFaceToTarget || LaunchEvent()->IsAutoFocusNearTarget()) && !TurnsGradually()) {
    ownerUnit.PreFaceTo(target->X, target->Y);
  }
  return true;
}

void PreSkillByClient::doKeyFrame(const Zone::UnitActionData::KeyFrame& kf) {
  ISkillAction::doKeyFrame(kf);
  if (!kf.Move) return;
  action_move_time = ownerUnit.PreSkillMove(*kf.Move);
  action_move_time->SetMoveTarget(targetUnit, true, SkillData()->AttackBodyTouchRange);
}

void PreSkillByClient::StepAction(int32_t intervalMS) {
  const Zone::UnitActionData& action = *CurrentAction();
  if (action.IsMoveToTarget || action.IsJumpToTarget) return;  // the simulation moves the actor then
  if (action_move_time) {
    // Key frames can change the flag during an action, so it is copied to the move at each step.
    action_move_time->IsNoneTouch = IsNoneTouch;
    if (action_move_time->IsEnd) action_move_time = nullptr;
  }
  if (!IsControlMoveable) move_to.reset();
  if (move_to) ownerUnit.Moves().PreMoveTo(move_to->X, move_to->Y, ownerUnit.MoveSpeedSEC(), intervalMS);
  if (action.BodyBlockOnAttackRange) ownerUnit.Moves().PreElasticOtherObjects();

  // A place given at launch goes before the target unit. It stays fixed, while the unit's place is
  // read anew.
  const auto target = targetPos ? targetPos : TargetUnitPlace();
  if (!IsFaceToTarget || !target) return;
  if (TurnsGradually()) {
    ownerUnit.PreTurnTo(*target, action.TurnSpeedSEC, intervalMS);
  } else {
    ownerUnit.PreFaceTo(target->X, target->Y);
  }
}

void PreSkillByClient::controlMoveTo(const Ref<Zone::UnitAxisAction>& axis) {
  if (!axis || axis->distance == 0) {
    move_to.reset();
  } else {
    if (IsCancelableByMove) Finish();
    // The goal is as far off as the actor could walk in the skill's whole time, so it does not
    // arrive early: 2000 ms at a speed of 3 per second puts it 6 ahead.
    const float reach = MoveHelper::GetDistance(TotalTimeMS(), ownerUnit.MoveSpeedSEC());
    if (IsControlMoveable)
      move_to = Vector2(ownerUnit.Position()) + Geometry::VectorHelper::PolarStep(axis->angle, reach);
  }
  // Without an axis StopFaceTo keeps the last one, so the actor still turns that way when the
  // skill stops.
  if (!axis) return;
  if (IsControlFaceable) ownerUnit.PreFaceTo(axis->faceto);
  StopFaceTo = axis;
}

}  // namespace QuarnCore::Game3D::Slave
