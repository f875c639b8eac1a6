/*
 * Decides what a player does on its own. In guard mode updateGuard drops focuses that have ended,
 * lets following go first, and looks for a new focus at intervals while there is none.
 * DoGuardSomething picks the next state, trying leader, loot, fight and the order to go somewhere
 * in turn, and idles if none applies. Many steps go through player_ rather than straight to the
 * method here, so that a kind of player can replace them. Two separate Reach records remember what
 * could not be reached, for fights and for loot.
 */
#include "zone/host/kinds/player/autopilot.h"

#include "zone/data/settings/config.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/kinds/player/state_follow_target.h"
#include "zone/host/kinds/player/state_player_attack_to.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/states/follow/state_follow.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// On the ground plane, among those in the cells that the player's GuardRange reaches; whom it has failed with comes
// last. The first visited wins a tie.
template <class T, class Accept>
T* NearestAround(const InstancePlayer& player, const Reach& reach, Accept accept) {
  T* nearest = nullptr;
  std::pair<int64_t, float> least;
  player.Parent().Space().ForEachNearObjects<T>(player.X(), player.Y(), player.Info()->GuardRange, [&](T& object) {
    if (!accept(object) || !reach.CanGetAt(object)) return false;
    const float distance = Vector2::DistanceSquared(Vector2(player.Position()), Vector2(object.Position()));
    // Pairs compare the failure first and the distance second: (0, 100) beats (500, 4), so
    // something 10 away without a failure is preferred to something 2 away with one.
    const std::pair rank(reach.FailedMS(object), distance);
    if (!nearest || rank < least) nearest = &object, least = rank;
    return false;
  });
  return nearest;
}

}  // namespace

Autopilot::Autopilot(InstancePlayer& player)
    : player_(player),
      mCheckGuard(player.Parent().CFG().AI_VIEW_TRIGGER_CHECK_TIME_MS),
      reach_(player),
      loot_reach_(player) {}

InstanceUnit* Autopilot::FocusedUnit() const {
  return mFocusTarget ? &mFocusTarget->TargetUnit() : nullptr;
}

bool Autopilot::MayTarget(const InstanceUnit& unit, CastTarget expectTarget, AttackReason reason) const {
  return player_.Parent().IsAttackable(player_, unit, expectTarget, reason, player_.Info().get());
}

bool Autopilot::OnlyMoves() const {
  // A player whose speed is 0 can't go anywhere, so the order doesn't keep it from taking a focus.
  return mAttackTo && !mAttackTo->IsAttack() && player_.MoveSpeedSEC() != 0;
}

// ---- Orders ----

void Autopilot::AttackTo(const Vector3& pos, bool attack) {
  if (!attack) player_.cleanFocus();
  mAttackTo = New<StatePlayerAttackTo>(player_, pos, attack);
  player_.changeState(mAttackTo);
}

void Autopilot::Follow(InstanceUnit& leader, const Zone::UnitFollowTargetAction& order) {
  // The order is only stored here; TryCheckFollowTarget starts the walk.
  StopFollowing();
  mFollowTarget = New<StateFollowTarget>(player_, leader, FollowOrder(order, player_, leader));
}

void Autopilot::Focus(InstanceZoneObject* object) {
  // Must come first: while an order without attack stands, OnlyMoves would make doFocusAttack and
  // doFocusPickItem refuse the new focus.
  mAttackTo = nullptr;
  if (auto* const unit = CastByKind<InstanceUnit>(object)) {
    if (!player_.IsNoneSkill() && unit->IsActive()) player_.doFocusAttack(*unit, CastTarget::Enemy);
  } else if (auto* const item = CastByKind<InstanceItem>(object)) {
    if (item->Enable()) player_.doFocusPickItem(*item);
  } else {
    player_.cleanFocus();
  }
}

void Autopilot::cleanFocus() {
  mFocusTarget = nullptr;
  mFocusPickItem = nullptr;
}

void Autopilot::StopFollowing() {
  // The member is already empty when Dispose runs, so nothing called from there finds the old
  // state.
  if (const Ref<StateFollowTarget> state = std::exchange(mFollowTarget, nullptr)) state->Dispose();
}

void Autopilot::ForgetOrders() {
  mAttackTo = nullptr;
  StopFollowing();
}

// ---- The step ----

void Autopilot::updateGuard() {
  if (mFocusTarget && !mFocusTarget->IsActive()) mFocusTarget = nullptr;
  if (mFocusPickItem && !mFocusPickItem->IsActive()) mFocusPickItem = nullptr;
  if (player_.TryCheckFollowTarget() || !player_.IsGuard()) return;
  SteerSkillAtFocus();
  StrikeBesideLoot();
  // The timer advances only while there is no focus, because the tests before it cut the condition
  // short.
  if (!mFocusTarget && !mFocusPickItem && mCheckGuard.Update(player_.Parent().UpdateIntervalMS())) {
    player_.doCheckGuard();
  }
}

void Autopilot::updateAttackTo() {
  // A finished order goes first, or OnlyMoves would still see it and clear the focus.
  if (mAttackTo && mAttackTo->IsDone()) mAttackTo = nullptr;
  if (OnlyMoves()) player_.cleanFocus();
}

void Autopilot::SteerSkillAtFocus() {
  const InstanceUnit* const target = FocusedUnit();
  StateSkill* const skill = player_.States().CurrentAs<StateSkill>();
  if (!target || !skill) return;
  const Vector2 point(target->Position());
  // Measured to the edge of the target's body. With a range of 3, a distance of 5 and a hit size
  // of 1 the gap is 4, so the skill moves closer; at a distance of 4 it only turns.
  if (skill->SkillData().AttackRange < Vector2::Distance(Vector2(player_.Position()), point) - target->BodyHitSize()) {
    skill->controlMoveTo(point.X, point.Y);
  } else {
    skill->controlFaceTo(point.X, point.Y);
  }
}

// ---- What it can't get ----

// Whoever was beyond a river may have come over since the last search.
bool Autopilot::HasNoWay(const StateFollow& walk) const {
  return walk.IsNoWay() && (walk.IsShutIn() || !reach_.HasWayTo(walk.Target()));
}

void Autopilot::LetGo(Reach& reach, const StateFollow& walk, const InstanceZoneObject& object) {
  LookAtOnce();
  reach.LetGo(object, walk.IsShutIn());
}

// Whom a body holds up on his way to loot would be struck there without a blow of his own.
void Autopilot::StrikeBesideLoot() {
  if (!mFocusPickItem || player_.States().CurrentState() != mFocusPickItem.get() || !mFocusPickItem->IsHeldUp()) return;
  InstanceUnit* const enemy = reach_.FindAtHand(
      [this](const InstanceUnit& unit) { return MayTarget(unit, CastTarget::Enemy, AttackReason::Look); });
  if (!enemy) return;
  // DoGuardSomething asks for loot before fights, so a focus left on the item would draw the
  // player back to it.
  mFocusPickItem = nullptr;
  player_.doFocusAttack(*enemy, CastTarget::Enemy);
}

// ---- Taking a focus ----

void Autopilot::doCheckGuard() {
  // Loot comes before enemies, and enemies before allies; the first kind that yields something
  // ends the search.
  if (InstanceItem* const item = player_.findGuardPickItem()) {
    player_.doFocusPickItem(*item);
    return;
  }
  for (const CastTarget expectTarget : {CastTarget::Enemy, CastTarget::AlliesIncludeSelf}) {
    if (InstanceUnit* const unit = player_.findGuardTarget(expectTarget, AttackReason::Look)) {
      player_.doFocusAttack(*unit, expectTarget);
      return;
    }
  }
}

InstanceUnit* Autopilot::findGuardTarget(CastTarget expectTarget, AttackReason reason) const {
  // Without an available skill for this kind of target no unit is worth finding.
  if (!player_.Skills().getAvailableSkill(expectTarget)) return nullptr;
  return NearestAround<InstanceUnit>(player_, reach_,
                                     [&](const InstanceUnit& unit) { return MayTarget(unit, expectTarget, reason); });
}

InstanceItem* Autopilot::findGuardPickItem() const {
  if (player_.MoveSpeedSEC() == 0) return nullptr;
  return NearestAround<InstanceItem>(player_, loot_reach_,
                                     [&](InstanceItem& item) { return item.IsPickable(player_); });
}

StateFollowAndAttack* Autopilot::doFocusAttack(InstanceUnit& target, CastTarget expectTarget) {
  // A refusal also ends the focus held so far. The same target again leaves its chase as it is, so
  // repeated calls don't restart it or post another event.
  if (OnlyMoves() || !MayTarget(target, expectTarget, AttackReason::Tracing)) {
    mFocusTarget = nullptr;
  } else if (FocusedUnit() != &target) {
    // The local reference keeps the new chase at hand for changeState even if mFocusTarget is
    // changed in between.
    const auto chase = mFocusTarget = New<StateFollowAndAttack>(player_, target, expectTarget, true);
    player_.PostEvent(New<Zone::PlayerFocuseTargetEvent>(player_.ID(), target.ID(), expectTarget));
    player_.changeState(chase);
  }
  return mFocusTarget.get();
}

StateFollowAndPickItem* Autopilot::doFocusPickItem(InstanceItem& item) {
  if (OnlyMoves()) {
    mFocusPickItem = nullptr;
  } else if (!mFocusPickItem || &mFocusPickItem->Target() != &item) {
    mFocusPickItem = New<StateFollowAndPickItem>(player_, item);
    // The event is posted only if the walk is accepted. A refused one stays the focus, and
    // TryCheckPickItem offers it again at the next decision.
    if (player_.changeState(mFocusPickItem)) {
      player_.PostEvent(New<Zone::PlayerFocuseTargetEvent>(player_.ID(), item.ID(), CastTarget::NA));
    }
  }
  return mFocusPickItem.get();
}

// ---- The decision ----

void Autopilot::DoGuardSomething() {
  if (player_.TryCheckFollowTarget() || player_.TryCheckPickItem() || player_.TryCheckFocusTarget()) return;
  if (mAttackTo && !mAttackTo->IsDone()) {
    player_.changeState(mAttackTo);
  } else {
    player_.StartIdle();
  }
}

// True means that following claims the player and nothing else is to be decided. A walk that isn't
// current takes over only once the leader is out of range. While it is current and the player
// stands near the leader, autoAttack decides: with it the player may fight, without it the focus
// and the order to go somewhere are dropped.
bool Autopilot::TryCheckFollowTarget() {
  if (!mFollowTarget || !mFollowTarget->IsActive()) return false;
  if (player_.States().CurrentState() != mFollowTarget.get()) {
    if (!mFollowTarget->IsOutRange()) return false;
    player_.cleanFocus();
    player_.changeState(mFollowTarget);
    return true;
  }
  if (mFollowTarget->IsNoWay() && player_.onFollowTargetNoWay()) return true;
  if (mFollowTarget->FollowState() == StateFollow::MoveState::Move) return true;
  if (mFollowTarget->Action().autoAttack) return false;
  mAttackTo = nullptr;
  player_.cleanFocus();
  return true;
}

bool Autopilot::TryCheckPickItem() {
  const bool active = mFocusPickItem && mFocusPickItem->IsActive();
  const bool noWay = active && HasNoWay(*mFocusPickItem);
  if (active && !noWay && !mFocusPickItem->IsInVain()) {
    player_.changeState(mFocusPickItem);
    return true;
  }
  // Remembering the failure ranks this item behind others in the next search. The hook is asked
  // only when there is no way, not when the attempt was in vain, and the focus is cleared after it
  // so that the hook still finds it.
  if (active) LetGo(loot_reach_, *mFocusPickItem, mFocusPickItem->TargetItem());
  const bool busy = noWay && player_.onFocusItemNoWay();
  mFocusPickItem = nullptr;
  return busy;
}

bool Autopilot::TryCheckFocusTarget() {
  const bool active = mFocusTarget && mFocusTarget->IsActive();
  const bool noWay = active && HasNoWay(*mFocusTarget);
  // An ally is helped once, not followed.
  if (active && !noWay && !MayTarget(*FocusedUnit(), CastTarget::AlliesIncludeSelf, AttackReason::Attack)) {
    player_.changeState(mFocusTarget);
    return true;
  }
  // Only a missing way counts as a failure; an ally who has been helped is let go without a mark
  // against it.
  if (noWay) LetGo(reach_, *mFocusTarget, *FocusedUnit());
  const bool busy = noWay && player_.onFocusTargetNoWay();
  mFocusTarget = nullptr;
  return busy;
}

}  // namespace QuarnCore::Game3D::Host
