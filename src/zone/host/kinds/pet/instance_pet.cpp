/*
 * Keeps a pet beside its master and lets it use skills when idle. Each AI step first compares the
 * pet with its master, which may end its life, transport it or set it walking, and only then, if
 * the pet still idles, offers its skills to targets. Walking is left to one StateFollowMaster,
 * made by SetMaster and used again for each walk to that master.
 */
#include "zone/host/kinds/pet/instance_pet.h"

#include "geometry/cmath_random.h"
#include "zone/data/settings/config.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/pet/state_follow_master.h"
#include "zone/host/kinds/skill_targets.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstancePet) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstancePet", Base<InstanceUnit>);
}

InstancePet::InstancePet(InstanceZone& zone, const Host::AddUnit& add) : InstanceUnit(zone, add) {
  MarkKind(kKind.bit);
}

void InstancePet::SetMaster(InstanceUnit* master) {
  mMaster = Hold(master);
  mFollowMaster = master ? New<StateFollowMaster>(*this, *master) : nullptr;
}

void InstancePet::OnPetUpdate() {
  if (mMaster) KeepUpWith(*mMaster);
  if (States().CurrentIs(StateKind::Idle)) doSomething2();
}

void InstancePet::KeepUpWith(const InstanceUnit& master) {
  const Zone::Config& cfg = Parent().CFG();
  // The master's end is checked before forced orders, so no order outlasts it. The wider limit
  // comes before the narrower: with a limit of 20 and a maximum of 5, a pet 25 away is
  // transported, one 10 away walks, and one 3 away is left alone.
  if (!master.Enable()) {
    Health().EndLife();
  } else if (master.IsDead()) {
    Health().Kill(this, true);
  } else if (IsUnderForcedOrder()) {
    return;
  } else if (!Collider::Intersects(*this, master, cfg.PET_FOLLOW_DISTANCE_LIMIT)) {
    transportToMaster();
  } else if (!Collider::Intersects(*this, master, cfg.PET_FOLLOW_DISTANCE_MAX)) {
    followMaster();
  }
}

bool InstancePet::StartRebirth(int32_t hp, int32_t mp) {
  // Only a dead master is an obstacle here; without a master the base class decides.
  return !(mMaster && mMaster->IsDead()) && InstanceUnit::StartRebirth(hp, mp);
}

bool InstancePet::IsUnderForcedOrder() const {
  const State* const next = States().NextState();
  return States().CurrentIs(StateKind::Forced) || (next && next->Is(StateKind::Forced));
}

void InstancePet::followMaster() {
  if (!mMaster) return;
  // The master's speed is read anew for each walk, so a change of it reaches the pet.
  SetMoveSpeed(mMaster->MoveSpeedSEC());
  changeState(mFollowMaster);
}

void InstancePet::transportToMaster() {
  if (!mMaster) return;
  const Vector3 place = PlaceNear(*mMaster);
  Transport(place);
  FaceTo(place.X, place.Y);
  followMaster();
}

Vector3 InstancePet::PlaceNear(const InstanceUnit& master) {
  if (const std::optional<Vector3> ground = GroundUnderJump(master)) return *ground;
  Vector3 place;
  CMath::RandomPosInRound(RandomN(), master.Position(), Parent().CFG().PET_FOLLOW_DISTANCE_MAX, place);
  const VoxelLayer* layer = nullptr;
  // A hole is never tested against the map, so layer stays null there and the master's own height
  // is used below. A pet without a body takes the random point whatever is there.
  const bool isFree = !Parent().Terrain().IsHole(place) && !Parent().Terrain().IntersectMapByPos(place, layer);
  if (!IntersectMap() || isFree) return place;
  return {master.X(), master.Y(), layer ? layer->Upward : master.Z()};
}

void InstancePet::doSomething2() {
  if (IsNoneSkill()) return;
  OfferSkillTargets(*this, true, [&](SkillState& skill, InstanceUnit& target) { return tryAutoLaunch(skill, target); });
}

bool InstancePet::tryAutoLaunch(SkillState& skill, InstanceUnit& target) {
  // Starts a chase rather than casting here; the chase expects the kind of target that the skill
  // does.
  changeState(New<StateFollowAndAttack>(*this, target, skill.Data()->ExpectTarget, false));
  return true;
}

void InstancePet::Disposing() {
  SetMaster(nullptr);
  InstanceUnit::Disposing();
}

void InstancePet::ReleaseReferences() {
  // Lets go of the master and also of the walking state, which holds the master too.
  SetMaster(nullptr);
  InstanceUnit::ReleaseReferences();
}

void PetUnitStatistic::onAttack(InstanceUnit& target, int32_t reduceHP) {
  if (const InstanceUnit* master = owner.Master()) {
    master->BattleStatistic().onAttack(target, reduceHP);
  } else {
    UnitStatistic::onAttack(target, reduceHP);
  }
}

}  // namespace QuarnCore::Game3D::Host
