/*
 * Turns a client's follow order into usable distances and runs the follow state on them. The base
 * class does the ordinary following; this one adds landing beside a transported player, a jump to
 * a leader who is too far off, and fighting while it holds. Both kinds of landing go through
 * LandAt.
 */
#include "zone/host/kinds/player/state_follow_target.h"

#include "zone/data/settings/config.h"
#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

FollowOrder::FollowOrder(const Zone::UnitFollowTargetAction& act, const InstanceUnit& follower,
                         const InstanceUnit& leader)
    : autoAttack(act.autoAttack),
      minDistance(act.minDistance),
      maxDistance(act.maxDistance),
      tpDistance(act.tpDistance) {
  if (minDistance <= 0) minDistance = leader.BodyBlockSize() + follower.BodyBlockSize();
  // An equal maximum is replaced too. For leader size 1 and follower size 0.5, an order without
  // distances or attack gets minimum 1.5 and maximum 2.
  if (maxDistance <= minDistance) {
    maxDistance = autoAttack ? follower.Info()->GuardRange : leader.BodyBlockSize() + 2 * follower.BodyBlockSize();
  }
  // Zero or less leaves teleporting off. A distance inside the following range is raised: with
  // maximum 5, a value of 4 becomes 10.
  if (tpDistance > 0 && tpDistance <= maxDistance) tpDistance = 2 * maxDistance;
  // Later slots stand further back while the gap between the limits stays the same. Slot 2 with
  // limits 2 and 5 gets 6 and 9. The maximum goes first because it needs the unscaled minimum.
  if (act.slotIndex > 0) {
    const auto ahead = static_cast<float>(act.slotIndex);
    maxDistance += minDistance * ahead;
    minDistance *= ahead + 1;
  }
}

StateFollowTarget::StateFollowTarget(InstanceUnit& owner, InstanceUnit& leader, const FollowOrder& order)
    : StateFollowAndGuard(owner, leader, order.minDistance, order.maxDistance), order_(order) {
  SetStartMoveHoldTimeMS(zone.CFG().AI_FOLLOW_AND_ATTACK_HOLD_TIME_MS);
  if (!leader.IsPlayer()) return;
  on_transport_ = leader.OnTransport.Listen([this](InstanceUnit& moved, const Vector3&) {
    // Players may follow each other in a ring.
    if (landing_) return;
    // LandAt still uses members after the transport, so the state must outlive it even if the
    // landing drops the last other reference.
    const Ref<State> keep = shared_from_this();
    LandAt(zone.Terrain().FindNearRandomMoveablePos(moved.Position(), order_.minDistance));
  });
}

void StateFollowTarget::LandAt(const Vector3& pos) {
  // Set around the transport because this unit's own move may come back here through a ring of
  // followers. Without it, two players following each other would transport one another endlessly.
  landing_ = true;
  zone.Guarded([&] { unit.Transport(pos); });
  landing_ = false;
  unit.FaceTo(TargetUnit().X(), TargetUnit().Y());
  unit.Movement().StartJumpState(0.0f, std::nullopt);
}

bool StateFollowTarget::CheckTargetInMinRange() const {
  // While the state is inactive the ordered distances do not count and the bodies themselves are
  // tested, with a smaller margin here than for the maximum.
  return IsActive() ? StateFollowAndGuard::CheckTargetInMinRange() : Collider::Intersects(unit, TargetUnit(), 0.01f);
}

bool StateFollowTarget::CheckTargetInMaxRange() const {
  return IsActive() ? StateFollowAndGuard::CheckTargetInMaxRange() : Collider::Intersects(unit, TargetUnit(), 0.1f);
}

// True means that it has landed at the leader, and the base class's idle handling is skipped.
bool StateFollowTarget::onChangedToIdle() {
  if (order_.tpDistance > 0 && Collider::Distance(unit, TargetUnit()) > order_.tpDistance) {
    LandAt(TargetUnit().Position());
    return true;
  }
  StateFollowAndGuard::onChangedToIdle();
  return false;
}

void StateFollowTarget::onChangedToHold() {
  if (order_.autoAttack) unit.DoSomething();
}

void StateFollowTarget::Disposing() {
  // The listener captures this state, so it is ended before the base class is torn down.
  on_transport_.End();
  StateFollowAndGuard::Disposing();
}

}  // namespace QuarnCore::Game3D::Host
