/*
 * Decides whether a unit may cast a skill, puts it into the state that casts, and measures how far
 * its skills reach. Launches by ID, by default skill or by random choice lead to the one
 * launchSkill that takes a SkillState, where the checks are made in a fixed order and the state is
 * changed last. Other calls make the unit follow a target or step back before a cast. The range
 * methods are shared by the choice of targets and by the distances that a unit keeps from them.
 */
#include "zone/host/unit/skills/skill_caster.h"

#include <algorithm>

#include "geometry/vectors/vector_helper.h"
#include "zone/data/settings/config.h"
#include "zone/host/combat/collider.h"
#include "zone/host/combat/formula.h"
#include "zone/host/states/basic_states.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void SkillCaster::ReleaseReferences() {
  lastLaunchSkillTarget = nullptr;
}

// ---- Launching ----

StateSkill* SkillCaster::launchSkill(SkillState* skill, const LaunchSkillParam& given) {
  if (!skill || unit_.IsDead()) return nullptr;
  if (auto* running = unit_.States().CurrentAs<StateSkill>(); running && running->SkillData().IsManuallyCancelable) {
    // While a manually cancelable skill runs, no other is started. Asking for the same skill again
    // blocks the running one, so a null result can still mean that something has happened.
    if (running->SkillData().ID == skill->ID() && running->IsCancelableBySkill()) running->block(nullptr);
    return nullptr;
  }
  InstanceZone& zone = unit_.Parent();
  // Holds the skill through the calls below, even if one of them takes it away from the unit.
  const Ref<SkillState> held = skill->shared_from_this();
  LaunchSkillParam param = given;
  if (!zone.Formula().TryLaunchSkill(unit_, *skill, param) || !skill->TryLaunch()) return nullptr;

  // The target is taken from the local copy after the formula has run, not from what the caller
  // gave.
  InstanceUnit* const target = zone.Objects().GetUnit(param.TargetUnitID);
  if (lastLaunchSkillTarget.get() != target) lastLaunchSkillTarget = Hold(target);
  // The target is remembered before the checks on silence and range, so it stays the current one
  // even when those refuse the launch.
  if (target) unit_.SetCurrentTargetID(target->ID());
  // A silenced unit can still use its default skill.
  if (unit_.IsSilent() && skill != unit_.Skills().DefaultSkillState()) return nullptr;
  if (!skill->checkTargetRange(target, false)) return nullptr;

  const auto state = New<StateSkill>(unit_, held, std::move(param));
  // The state has its own say before anything is reported or changed. If it refuses, it is simply
  // dropped and the unit keeps its present state.
  if (!state->tryLaunch()) return nullptr;
  zone.Reports().cb_unitLaunchSkill(unit_, *skill);
  // A hook may have put another state in its place.
  return unit_.changeState(state) && unit_.States().NextState() == state.get() ? state.get() : nullptr;
}

StateSkill* SkillCaster::launchSkill(int32_t skillID, const LaunchSkillParam& param) {
  return launchSkill(unit_.Skills().GetSkillState(skillID), param);
}

StateSkill* SkillCaster::launchDefaultSkill(const LaunchSkillParam& param) {
  return launchSkill(unit_.Skills().DefaultSkillState(), param);
}

void SkillCaster::overLaunchSkill(const SkillState& skill) {
  const SkillTemplate& cost = *skill.Data();
  unit_.AddHP(-cost.CostHP);
  unit_.AddMP(-cost.CostMP);
  // Percentages are taken from the maximum, not from what is left. A fixed cost of 10 and a tenth
  // of a maximum of 200 take 30 HP in two steps.
  unit_.AddHP(-TakePercent(cost.CostHP_Pct, unit_.MaxHP()));
  unit_.AddMP(-TakePercent(cost.CostMP_Pct, unit_.MaxMP()));
}

StateSkill* SkillCaster::LaunchRandom(const LaunchSkillParam& param, FunctionRef<bool(const SkillTemplate&)> suits) {
  const auto* running = unit_.States().CurrentAs<StateSkill>();
  if (running && !running->IsCancelableBySkill()) return nullptr;
  StateSkill* launched = nullptr;
  // The launch is part of the test, so a skill that cannot be launched counts as unsuitable. It
  // stands last in the condition because it changes the unit's state, while the tests before it
  // only look.
  unit_.Skills().PickRandom([&](SkillState& skill) {
    return skill.LaunchSkill()->AutoLaunch && suits(*skill.Data()) &&
           (launched = launchSkill(&skill, param)) != nullptr;
  });
  return launched;
}

StateSkill* SkillCaster::launchRandomSkill(CastTarget expectTarget, const LaunchSkillParam& param) {
  return LaunchRandom(param, [&](const SkillTemplate& skill) { return skill.ExpectTarget == expectTarget; });
}

StateSkill* SkillCaster::launchRandomSkillForAll(const LaunchSkillParam& param) {
  return LaunchRandom(param, [](const SkillTemplate&) { return true; });
}

bool SkillCaster::tryLaunchRandomSkillAndCancelCurrentSkill(InstanceUnit& target, bool autoFocus) {
  const auto* running = unit_.States().CurrentAs<StateSkill>();
  // This works only out of a running skill that is past its chant and can be canceled. An idle
  // unit gets false.
  if (!running || running->IsChanting() || !running->IsCancelableBySkill()) return false;
  const LaunchSkillParam param(target.ID(), std::nullopt, autoFocus);
  const SkillTemplate& present = running->SkillData();
  // A skill with a single action is repeated first if the target is within its fan. The random
  // choice follows only when that fails.
  if (present.IsSingleAction && IsTargetInSkillRange(present, target) && launchSkill(present.ID, param)) return true;
  return LaunchRandom(param, [&](const SkillTemplate& skill) {
           return unit_.Parent().IsAttackable(unit_, target, skill.ExpectTarget, AttackReason::Attack, &skill) &&
                  IsTargetInSkillRange(skill, target);
         }) != nullptr;
}

void SkillCaster::GetShuffledNeighbours(UnitList& list) const {
  const auto isNeighbour = [](const InstanceUnit& other, const BoundingSphere& sight) {
    return Collider::Sphere_Touch_Position(other, sight) && other.IsActive();
  };
  unit_.Parent().Space().GetObjectsIn(isNeighbour, BoundingSphere(unit_.Position(), unit_.Info()->GuardRange), list);
  // The order is shuffled so that a caller who takes the first suitable neighbour does not favour
  // the same one each time.
  CUtils::RandomList(unit_.RandomN(), list);
}

bool SkillCaster::tryFollowAndLaunchRandomSkillToTargetInRange(bool autoLaunchOnly) {
  if (unit_.IsNoneSkill()) return false;
  // The skills are shuffled in a list of this call's own, which leaves the unit's order alone.
  ArrayList<Ref<SkillState>> skills = unit_.Skills().SkillStatus();
  CUtils::RandomArray(unit_.RandomN(), skills);
  const auto near = unit_.ObjectPool().AllocList<InstanceUnit*>();
  GetShuffledNeighbours(*near);
  for (const auto& skill : skills) {
    if ((autoLaunchOnly && !skill->LaunchSkill()->AutoLaunch) || !skill->TryLaunch()) continue;
    const SkillTemplate& data = *skill->Data();
    for (InstanceUnit* other : *near) {
      if (!unit_.Parent().IsAttackable(unit_, *other, data.ExpectTarget, AttackReason::Attack, &data)) continue;
      // No skill is launched here. The first skill that is ready and has an attackable neighbour
      // decides whom the unit follows, and true means that such a pair was found.
      unit_.changeState(New<StateFollowAndAttack>(unit_, *other, data.ExpectTarget, false));
      return true;
    }
  }
  return false;
}

bool SkillCaster::StartAdjustLaunchSkill(const SkillTemplate& skill, const InstanceUnit& target,
                                         std::function<bool(StateMove&)> onEnd) {
  // A range to keep has a meaning only between zero and the attack range. Otherwise there is
  // nothing to adjust.
  if (!(skill.AttackKeepRange > 0 && skill.AttackKeepRange < skill.AttackRange)) return false;
  // Measured from centre to centre, hence the target's body. A reach of 4.5 for the kept range and
  // a block size of 0.5 make 5, so a unit at a distance of 3 lacks 2.
  const float wanted = GetSkillAttackRange(skill.AttackKeepRange) + target.BodyBlockSize();
  const float distance = CMath::GetDistance(unit_.X(), unit_.Y(), target.X(), target.Y());
  if (!(distance < wanted)) return false;

  // Up to half of the room between kept range and attack range is added, so that units do not all
  // stop at one distance. With 4 and 8, a random value from 0 to 1 adds 0 to 2.
  const float farther = CUtils::NextFloat(unit_.RandomN()) * ((skill.AttackRange - skill.AttackKeepRange) * 0.5f);
  const float aside = CUtils::NextFloat(unit_.RandomN()) * CMath::PI_F / 8 + CMath::PI_F / 16;
  const auto behind = [&](float length) {
    Vector3 point = unit_.Position();
    // Backward is measured from where the unit faces, not from the target. It is turned aside by
    // PI/16 to 3 PI/16 for random values from 0 to 1, always to the same side.
    Geometry::VectorHelper::MovePolar(point, unit_.Direction() + CMath::PI_F - aside, length);
    return point;
  };
  const Vector3 goal = behind(wanted - distance + farther);
  const ZoneTerrain& terrain = unit_.Parent().Terrain();
  // The goal and a point one block size behind the unit must be free of the map. What lies between
  // them is not tested here, which is why the move is told to stop when it touches the map.
  if (terrain.IntersectMapByPos(goal) || terrain.IntersectMapByPos(behind(unit_.BodyBlockSize()))) return false;

  const auto move = New<StateMove>(unit_, goal);
  move->MinStepCheckCount = 0;
  move->StopOnTouchMap = true;
  // The callback is handed over only now. When this method has returned false earlier, it is not
  // called.
  move->EndMoveAction = std::move(onEnd);
  return unit_.changeState(move);
}

// ---- Reach ----

float SkillCaster::GetSkillAttackRange(float range) const {
  // With the setting on, a range of 3 and a block size of 0.5 reach 3.5.
  return unit_.Parent().CFG().OBJECT_ATTACK_RANGE_INCLUDE_BODYSIZE ? range + unit_.BodyBlockSize() : range;
}

VoxelCylinder SkillCaster::ReachOf(const SkillTemplate& skill) const {
  // A full cylinder, which takes no account of the skill's angle. IsTargetInSkillRange is the
  // narrower test.
  return {unit_.Position(), GetSkillAttackRange(skill), unit_.BodyHeight()};
}

bool SkillCaster::IsTargetInSkillRange(const SkillTemplate& skill, const InstanceUnit& target) const {
  // Half of the angle lies on each side of the facing, so an angle of 1.0 covers 0.5 to the left
  // and 0.5 to the right.
  const VoxelFan fan(unit_.Position(), GetSkillAttackRange(skill), unit_.BodyHeight(),
                     unit_.Direction() - skill.AttackAngle / 2, unit_.Direction() + skill.AttackAngle / 2);
  return Collider::Fan_Touch_HitBody(target, fan);
}

float SkillCaster::GetKeepRange(const InstanceUnit&) const {
  const float body = unit_.BodyBlockSize();
  const SkillState* base = unit_.Skills().DefaultSkillState();
  // The unit's own body stands in for the target's, which is not looked at. A body of 0.5 and a
  // reach of 3.5 keep 4; without a default skill it is 1.
  return (base ? std::max(body, GetSkillAttackRange(*base->Data())) : body) + body;
}

SkillCaster::FollowRange SkillCaster::GetFollowRange(const InstanceUnit& target, const SkillTemplate* skill) const {
  float min = unit_.BodyBlockSize() + target.BodyBlockSize();
  const float max = std::max(min, unit_.BodyBlockSize() + target.BodyHitSize());
  if (!skill) return {min, max};
  const float reach = GetSkillAttackRange(*skill);
  if (skill->AttackFollowRange > 0 && skill->AttackFollowRange < skill->AttackRange) {
    // The skill's own follow range is used when it is above zero and below the attack range, but
    // never closer than the two bodies allow.
    min = std::max(min, GetSkillAttackRange(skill->AttackFollowRange) + target.BodyBlockSize());
  } else if (const float half = (reach - min) * 0.5f; half > 0) {
    // Halfway between touching and full reach: with bodies that touch at 1 and a reach of 4, the
    // unit comes up to 2.5.
    min += half;
  } else {
    // Here the reach does not go beyond the touching distance, so the target's body is added to
    // it. A reach of 0.8 and a target of 0.5 give 1.3.
    min = std::max(min, reach + target.BodyBlockSize());
  }
  // Taking the largest value keeps the upper bound from falling below the lower one.
  return {min, std::max({max, min, reach + target.BodyHitSize()})};
}

void SkillCaster::getSkillAttackableTargets(const SkillTemplate& skill, UnitList& list, AttackReason reason) const {
  InstanceZone& zone = unit_.Parent();
  zone.Space().GetObjectsIn(Collider::Cylinder_Touch_HitBody, ReachOf(skill), list);
  // The search by shape comes first, and the combat rules then thin out that same list.
  zone.Combat().GetAttackableUnits(unit_, list, skill.ExpectTarget, reason, &skill);
}

InstanceUnit* SkillCaster::getSkillAttackableFirstTarget(const SkillTemplate& skill, AttackReason reason,
                                                         bool& mustTurn) const {
  const auto targets = unit_.ObjectPool().AllocList<InstanceUnit*>();
  getSkillAttackableTargets(skill, *targets, reason);
  // With no target, mustTurn is left as the caller set it, so it may be read only when a unit is
  // returned.
  if (targets->Count() == 0) return nullptr;
  const auto ahead =
      std::ranges::find_if(*targets, [&](const InstanceUnit* other) { return IsTargetInSkillRange(skill, *other); });
  mustTurn = ahead == targets->end();
  if (!mustTurn) return *ahead;
  // Nobody is in the fan, so the nearest unit around is chosen and the caller has to turn. Squared
  // distances give the same order without a root.
  return *std::ranges::min_element(*targets, {}, [this](const InstanceUnit* other) {
    return Vector2::DistanceSquared(unit_.Position(), other->Position());
  });
}

}  // namespace QuarnCore::Game3D::Host
