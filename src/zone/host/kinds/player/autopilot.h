#pragma once

#include "core/time/time_interval.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/host/kinds/reach.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

class StateFollow;
class StateFollowAndAttack;
class StateFollowAndPickItem;
class StateFollowTarget;
class StatePlayerAttackTo;

// What a player does without being steered. In guard mode it keeps up with its leader first, then picks up items, then
// fights its focus; an order to go somewhere is taken up again when nothing else is to be done. What a game's own kind
// of player may replace is asked of the player, which leaves it to the private part here.
class Autopilot {
 public:
  explicit Autopilot(InstancePlayer& player);

  // None without a focus.
  InstanceUnit* FocusedUnit() const;

  // ---- Orders ----

  // Without `attack` it takes no focus until it is there.
  void AttackTo(const Vector3& pos, bool attack);
  // It sets out once the leader is too far.
  void Follow(InstanceUnit& leader, const Zone::UnitFollowTargetAction& order);
  // An enemy or an item, in place of the order to go somewhere. Anything else ends the focus.
  void Focus(InstanceZoneObject* object);
  // It looks for a focus in the next step.
  void LookAtOnce() { mCheckGuard.Reset(); }

  void StopFollowing();
  // Both to follow and to go somewhere. The focus stays.
  void ForgetOrders();

 private:
  friend class InstancePlayer;
  void updateGuard();
  void updateAttackTo();
  void doCheckGuard();
  InstanceUnit* findGuardTarget(CastTarget expectTarget, AttackReason reason) const;
  InstanceItem* findGuardPickItem() const;
  StateFollowAndAttack* doFocusAttack(InstanceUnit& target, CastTarget expectTarget);
  StateFollowAndPickItem* doFocusPickItem(InstanceItem& item);
  void cleanFocus();
  void DoGuardSomething();
  bool TryCheckFollowTarget();
  bool TryCheckPickItem();
  bool TryCheckFocusTarget();

  bool HasNoWay(const StateFollow& walk) const;
  void LetGo(Reach& reach, const StateFollow& walk, const InstanceZoneObject& object);
  void StrikeBesideLoot();
  void SteerSkillAtFocus();
  bool MayTarget(const InstanceUnit& unit, CastTarget expectTarget, AttackReason reason) const;
  bool OnlyMoves() const;

  InstancePlayer& player_;
  Ref<StateFollowAndAttack> mFocusTarget;
  Ref<StateFollowAndPickItem> mFocusPickItem;
  Ref<StateFollowTarget> mFollowTarget;
  Ref<StatePlayerAttackTo> mAttackTo;
  TimeInterval mCheckGuard;
  Reach reach_;
  Reach loot_reach_;  // on its own, or loot that it can't have would keep it from fighting
};

}  // namespace QuarnCore::Game3D::Host
