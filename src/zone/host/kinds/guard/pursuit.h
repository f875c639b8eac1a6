#pragma once

#include <memory>

#include "core/time/time_expire.h"
#include "zone/host/combat/hate_system.h"
#include "zone/host/kinds/reach.h"

namespace QuarnCore::Game3D::Host {

class StateFollowAndAttack;

// Whom a unit hates, and the chase that it is on.
class Pursuit {
 public:
  explicit Pursuit(InstanceUnit& unit);

  // Has the factory make the threat table, which the operations of a fight need.
  void Init();
  HateSystem& Hate() const { return *mHateSystem; }
  // None between chases. It need not be the running state.
  const Ref<StateFollowAndAttack>& Tracing() const { return mTracing; }
  InstanceUnit* Target() const;

  bool MayAttack(const InstanceUnit& enemy, AttackReason reason) const;
  Host::Reach& Reach() { return reach_; }
  // Of those whom it can get at.
  InstanceUnit* MostHated();
  // Hates the target, and answers whether the unit, alive and armed, can chase it. One that it may not attack is no
  // longer hated.
  bool Admit(InstanceUnit* target, AttackReason reason);
  // Offers the state that chases it.
  void Start(InstanceUnit& target);
  // Once a step.
  void Update();
  // Once a second while its chase gets no nearer.
  bool LooksAgain();
  // Then: lets go of whom it can't get at; one that is busy also of whom only bodies keep from it.
  void OnHeldUp(const StateFollowAndAttack& chase);
  // For a chase whose way a body blocks: strikes the target from where the unit stands. False when it is out of reach.
  bool StrikeFromHere();
  // The state goes on, if it runs.
  void ForgetChase() { mTracing = nullptr; }
  void Clear();
  void ReleaseReferences();

 private:
  bool IsSideFightingAround(const InstanceUnit& enemy) const;

  InstanceUnit& unit_;
  std::unique_ptr<HateSystem> mHateSystem;
  Ref<StateFollowAndAttack> mTracing;
  int32_t looks_in_vain_ = 0;  // in a row, whomever it chased
  Host::Reach reach_;
  TimeExpire look_again_;
};

}  // namespace QuarnCore::Game3D::Host
