/*
 * Walks a pet to its master until both are close enough, then hands the decision back through
 * DoSomething. A master in mid-jump is replaced by the ground point below it, fixed at the start;
 * otherwise the path follows the unit itself.
 */
#include "zone/host/kinds/pet/state_follow_master.h"

#include "zone/data/settings/config.h"
#include "zone/host/kinds/pet/instance_pet.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

std::optional<Vector3> GroundUnderJump(const InstanceUnit& unit) {
  if (unit.CurrentActionStatus() != UnitActionStatus::Jump) return std::nullopt;
  const VoxelLayer* const layer = unit.CurrentLayer();
  return Vector3(unit.X(), unit.Y(), layer ? layer->Upward : unit.Z());
}

StateFollowMaster::StateFollowMaster(InstancePet& pet, InstanceUnit& master)
    : State(pet), pet_(pet), master(Hold(master)), move(pet, true) {}

bool StateFollowMaster::HasArrived() const {
  // Large bodies widen the distance: with a minimum of 2 and body sizes of 1.5 and 1, the pet has
  // arrived at 2.5, since it might never get closer.
  const float distance = std::max(zone.CFG().PET_FOLLOW_DISTANCE_MIN, master->BodyBlockSize() + unit.BodyBlockSize());
  return move.IsInRange(destPos.value_or(master->Position()), distance);
}

bool StateFollowMaster::onBlock(State& newState) {
  return newState.Is(StateKind::Dead) || HasArrived() || newState.AsKind<StateFollowMaster>();
}

void StateFollowMaster::onStart() {
  unit.SetActionStatus(UnitActionStatus::Move);
  destPos = GroundUnderJump(*master);
  if (destPos) {
    move.FindPath(*destPos);
  } else {
    move.FindPath(*master);
  }
}

void StateFollowMaster::onUpdate() {
  if (HasArrived()) return unit.DoSomething();
  move.Update();
  // Any step with a way cancels the countdown, so only an unbroken time without one leads to
  // GiveUpWalking.
  if (!move.IsNoWay()) {
    holdTime.Reset(0);
  } else if (holdTime.IsEnd()) {
    holdTime.Reset(zone.CFG().AI_MOVE_NOWAY_HOLD_TIME_MS);
  } else if (holdTime.Update(zone.UpdateIntervalMS())) {
    GiveUpWalking();
  }
}

void StateFollowMaster::GiveUpWalking() {
  if (destPos) {
    unit.Transport(*destPos);
    unit.FaceTo(destPos->X, destPos->Y);
  } else {
    pet_.transportToMaster();
  }
  unit.DoSomething();
}

}  // namespace QuarnCore::Game3D::Host
