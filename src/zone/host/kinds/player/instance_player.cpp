/*
 * Builds the player unit and decides, step by step, what it does next. The latest steering input
 * lies in the control states, the orders and focus of guard mode in the autopilot, and a skill
 * request that has to wait in mWaitingSkill. DoSomething weighs these and picks a state, and the
 * hooks of the base class lead to it. The guard methods only pass on to the autopilot, so that a
 * derived kind can replace them one by one. Losing or regaining a client lets go of the stick
 * through the action queue.
 */
#include "zone/host/kinds/player/instance_player.h"

#include "core/arrays/array_utils.h"
#include "io/codec/clone_utils.h"
#include "zone/data/factory/game_properties.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/kinds/player/autopilot.h"
#include "zone/host/kinds/player/control_states.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstancePlayer) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstancePlayer", Base<InstanceUnit>, Implements<IZonePlayer>);
  d.Property("UUID", &InstancePlayer::UUID);
  d.Property("IsGuard", &InstancePlayer::IsGuard);
  d.Property("IsReady", &InstancePlayer::IsReady);
  d.Field("ClientID", &InstancePlayer::ClientID);
}

InstancePlayer::InstancePlayer(InstanceZone& zone, const Host::AddUnit& add)
    : InstanceUnit(zone, add),
      controls_(std::make_unique<ControlStates>(*this)),
      autopilot_(std::make_unique<Autopilot>(*this)) {
  MarkKind(kKind.bit);
  Body().MoveKeepInColor = false;
}

// Defined here because the header only declares ControlStates and Autopilot, and unique_ptr needs
// the whole types to delete them.
InstancePlayer::~InstancePlayer() = default;

// Does not make the unit decide anew: doGuard and doFollowTarget call ResetAI afterwards. With
// post set, the event goes out even if the flag was the same before.
void InstancePlayer::SetGuard(bool guard, bool post) {
  mIsGuard = guard;
  if (guard) ForgetStick();  // its client doesn't send any more what becomes of it
  if (post) PostEvent(New<Zone::PlayerGuardEvent>(ID(), guard));
}

bool InstancePlayer::IntersectObj() const {
  return !Parent().CFG().PLAYER_NONE_TOUCH && InstanceUnit::IntersectObj();
}

// ---- The step ----

void InstancePlayer::onAdded() {
  InstanceUnit::onAdded();
  DoSomething();
}

void InstancePlayer::onUpdateAI() {
  updateGuard();
  updateCurrentSkill();
  updateAttackTo();
}

// A client that moves its unit itself doesn't follow what that is forced to do, and has to be told where it is then.
void InstancePlayer::onStateChanged(State* old, State& now) {
  InstanceUnit::onStateChanged(old, now);
  // Going from one forced state to another sends nothing yet; only the step out of the last one
  // does. The first state has no old one.
  if (old && old->Is(StateKind::Forced) && !now.Is(StateKind::Forced) && IsMovedByClient() && !mIsGuard)
    SendForceSync();
}

void InstancePlayer::updateCurrentSkill() {
  const StateSkill* const skill = States().CurrentAs<StateSkill>();
  if (!skill) return;
  // The client's own request comes before a random skill of guard mode. A refused try does not
  // lose it, as doLaunchSkill puts it back while a skill still runs.
  if (mWaitingSkill && skill->IsCancelableBySkill() && doLaunchSkill(mWaitingSkill)) return;
  if (InstanceUnit* const target = mIsGuard ? autopilot_->FocusedUnit() : nullptr) {
    tryLaunchRandomSkillAndCancelCurrentSkill(*target, true);
  }
}

void InstancePlayer::updatePhysical() {
  if (ready_ || Movement().IsUnderWay()) InstanceUnit::updatePhysical();
}

// ---- Decisions ----

Ref<State> InstancePlayer::SteeredState() const {
  if (IsMovedByClient()) return controls_->UpdateMove;
  return controls_->Move;
}

void InstancePlayer::DoSomething() {
  // A waiting skill goes first, also in guard mode, but is tried here only while a skill is the
  // current state.
  if (mWaitingSkill && States().CurrentIs(StateKind::Skill) && doLaunchSkill(mWaitingSkill)) return;
  if (mIsGuard) return DoGuardSomething();
  // Asks for the latest input, not the current state. With the joystick, a distance of 1 leads to
  // the Move state, and a distance of 0 leaves the decision to the base class.
  if (IsMovedByClient() ? controls_->UpdateMove->IsMove() : controls_->Move->IsMove()) {
    changeState(SteeredState());
  } else {
    InstanceUnit::DoSomething();
  }
}

void InstancePlayer::OnResetAI() {
  // The old focus goes first, or the decision below could take it up again.
  cleanFocus();
  DoSomething();
}

void InstancePlayer::updateGuard() {
  autopilot_->updateGuard();
}

void InstancePlayer::updateAttackTo() {
  autopilot_->updateAttackTo();
}

void InstancePlayer::doCheckGuard() {
  autopilot_->doCheckGuard();
}

InstanceUnit* InstancePlayer::findGuardTarget(CastTarget expectTarget, AttackReason reason) const {
  return autopilot_->findGuardTarget(expectTarget, reason);
}

InstanceItem* InstancePlayer::findGuardPickItem() const {
  return autopilot_->findGuardPickItem();
}

StateFollowAndAttack* InstancePlayer::doFocusAttack(InstanceUnit& target, CastTarget expectTarget) {
  return autopilot_->doFocusAttack(target, expectTarget);
}

StateFollowAndPickItem* InstancePlayer::doFocusPickItem(InstanceItem& item) {
  return autopilot_->doFocusPickItem(item);
}

void InstancePlayer::cleanFocus() {
  autopilot_->cleanFocus();
}

void InstancePlayer::DoGuardSomething() {
  autopilot_->DoGuardSomething();
}

bool InstancePlayer::TryCheckFollowTarget() {
  return autopilot_->TryCheckFollowTarget();
}

bool InstancePlayer::TryCheckPickItem() {
  return autopilot_->TryCheckPickItem();
}

bool InstancePlayer::TryCheckFocusTarget() {
  return autopilot_->TryCheckFocusTarget();
}

// ---- The client ----

Ref<Zone::LockActorEvent> InstancePlayer::GenLockActorEvent(const Text& displayName, float inRange, float outRange,
                                                            int32_t updateIntervalMS) {
  auto evt = New<Zone::LockActorEvent>();
  evt->ServerUpdateInterval = updateIntervalMS;
  evt->ClientSyncObjectRange = inRange;
  evt->ClientSyncObjectOutRange = outRange;
  // Works on a copy, so that the name and position set below reach this event and not the unit's
  // own data.
  evt->UnitData = IO::CloneUtils::Clone(Zone::TemplateManager::DataFactory().PersistCodec(), GenSyncUnitInfo(true));
  evt->UnitData->Name = displayName;
  // The stream has rounded these.
  evt->UnitData->pos = Position();
  evt->UnitData->CurrentBuffStatus = Buffs().GetCurrentBuffStatus();
  evt->UnitData->CurrentAuraStatus = Auras().GetCurrentAuraStatus();
  evt->GameServerProp = CUtils::TryClone(Info()->Properties);
  evt->Skills = Skills().GetSkillEvent();
  evt->CurrentSkillStatus = Skills().GetCurrentSkillStatus();
  evt->CurrentItemStatus = Inventory().GetCurrentItemStatus();
  evt->CurrentPlayerVars = GetCurrentUnitVars();
  evt->CurrentZoneVars = Parent().GetCurrentZoneVars();
  return evt;
}

void InstancePlayer::OnReconnected(const Host::AddUnit&) {
  LetGoOfStick();  // the old line may never have been given up
  // This runs at once, whereas letting go of the stick waits in the queue.
  for (IStateControllable* state : controls_->All()) state->OnReconnected();
}

void InstancePlayer::OnDisconnected() {
  // Physics rests from here on, except for a movement under way, until a client reports ready
  // again. told_ready_ stays set, so the scene does not hear of the player twice.
  ready_ = false;
  LetGoOfStick();
}

// ---- The end ----

void InstancePlayer::Disposing() {
  autopilot_->StopFollowing();
  InstanceUnit::Disposing();
  // Comes last, so that the subscribers stay while the base class disposes.
  ClearAll(OnTransportScene, OnCrossScene);
}

void InstancePlayer::ReleaseReferences() {
  ClearAll(OnTransportScene, OnCrossScene);
  mWaitingSkill = nullptr;
  autopilot_->ForgetOrders();
  // Goes to the autopilot directly, so a derived kind's cleanFocus is not run here.
  autopilot_->cleanFocus();
  // The states are disposed but not let go: controls_ keeps its references until the unit itself
  // is destroyed.
  for (IStateControllable* state : controls_->All()) state->Dispose();
  InstanceUnit::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
