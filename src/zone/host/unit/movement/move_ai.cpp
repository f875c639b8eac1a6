/*
 * Chooses, once an update, how a unit gets one step nearer to its target, and returns what became
 * of that step. A hold comes before everything else, then flight, then a known lack of a way, then
 * a running detour, then the path, and last the straight line. The outcome of one step sets the
 * state for the next: walls lead to a path search or a hold, bodies to a detour or a hold, edges
 * to a detour along the terrain. A target has to be set first, and a pause lasts until one is
 * taken again.
 */
#include "zone/host/unit/movement/move_ai.h"

#include <utility>

#include "geometry/shapes/collision_math.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/data/settings/config.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/movement/zero_gravity_fly.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

bool IsCaughtOnEdge(const MoveBlockResult& step) {
  return step.HasFlag(MOVE_RESULT_TOUCH_MAP_ALL) && step.HasFlag(MOVE_RESULT_MIN_STEP);
}

bool IsStoppedByMap(const MoveBlockResult& step) {
  return step.HasFlag(MOVE_RESULT_BLOCK_MAP) || IsCaughtOnEdge(step);
}

// What was reached was only a point on the way.
void ForgetArrival(MoveBlockResult& step) {
  step.result &= static_cast<uint8_t>(~MOVE_RESULT_ARRIVED);
}

}  // namespace

MoveTarget::MoveTarget(InstanceZonePosition& object) : object_(Hold(object)) {}

Vector3 MoveTarget::Pos() const {
  return object_ ? object_->Position() : pos_;
}

const VoxelLayer* MoveTarget::TargetLayer() const {
  return object_ ? object_->CurrentLayer() : layer_;
}

MoveAI::MoveAI(InstanceUnit& unit, bool overrideActionStatus, int32_t holdTimeMS)
    : unit(unit),
      zone_(unit.Parent()),
      turnLR(unit),
      turnMap(unit),
      place_(unit.Position()),
      patience_(unit),
      lookInterval(zone_.CFG().AI_VIEW_TRIGGER_CHECK_TIME_MS),
      hold_time(holdTimeMS < 0 ? zone_.CFG().AI_MOVE_AI_HOLD_TIME_MS : holdTimeMS),
      mOverrideActionStatus(overrideActionStatus) {}

// ---- Orders ----

MoveTarget MoveAI::PointAt(Vector3 pos) const {
  const VoxelLayer* const layer = zone_.Terrain().Terrain3D().GetVoxelLayerByPos(pos);
  if (layer && !unit.Movement().IsZeroGravityFlyStarted()) pos.Z = layer->Upward;
  return {pos, layer};
}

void MoveAI::FindPath(const Vector3& pos) {
  if (const MoveTarget point = PointAt(pos); point.TargetLayer()) SetTarget(point);
}

void MoveAI::FindPath(const VoxelLayer* layer) {
  if (layer) SetTarget({layer->UpwardCenterPos(), layer});
}

void MoveAI::SetTarget(MoveTarget target) {
  no_way_ = false;
  if (IsInRange(target.Pos(), zone_.MinStep())) return;
  // The same place ordered again leaves the patience as it is; else an owner that repeats its
  // order each update would keep it from running out.
  if (!target_ || target_->Pos() != target.Pos()) patience_.Reset();
  target_ = std::move(target);
  mPause = false;
}

// The target is kept, but all that was found out on the way to it goes, so a later order starts
// afresh.
void MoveAI::Pause() {
  next_path = nullptr;
  turnLR.Stop();
  turnMap.Stop();
  holdTime.End();
  patience_.Reset();
  mPause = true;
}

void MoveAI::Hold(int32_t timeMS) {
  holdTime.Reset(timeMS > 0 ? timeMS : zone_.RandomN().Next(hold_time, ClampToInt(int64_t{2} * hold_time)));
}

bool MoveAI::IsInRange(const Vector3& pos, float range) const {
  return Collider::Intersects(unit.Position(), pos, range);
}

bool MoveAI::IsAsNearAsItGets(const MoveBlockResult& step) const {
  return target_ && IsCovered(target_->Pos(), step, 0);
}

bool MoveAI::IsCovered(const Vector3& pos, const MoveBlockResult& step, float room) const {
  const auto covers = [&](const InstanceZonePosition* body) {
    if (!body) return false;
    if (const auto& shape = body->ZoneShape()) return shape->Include(pos.X, pos.Y);
    return Collider::Intersects(body->Position(), pos, body->BodyBlockSize() + room);
  };
  return step.HasFlag(MOVE_RESULT_BLOCK_OBJ) && (covers(&unit) || covers(step.touched));
}

// ---- The step ----

MoveBlockResult MoveAI::Update() {
  status_ = UnitActionStatus::Idle;
  if (unit.MoveSpeedSEC() == 0) return {RESULTS_MOVE_END};
  if (!target_) return {MOVE_RESULT_NO_WAY};
  if (mPause) return {MOVE_RESULT_HOLD};
  if (!IsInRange(place_, 1)) GoOnFromHere();
  const MoveBlockResult step = Walk();
  // Noted after the step, so that on the next update its own walking does not look like being
  // moved by something else.
  place_ = unit.Position();
  // While no way is known already, the patience is not asked, so the hold set by that failure is
  // not started anew.
  return !no_way_ && patience_.IsOver(step, *target_) ? GiveUp() : step;
}

MoveBlockResult MoveAI::Walk() {
  if (!holdTime.Update(zone_.UpdateIntervalMS())) {
    SetUnitActionStatus(UnitActionStatus::Idle);
    return {MOVE_RESULT_HOLD};
  }
  if (unit.Movement().IsZeroGravityFlyStarted()) return Fly();
  const KeepOffLedges keeps(unit.Body(), target_->TargetLayer());
  // Reached only after the hold has run out, so a failed search is repeated once per hold and not
  // each update.
  if (no_way_ && IsNoWayAutoFindNear) FindPathInternal();
  if (no_way_) return WalkWithoutWay();

  SetUnitActionStatus(UnitActionStatus::Move);
  if (!turnMap.IsEnd()) return turnMap.move(IsLandMove);
  if (!turnLR.IsEnd()) return WalkBypass();
  if (next_path && HasTargetLeftPath() && !FindPathAnew()) return {MOVE_RESULT_HOLD};
  if (!next_path) return WalkStraight();
  // The interval is asked first, so the look for a free line runs only now and then.
  return lookInterval.Update(zone_.UpdateIntervalMS()) && IsDirectLookTarget() ? CutPathShort() : WalkPath();
}

void MoveAI::SetUnitActionStatus(UnitActionStatus status) {
  status_ = status;
  if (!mOverrideActionStatus) return;
  const bool falling = unit.IsMidair() && !unit.Movement().IsZeroGravityFlyStarted();
  unit.SetActionStatus(falling ? UnitActionStatus::Jump : status);
}

void MoveAI::FindPathInternal() {
  no_way_ = shut_in_ = false;
  if (IsInRange(target_->Pos(), zone_.MinStep())) return;
  next_path = zone_.Terrain().FindPathByLayer(unit, target_->TargetLayer());
  path_end_ = target_->Pos();
  if (next_path) return;
  Hold();
  no_way_ = true;
}

// Where there is none any more, it pauses, so that whoever leaps over a ditch has come down, and then goes straight at
// him, as when it set out.
bool MoveAI::FindPathAnew() {
  FindPathInternal();
  // Clears the mark but not the hold, so after the pause WalkStraight takes over, as next_path is
  // empty.
  return !std::exchange(no_way_, false);
}

// The longer the way, the less its end matters by now.
bool MoveAI::HasTargetLeftPath() const {
  const float moved = Vector3::Distance(path_end_, target_->Pos());
  // With a total distance of 20 the target must have moved by more than 6, with 4 by more than 2.
  return moved > 1 && moved > 1 + next_path->TotalDistance() / 4;
}

// A fight on the way may have led it on, and it would go back to the point where it left its path.
void MoveAI::GoOnFromHere() {
  const bool hadPath = next_path != nullptr;
  Pause();
  mPause = false;
  if (hadPath) FindPathAnew();
}

// It holds for longer than its owners wait for a way.
MoveBlockResult MoveAI::GiveUp() {
  patience_.Reset();
  Hold(ClampToInt(int64_t{2} * zone_.CFG().AI_MOVE_NOWAY_HOLD_TIME_MS));
  // FindPathInternal clears both; a new order clears only no_way_, which is enough for IsShutIn.
  no_way_ = shut_in_ = true;
  return {MOVE_RESULT_NO_WAY | MOVE_RESULT_MIN_STEP};
}

bool MoveAI::IsTargetOnOtherFloor() const {
  const VoxelLayer* const floor = target_->TargetLayer();
  return floor && !unit.IsMidair() && !unit.VoxelBody().Overlaps(floor->Upward, unit.BodyHeight());
}

// One behind a wall or on another floor is near, too, but the way there is long.
bool MoveAI::IsDirectLookTarget() const {
  const auto* other = CastByKind<InstanceUnit>(target_->TargetObject());
  const VoxelLayer *const here = unit.CurrentLayer(), *const there = target_->TargetLayer();
  return other && here && there && IsInRange(other->Position(), unit.Caster().GetKeepRange(*other)) &&
         zone_.Terrain().Terrain3D().IsFreeLine(*here, unit.Position(), *there, other->Position());
}

MoveBlockResult MoveAI::StepAtTarget() {
  return StepToward(unit, Vector2(target_->Pos()), IsLandMove);
}

MoveBlockResult MoveAI::Fly() {
  const MoveBlockResult step =
      unit.Movement().ZeroGravityFly()->MoveBlockTo(target_->Pos(), unit.MoveSpeedSEC(), zone_.UpdateIntervalMS());
  no_way_ = step.HasFlag(MOVE_RESULT_NO_WAY);
  if (no_way_) Hold();
  return step;
}

// It goes on straight at the target all the same. Only a wall asks the owner, and without a
// callback, or when that answers false, the unit jumps in the direction it faces. NO_WAY is added
// to whatever the step gave.
MoveBlockResult MoveAI::WalkWithoutWay() {
  MoveBlockResult step = StepAtTarget();
  if (step.HasFlag(MOVE_RESULT_BLOCK_MAP)) {
    if (OnFindPathNoWayAction && OnFindPathNoWayAction(*this)) {
      Hold();
    } else {
      unit.Movement().StartJumpState(unit.Direction(), unit.MoveSpeedSEC(), std::nullopt, std::nullopt);
    }
  }
  step.result |= MOVE_RESULT_NO_WAY;
  return step;
}

MoveBlockResult MoveAI::WalkBypass() {
  MoveBlockResult step = turnLR.move(IsLandMove);
  ForgetArrival(step);
  // Only a detour that this very step has ended leads to a hold; one still running goes on next
  // update even after a touch.
  if (turnLR.IsEnd() && step.HasFlag(MOVE_RESULT_TOUCH_OBJ_GETAWAY | MOVE_RESULT_BLOCK_MAP)) Hold();
  return step;
}

MoveBlockResult MoveAI::CutPathShort() {
  const MoveBlockResult step = StepAtTarget();
  if (step.HasFlag(MOVE_RESULT_ARRIVED) || !IsStoppedByMap(step)) next_path = nullptr;
  return step;
}

MoveBlockResult MoveAI::WalkPath() {
  // Copied first, as the move may lead next_path on to a later point or to its end.
  Vector2 heading(next_path->Position());
  MoveBlockResult step =
      unit.Movement().MoveBlockTo(next_path, unit.MoveSpeedSEC(), zone_.UpdateIntervalMS(), IsLandMove);
  if (!step.HasFlag(MOVE_RESULT_ARRIVED | MOVE_RESULT_MIN_STEP)) unit.FaceTo(heading);

  if (step.HasFlag(MOVE_RESULT_BLOCK_MAP)) {
    // With the path dropped, the unit tries the straight line after the hold, and that searches
    // again if the map stops it.
    turnLR.MeetWall();
    Hold();
    next_path = nullptr;
  } else if (IsStoppedByBody(step)) {
    // Passed points change where the detour leads: to the next free point, or to the target when
    // none is left. A touch with GETAWAY outranks that and heads for the target at once.
    if (PassCoveredPoints(step)) heading = Vector2(next_path ? next_path->Position() : target_->Pos());
    if (step.HasFlag(MOVE_RESULT_TOUCH_OBJ_GETAWAY)) heading = Vector2(target_->Pos());
    HoldOrBypass(heading, step.touched);
  } else if (step.HasFlag(MOVE_RESULT_ARRIVED)) {
    // Arrival counts only at the end of a path to a fixed point; an object may have moved on, so
    // the next update walks straight at it.
    if (next_path || target_->TargetObject()) ForgetArrival(step);
  } else if (step.HasFlag(MOVE_RESULT_TOUCH_MAP_ALL)) {
    if (IsCaughtOnEdge(step)) turnMap.Start(heading);
  } else if (step.HasFlag(MOVE_RESULT_NO_WAY)) {
    next_path = nullptr;
  }
  return step;
}

MoveBlockResult MoveAI::WalkStraight() {
  MoveBlockResult step = StepAtTarget();
  if (step.HasFlag(MOVE_RESULT_ARRIVED)) {
    // The step knows only X and Y, so it arrives beneath a target one floor up as well; then a
    // path is searched.
    if (!IsTargetOnOtherFloor()) return step;
    ForgetArrival(step);
    FindPathInternal();
  } else if (step.HasFlag(MOVE_RESULT_TOUCH_OBJ_GETAWAY)) {
    HoldOrBypass(Vector2(target_->Pos()), step.touched);
  } else if (IsStoppedByMap(step)) {
    FindPathInternal();
  } else if (step.HasFlag(MOVE_RESULT_BLOCK_OBJ) && step.touched) {
    turnLR.Start(Vector2(target_->Pos()), *step.touched);
  }
  return step;
}

// Where a body leaves no room to stand, nobody can arrive.
bool MoveAI::PassCoveredPoints(const MoveBlockResult& step) {
  const auto before = next_path;
  while (next_path && IsCovered(next_path->Position(), step, unit.BodyBlockSize())) next_path = next_path->Next();
  return next_path != before;
}

// In a crowd, every second walker waits, so that the others can pass.
void MoveAI::HoldOrBypass(Vector2 toward, InstanceZonePosition* touched) {
  // The first body is passed without a draw, as the count is then still 0; after that it is a toss
  // between a hold and a detour.
  if (turnLR.TouchCount() > 0 && zone_.RandomN().Next(2) == 0) {
    Hold();
  } else if (touched) {
    turnLR.Start(toward, *touched);
  }
}

float MoveAI::CalculateHitMoveDirection(const InstanceUnit& hit, const InstanceZonePosition& source,
                                        Zone::AttackProp::HitMoveType type) {
  using enum Zone::AttackProp::HitMoveType;
  switch (type) {
    case BySenderPosition:
      return DirectionTo(source, hit);
    case BySenderDirection:
      return source.Direction();
    case BySenderLeftRight: {
      const Vector2 from(source.Position());
      const Vector2 ahead = Geometry::VectorHelper::vectorAdd(from, source.Direction(), 10);
      // A unit exactly on the line gives 0 and counts as left, so it is thrown to a side in any
      // case. The length of 10 only fixes the line's direction.
      const bool left = Geometry::CollisionMath::PointOnLineLeft(from, ahead, Vector2(hit.Position())) >= 0;
      return source.Direction() + (left ? CMath::PI_DIV_2 : -CMath::PI_DIV_2);
    }
    case ToSenderCenter:
    case ToSenderBodySize:
      return source.Direction() + CMath::PI_F;
  }
  return hit.Direction() + CMath::PI_F;
}

}  // namespace QuarnCore::Game3D::Host
