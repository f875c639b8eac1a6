#include "zone/host/unit/movement/detours.h"

#include "geometry/shapes/collision_math.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

MoveBlockResult StepToward(InstanceUnit& unit, Vector2 point, bool land) {
  unit.FaceTo(point);
  return unit.Movement().MoveBlockTo(point, unit.MoveSpeedSEC(), unit.Parent().UpdateIntervalMS(), land);
}

Vector2 NearerSide(Vector2 from, float direction, float distance, Vector2 target) {
  const Vector2 left = Geometry::VectorHelper::vectorAdd(from, direction + CMath::PI_DIV_2, distance);
  const Vector2 right = Geometry::VectorHelper::vectorAdd(from, direction - CMath::PI_DIV_2, distance);
  return Vector2::DistanceSquared(left, target) < Vector2::DistanceSquared(right, target) ? left : right;
}

float DirectionTo(const InstanceZonePosition& from, const InstanceZonePosition& to) {
  return Geometry::VectorHelper::GetDegree(from.X(), from.Y(), to.X(), to.Y());
}

// ---- Around bodies ----

namespace {

// Touches of bodies that it has met before, from which on it keeps to one side.
constexpr int32_t kLost = 4;

}  // namespace

void MoveTurnPosObject::Start(Vector2 target, const InstanceZonePosition& touched) {
  is_end_ = false;
  TargetPos = target;
  touched_list.Clear();
  Meet(touched);
  TurnNearBypass(touched);
}

void MoveTurnPosObject::Stop() {
  is_end_ = true;
  touched_list.Clear();
  row_.Clear();
  met_again_ = 0;
}

void MoveTurnPosObject::MeetWall() {
  walled_side_ = side_;
  if (KeepsSide()) side_ = side_ == Side::Left ? Side::Right : Side::Left;
}

void MoveTurnPosObject::Meet(const InstanceZonePosition& touched) {
  const auto isClosedTo = [&](const Ref<const InstanceZonePosition>& other) {
    constexpr float kEase = 1.1f;
    const float room = kEase * (other->BodyBlockSize() + touched.BodyBlockSize() + 2 * Owner.BodyBlockSize());
    return Vector2::DistanceSquared(other->Position(), touched.Position()) < room * room;
  };
  Ref<const InstanceZonePosition> body = Hold(touched);
  if (row_.Contains(body)) {
    ++met_again_;
  } else {
    if (std::ranges::none_of(row_, isClosedTo)) {
      row_.Clear();
      met_again_ = 0;
    }
    row_.Add(std::move(body));
    met_again_ = std::min(met_again_, kLost);
  }
}

// Before a row of bodies the nearer side changes with each of them. But one side for ever would keep it in a pocket, so
// after some time it tries both again.
bool MoveTurnPosObject::KeepsSide() const {
  constexpr int32_t kUntil = 60, kRound = 80;
  const int32_t touches = met_again_ % kRound;
  return row_.Count() > 1 && touches >= kLost && touches <= kUntil;
}

MoveTurnPosObject::Side MoveTurnPosObject::SideOf(Vector2 point, const InstanceZonePosition& touched) const {
  const Vector2 from(Owner.Position());
  const bool left = Geometry::CollisionMath::PointOnLineLeft(from, Vector2(touched.Position()), point) > 0;
  return left ? Side::Left : Side::Right;
}

Vector2 MoveTurnPosObject::GetNearTurnPos(const InstanceZonePosition& touched, float reach) const {
  const float size = std::max(touched.BodyBlockSize(), Owner.BodyBlockSize());
  const Vector2 from(Owner.Position());
  const Vector2 nearer = NearerSide(from, DirectionTo(touched, Owner), size * reach, TargetPos);
  const Side side = SideOf(nearer, touched);
  return (KeepsSide() ? side != side_ : side == walled_side_) ? from * 2 - nearer : nearer;
}

void MoveTurnPosObject::TurnNearBypass(const InstanceZonePosition& touched) {
  point_ = GetNearTurnPos(touched, 1 + CUtils::NextFloat(Owner.RandomN()));
  side_ = SideOf(point_, touched);
}

void MoveTurnPosObject::TurnRandomBypass(const InstanceZonePosition& touched) {
  IRandom& random = Owner.RandomN();
  const float distance = (touched.BodyBlockSize() + Owner.BodyBlockSize()) * (1 + CUtils::NextFloat(random));
  const float slant = CUtils::NextFloat(random) * (CMath::PI_F / 4);
  const float turn = random.Next(10) % 2 == 0 ? CMath::PI_DIV_2 - slant : -(CMath::PI_DIV_2 + slant);
  point_ = Geometry::VectorHelper::vectorAdd(Vector2(Owner.Position()), DirectionTo(touched, Owner) + turn, distance);
  side_ = SideOf(point_, touched);
}

MoveBlockResult MoveTurnPosObject::move(bool land) {
  const MoveBlockResult step = StepToward(Owner, point_, land);
  const bool onPoint = Owner.X() == point_.X && Owner.Y() == point_.Y;
  if (step.HasFlag(MOVE_RESULT_BLOCK_MAP)) MeetWall();
  if (step.HasFlag(MOVE_RESULT_BLOCK_MAP) || (step.HasFlag(MOVE_RESULT_ARRIVED) && onPoint)) {
    is_end_ = true;
  } else if (step.touched) {
    Ref<InstanceZonePosition> touched = Hold(*step.touched);
    const bool isAgain = touched_list.Contains(touched);
    Meet(*touched);
    if (isAgain && !KeepsSide()) {
      TurnRandomBypass(*touched);
    } else {
      TurnNearBypass(*touched);
    }
    if (!isAgain) touched_list.Add(std::move(touched));
  }
  return step;
}

// ---- Along an edge ----

void MoveTurnPosMapBlock::Start(Vector2 target) {
  using Geometry::VectorHelper::GetDirection;
  point_ = Vector2(Owner.Position());
  const Vector2 gap = target - point_;
  const float step = Owner.Parent().Terrain().GridCell() * (1 + CUtils::NextFloat(Owner.RandomN()) * 0.5f);
  if (std::abs(gap.X) < std::abs(gap.Y)) {
    point_.X += step * GetDirection(gap.X);
  } else {
    point_.Y += step * GetDirection(gap.Y);
  }
  is_end_ = false;
}

MoveBlockResult MoveTurnPosMapBlock::move(bool land) {
  Owner.FaceTo(point_);
  const MoveImpactResult step =
      Owner.Movement().MoveImpactTo(point_, Owner.MoveSpeedSEC(), Owner.Parent().UpdateIntervalMS(), land);
  is_end_ = step.HasFlag(MoveImpactResult::RESULTS_CAN_NOT_MOVE);
  return {step.result};
}

}  // namespace QuarnCore::Game3D::Host
