/*
 * Walks a unit in steps that terrain, obstacles, closed gates and units of its own group can hold
 * up. Calls with an angle, a target or a path work out an offset and hand it to MoveBlock, which
 * lets Walk make the step and then checks for gates. Walk tests terrain first, obstacles second
 * and units last, because each test looks at the place where the one before has left the body. The
 * outcome gathers flags along the way, together with the body that was touched.
 */
#include <cmath>

#include "geometry/vectors/vector_helper.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

MoveBlockResult UnitMovement::MoveBlock(Vector2 offset, bool land) {
  const Spot start = Here();
  MoveBlockResult outcome = Walk(start, offset, land);
  if (InstanceZonePosition* const gate = KeepOut(start)) {
    // The gate replaces whatever body Walk has named, while the flags that Walk has set remain.
    outcome.touched = gate;
    outcome.result |= MOVE_RESULT_BLOCK_OBJ;
  }
  return outcome;
}

MoveBlockResult UnitMovement::Walk(const Spot& start, Vector2 offset, bool land) {
  MoveBlockResult outcome;
  const Ground ground = StepOverGround(offset, land);
  // Sliding along a wall counts as touching the map, but only a step that failed altogether is
  // flagged as blocked and ends the walk here.
  if (ground != Ground::Free) outcome.result |= MOVE_RESULT_TOUCH_MAP_ALL;
  if (ground == Ground::Blocked) {
    outcome.result |= MOVE_RESULT_BLOCK_MAP;
    return outcome;
  }
  if (InstanceZonePosition* obstacle = ObstacleHere(start)) {
    outcome.touched = obstacle;
    // The body goes back before the callback and the search for a border, so both start from a
    // place outside the obstacle.
    PutBack(start);
    if (auto* other = obstacle->AsKind<InstanceUnit>()) unit_.onMoveBlockWithObject(*other);
    // A place beside the obstacle that is the start itself is no progress, so it counts as
    // blocked.
    if (!TryMoveToObjectBorder(*obstacle, offset) || unit_.Position() == start.pos) {
      outcome.result |= MOVE_RESULT_BLOCK_OBJ;
      return outcome;
    }
  }
  if (unit_.IntersectObj()) BumpIntoUnits(start, offset, land, outcome);
  return outcome;
}

void UnitMovement::BumpIntoUnits(const Spot& start, Vector2 offset, bool land, MoveBlockResult& outcome) {
  // Only units of the same group are in each other's way. If the search gives a unit of another
  // group, the answer is none.
  const auto touchedInGroup = [this](bool ignoreStatic) {
    InstanceUnit* const touched = unit_.Parent().Space().IntersectNearUnit(unit_, ignoreStatic);
    return touched && touched->Group() == unit_.Group() ? touched : nullptr;
  };
  // Static units are left out for a walker that intersects the map, because Walk has already dealt
  // with them as obstacles. After a slide they are asked for again, since the new place may touch
  // one.
  InstanceUnit* other = touchedInGroup(unit_.IntersectMap());
  if (!other) return;
  PutBack(start);
  bool slid = TryMoveToObjectBorder(*other, offset);
  // When the slide has led into a second unit, it is undone, and that second unit is the one
  // reported.
  if (InstanceUnit* second = slid ? touchedInGroup(false) : nullptr) {
    PutBack(start);
    other = second;
    slid = false;
  }
  outcome.touched = other;
  outcome.result |= MOVE_RESULT_BLOCK_OBJ;
  if (other->onGetaway(unit_)) outcome.result |= MOVE_RESULT_TOUCH_OBJ_GETAWAY;
  // It walks into the room that the other has left.
  if (ZoneSpace::TouchObject2(unit_, *other) && !ElasticOtherObject(*other) && !slid) StepOverGround(offset, land);
  // MoveBlock checks for gates after this call, so the place where the unit stands now may still
  // be taken back.
  unit_.onMoveBlockWithObject(*other);
}

// Only where it could step: at the head of stairs, a deck begins where the room below it ends.
bool UnitMovement::StandAt(Vector2 place) {
  // It counts as standing there only when the position equals the place exactly. Otherwise the
  // body returns to where it was, so a caller that gets false has nothing to undo.
  const Spot start = Here();
  const auto arrives = [&] {
    unit_.Body().TryMoveToNext3D(place, true);
    return Vector2(unit_.Position()) == place;
  };
  if (arrives() || arrives()) return true;  // over the corner of a ledge, the first step only slides along it
  PutBack(start);
  return false;
}

bool UnitMovement::TryMoveToObjectBorder(const InstanceZonePosition& touched, Vector2 offset) {
  const InstanceZone& zone = unit_.Parent();
  if (const auto& shape = touched.ZoneShape()) {
    Vector2 beside = unit_.Position();
    if (!shape->MoveBesideBorder(beside, offset, zone.MinStep())) return false;
    if (unit_.IntersectMap()) return StandAt(beside);
    // Without the map there is no ground to step over, so the body is set down directly at its
    // present height.
    unit_.Body().Transport(Vector3(beside, unit_.Z()));
    return true;
  }
  if (!touched.Is(ObjectKind::Unit)) return false;
  const float heading = CMath::GetDegree(offset.X, offset.Y);
  // A unit met nearly head-on, within the zone's elastic angle of the heading, is not slid round.
  if (CMath::RadiansInRange(AngleTo(touched), heading - zone.ElasticAngle(), zone.ElasticAngle2())) return false;
  // Nothing is moved here. BumpIntoUnits has already put the body back, so such a unit stays at
  // its start.
  if (!unit_.IntersectMap()) return true;
  Vector2 beside(touched.Position());
  const float outward = CMath::GetDegree(touched.X(), touched.Y(), unit_.X() + offset.X, unit_.Y() + offset.Y);
  // The place lies on the line from the touched unit to where the step would have ended. Block
  // sizes of 0.5 and 0.7 with a least step of 0.1 put it 1.3 from the centre, just out of touch.
  Geometry::VectorHelper::MovePolar(beside, outward, unit_.BodyBlockSize() + touched.BodyBlockSize() + zone.MinStep());
  return StandAt(beside);
}

MoveBlockResult UnitMovement::MoveBlockTo(float angle, float speed, int32_t intervalMS, bool land) {
  return MoveBlock(Geometry::VectorHelper::PolarStep(angle, Helper::MoveHelper::GetDistance(intervalMS, speed)), land);
}

MoveBlockResult UnitMovement::MoveBlockTo(Vector2 target, float speed, int32_t intervalMS, bool land) {
  return MoveBlockTo(target, Helper::MoveHelper::GetDistance(intervalMS, speed), land);
}

MoveBlockResult UnitMovement::MoveBlockTo(Vector2 target, float step, bool land) {
  const Vector2 from = unit_.Position();
  const Vector2 gap = target - from;
  const float distance = CMath::GetDistance(gap.X, gap.Y);
  // This also keeps the division below from having a zero distance.
  if (distance == 0) return {MOVE_RESULT_ARRIVED};
  if (step >= distance) {
    MoveBlockResult outcome = MoveBlock(gap, land);
    if (!outcome.HasFlag(RESULTS_MOVE_END)) outcome.result |= MOVE_RESULT_ARRIVED;
    return outcome;
  }
  // The gap is scaled to the length of the step: with 2 to go and a step of 0.5, a quarter of it
  // is walked.
  MoveBlockResult outcome = MoveBlock(gap * (step / distance), land);
  const float least = unit_.Parent().MinStep();
  if (std::abs(unit_.X() - from.X) < least && std::abs(unit_.Y() - from.Y) < least)
    outcome.result |= MOVE_RESULT_MIN_STEP;
  return outcome;
}

// What is left of the step at one point goes toward the next.
MoveBlockResult UnitMovement::MoveBlockTo(Ref<IVoxelWayPoint>& path, float speed, int32_t intervalMS, bool land) {
  if (!path) return {MOVE_RESULT_NO_WAY};
  const Ref<IVoxelWayPoint> point = path;  // a bump may make its owner drop the path
  const float step = Helper::MoveHelper::GetDistance(intervalMS, speed);
  // Measured before the move, as the rest of the step is reckoned from it. With 0.3 to the point
  // and a step of 0.5, 0.2 is left for the next point. At most one point is passed in a call.
  const float distance = Vector2::Distance(unit_.Position(), point->Position());
  MoveBlockResult outcome = MoveBlockTo(point->Position(), step, land);
  if (outcome.HasFlag(MOVE_RESULT_ARRIVED) && (distance == 0 || step > distance)) {
    path = point->Next();
    if (path && distance != 0) outcome = MoveBlockTo(path->Position(), step - distance, land);
  }
  // A body in the way leaves the path as it is, so the walk can go on once that body has moved.
  if (outcome.HasFlag(MOVE_RESULT_NO_WAY | MOVE_RESULT_BLOCK_MAP)) path = nullptr;
  return outcome;
}

}  // namespace QuarnCore::Game3D::Host
