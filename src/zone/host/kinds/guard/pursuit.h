#pragma once

#include <memory>

#include "zone/host/combat/hate_system.h"

namespace QuarnCore::Game3D::Host {

class StateFollowAndAttack;

// Whom a unit hates, and the chase that it is on.
class Pursuit {
 public:
  explicit Pursuit(InstanceUnit& unit) : unit_(unit) {}

  // Has the factory make the threat table, which the operations of a fight need.
  void Init();
  HateSystem& Hate() const { return *mHateSystem; }
  // None between chases. It need not be the running state.
  const Ref<StateFollowAndAttack>& Tracing() const { return mTracing; }
  InstanceUnit* Target() const;

  // One that is rooted may attack only whom it reaches.
  bool MayAttack(const InstanceUnit& enemy, AttackReason reason) const;
  // Whether the unit, alive and armed, can chase it. One that it may not attack is no longer hated.
  bool Admit(InstanceUnit* target, AttackReason reason);
  // Hates the target, and offers the state that chases it.
  void Start(InstanceUnit& target, AttackReason reason);
  // For a chase whose way a body blocks: strikes the target from where the unit stands. False when it is out of reach.
  bool StrikeFromHere();
  // The state goes on, if it runs.
  void ForgetChase() { mTracing = nullptr; }
  void Clear();
  void ReleaseReferences();

 private:
  // After some time without a way. The unit goes on waiting for the only one that it hates.
  void TryNext();

  InstanceUnit& unit_;
  std::unique_ptr<HateSystem> mHateSystem;
  Ref<StateFollowAndAttack> mTracing;
};

}  // namespace QuarnCore::Game3D::Host
