#pragma once

#include "core/time/time_interval.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

class StateFollowAndAttack;
class StateFollowAndPickItem;
class StateFollowTarget;
class StatePlayerAttackTo;

// What a player does without being steered. In guard mode it keeps up with its leader first, then picks up items, then
// fights its focus; an order to go somewhere is taken up again when nothing else is to be done.
class Autopilot {
 public:
  explicit Autopilot(InstancePlayer& player);

  // None without a focus.
  InstanceUnit* FocusedUnit() const;

  // ---- Orders

  // Without `attack` it takes no focus until it is there.
  void AttackTo(const Vector3& pos, bool attack);
  // It sets out once the leader is too far.
  void Follow(InstanceUnit& leader, const Zone::UnitFollowTargetAction& order);
  // An enemy or an item, in place of the order to go somewhere. Anything else ends the focus.
  void Focus(InstanceZoneObject* object);
  // It looks for a focus in the next step.
  void LookAtOnce() { mCheckGuard.Reset(); }

  void cleanFocus();
  void StopFollowing();
  void ForgetAll();

  // ---- For the player

  void updateGuard();
  void updateAttackTo();
  void DoGuardSomething();

 private:
  // Whether that keeps the player busy.
  bool TryCheckFollowTarget();
  bool TryCheckPickItem();
  bool TryCheckFocusTarget();

  void SteerSkillAtFocus();
  void doCheckGuard();
  InstanceUnit* findGuardTarget(CastTarget expectTarget) const;
  InstanceItem* findGuardPickItem() const;
  void doFocusAttack(InstanceUnit& target, CastTarget expectTarget);
  void doFocusPickItem(InstanceItem& item);
  bool MayTarget(const InstanceUnit& unit, CastTarget expectTarget, AttackReason reason) const;
  bool OnlyMoves() const;

  InstancePlayer& player_;
  Ref<StateFollowAndAttack> mFocusTarget;
  Ref<StateFollowAndPickItem> mFocusPickItem;
  Ref<StateFollowTarget> mFollowTarget;
  Ref<StatePlayerAttackTo> mAttackTo;
  TimeInterval mCheckGuard;
};

}  // namespace QuarnCore::Game3D::Host
