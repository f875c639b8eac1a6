/*
 * Plays the simulation's messages onto the local player's unit and runs its tick, with one path
 * for an actor that the simulation moves and one for an actor that the client moves. On the first,
 * state and place are taken over as they come. On the second, SyncPos just notes the place in
 * mPos, and SyncState lets the remote state win where the player could not steer anyway. UpdateAI
 * plays the input stored since the last tick through Control, then drops it. Clearing mLastSendPos
 * makes the next report go out even when nothing has changed.
 */
#include "zone/mirror/actor/layer_player.h"

#include <cmath>

#include "zone/mirror/layer_zone.h"
#include "zone/mirror/message_table.h"

namespace QuarnCore::Game3D::Slave {

using Zone::UnitSyncModifer;

// The base is built before LoginData, so UnitData is read while info still holds the event; moving
// info any earlier would leave nothing to read.
LayerPlayer::LayerPlayer(Ref<Zone::UnitInfo> unit, Ref<Zone::LockActorEvent> info, LayerZone& parent)
    : LayerUnit(std::move(unit), info->UnitData, parent), LoginData(std::move(info)) {}

void LayerPlayer::Init() {
  LayerUnit::Init();
  items_.ResetItems();
  if (!LoginData->CurrentPlayerVars) return;
  for (const auto& variable : *LoginData->CurrentPlayerVars) mEnvironmentVarMap.Put(variable->Key, variable->Value);
}

void LayerPlayer::OnAdded() {
  LayerUnit::OnAdded();
  DoEvent(LoginData->Skills);
  SyncSkillStatus(LoginData->CurrentSkillStatus);
  items_.SyncItems(LoginData->CurrentItemStatus);
  AnnounceSyncMode();
}

void LayerPlayer::Disposing() {
  agents_.Clear();
  clearSkillAction();
  mSkillMove = nullptr;
  LayerUnit::Disposing();
  OnGuardFocusTarget.Clear();
}

bool LayerPlayer::TouchObj() const {
  return LayerUnit::TouchObj() && !(Parent().Templates() && Templates().CFG->PLAYER_NONE_TOUCH);
}

bool LayerPlayer::IsClientMode() const {
  return Parent().ActorSyncMode == Zone::SyncMode::MoveByClient_PreSkillByClient;
}

bool LayerPlayer::IsClientControlMove() const {
  return !IsGuard && IsClientMode();
}

void LayerPlayer::AnnounceSyncMode() {
  mCurrentSyncMode = Parent().ActorSyncMode;
  mLastSendPos = nullptr;
  SendAction(New<Zone::UnitSetSyncModeAction>(ObjectID(), mCurrentSyncMode));
}

// ---- The tick ----

void LayerPlayer::UpdateAI() {
  const int32_t interval = Parent().CurrentIntervalMS();
  agents_.BeginUpdate();
  if (!IsGuard && IsEnable()) {
    // A place that was given before the server took over: behind the change of mode the host would ignore it.
    if (mSendPos && Parent().IsForcedByServer()) SendAction(mSendPos);
    // The new mode is announced before Control runs, so the first report made under it reaches the
    // simulation after the announcement.
    if (mCurrentSyncMode != Parent().ActorSyncMode) AnnounceSyncMode();
    if (IsClientMode()) Control(interval);
    if (mSendAxis && Parent().IsForcedByServer()) SendAction(mSendAxis);
  }
  // A predicted skill is stepped inside Control, between steering and the report, so here it is
  // just removed once done. Stepping it here as well would play the interval twice.
  if (const auto predicted = PredictedSkill(); !predicted) {
    updateSkillAction(interval);
  } else if (predicted->IsDone()) {
    clearSkillAction();
  }
  // Input lasts for one tick, also when the actor guards or is disabled and nothing has used it. A
  // held stick has to be given again for the next tick.
  DropInput();
}

void LayerPlayer::Update() {
  if (!IsHeld()) items_.UpdateItems(Parent().CurrentIntervalMS());
  agents_.EndUpdate();
  LayerUnit::Update();
}

void LayerPlayer::UpdatePos(int32_t intervalMS) {
  if (IsGuard) {
    LayerUnit::UpdatePos(intervalMS);
  } else if (IsClientMode()) {
    LocalPos().Update(mPos, intervalMS);
  }
}

// ---- The simulation's word ----

void LayerPlayer::SyncPos(const Zone::UnitSyncPos& pos) {
  const bool turns = pos.HasModifer(UnitSyncModifer::Direction);
  if (IsGuard || Parent().IsForcedByServer()) {
    if (turns) PreFaceTo(pos.Direction());
    return LayerUnit::SyncPos(pos);
  }
  if (pos.HasModifer(UnitSyncModifer::LayerUpward)) LayerUpward = pos.LayerUpward();
  // The actor itself does not jump to this place. Control draws it towards mPos, and just while
  // the actor can't be controlled and is too far off.
  if (pos.HasModifer(UnitSyncModifer::Posistion)) mPos = pos.Position();
  // A remote skill is left out because the predicted skill turns the actor itself; taking the
  // direction here would fight with it.
  const bool is_led = RemoteStatus() != UnitActionStatus::Skill && StateHelper::NotControllable(RemoteStatus());
  if (turns && is_led && IsClientMode()) PreFaceTo(pos.Direction());
  SyncState(pos);
}

void LayerPlayer::SyncState(const Zone::UnitSyncPos& st) {
  mRemoteState.Sync(st);
  if (IsGuard || Parent().IsForcedByServer()) return SyncCurrentState(st);
  SyncCurrentSubState(st);
  if (!IsClientMode()) return;
  // While both the remote state and the actor's own are controllable, the client keeps its own,
  // since the remote one may lag behind the input.
  const bool overrules =
      st.HasModifer(UnitSyncModifer::MainState) &&
      (RemoteStatus() == UnitActionStatus::ClientCustom || StateHelper::NotControllable(RemoteStatus()));
  // The second condition lets the actor out again: once it is in a state it can't control, it
  // follows the next remote state, even a controllable one.
  if (overrules || StateHelper::NotControllable(CurrentState())) SyncCurrentState(st);
  EndSkillUnlessRemote();
}

void LayerPlayer::EndSkillUnlessRemote() {
  if (RemoteStatus() != UnitActionStatus::Skill) clearSkillAction();
}

// The actor follows these before the unit does.
void LayerPlayer::DoEvent(const Ref<Zone::ObjectEvent>& e) {
  // The table is built once, on the first call. DoOwnActionChange advances the skill from here,
  // and the empty override of advanceSkillAction keeps the unit's own handling from advancing it
  // again.
  static const MessageTable<LayerPlayer> kEffects = {&LayerPlayer::DoGuard, &LayerPlayer::DoOwnActionChange,
                                                     &LayerPlayer::DoSyncItem, &LayerPlayer::DoUseItem,
                                                     &LayerPlayer::DoFocusTarget};
  if (e) kEffects.Apply(*this, e);
  LayerUnit::DoEvent(e);
}

// A client that moves its actor has started the jump itself.
void LayerPlayer::DoJump(const Zone::UnitJumpEvent& e) {
  if (!IsClientMode()) LayerUnit::DoJump(e);
}

// This goes out at once and leaves mLastSendPos alone, so ReportPosition still compares with the
// last regular report.
void LayerPlayer::Acknowledge(const Vector3& pos, float direction, UnitActionStatus state) {
  SendAction(New<Zone::UnitUpdatePosAction>(ObjectID(), pos, direction, state, std::nullopt));
}

void LayerPlayer::DoUnitForceSyncPosEvent(const Zone::UnitForceSyncPosEvent& e) {
  // The event's place is confirmed, not the actor's, which has not been moved there yet.
  Acknowledge(e.Position, e.Direction, static_cast<UnitActionStatus>(e.UnitMainState));
  LayerUnit::DoUnitForceSyncPosEvent(e);
  EndSkillUnlessRemote();
  PreFaceTo(e.Direction);  // a skill that stops turns the actor
}

void LayerPlayer::DoForceSyncStateEvent(const Zone::UnitForceSyncStateEvent& e) {
  Acknowledge(Position(), Direction(), static_cast<UnitActionStatus>(e.UnitMainState));
  LayerUnit::DoForceSyncStateEvent(e);
  EndSkillUnlessRemote();
}

void LayerPlayer::DoStopPick(const Ref<Zone::UnitStopPickObjectEvent>& pick) {
  Acknowledge(Position(), Direction(), UnitActionStatus::Idle);
  // The remote state is set to idle by hand, so that the actor need not wait for the next state
  // message to leave the picking state.
  mRemoteState.SetUnitMainState(UnitActionStatus::Idle);
  SyncCurrentState(mRemoteState);
  PreSetCurrentMainState(UnitActionStatus::Idle, pick);
  LayerUnit::DoStopPick(pick);
}

void LayerPlayer::DoGuard(const Zone::PlayerGuardEvent& e) {
  if (e.guard()) agents_.Clear();
  // IsGuard still holds the old value here, as SetGuard comes last. An actor that leaves guarding
  // close to the floor is put onto it: with a StepIntercept of 0.5 and a floor at 10, a Z of 10.3
  // becomes 10, while 10.8 stays.
  if (IsGuard && !e.guard() && IsClientMode() && CurrentState() != UnitActionStatus::Jump) {
    const float floor = LocalPos().Upward();
    if (std::fabs(Z() - floor) <= Parent().Terrain3D()->StepIntercept()) LocalPos().SetPos({X(), Y(), floor});
  }
  SetGuard(e.guard());
}

// From then on the simulation plays the actor, and tells only what changes.
void LayerPlayer::SetGuard(bool guard) {
  // The flag is stored in each case, but the rest runs just on the change from false to true. A
  // repeated true, or any false, ends here.
  if (std::exchange(IsGuard, guard) || !guard) return;
  mLastSendPos = nullptr;
  SyncCurrentState(mRemoteState);
}

void LayerPlayer::DoFocusTarget(const Ref<Zone::PlayerFocuseTargetEvent>& e) {
  // This is compared before the event is stored, because TargetUnitID reads the stored one. With
  // no event yet it gives 0, so a first event for target 0 raises nothing, and 7 after 7 replaces
  // the event silently.
  const bool changed = e->targetUnitID != TargetUnitID();
  mFocusTarget = e;
  if (changed) OnGuardFocusTarget(*this, Parent().Objects().GetObject(e->targetUnitID), e->expectTarget);
}

}  // namespace QuarnCore::Game3D::Slave
