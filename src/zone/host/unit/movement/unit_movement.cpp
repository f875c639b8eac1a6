/*
 * Advances a unit's body, its fall and the move that carries it on each update, and supplies the
 * checks that its moves share. A move takes its start as a Spot, steps over the ground, then asks
 * for obstacles and closed gates against that start, and goes back there when it may not stay. Air
 * moves do this through FlyBy. The current fall and carried move are held here until their own
 * Update reports the end, or until another takes their place, in which case the old one is ended
 * or stopped first. Flight input goes to the component when the unit has it.
 */
#include "zone/host/unit/movement/unit_movement.h"

#include "geometry/vectors/vector_helper.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/host/states/basic_states.h"
#include "zone/host/states/state_damage.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/movement/zero_gravity_fly.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void UnitMovement::Update() {
  const int32_t intervalMS = unit_.Parent().UpdateIntervalMS();
  unit_.Body().Update(intervalMS);
  if (mCurrentFallingDown && mCurrentFallingDown->Update()) mCurrentFallingDown = nullptr;
  // Held: a bump may make the unit start another.
  if (const Ref<HitMoveSpeed> move = mCurrentStartMove; move && move->Update(intervalMS) && move == mCurrentStartMove) {
    // The finished move is dropped only while it is still the current one. If its Update has led
    // to a new move, that one stays for the next update.
    mCurrentStartMove = nullptr;
  }
}

void UnitMovement::ReleaseReferences() {
  mCurrentStartMove = nullptr;
  mZeroGravityFly = nullptr;
}

// ---- What all moves share ----

UnitMovement::Spot UnitMovement::Here() const {
  return {unit_.Position(), unit_.CurrentLayer()};
}

void UnitMovement::PutBack(const Spot& spot) {
  unit_.Body().Transport(spot.pos, spot.layer);
}

// Gives Slid when only one axis was held up by the terrain, and Blocked when the step failed. A
// unit that does not intersect the map is moved without any test, so it always gets Free.
UnitMovement::Ground UnitMovement::StepOverGround(Vector2 offset, bool land) {
  using Step = Voxel::Data::VoxelObject::MoveResult;
  if (!unit_.IntersectMap()) {
    unit_.Body().MoveNoTouch(offset);
    return Ground::Free;
  }
  const Step step = unit_.Body().TryMoveOffset(offset, land);
  if (step == Step::Blocked) return Ground::Blocked;
  return step == Step::MoveTouchX || step == Step::MoveTouchY ? Ground::Slid : Ground::Free;
}

// Obstacles count as terrain.
InstanceZonePosition* UnitMovement::ObstacleHere(const Spot& start) const {
  // A unit that passes through the map passes through obstacles too, so it gets none.
  return unit_.IntersectMap() ? unit_.Parent().Space().IntersectNearStaticBlockable(unit_, start.pos) : nullptr;
}

// The closed one that it has entered since.
InstanceZonePosition* UnitMovement::GateHere(const Spot& start) const {
  return unit_.IntersectMap() ? unit_.Parent().Space().EnteredDecoration(unit_, start.pos) : nullptr;
}

// The end of every move: whatever it has slid along or pushed on its way, it does not lead into a closed gate. Gives
// that gate.
InstanceZonePosition* UnitMovement::KeepOut(const Spot& start) {
  // The gate has to be looked up before the body is put back, because the lookup compares the
  // present position with the start.
  InstanceZonePosition* const gate = GateHere(start);
  if (gate) PutBack(start);
  return gate;
}

float UnitMovement::AngleTo(const InstanceZonePosition& other) const {
  return CMath::GetDirection(unit_.Position(), other.Position());
}

// ---- Through the air ----

bool UnitMovement::FlyBy(Vector2 offset) {
  const Spot start = Here();
  const bool isBlocked = StepOverGround(offset, false) == Ground::Blocked;
  // KeepOut stands first so that it runs even when the ground has blocked the step. With the two
  // swapped, a blocked step would skip the gate check.
  if (KeepOut(start) || isBlocked) return true;
  // An obstacle undoes the whole step. Unlike a walk, a flight does not look for a place beside
  // it.
  if (!ObstacleHere(start)) return false;
  PutBack(start);
  return true;
}

bool UnitMovement::MoveAirTo(float direction, float speed, int32_t intervalMS) {
  return FlyBy(Geometry::VectorHelper::PolarStep(direction, Helper::MoveHelper::GetDistance(intervalMS, speed)));
}

bool UnitMovement::MoveAirToTarget(Vector2 target, float speed, int32_t intervalMS) {
  // The step is worked out on a copy of the position, and only the difference is flown, so that
  // the body still goes through the checks of FlyBy.
  const Vector2 from = unit_.Position();
  Vector2 next = from;
  const bool arrives =
      Geometry::VectorHelper::MoveTo(next, target.X, target.Y, Helper::MoveHelper::GetDistance(intervalMS, speed));
  if (!FlyBy(next - from)) return arrives;
  // A blocked flight ends here, parted from the bodies it overlaps. When it was this unit that
  // gave way, a sync is forced. The caller gets true for this as well as for an arrival, and
  // cannot tell them apart.
  if (ElasticOtherObjects()) unit_.SendForceSync();
  return true;
}

Ref<FallingDown> UnitMovement::StartJump(float speedZ, std::optional<float> gravity) {
  const float pull = gravity.value_or(unit_.Parent().Gravity());
  if (mCurrentFallingDown) mCurrentFallingDown->End();  // or whoever waits for it would wait for ever
  const auto jump = mCurrentFallingDown = New<FallingDown>(unit_, speedZ, pull);
  // Off any layer, the unit's own height is sent in place of the layer's top.
  const VoxelLayer* layer = unit_.CurrentLayer();
  unit_.PostEvent(New<Zone::UnitJumpEvent>(unit_.ID(), speedZ, pull, layer ? layer->top : unit_.Z()));
  return jump;
}

bool UnitMovement::StartJumpState(float direction, float moveSpeed, std::optional<float> speedZ,
                                  std::optional<float> gravity) {
  // This only offers a state, and the result tells whether the unit took it. What was left out is
  // filled in now, so a later change of the zone's gravity does not reach the value handed over
  // here.
  return unit_.changeState(New<StateJump>(unit_, direction, moveSpeed, speedZ.value_or(unit_.Info()->JumpZSpeed),
                                          gravity.value_or(unit_.Parent().Gravity())));
}

bool UnitMovement::StartJumpState(std::optional<float> speedZ, std::optional<float> gravity) {
  return StartJumpState(unit_.Direction(), unit_.MoveSpeedSEC(), speedZ, gravity);
}

// ---- Being carried along ----

Ref<HitMoveSpeed> UnitMovement::StartHitMove(const HitMoveSpeed::Course& course) {
  // The old move is stopped before its reference is replaced, as nothing here could reach it
  // afterwards.
  if (mCurrentStartMove) mCurrentStartMove->Stop();
  return mCurrentStartMove = New<HitMoveSpeed>(unit_, course);
}

Ref<HitMoveSpeed> UnitMovement::StartHitMove(const Zone::StartMove& move) {
  // The direction in the data is relative to where the unit faces. Facing 1.0 with a move
  // direction of 0.5 gives a course of 1.5, and the unit is turned to it.
  const float direction = unit_.Direction() + move.Direction;
  unit_.FaceTo(direction);
  // Called on the unit and not on this class, so that a kind of unit with its own StartHitMove
  // gets its say.
  auto started = unit_.StartHitMove(
      {direction, move.RotateSpeedSEC, move.KeepTimeMS, move.SpeedSEC, move.SpeedAdd, move.SpeedAcc, move.IsNoneTouch});
  if (move.HasFly()) started->SetFly(move.ZSpeedSEC, move.OverrideGravity);
  return started;
}

bool UnitMovement::IsUnderWay() const {
  // The last case covers a body that rises or drops without a FallingDown. Vertical speed without
  // gravity does not count, since nothing would bring it to an end.
  return mCurrentStartMove || mCurrentFallingDown || (unit_.ZSpeedSEC() != 0 && unit_.Gravity() != 0);
}

bool UnitMovement::IsDamageFallingDown() const {
  const auto* damage = unit_.States().CurrentAs<StateDamage>();
  return damage && damage->IsFallingDown();
}

// ---- Flight ----

ZeroGravityFlyComponent* UnitMovement::ZeroGravityFly() const {
  if (!unit_.HasComponents()) return nullptr;
  // The component is searched for again only when the remembered one is no longer alive, which is
  // why a const method may write the field.
  if (!IsAlive(mZeroGravityFly)) mZeroGravityFly = unit_.Components().GetComponentAs<ZeroGravityFlyComponent>(true);
  return mZeroGravityFly.get();
}

bool UnitMovement::IsZeroGravityFlyStarted() const {
  const ZeroGravityFlyComponent* flight = ZeroGravityFly();
  return flight && flight->IsStarted();
}

bool UnitMovement::PreAxisZeroGravity(const Zone::UnitAxisAction* axis, int32_t intervalMS) {
  // Without a started flight the input is not even looked at, and a null axis or one of another
  // type gives null from the cast.
  const auto* input = IsZeroGravityFlyStarted() ? dynamic_cast<const Zone::UnitAxis3DAction*>(axis) : nullptr;
  if (!input) return false;
  const float most = unit_.MoveSpeedSEC();
  const auto capped = [most](float speed) { return CMath::Clamp(speed, -most, most); };
  ZeroGravityFly()->ZMove(capped(input->ZControlSpeed), intervalMS);
  if (input->distance != 0) {
    // An XY speed of zero means full speed, and a negative distance turns the sign round. With a
    // move speed of 5, an XY speed of 8 is cut to 5, and a distance of -1 makes it -5.
    const float speed = input->XYControlSpeed != 0 ? capped(input->XYControlSpeed) : most;
    MoveBlockTo(input->angle, input->distance > 0 ? speed : -speed, intervalMS, true);
  }
  return true;
}

}  // namespace QuarnCore::Game3D::Host
