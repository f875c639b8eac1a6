#pragma once

#include "zone/data/messages/actions/move_actions.h"
#include "zone/host/states/follow/state_follow.h"

namespace QuarnCore::Game3D::Host {

// A client's order to follow, with the distances that it has left open or that contradict each other worked out.
struct FollowOrder {
  FollowOrder(const Zone::UnitFollowTargetAction& act, const InstanceUnit& follower, const InstanceUnit& leader);

  bool autoAttack;
  float minDistance;
  float maxDistance;
  float tpDistance;
};

// A player follows its leader. When that is a player and is transported, so is the follower, until this is disposed.
class StateFollowTarget : public StateFollowAndGuard {
 public:
  StateFollowTarget(InstanceUnit& owner, InstanceUnit& leader, const FollowOrder& order);

  const FollowOrder& Action() const { return order_; }
  std::string_view ClassName() const override { return "StateFollowTarget"; }

 protected:
  bool CheckTargetInMinRange() const override;
  bool CheckTargetInMaxRange() const override;
  bool onChangedToIdle() override;
  void onChangedToHold() override;
  void Disposing() override;

 private:
  void LandAt(const Vector3& pos);

  const FollowOrder order_;
  Subscription on_transport_;
  bool landing_ = false;
};

}  // namespace QuarnCore::Game3D::Host
