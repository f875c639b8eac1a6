/*
 * Moves units by pushes rather than by walking, and parts bodies that overlap. A push goes over
 * the ground first, then around obstacles, and at last pushes on the units it bumps into, which
 * push others in turn. MoveAside and MoveImpactInner carry the depth of that chain; the depth and
 * the zone's shared budget of pushes end it. A unit that cannot push its way free is put back to
 * where its step began.
 */
#include <cmath>

#include "geometry/cmath_random.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/data/settings/config.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

using Impact = MoveImpactResult;

bool BumpsInto(const InstanceUnit& mover, const InstanceUnit& other) {
  return ZoneSpace::TouchObject2(mover, other) && other.IntersectObj();
}

// Mostly nobody is touched, and nothing needs to be listed.
template <class Action>
void ForEachBumped(InstanceUnit& mover, Action action) {
  const ZoneSpace& space = mover.Parent().Space();
  const ZoneSpace::Around here{mover.X(), mover.Y()};
  if (!space.Find<InstanceUnit>(here, [&](const InstanceUnit& other) { return BumpsInto(mover, other); })) return;
  space.ForEach<InstanceUnit>(here, [&](InstanceUnit& other) { return BumpsInto(mover, other) && action(other); });
}

}  // namespace

float UnitMovement::OverlapWith(const InstanceUnit& other) const {
  // Bodies of 1 and 0.5 at a distance of 1.2 overlap by 0.3; when they are apart, the result is
  // negative.
  return unit_.BodyBlockSize() + other.BodyBlockSize() - Vector2::Distance(unit_.Position(), other.Position());
}

bool UnitMovement::ElasticOtherObject(InstanceUnit& other) {
  if (!unit_.IntersectObj()) return false;
  // Drawn even when it is not needed, so the number of draws does not depend on where the bodies
  // stand.
  const float anyAngle = CMath::RandomRadians(unit_.RandomN());
  const float angle = unit_.X() == other.X() && unit_.Y() == other.Y() ? anyAngle : AngleTo(other);
  const float overlap = OverlapWith(other);
  if (!other.Moveable() || other.Weight() > unit_.Weight()) {
    // The negative distance turns the push around: the unit backs away from the other.
    MoveImpactDistance(angle, -overlap, true);
    return true;
  }
  const Impact pushed = other.Movement().MoveImpactDistance(angle, overlap, true);
  if ((pushed.result & ~Impact::MOVE_RESULT_MIN_STEP) == 0) other.SendForceSync();
  return false;
}

bool UnitMovement::ElasticOtherObjects() {
  if (!unit_.IntersectObj()) return false;
  bool gaveWay = false;
  ForEachBumped(unit_, [&](InstanceUnit& other) {
    // The call stands first, since `||` would otherwise skip the remaining bodies once one has
    // made the unit give way.
    gaveWay = ElasticOtherObject(other) || gaveWay;
    return false;
  });
  return gaveWay;
}

MoveImpactResult UnitMovement::MoveImpactDistance(float angle, float distance, bool land) {
  if (std::abs(distance) < unit_.Parent().MinStep()) return {Impact::MOVE_RESULT_MIN_STEP};
  return MoveAside(angle, distance, 0, land);
}

MoveImpactResult UnitMovement::MoveImpact(float angle, float speed, int32_t intervalMS, bool land) {
  return MoveImpactDistance(angle, Helper::MoveHelper::GetDistance(intervalMS, speed), land);
}

MoveImpactResult UnitMovement::MoveImpactTo(Vector2 target, float speed, int32_t intervalMS, bool land) {
  const float step = Helper::MoveHelper::GetDistance(intervalMS, speed);
  const Vector2 gap = target - Vector2(unit_.Position());
  // A step longer than the gap on both axes would overshoot: with a gap of 0.3 and 0.2, a step of
  // 0.5 is not made.
  if (step < unit_.Parent().MinStep() || (step > std::abs(gap.X) && step > std::abs(gap.Y)))
    return {Impact::MOVE_RESULT_MIN_STEP};
  return MoveImpactInner(CMath::GetDegree(gap.X, gap.Y), step, 0, land);
}

MoveImpactResult UnitMovement::MoveAside(float angle, float distance, uint32_t depth, bool land) {
  const KeepOffLedges keeps(unit_.Body(), land ? unit_.CurrentLayer() : nullptr);  // else it is thrown
  return MoveImpactInner(angle, distance, depth, land);
}

MoveImpactResult UnitMovement::MoveImpactInner(float angle, float distance, uint32_t depth, bool land) {
  const Spot start = Here();
  Impact outcome = Push(start, Geometry::VectorHelper::PolarStep(angle, distance), depth, land);
  if (KeepOut(start)) outcome.result |= Impact::MOVE_RESULT_TOUCH_OBJ | Impact::MOVE_RESULT_BLOCK_OBJ;
  return outcome;
}

MoveImpactResult UnitMovement::Push(const Spot& start, Vector2 offset, uint32_t depth, bool land) {
  const Ground ground = StepOverGround(offset, land);
  if (ground == Ground::Blocked) return {Impact::MOVE_RESULT_TOUCH_MAP | Impact::MOVE_RESULT_BLOCK_MAP};
  Impact outcome{ground == Ground::Slid ? Impact::MOVE_RESULT_TOUCH_MAP : Impact::MOVE_SMOOTH};

  if (const InstanceZonePosition* obstacle = ObstacleHere(start)) {
    PutBack(start);
    outcome.result |= Impact::MOVE_RESULT_TOUCH_OBJ;
    const bool slid = TryMoveToObjectBorder(*obstacle, offset);
    // After the slide the same obstacle may still be found and is put up with; a different one
    // means there is no room, and the step is undone.
    const InstanceZonePosition* const then = slid ? ObstacleHere(start) : nullptr;
    if (!slid || (then && then != obstacle)) {
      PutBack(start);
      outcome.result |= Impact::MOVE_RESULT_BLOCK_OBJ;
      return outcome;
    }
  }
  if (unit_.IntersectObj()) outcome.result |= PushUnits(start, depth, land);
  return outcome;
}

uint8_t UnitMovement::PushUnits(const Spot& start, uint32_t depth, bool land) {
  InstanceZone& zone = unit_.Parent();
  uint8_t result = Impact::MOVE_SMOOTH;
  ForEachBumped(unit_, [&](InstanceUnit& other) {
    result |= Impact::MOVE_RESULT_TOUCH_OBJ;
    const bool yields = !other.IsStaticBlock() && other.Weight() <= unit_.Weight();
    // Take comes last, so a push that weight or depth forbids costs nothing from the budget.
    if (yields && depth < zone.CFG().GLOBAL_MOVE_IMPACT_DEPTH && zone.Pushes().Take()) {
      other.Movement().MoveAside(AngleTo(other), OverlapWith(other), depth + 1, land);
      return false;
    }
    PutBack(start);
    result |= Impact::MOVE_RESULT_BLOCK_OBJ;
    // Still touching even at its start, the unit is shifted away from a body that does not yield,
    // by as much as they overlap.
    if (!yields && ZoneSpace::TouchObject2(unit_, other))
      MoveLinearMap(OverlapWith(other), other.Movement().AngleTo(unit_));
    return true;
  });
  return result;
}

}  // namespace QuarnCore::Game3D::Host
