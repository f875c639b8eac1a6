/*
 * Moves a spell by one step according to its template's motion type, then turns it and adjusts its
 * speed. It writes straight into the spell's position, direction, size and target, and takes the
 * length of a step from the present speed and the zone's update interval. A spell whose bond fails
 * is ended from here, which its owner notices through Enable once the update returns. Flags for
 * being blocked and for having arrived stay behind as results of the flight.
 */
#include "zone/host/spells/spell_motion.h"

#include <algorithm>

#include "geometry/vectors/vector_helper.h"
#include "voxel/bodies/voxel_motion.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void SpellMotion::Update() {
  // Saved before anything moves, so that it holds where this step began.
  mPrvePos = spell_.mPos;
  MoveByKind();
  Face();
  if (!info_.IsMoveable()) return;
  // The speed changes after the move, so a step is flown at the speed it began with and the change
  // shows in the next one.
  Game3D::Helper::MoveHelper::UpdateSpeed(spell_.Parent().UpdateIntervalMS(), mSpeed, info_.MSpeedAdd, info_.MSpeedAcc,
                                          info_.MSpeed_MIN, info_.MSpeed_MAX);
}

void SpellMotion::MoveByKind() {
  InstanceZoneObject* const sender = spell_.Sender();
  InstanceUnit* const target = spell_.Target();
  using enum SpellTemplate::MotionType;
  switch (info_.MType) {
    case Immovability:
      // Only a unit can break this bond; with any other sender the spell simply stays where it is.
      if (auto* unit = CastByKind<InstanceUnit>(sender); unit && !UnitKeepsBond(*unit)) spell_.End();
      return;
    case Straight:
      return FlyStraight();
    case Missile:
      return FlyAsMissile();
    case Cannon:
      return FlyAsCannon();
    case SeekerMissile:
      return FlyAsSeeker();
    case AOE:
      return Grow();
    case AOE_Binding:
      // The size is settled before the bond is tested and the position taken from the unit.
      Grow();
      [[fallthrough]];
    case Binding:
      // A sender only has to be enabled, whereas a bound target has to be active.
      return Follow(sender, sender && sender->Enable());
    case AOE_BindingTarget:
      Grow();
      [[fallthrough]];
    case BindingTarget:
      return Follow(target, target && target->IsActive());
    case SeekerSelectTarget:
      // Jumps to the target once, when it is found, and doesn't follow it afterwards. A target
      // given before the launch skips the search, the jump and the announcement.
      if (target || !SeekWhenReady()) return;
      spell_.mPos = spell_.Target()->WaistPosition();
      return AnnounceLock();
    case Chain:
      return StretchChain();
    case SelectTarget:
    case SelectLauncher:
      return;
  }
}

// The line shapes take their direction from a point and ignore the turning rate, even when
// LineToTarget has no target. SeekerMissile is left out of the turning because its flight sets its
// own direction.
void SpellMotion::Face() {
  if (info_.BodyShape == SpellTemplate::Shape::LineToStart) {
    spell_.FaceTo(mStartPos.X, mStartPos.Y);
  } else if (info_.BodyShape == SpellTemplate::Shape::LineToTarget) {
    if (const InstanceUnit* target = spell_.Target()) spell_.FaceTo(target->X(), target->Y());
  } else if (info_.RotateSpeedSEC != 0 && info_.MType != SpellTemplate::MotionType::SeekerMissile) {
    spell_.Turn(Game3D::Helper::MoveHelper::GetTurnSpeed(info_.RotateSpeedSEC, spell_.Parent().UpdateIntervalMS()));
  }
}

// ---- Flying ----

float SpellMotion::StepLength() const {
  return Game3D::Helper::MoveHelper::GetDistance(spell_.Parent().UpdateIntervalMS(), mSpeed);
}

bool SpellMotion::RidesFloor() const {
  return mCurrentLayer && info_.BodyVoxelAnchor == SpellTemplate::VoxelAnchor::Flooring;
}

void SpellMotion::FlyStraight() {
  // Follows the launch direction, not the present one, so turning the body doesn't bend its path.
  Geometry::VectorHelper::MovePolar(spell_.mPos, mLaunchDirection, StepLength());
}

// True when the point was within reach: in space, or for a spell on the floor in the plane.
bool SpellMotion::FlyToward(const Vector3& point) {
  Vector3& pos = spell_.mPos;
  const float length = StepLength();
  if (!RidesFloor()) return Geometry::VectorHelper::MoveTo3D(pos, point, length);
  // A step along the floor would not stop at the point by itself.
  const Vector2 before = pos;
  // The step is cut to the gap: with a length of 0.5 and a gap of 0.3 it moves 0.3 and reports
  // arrival. With a gap of 2 it tries 0.5 and counts as blocked if it covers less than 0.05.
  // Standing on the point gives a step of 0, which is never blocked.
  const float gap = Vector2::Distance(before, point);
  const float step = std::min(length, gap);
  Voxel::Data::VoxelMotion::TryMoveSpellOnFloor(spell_.Parent().Terrain().Terrain3D(), pos, mCurrentLayer,
                                                Atan2(point.Y - pos.Y, point.X - pos.X), step);
  // One that runs almost straight into a wall still creeps along it.
  mBlocked = Vector2::Distance(before, pos) < step / 10;
  // Judged by the gap before the move, so it is true even if a wall held the spell back on this
  // last step.
  return gap <= length;
}

void SpellMotion::FlyAsMissile() {
  const InstanceUnit* target = spell_.Target();
  if (!target) return FlyStraight();
  // With a turning rate, Face spins the body instead. The flight heads for the target's waist
  // either way.
  if (info_.RotateSpeedSEC == 0) spell_.FaceTo(target->X(), target->Y());
  FlyToward(target->WaistPosition());
}

void SpellMotion::FlyAsCannon() {
  // Without a target position the spell stays in place and never finishes by arriving.
  if (spell_.mTargetPos && FlyToward(*spell_.mTargetPos)) mFinish = true;
}

void SpellMotion::FlyAsSeeker() {
  const InstanceUnit* target = spell_.Target();
  if (!target) {
    FlyStraight();
    // Searching after the move means that homing starts with the next step. The lock is announced
    // once, as later steps already have a target.
    if (SeekWhenReady()) AnnounceLock();
  } else if (info_.SeekingTurningAngleSEC == 0) {
    spell_.FaceTo(target->X(), target->Y());
    FlyToward(target->WaistPosition());
  } else if (RidesFloor()) {
    // On the floor the turning limit doesn't apply, and the direction is left as it is.
    FlyToward(target->WaistPosition());
  } else {
    // Works on a copy, so that the new direction goes through FaceTo like other changes of
    // direction here.
    float direction = spell_.Direction();
    Game3D::Helper::MoveHelper::MoveToTargetTunning(spell_.mPos, direction, target->WaistPosition(), mSpeed,
                                                    info_.SeekingTurningAngleSEC, spell_.Parent().UpdateIntervalMS());
    spell_.FaceTo(direction);
  }
}

// True when it has found a target.
bool SpellMotion::SeekWhenReady() {
  // Without a cooldown it searches in every step; with one, only when the interval comes round. A
  // search that finds nobody leaves the target empty.
  if (mSeekingCooldownTime && !mSeekingCooldownTime->Update(spell_.Parent().UpdateIntervalMS())) return false;
  spell_.setTarget(seekAttackable(info_.SeekingRange, info_.SeekingExpectTarget));
  return spell_.Target() != nullptr;
}

void SpellMotion::AnnounceLock() {
  spell_.PostEvent(New<Zone::SpellLockTargetEvent>(spell_.ID(), spell_.TargetID(), spell_.X(), spell_.Y(), spell_.Z()));
}

// ---- Growing ----

void SpellMotion::Grow() {
  // Linear growth adds a step to the present size, while Sine works from the age alone and ignores
  // the present size. With a full size of 4 and a life of 1000 ms it is about 2.83 at 250 ms, 4 at
  // 500 ms and back to 0 at the end. A life below 1 ms gives 0 and avoids the division.
  const auto grown = [&](float present, float full) {
    if (info_.AOEMType != SpellTemplate::AoeMotionType::Sine) return present + StepLength();
    if (info_.LifeTimeMS < 1) return 0.0f;
    return full * Sin(static_cast<float>(spell_.PassTimeMS()) * CMath::PI_F / static_cast<float>(info_.LifeTimeMS));
  };
  // Either the length or the radius grows, never both, and neither can fall below 0.
  if (info_.GrowsInLength()) {
    mDistance = std::max(0.0f, grown(mDistance, info_.Distance));
  } else {
    spell_.SetBaseSize(std::max(0.0f, grown(spell_.BodySize(), info_.BodySize)));
  }
}

// ---- Being bound ----

void SpellMotion::Follow(InstanceZoneObject* bound, bool holds) {
  // The callers put the null test into `holds`, so `bound` may be dereferenced only after this
  // line.
  if (!holds) return spell_.End();
  TestBond(*bound);
  if (info_.IsBindingDirection) spell_.FaceTo(bound->Direction());
  spell_.mPos = GetBindingPos(*bound);
}

void SpellMotion::StretchChain() {
  InstanceZoneObject* const sender = spell_.Sender();
  InstanceUnit* const target = spell_.Target();
  // A chain needs both ends: losing either the sender or the target ends it before its position is
  // touched.
  if (!sender || !sender->Enable() || !target || !target->IsActive()) return spell_.End();
  spell_.mPos = sender->WaistPosition();
  spell_.FaceTo(target->X(), target->Y());
  TestBond(*target);
  TestBond(*sender);
}

void SpellMotion::TestBond(InstanceZoneObject& bound) {
  auto* unit = bound.AsKind<InstanceUnit>();
  // Anything that isn't a unit passes. For a unit both tests must hold, and the template's rules
  // are asked only if CheckBinding agrees.
  if (unit && !(spell_.CheckBinding(*unit) && UnitKeepsBond(*unit))) spell_.End();
}

// Whoever it is bound to, the skill is its launcher's.
bool SpellMotion::UnitKeepsBond(const InstanceUnit& unit) const {
  if (info_.RemoveOnBindingUncontrollable && !unit.IsControllable()) return false;
  // A spell that must end with its skill but never had one bound fails at the first test.
  return !info_.RemoveOnBindingSkillOver || spell_.BindingSkill();
}

}  // namespace QuarnCore::Game3D::Host
