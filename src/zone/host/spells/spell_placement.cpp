/*
 * Works out where a spell starts and what it is first bound to. Place() picks an automatic target,
 * notes the launch direction, then passes one start point through the muzzle, the terrain layer
 * and the rule of the motion type. The spell's position is written last, so a search for a target
 * still starts from the launch position. Only a seeker missile that has a target writes it
 * earlier.
 */
#include "geometry/vectors/vector_helper.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/spells/spell_motion.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void SpellMotion::Place() {
  const Zone::LaunchSpell& launch = *spell_.LaunchData();
  if (launch.IsAutoSeekingTarget && !spell_.Target()) {
    spell_.setTarget(seekAttackable(launch.SeekingTargetRange, launch.SeekingTargetExpect));
  }
  // Kept before PlaceByKind(), which may turn the spell towards its target.
  mLaunchDirection = spell_.Direction();
  Vector3 start = spell_.Position();
  const Vector::Polar2 muzzle = LeaveMuzzle(start);
  AnchorToTerrain(start);
  PlaceByKind(start, muzzle);
  spell_.mPos = mPrvePos = mStartPos = start;
}

// Raises the point to the muzzle, and gives the muzzle's offset in the plane.
Vector::Polar2 SpellMotion::LeaveMuzzle(Vector3& start) const {
  // The unit's info and the launch data share these three field names, so one lambda reads either.
  // A sender that is no unit falls back to the launch data.
  const auto from = [&](const auto& record) {
    start.Z += record.LaunchSpellHeight;
    return Vector::Polar2(record.LaunchSpellAngle, record.LaunchSpellRadius);
  };
  const Zone::LaunchSpell& launch = *spell_.LaunchData();
  const auto* unit = CastByKind<InstanceUnit>(spell_.Sender());
  return launch.FromUnitBody && unit ? from(*unit->Info()) : from(launch);
}

void SpellMotion::AnchorToTerrain(Vector3& start) {
  using enum SpellTemplate::VoxelAnchor;
  if (info_.BodyVoxelAnchor != Flooring && info_.BodyVoxelAnchor != Ceiling) return;
  // The layer is looked up from the point already raised to the muzzle. Without a layer, or
  // without one above for a ceiling spell, that height stays.
  mCurrentLayer = spell_.Parent().Terrain().Terrain3D().GetVoxelLayerByPos(start);
  if (!mCurrentLayer) return;
  if (info_.BodyVoxelAnchor == Flooring) {
    start.Z = mCurrentLayer->Upward;
  } else if (mCurrentLayer->UpLayer()) {
    start.Z = mCurrentLayer->Top();
  }
}

void SpellMotion::PlaceByKind(Vector3& start, Vector::Polar2 muzzle) {
  const auto bindTo = [&](const InstanceZoneObject* object) {
    if (object) start = GetBindingPos(*object);
  };
  // Must come before the switch, because bindTo reads the offset through GetBindingPos().
  if (info_.IsBinding() && (muzzle.direction != 0 || muzzle.distance != 0)) mBindingOffset = muzzle;

  using enum SpellTemplate::MotionType;
  switch (info_.MType) {
    case Binding:
    case AOE_Binding:
    case Chain:
      return bindTo(spell_.Sender() ? spell_.Sender() : &spell_.LauncherOwner());
    case SelectLauncher:
      return bindTo(&spell_.LauncherOwner());
    case BindingTarget:
    case AOE_BindingTarget:
    case SelectTarget:
      return bindTo(spell_.Target());
    case SeekerMissile:
      return PlaceSeekerMissile(start, muzzle);
    case SeekerSelectTarget:
      // With a seeking cooldown there is still no target after this, and the spell stays at its
      // start point.
      if (!spell_.Target()) BeginSeeking();
      return bindTo(spell_.Target());
    case Cannon:
      // The aim is fixed at the target's waist as it is now. With neither point nor target, the
      // cannon stays put.
      if (!spell_.mTargetPos && spell_.Target()) spell_.mTargetPos = spell_.Target()->WaistPosition();
      if (!spell_.mTargetPos) return;
      [[fallthrough]];
    case Immovability:
    case Straight:
    case Missile:
    case AOE:
      return Geometry::VectorHelper::MovePolar(start, muzzle.direction + mLaunchDirection, muzzle.distance);
  }
}

void SpellMotion::PlaceSeekerMissile(Vector3& start, Vector::Polar2 muzzle) {
  if (const InstanceUnit* target = spell_.Target()) {
    Geometry::VectorHelper::MovePolar(start, spell_.Direction(), muzzle.distance);
    // Written ahead of Place(), so that the spell faces the target from the muzzle.
    spell_.mPos = start;
    spell_.FaceTo(target->X(), target->Y());
  } else {
    Geometry::VectorHelper::MovePolar(start, muzzle.direction + mLaunchDirection, muzzle.distance);
    BeginSeeking();
  }
}

void SpellMotion::BeginSeeking() {
  if (info_.SeekingCooldownMS != 0) {
    mSeekingCooldownTime.emplace(info_.SeekingCooldownMS);
  } else {
    spell_.setTarget(seekAttackable(info_.SeekingRange, info_.SeekingExpectTarget));
  }
}

InstanceUnit* SpellMotion::seekAttackable(float range, SpellTemplate::SeekingExpect expect) const {
  return spell_.Parent().SeekSpellAttackable(spell_.LauncherOwner(), info_, spell_.Position(), range,
                                             info_.ExpectTarget, expect, spell_.ChainInfo().get());
}

Vector3 SpellMotion::GetBindingPos(const InstanceZoneObject& target) const {
  using enum SpellTemplate::VoxelAnchor;
  Vector3 pos = target.WaistPosition();
  if (info_.BodyVoxelAnchor == Flooring) pos.Z = target.Z();
  if (info_.BodyVoxelAnchor == Ceiling) pos.Z = target.TopZ();
  pos.Z += info_.BindingOffsetZ;
  if (info_.IsBindingOrbit) {
    Geometry::VectorHelper::MovePolar(pos, spell_.Direction(), info_.OrbitDistance);
  } else if (mBindingOffset) {
    // The offset turns with the target: one facing 1.0 with an offset direction of 0.5 holds the
    // spell at 1.5. An orbit uses the spell's own direction instead.
    Geometry::VectorHelper::MovePolar(pos, target.Direction() + mBindingOffset->direction, mBindingOffset->distance);
  }
  return pos;
}

}  // namespace QuarnCore::Game3D::Host
