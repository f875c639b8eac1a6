/*
 * Turns a heading by a limited angle and moves a position along it, so that a mover curves toward
 * its target.
 */
#include "zone/data/helpers/move_helper.h"

#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::Game3D::Helper::MoveHelper {

float DirectionChange(float curD, float dstD, float delta) {
  // A turn speed or an interval of 0 gives a delta of 0 and so turns at once, rather than not at
  // all.
  return delta > 0 ? Geometry::MotionHelper::TurnToward(curD, dstD, delta) : dstD;
}

float DirectionChange(const Geometry::Vector2& src, float curD, const Geometry::Vector2& target, float turnSpeedSEC,
                      int32_t intervalMS) {
  if (src == target) return curD;
  return DirectionChange(curD, Geometry::VectorHelper::GetDegree(src, target), turnSpeedSEC, intervalMS);
}

void MoveToTargetTunning(Geometry::Vector3& pos, float& direction, const Geometry::Vector3& target, float speedSEC,
                         float turnSpeedSEC, int32_t intervalMS) {
  constexpr float kStepsAhead = 10;
  const float step = GetDistance(intervalMS, speedSEC);
  const float wanted = Geometry::VectorHelper::GetDegree(pos.X, pos.Y, target.X, target.Y);
  direction = DirectionChange(direction, wanted, turnSpeedSEC, intervalMS);
  // The aim point lies ten steps ahead at the target's height, which spreads a climb over several
  // steps. With a step of 1 and a height gap of 5, the move is about 0.89 along the ground and
  // 0.45 up.
  Geometry::Vector3 aim(pos.X, pos.Y, target.Z);
  Geometry::VectorHelper::MovePolar(aim, direction, kStepsAhead * step);
  Geometry::VectorHelper::MoveTo3D(pos, aim, step);
}

}  // namespace QuarnCore::Game3D::Helper::MoveHelper
