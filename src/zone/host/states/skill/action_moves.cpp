/*
 * Turns and moves the unit while an action of a skill runs. nextAction prepares a charge or a jump
 * and leaves its path, or its point and speed, in fields; on each update RunMoves follows one
 * course from them: the charge, the jump, or else steering, dashes and body hits. A player's move
 * input is only stored in move_to, and the next doMove carries it out, while facing changes at
 * once. StopMoves ends the path and the dash before another action starts.
 */
#include <cmath>

#include "geometry/vectors/vector_helper.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

// NaN needs its own test because it equals nothing, not even 0. nextAction asks this too, to
// decide whether a newly found target may turn the unit.
bool StateSkill::TurnsAtOnce(const Action& action) {
  return action.TurnSpeedSEC == 0 || std::isnan(action.TurnSpeedSEC);
}

// A target unit goes before the launch's point. With neither, the unit keeps its direction.
void StateSkill::FaceTarget(const Action& action) {
  if (!targetUnit && !param.SpellTargetPos) return;
  const Vector2 point = targetUnit ? targetUnit->Position() : *param.SpellTargetPos;
  if (TurnsAtOnce(action)) {
    unit.FaceTo(point);
  } else {
    unit.TurnTo(point, action.TurnSpeedSEC, zone.UpdateIntervalMS());
  }
}

// A charge or a jump shuts out steering, body hits and pushing for that update. doBodyHit may
// already have moved on to the next action; `action` is then still the one that struck.
void StateSkill::RunMoves(const Action& action) {
  if (action.IsMoveToTarget) return doMoveToTarget(action);
  if (action.IsJumpToTarget) {
    unit.Movement().MoveAirToTarget(jump_to_target_pos, jump_to_target_speed_sec, zone.UpdateIntervalMS());
    return unit.SendForceSync();
  }
  if (unit.IsSkillControllableByServer()) doMove();
  if (action.BodyHit) doBodyHit(action);
  if (action.BodyBlockOnAttackRange && (start_move || move_to)) PushOthersAside();
}

void StateSkill::StopMoves() {
  // move_to is left alone, so a player's steering carries on into the next action if that one
  // allows it.
  move_to_target_path = nullptr;
  if (const auto dash = std::exchange(start_move, nullptr)) dash->Stop();
}

// ---- Charging and jumping at the target ----

std::optional<Vector3> StateSkill::getTargetPos(const Action& action) const {
  const InstanceUnit* const target = OtherTarget();
  if (!target) return param.SpellTargetPos;
  Vector3 point = target->Position();
  // A point on the near side of the target, where the bodies just touch when the offset is 0. With
  // the unit at (0, 0), the target at (10, 0), body sizes 1 and 0.5 and an offset of 0.5, the
  // point moves 2 towards the unit, to (8, 0).
  if (action.TargetPos == Action::TargetPosEnum::Face) {
    Geometry::VectorHelper::MovePolar(point, CMath::GetDegree(unit.X() - point.X, unit.Y() - point.Y),
                                      action.TargetOffset + target->BodyBlockSize() + unit.BodyBlockSize());
  }
  return point;
}

bool StateSkill::TouchesTarget() const {
  return targetUnit && ZoneSpace::TouchObject2(unit, *targetUnit);
}

// tryLaunch asks this before the state is offered, and nextAction asks again when the action
// begins, so the path starts from where the unit then stands.
bool StateSkill::startMoveToTarget(const Action& action) {
  const std::optional<Vector3> point = getTargetPos(action);
  if (!point) return false;
  move_to_target_path = zone.Terrain().FindPathSrcLayer(unit, *point);
  // A path too long for the action's time is dropped whole: at speed 10 for 500 ms the reach is 5,
  // so a path of 6 counts as none.
  const float reach = action.MoveToTargetSpeedSEC * static_cast<float>(action.TotalTimeMS) / 1000;
  if (move_to_target_path && reach < move_to_target_path->TotalDistance()) move_to_target_path = nullptr;
  return move_to_target_path != nullptr;
}

void StateSkill::doMoveToTarget(const Action& action) {
  // Null when no path was found and also once the last waypoint has been passed; both end the
  // charge here.
  if (!move_to_target_path) return SkipToNextAction();
  if (TouchesTarget()) {
    PushOthersAside();
    return SkipToNextAction();
  }
  const Vector2 point = move_to_target_path->Position();
  unit.FaceTo(point);
  if (unit.Movement().MoveAirToTarget(point, action.MoveToTargetSpeedSEC, zone.UpdateIntervalMS())) {
    // The next waypoint is taken up on the next update. After the last one this becomes null.
    move_to_target_path = Ref<IVoxelWayPoint>(move_to_target_path->Next());
  }
  unit.SendForceSync();
}

// When it can't be made, the action still takes its time, on the course of the last jump.
void StateSkill::startJumpToTarget(const Action& action) {
  const std::optional<Vector3> point = getTargetPos(action);
  if (!point) return;
  int32_t timeMS = action.TotalTimeMS;
  if (action.IsTrackToTarget) {
    // A tracking jump is made only between two limits: a target already within the skill's range
    // needs none, and one beyond TrackMaxRange is not followed.
    if (!targetUnit || IsWithin(targetUnit->Position(), unit.Caster().GetSkillAttackRange(SkillData()))) return;
    if (!IsWithin(targetUnit->Position(), static_cast<float>(action.TrackMaxRange))) return;
    timeMS = action.TrackTimeMS;
  }
  jump_to_target_pos = *point;
  // The flat distance over the time in seconds: 6 in 500 ms gives 12. A time of 0 counts as 1 ms,
  // so that nothing is divided by zero.
  jump_to_target_speed_sec = CMath::GetDistance(unit.X(), unit.Y(), point->X, point->Y) /
                             (static_cast<float>(timeMS == 0 ? 1 : timeMS) / 1000);
  unit.StartJump(action.JumpToTargetHeightZ);
}

// ---- Dashes, and the player's steering ----

void StateSkill::doMove() {
  if (start_move) {
    // Copied on each update, since a key frame may change the status in the middle of a dash.
    start_move->IsNoneTouch = Status.IsNoneTouch;
    if (start_move->IsEnd()) start_move = nullptr;
  }
  // The wish is dropped, not kept for later: once moving is allowed again, the player has to steer
  // anew.
  if (!Status.IsControlMoveable) move_to.reset();
  if (move_to) unit.Movement().MoveImpactTo(*move_to, unit.MoveSpeedSEC(), zone.UpdateIntervalMS(), true);
}

void StateSkill::doBodyHit(const Action& action) {
  AttackSource source(*skill, action.BodyHit);
  const float radius = action.BodyHitSize > 0 ? action.BodyHitSize : unit.BodyHitSize();
  // The sweep begins at body_hited_last_pos, which onUpdate took before this update's key frames
  // and moves.
  if (sweep_.Strike(unit, body_hited_last_pos, radius, unit, source, SkillData().ExpectTarget) &&
      action.BodyHitNextAction) {
    SkipToNextAction();
    unit.SendForceSync();
  }
}

void StateSkill::PushOthersAside() {
  if (unit.Movement().ElasticOtherObjects()) unit.SendForceSync();
}

// When the move is refused, the unit may still turn towards the point.
void StateSkill::controlMoveTo(float x, float y) {
  if (unit.IsSkillControllableByServer() && Status.IsControlMoveable) move_to = Vector2(x, y);
  controlFaceTo(x, y);
}

void StateSkill::controlFaceTo(float x, float y) {
  if (unit.IsSkillControllableByServer() && Status.IsControlFaceable) unit.FaceTo(x, y);
}

void StateSkill::controlMoveTo(const Zone::UnitAxisAction* axis) {
  if (!unit.IsSkillControllableByServer()) return;
  if (!axis || axis->distance == 0) {
    move_to.reset();
  } else if (Status.IsControlMoveable) {
    // The goal is counted from where the unit stands when the input arrives, and doMove then walks
    // towards that fixed point.
    move_to = Vector2(unit.Position());
    Geometry::VectorHelper::MovePolar(*move_to, axis->angle, axis->distance);
  }
  if (!axis) return;
  if (Status.IsControlFaceable) unit.FaceTo(axis->faceto);
  // Kept even while turning is not allowed; onStop turns the unit that way when the skill ends.
  StopFaceTo = axis->faceto;
}

void StateSkill::doUpdatePosByClient(const Zone::UnitUpdatePosAction& action) {
  // The reverse of the test in the control methods, so that the position has one source at a time:
  // the zone or the client.
  if (unit.IsSkillControllableByServer()) return;
  unit.SetPos(action.pos, unit.IntersectMap());
  unit.FaceTo(action.d);
}

}  // namespace QuarnCore::Game3D::Host
