/*
 * Carries a unit along a course, or toward a target once one is set. Each update turns the unit,
 * notes where it stands, moves it by one of three kinds of step, and only then changes the speed.
 * Flight and target are added to a move that already exists, and count from the next update on.
 */
#include "zone/host/unit/movement/hit_move_speed.h"

#include "zone/data/helpers/move_helper.h"
#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

HitMoveSpeed::HitMoveSpeed(InstanceUnit& owner, const Course& course)
    : IsNoneTouch(course.noneTouch),
      mOwner(owner),
      course_(course),
      mMoveSpeedSEC(course.speedSEC),
      hitMoveTime(course.timeMS),
      prev_pos_(owner.Position()) {}

void HitMoveSpeed::SetFly(float speedZ, float overrideGravity) {
  hasFly = mOwner.StartJump(speedZ, overrideGravity != 0 ? std::optional(overrideGravity) : std::nullopt);
}

void HitMoveSpeed::SetMoveTarget(InstanceZonePosition& target, bool body, float keepRange) {
  moveTarget = Hold(target);
  moveTargetBody = body;
  moveTargetKeepRange = keepRange;
}

bool HitMoveSpeed::Update(int32_t intervalMS) {
  if (is_end_) return true;
  if (course_.rotateSpeedSEC != 0) mOwner.Turn(Helper::MoveHelper::GetTurnSpeed(course_.rotateSpeedSEC, intervalMS));
  prev_pos_ = mOwner.Position();
  Move(intervalMS);
  // Done after the step, so the first step still runs at the course's own speed.
  Helper::MoveHelper::UpdateSpeed(intervalMS, mMoveSpeedSEC, course_.speedAdd, course_.speedAccPercent / 100);
  // The time is counted in the air too; when it runs out before the jump does, the move goes on
  // until the jump has ended.
  if (hitMoveTime.Update(intervalMS) && (!hasFly || hasFly->IsEnd())) is_end_ = true;
  return is_end_;
}

void HitMoveSpeed::Move(int32_t intervalMS) {
  UnitMovement& movement = mOwner.Movement();
  const bool passes = IsFly() || IsNoneTouch;
  const bool pushes = course_.speedAdd != 0 || course_.speedAccPercent != 0;
  if (!moveTarget) {
    if (passes) {
      movement.MoveAirTo(course_.direction, mMoveSpeedSEC, intervalMS);
    } else if (pushes) {
      movement.MoveImpact(course_.direction, mMoveSpeedSEC, intervalMS, false);
    } else {
      movement.MoveBlockTo(course_.direction, mMoveSpeedSEC, intervalMS, false);
    }
    return;
  }
  const float step = Helper::MoveHelper::GetDistance(intervalMS, mMoveSpeedSEC);
  // The coming step is counted in, so that it stops before a step could lead too near: with a keep
  // range of 1, a step of 0.5 and bodies of 0.5 and 1, the reach is 3.
  const float nearEnough = moveTargetKeepRange + step + moveTarget->BodySize() + mOwner.BodySize();
  if (moveTargetBody && Collider::Intersects(mOwner, *moveTarget, nearEnough)) return;
  const Vector2 target = moveTarget->Position();
  if (passes) {
    movement.MoveAirToTarget(target, mMoveSpeedSEC, intervalMS);
  } else if (pushes) {
    movement.MoveImpactTo(target, mMoveSpeedSEC, intervalMS, false);
  } else {
    movement.MoveBlockTo(target, mMoveSpeedSEC, intervalMS, false);
  }
}

}  // namespace QuarnCore::Game3D::Host
