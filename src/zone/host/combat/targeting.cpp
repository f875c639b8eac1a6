/*
 * Decides whom a unit may aim at, and picks a target for a seeking spell. IsExpectTarget compares
 * the two units' relation with the wanted one, and IsAttackable adds the target's own state and
 * its visibility. SeekSpellAttackable gathers the units in range that pass IsAttackable and that
 * the spell's chain does not rule out, orders them by the seeking mode and takes the first.
 */
#include "core/algorithms/sort.h"
#include "zone/data/state/spell_chain.h"
#include "zone/host/combat/collider.h"
#include "zone/host/space/object_sorters.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

using SeekingExpect = SpellTemplate::SeekingExpect;

// False for a unit that is not of the pet kind, even if it was summoned.
bool IsMasterOfPet(const InstanceUnit& master, const InstanceUnit& pet) {
  const auto* summoned = pet.Is(ObjectKind::Pet) ? dynamic_cast<const ISummonedUnit*>(&pet) : nullptr;
  return summoned && summoned->SummonerUnit() == &master;
}

// The comparison relies on the order of SeekingExpect: RandomIgnoreInChain and the values after it
// skip every unit the chain has hit. The values before it skip only the last target, so a chain
// may go from A to B and back to A.
bool IsPassedOver(const InstanceUnit& unit, const Data::SpellChainLevelInfo* chain, SeekingExpect seeking) {
  if (!chain) return false;
  return seeking >= SeekingExpect::RandomIgnoreInChain ? chain->ContainsTarget(unit)
                                                       : chain->LastTarget().get() == &unit;
}

}  // namespace

// Only units can be hidden; other objects count as visible.
bool InstanceZone::IsVisibleAOI(const InstanceZoneObject&, const InstanceZoneObject* dst) const {
  const auto* unit = CastByKind<const InstanceUnit>(dst);
  return !unit || unit->IsVisible();
}

bool InstanceZone::IsExpectTarget(const InstanceUnit& src, const InstanceUnit& target, CastTarget expectTarget) const {
  // `master` asks whether the target is the master of `src`, not the other way round, hence the
  // swapped arguments.
  const Zone::CastRelation relation{
      .self = &src == &target, .allied = src.Force() == target.Force(), .master = IsMasterOfPet(target, src)};
  return relation.Fits(expectTarget);
}

bool InstanceZone::IsAttackable(const InstanceUnit& src, const InstanceUnit& target, CastTarget expectTarget,
                                AttackReason, Weapon) const {
  return IsExpectTarget(src, target, expectTarget) && target.IsActive() && target.IsVisible() &&
         !target.IsInvincible() && IsVisibleAOI(src, &target);
}

InstanceUnit* InstanceZone::SeekSpellAttackable(InstanceUnit& launcher, const SpellTemplate& spell, const Vector3& pos,
                                                float range, CastTarget expectTarget, SeekingExpect expectSeeking,
                                                const Data::SpellChainLevelInfo* chain) {
  const auto candidates = objectPool.AllocList<InstanceUnit*>();
  const auto isCandidate = [&](const InstanceUnit& unit, const BoundingSphere& sphere) {
    // Range is tested against the hit body, so a unit whose centre lies outside the sphere still
    // counts if its body reaches in. The cheaper questions about the unit and the chain come
    // before IsAttackable.
    return Collider::Sphere_Touch_HitBody(unit, sphere) && !IsPassedOver(unit, chain, expectSeeking) &&
           IsAttackable(launcher, unit, expectTarget, AttackReason::Look, &spell);
  };
  if (space_.GetObjectsIn<InstanceUnit>(isCandidate, BoundingSphere(pos, range), *candidates) == 0) return nullptr;

  switch (expectSeeking) {
    case SeekingExpect::Random:
    case SeekingExpect::RandomIgnoreInChain:
      CUtils::RandomList(random, *candidates);
      break;
    case SeekingExpect::Nearest:
    case SeekingExpect::NearestIgnoreInChain:
      // Distance is measured from `pos`, not from the launcher. The sort is stable, so of equally
      // near units the one that the space listed first wins.
      StableSort(*candidates, ObjectSorterNearest{{pos}});
      break;
    case SeekingExpect::Farthest:
    case SeekingExpect::FarthestIgnoreInChain:
      StableSort(*candidates, ObjectSorterFarthest{{pos}});
      break;
  }
  // The list cannot be empty here, as a search without candidates has already returned null.
  return (*candidates)[0];
}

}  // namespace QuarnCore::Game3D::Host
