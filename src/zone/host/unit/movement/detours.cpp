#include "zone/host/unit/movement/detours.h"

#include "geometry/shapes/collision_math.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

MoveBlockResult StepToward(InstanceUnit& unit, Vector2 point, bool land) {
  unit.FaceTo(point);
  const KeepOffLedges keeps(unit.Body(), unit.CurrentLayer());  // also when it only makes room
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

// Touches of bodies that it has met before, from which on it keeps to one side. Larger, and it runs back and forth
// longer before a row; smaller, and it sets out around all of it after a chance touch.
constexpr int32_t kLost = 4;

// Along one that walks it would be led away.
bool Stands(const InstanceZonePosition& body) {
  const auto* unit = body.AsKind<InstanceUnit>();
  return !unit || (unit->IsActive() && unit->CurrentActionStatus() != UnitActionStatus::Move);
}

}  // namespace

void MoveTurnPosObject::Start(Vector2 target, InstanceZonePosition& touched) {
  is_end_ = false;
  TargetPos = target;
  met_at_ = Vector2::Distance(target, Vector2(Owner.Position()));
  touched_list.Clear();
  Meet(touched);
  TurnNearBypass(touched);
}

void MoveTurnPosObject::Stop() {
  is_end_ = true;
  touched_list.Clear();
  row_.Clear();
  along_ = nullptr;
  met_again_ = 0;
}

void MoveTurnPosObject::MeetWall() {
  walled_side_ = side_;
  if (KeepsSide()) side_ = side_ == Side::Left ? Side::Right : Side::Left;
}

void MoveTurnPosObject::Meet(InstanceZonePosition& touched) {
  const auto isClosedTo = [&](const Ref<InstanceZonePosition>& other) {
    // Larger, and it goes around gaps that it fits through; smaller, and it tries for ever to get through one that is
    // just too narrow.
    constexpr float kEase = 1.1f;
    const float room = kEase * (other->BodyBlockSize() + touched.BodyBlockSize() + 2 * Owner.BodyBlockSize());
    return Vector2::DistanceSquared(other->Position(), touched.Position()) < room * room;
  };
  Ref<InstanceZonePosition> body = along_ = Hold(touched);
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
  // Larger, and it follows the row longer on the wrong side; smaller, and it turns back before the end of a long one.
  constexpr int32_t kUntil = 60;
  // Larger, and it turns back and forth longer before it follows the row again; smaller, and it can't get far on the
  // nearer side.
  constexpr int32_t kRound = 80;
  const int32_t touches = met_again_ % kRound;
  return row_.Count() > 1 && touches >= kLost && touches <= kUntil;
}

MoveTurnPosObject::Side MoveTurnPosObject::SideOf(Vector2 point, const InstanceZonePosition& touched) const {
  const Vector2 from(Owner.Position());
  const bool left = Geometry::CollisionMath::PointOnLineLeft(from, Vector2(touched.Position()), point) > 0;
  return left ? Side::Left : Side::Right;
}

bool MoveTurnPosObject::FollowsRow() const {
  return KeepsSide() && !along_->ZoneShape() && Stands(*along_);
}

// Close around the last body, on the side that it keeps to. Where the next of the row stands, around that one: in the
// corner between the two each step would end at the first again.
void MoveTurnPosObject::GoAlongRow() {
  is_end_ = IsPastRow();
  if (is_end_) return;
  point_ = GetNextPosAround(*along_);
  const VoxelCylinder there{Vector3(point_, Owner.Z()), Owner.BodyBlockSize(), Owner.BodyHeight()};
  const auto isInTheWay = [&](const InstanceUnit& other) {
    return &other != &Owner && there.Intersects(other.VoxelBody()) && other.IntersectObj() &&
           other.Group() == Owner.Group() && Stands(other);
  };
  auto* const next = Owner.Parent().Space().Find<InstanceUnit>(ZoneSpace::CellsOf(there), isInTheWay);
  if (!next) return;
  Meet(*next);
  point_ = GetNextPosAround(*next);
}

Vector2 MoveTurnPosObject::GetNextPosAround(const InstanceZonePosition& body) const {
  constexpr float kTurn = CMath::PI_F / 4;
  const float distance = Owner.BodyBlockSize() + body.BodyBlockSize() + 2 * Owner.Parent().MinStep();
  const auto ahead = [&](float turn) {
    return Geometry::VectorHelper::vectorAdd(Vector2(body.Position()), DirectionTo(body, Owner) + turn, distance);
  };
  return SideOf(ahead(kTurn), body) == side_ ? ahead(kTurn) : ahead(-kTurn);
}

// The last body doesn't stand between it and its target any more, and it won't come back to where it met the row. Or
// that body has left its place.
bool MoveTurnPosObject::IsPastRow() const {
  const Vector2 here(Owner.Position());
  const Vector2 ahead = TargetPos - here;
  const Vector2 outward = here - Vector2(along_->Position());
  // Larger, and it goes along with a body that walks off; smaller, and it leaves the row when it is only pushed.
  constexpr float kAway = 1.5f;
  if (outward.Length() > kAway * (Owner.BodyBlockSize() + along_->BodyBlockSize())) return true;
  return ahead.Length() < met_at_ && ahead.X * outward.X + ahead.Y * outward.Y > 0;
}

Vector2 MoveTurnPosObject::GetNearTurnPos(const InstanceZonePosition& touched, float reach) const {
  const float size = std::max(touched.BodyBlockSize(), Owner.BodyBlockSize());
  const Vector2 from(Owner.Position());
  const Vector2 nearer = NearerSide(from, DirectionTo(touched, Owner), size * reach, TargetPos);
  const Side side = SideOf(nearer, touched);
  return (KeepsSide() ? side != side_ : side == walled_side_) ? from * 2 - nearer : nearer;
}

void MoveTurnPosObject::TurnNearBypass(const InstanceZonePosition& touched) {
  if (FollowsRow()) return GoAlongRow();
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
  MoveBlockResult step = StepToward(Owner, point_, land);
  if (step.HasFlag(MOVE_RESULT_BLOCK_MAP)) {
    MeetWall();
    is_end_ = true;
  } else if (step.HasFlag(MOVE_RESULT_ARRIVED) && Owner.X() == point_.X && Owner.Y() == point_.Y) {
    is_end_ = !FollowsRow();
    if (!is_end_) GoAlongRow();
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
  // It passes most of them without a touch, but it is for them that it makes the detour.
  if (!step.touched && !is_end_ && FollowsRow()) step.touched = along_.get();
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
