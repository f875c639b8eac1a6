/*
 * Moves a unit in one jump instead of step by step, for blinks and straight pushes. MoveBlink
 * picks direction, distance and height from the kind of blink and hands them to MoveLinear, which
 * stops at terrain or at the nearest body found by FirstBodyOnWay. Afterwards the blink checks
 * where the unit ended, and walks it back toward its start while that place is barred. The start
 * must therefore be recorded before each move.
 */
#include <algorithm>
#include <cmath>

#include "geometry/vectors/vector_helper.h"
#include "voxel/bodies/voxel_motion.h"
#include "zone/host/combat/collider.h"
#include "zone/host/space/object_sorters.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {
using Geometry::VectorHelper::PolarStep;
using BodyStep = Voxel::Data::VoxelObject::MoveResult;
namespace VoxelMotion = Voxel::Data::VoxelMotion;

constexpr float kStepBack = 0.5f;
constexpr float kMostStepsBack = 10'000;
}  // namespace

bool UnitMovement::MoveLinearMap(float distance, float angle) {
  // Anything but a full block counts as success.
  const VoxelLayer* wall = nullptr;
  return unit_.Body().MoveLinearTo2D(Vector2(unit_.Position()) + PolarStep(angle, distance), wall) != BodyStep::Blocked;
}

InstanceZoneEntity* UnitMovement::FirstBodyOnWay(Vector2 target, bool onlyObstacles, const InstanceUnit* spared) const {
  const auto isInWay = [&](const InstanceZoneEntity& body, const VoxelStripe& way) {
    return &body != &unit_ && &body != spared && body.IntersectObj() && (!onlyObstacles || body.IsStaticBlock()) &&
           Collider::Stripe_Touch_BlockBody(body, way);
  };
  const auto way = VoxelStripe::InitFromPoint(unit_.Position(), target, unit_.BodyBlockSize(), unit_.BodyHeight());
  const auto bodies = unit_.ObjectPool().AllocList<InstanceZoneEntity*>();
  // The early return also keeps min_element below from being dereferenced on an empty list.
  if (unit_.Parent().Space().GetObjectsIn(isInWay, way, *bodies) == 0) return nullptr;
  const ObjectBodyDistance distance{unit_.Position(), unit_.BodyBlockSize()};
  return *std::ranges::min_element(*bodies, {}, [&](const InstanceZoneEntity* body) { return distance.Of(*body); });
}

MoveBlockResult UnitMovement::MoveLinear(float distance, float angle, float z, bool ignoreMap, bool ignoreObjects,
                                         const InstanceUnit* spared) {
  const Vector2 target = Vector2(unit_.Position()) + PolarStep(angle, distance);
  if (unit_.Z() != z) unit_.Body().FlyTo(z);
  if (!ignoreMap) {
    const VoxelLayer* const from = unit_.CurrentLayer();
    const VoxelLayer* wall = nullptr;
    if (unit_.Body().MoveLinearTo2D(target, wall) == BodyStep::Blocked) {
      return {static_cast<uint8_t>(MOVE_RESULT_TOUCH_MAP_ALL | (wall == from ? MOVE_RESULT_BLOCK_MAP : MOVE_SMOOTH))};
    }
  }
  // Ignoring objects still leaves static blocks in the way; they are passed only when the map is
  // ignored too.
  InstanceZoneEntity* const body = ignoreMap && ignoreObjects ? nullptr : FirstBodyOnWay(target, ignoreObjects, spared);
  if (!body) {
    unit_.Body().Transport(Vector3(target, z));
    return {MOVE_RESULT_ARRIVED};
  }
  // The gap between the two rims: centres 5 apart with radii 1 and 0.5 leave 3.5. Bodies that
  // already overlap give a negative gap, which becomes no travel. copysign keeps a backward move,
  // whose distance is negative, going backward.
  const float room = Vector2::Distance(unit_.Position(), body->Position()) - unit_.BodyBlockSize() - body->BodySize();
  const Vector2 travel = PolarStep(angle, std::copysign(std::max(0.0f, room), distance));
  if (ignoreMap) {
    unit_.Body().Transport(Vector3(Vector2(unit_.Position()) + travel, z));
  } else {
    unit_.Body().TryMoveOffset(travel, false);
  }
  return {MOVE_RESULT_BLOCK_OBJ, body};
}

bool UnitMovement::MoveBlink(const Zone::BlinkMove& blink, const std::optional<Vector3>& targetPos,
                             const InstanceUnit* targetUnit) {
  using enum Zone::BlinkMove::BlinkMoveType;
  const Spot origin = Here();
  const auto isHole = [this](const Vector3& pos) {
    return unit_.IntersectMap() && unit_.Parent().Terrain().IsHole(pos);
  };
  // What would end in a closed gate or a hole ends before that.
  const auto stopShort = [&](const Spot& start) {
    const auto isBarred = [&] { return isHole(unit_.Position()) || GateHere(start); };
    const Vector2 end(unit_.Position()), back = Vector2(start.pos) - end;
    // A way of 10 is searched back in steps of 0.5. Beyond 5000 the step grows with the length, so
    // the search stays near kMostStepsBack at most.
    const float length = back.Length(), step = std::max(kStepBack, length / kMostStepsBack);
    for (float gone = step; isBarred(); gone += step) {
      // No free place was found on the whole way, so it returns to the start. The negated
      // comparison also ends the loop when the length is NaN.
      if (!(gone < length)) return PutBack(start);
      Vector3 place(end + back * (gone / length), unit_.Z());
      const VoxelLayer* floor = nullptr;
      // Where the body doesn't fit, it isn't moved and the search goes on further back. PutBack
      // comes before the next isBarred, which reads the unit's current position.
      if (VoxelMotion::TryMoveTo(unit_.Parent().Terrain().Terrain3D(), place, floor)) PutBack({place, floor});
    }
  };
  const auto dash = [&](float distance, float angle, float z, const InstanceUnit* from = nullptr) {
    const Spot start = Here();
    MoveLinear(distance, angle, z, blink.NoneTouchMap || !unit_.IntersectMap(),
               blink.NoneTouchObj || !unit_.IntersectObj(), from);
    stopShort(start);
    if (from) stopShort(origin);  // it may stand in a gate itself
    // A dash that was cut short, even to nothing, still counts as done; false is for blinks that
    // never began.
    return true;
  };
  const auto isWithin = [this](const Vector3& pos, float range) {
    return Vector3::DistanceSquared(unit_.Position(), pos) < range * range;
  };

  switch (blink.MType) {
    case MoveToForward:
      return dash(blink.Distance, unit_.Direction() + blink.DirectionOffset, unit_.Z());
    case MoveToBackward:
      return dash(-blink.Distance, unit_.Direction() + blink.DirectionOffset, unit_.Z());
    case MoveToTargetPos:  // the point gives only the direction
      // A point 4 away with a Distance of 10 is in range, and the dash then goes the full 10, past
      // the point.
      return targetPos && isWithin(*targetPos, blink.Distance) &&
             dash(blink.Distance, CMath::GetDirection(unit_.Position(), *targetPos) + blink.DirectionOffset,
                  targetPos->Z);
    case MoveToTargetUnitFace:
    case MoveToTargetUnitBack: {
      if (!targetUnit || !isWithin(targetUnit->Position(), blink.Distance + targetUnit->BodyHitSize())) return false;
      // Refused before the transport below, so the unit stays where it was.
      if (isHole(targetUnit->Position())) return false;
      const bool inFront = blink.MType == MoveToTargetUnitFace;
      const float facing = targetUnit->Direction();
      const float apart = targetUnit->BodyBlockSize() + unit_.BodyBlockSize();
      // It is first set into the target's own place and then dashes out by the sum of both radii,
      // 1.5 for 1 and 0.5. The target is spared as an obstacle, or it would stop that dash at
      // once.
      unit_.Body().Transport(targetUnit->Position(), targetUnit->CurrentLayer());
      // In front it turns by half a circle to look at the target; behind, the same facing already
      // looks at its back. The offset turns only the look, not the way of the dash.
      unit_.FaceTo((inFront ? facing + CMath::PI_F : facing) + blink.DirectionOffset);
      return dash(inFront ? apart : -apart, facing, targetUnit->Z(), targetUnit);
    }
  }
  return false;
}

}  // namespace QuarnCore::Game3D::Host
