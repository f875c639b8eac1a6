/*
 * Pairs a unit's skills with possible targets, using the combat rules in one function and plain
 * geometry in the other. The first walks skills, then neighbours, and stops at the first pair
 * taken; the second only answers whether some automatic skill would touch the target from a given
 * place.
 */
#include "zone/host/kinds/skill_targets.h"

#include <algorithm>

#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

bool OfferSkillTargets(InstanceUnit& caster, bool autoLaunchOnly, FunctionRef<bool(SkillState&, InstanceUnit&)> take) {
  InstanceZone& zone = caster.Parent();
  // Gathered and shuffled once, so within one call every skill meets the neighbours in the same
  // order.
  const auto around = zone.ObjectPool().AllocList<InstanceUnit*>();
  caster.Caster().GetShuffledNeighbours(*around);

  // By position, and held: the combat rules may change the list when they are asked about a launch.
  const ArrayList<Ref<SkillState>>& skills = caster.Skills().SkillStatus();
  for (int32_t i = 0; i < skills.Count(); ++i) {
    const Ref<SkillState> skill = skills[i];
    if ((autoLaunchOnly && !skill->LaunchSkill()->AutoLaunch) || !skill->TryLaunch()) continue;
    const SkillTemplate& data = *skill->Data();
    for (InstanceUnit* unit : *around) {
      // The callback is asked only after the rules allow the pair, so it may act on the pair at
      // once.
      if (zone.IsAttackable(caster, *unit, data.ExpectTarget, AttackReason::Look, &data) && take(*skill, *unit)) {
        return true;
      }
    }
  }
  return false;
}

bool HasSkillInReach(const InstanceUnit& caster, const InstanceUnit& target, const Vector3& from, bool ready) {
  // The caster's own force counts as allies, any other as enemies, and this decides which skills
  // are considered.
  const CastTarget relation = caster.Force() == target.Force() ? CastTarget::AlliesIncludeSelf : CastTarget::Enemy;
  return std::ranges::any_of(caster.Skills().SkillStatus(), [&](const auto& skill) {
    if (!skill->IsAutomaticFor(relation) || (ready && !skill->TryLaunch())) return false;
    VoxelCylinder reach = skill->Owner().Caster().ReachOf(*skill->Data());
    // Only the centre moves; the rest of the skill's shape stays. That allows testing a place
    // where the caster does not stand yet.
    reach.Center = from;
    return Collider::Cylinder_Touch_HitBody(target, reach);
  });
}

}  // namespace QuarnCore::Game3D::Host
