/*
 * Turns the actions of a client into state changes, orders and answers. onAction answers requests
 * itself, shows other sound actions to the control states, and then gives them to the first
 * handler that takes their type. The control states have to come first, because handlers such as
 * doJump only switch to a state and rely on it having seen the action. Handlers that move the unit
 * look at the sync mode and at a running skill, which may take the input for itself. Ending a
 * movement runs through EndSteering, whether the client stops or is gone.
 */
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/chat.h"
#include "zone/data/templates/buff_template.h"
#include "zone/host/kinds/client_input.h"
#include "zone/host/kinds/player/autopilot.h"
#include "zone/host/kinds/player/control_states.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/states/state_pick_object.h"
#include "zone/host/unit/unit_statistic.h"
#include "zone/host/zone/instance_zone.h"

// What a player does with the actions of its client.
namespace QuarnCore::Game3D::Host {

namespace {
// Stands for a client that is gone. What it sent last may still be waiting, so this goes behind it.
struct LettingGo : Zone::UnitStopMoveAction {
  using UnitStopMoveAction::UnitStopMoveAction;
};
}  // namespace

// Pairs the action types with the handlers and stops at the first cast that succeeds. A derived
// action goes to the handler of its base: a UnitAxis3DAction reaches doAxis. True means that a
// handler took it, even if that one then did nothing.
template <class... Actions>
bool InstancePlayer::Dispatch(const Zone::ObjectAction& act, void (InstancePlayer::*... handlers)(const Actions&)) {
  const auto offer = [this](const auto* action, auto handler) {
    if (action) (this->*handler)(*action);
    return action != nullptr;
  };
  return (offer(dynamic_cast<const Actions*>(&act), handlers) || ...);
}

void InstancePlayer::onAction(const Ref<Zone::ObjectAction>& act) {
  using Self = InstancePlayer;
  if (!Enable()) return;
  // Requests leave before the soundness check and the control states; onRequest checks a launch
  // itself. An empty response is not posted.
  if (const auto request = As<Zone::ActorRequest>(act)) {
    if (auto response = onRequest(request)) Parent().PostActorResponse(*this, *request, std::move(response));
    return;
  }
  // Has to come before Dispatch, where doStopMove would take it as a plain stop and also end a
  // custom move, which is meant to wait for the client.
  if (dynamic_cast<const LettingGo*>(act.get())) {
    ForgetStick();
    return EndSteering();
  }
  if (!IsSound(*act)) return;
  // The terrain handles the position inside the action, before the control states and
  // doUnitUpdatePos read it, so that they work with the same one.
  if (auto* const report = dynamic_cast<Zone::UnitUpdatePosAction*>(act.get())) {
    const VoxelLayer* layer = nullptr;
    Parent().Terrain().TryUpdatePos(report->pos, layer);
  }
  for (IStateControllable* state : controls_->All()) state->OnControlAction(*act);
  // For a dead player the first list is skipped. A jump then finds no handler in the second list
  // and is dropped, while a chat still gets through.
  if (CheckUnitStatusBeforeDoAction() &&
      Dispatch(*act, &Self::doUnitUpdatePos, &Self::doAxis, &Self::doCustomMove, &Self::doFaceTo, &Self::doJump,
               &Self::doStopMove, &Self::doUseItem, &Self::doPickObject, &Self::doStopPickObject, &Self::doCancelBuff,
               &Self::doUnitSetSubStateAction)) {
    return;
  }
  Dispatch(*act, &Self::doReady, &Self::doGuard, &Self::doAttackTo, &Self::doFollowTarget, &Self::doFocusTarget,
           &Self::doChat, &Self::doSetSyncMode, &Self::SyncComponent);
}

// ---- Requests ----

Ref<Zone::ActorResponse> InstancePlayer::onRequest(const Ref<Zone::ActorRequest>& request) {
  if (const auto launch = As<Zone::UnitLaunchSkillRequest>(request)) {
    return New<Zone::UnitLaunchSkillResponse>(ID(), IsSound(*launch) && doLaunchSkill(launch));
  }
  if (const auto query = As<Zone::UnitGetStatisticRequest>(request)) return doGetStatisticRequest(*query);
  return nullptr;
}

// Takes the request by value, because callers pass mWaitingSkill itself and the first line clears
// it.
bool InstancePlayer::doLaunchSkill(Ref<Zone::UnitLaunchSkillRequest> request) {
  // If it is refused again and no skill runs, it is gone for good instead of being tried without
  // end.
  if (mWaitingSkill == request) mWaitingSkill = nullptr;
  if (Caster().launchSkill(request->SkillID, LaunchParamOf(*request))) {
    // A launch also drops a different request that was still waiting.
    mWaitingSkill = nullptr;
    return true;
  }
  if (const StateSkill* const running = States().CurrentAs<StateSkill>()) {
    // A request that has switched its skill off must not wait, or it would switch it on again.
    const SkillTemplate& skill = running->SkillData();
    // Say skill 7 runs and can be cancelled by hand. A request for 7 that leaves it done clears
    // the waiting place, whereas a refused request for 8 waits.
    const bool isSwitchedOff = running->IsDone() && skill.IsManuallyCancelable && skill.ID == request->SkillID;
    mWaitingSkill = isSwitchedOff ? nullptr : std::move(request);
  }
  return false;
}

Ref<Zone::UnitGetStatisticResponse> InstancePlayer::doGetStatisticRequest(
    const Zone::UnitGetStatisticRequest& request) {
  auto response = New<Zone::UnitGetStatisticResponse>(ID());
  if (!request.RequestObjectsID) return response;
  for (const uint32_t id : *request.RequestObjectsID) {
    // An ID without a unit is left out, so the answer can hold fewer entries than were asked for.
    if (const InstanceUnit* unit = Parent().Objects().GetUnit(id)) {
      response->Statistics->Put(id, unit->BattleStatistic().ToUnitStatisticData());
    }
  }
  return response;
}

// ---- Moves ----

bool InstancePlayer::AcceptsReport(const Zone::UnitUpdatePosAction& report) const {
  if (States().CurrentIs(StateKind::Forced)) return false;
  const State* const next = States().NextState();
  // While it picks something up, or is about to, only a report of real movement counts; a client
  // that stands still does not disturb the pick.
  if (States().CurrentIs(StateKind::Pick) || (next && next->Is(StateKind::Pick))) {
    return report.st == UnitActionStatus::Move;
  }
  return !States().CurrentIs(StateKind::NoneControllable) && Data::StateHelper::IsControllable(CurrentActionStatus());
}

void InstancePlayer::doUnitUpdatePos(const Zone::UnitUpdatePosAction& report) {
  if (!IsMovedByClient()) return;
  // A running skill gets the report before AcceptsReport is asked, and decides itself what to do
  // with it.
  if (StateSkill* const skill = States().CurrentAs<StateSkill>()) return skill->doUpdatePosByClient(report);
  if (!AcceptsReport(report)) return;
  PlaceAsReported(*this, report);
  changeState(controls_->UpdateMove);
}

void InstancePlayer::doAxis(const Zone::UnitAxisAction& axis) {
  if (StateSkill* const skill = States().CurrentAs<StateSkill>()) {
    // A distance of 0 goes to the skill as input. A distance of 1 does too, unless movement may
    // cancel the skill, which then has to give way to the steered state. This holds in both ways
    // of moving.
    if (axis.distance <= 0 || !skill->IsCancelableByMove()) return skill->controlMoveTo(&axis);
    cleanFocus();
    return skill->block(SteeredState());
  }
  if (IsMovedByClient()) return;
  cleanFocus();
  // The jump has already had this input through OnControlAction; changing to Move here would put
  // an end to it.
  if (States().CurrentState() == controls_->Jump.get()) return;

  // Height counts only in flight without gravity. With distance 0 and ZControlSpeed 2, a flying
  // unit moves, while one on the ground just turns and decides anew.
  const auto* flight =
      Movement().IsZeroGravityFlyStarted() ? dynamic_cast<const Zone::UnitAxis3DAction*>(&axis) : nullptr;
  if (axis.distance != 0 || (flight && flight->ZControlSpeed != 0)) {
    changeState(controls_->Move);
  } else {
    FaceTo(axis.faceto);
    DoSomething();
  }
}

void InstancePlayer::doCustomMove(const Zone::UnitClientCustomMoveAction&) {
  changeState(controls_->Custom);
}

void InstancePlayer::doFaceTo(const Zone::UnitFaceToAction& act) {
  if (Data::StateHelper::IsControllable(CurrentActionStatus())) FaceTo(act.Direction);
}

void InstancePlayer::doJump(const Zone::UnitJumpAction&) {
  changeState(controls_->Jump);
}

void InstancePlayer::doStopMove(const Zone::UnitStopMoveAction&) {
  if (States().NextState() == controls_->Custom.get()) StartIdle(true);  // it has yet to begin
  // Has to precede EndSteering, which recognises an ended custom move by its no longer being
  // started.
  controls_->Custom->stop();
  EndSteering();
}

void InstancePlayer::LetGoOfStick() {
  // If an axis action with distance 1 is still queued, it is seen first and then forgotten. Done
  // at once, this would come too early, and that axis would set the unit moving with nobody left
  // to stop it.
  Parent().EnqueueAction(New<LettingGo>(ID()));
}

void InstancePlayer::ForgetStick() {
  // A jump only loses its sideways speed and a custom move ignores this, so callers that want the
  // movement to end must see to that themselves.
  for (IStateControllable* state : controls_->All()) state->LetGo();
}

// Whoever does anything else goes on with it.
void InstancePlayer::EndSteering() {
  const State* const current = States().CurrentState();
  if (StateSkill* const skill = States().CurrentAs<StateSkill>()) {
    skill->controlMoveTo(nullptr);
    return SendForceSync();
  }
  // A custom move still running is left alone here, which lets it outlast a lost client.
  const bool hasStoppedCustom = current == controls_->Custom.get() && !current->IsStarted();
  if (!hasStoppedCustom && current != controls_->Move.get() && current != controls_->UpdateMove.get()) return;
  SetActionStatus(UnitActionStatus::Idle);
  DoSomething();
  // Sent after the decision, so that the client hears of the new state and not of the one just
  // left.
  SendForceSyncState();
}

void InstancePlayer::doUnitSetSubStateAction(const Zone::UnitSetSubStateAction& act) {
  SetActionSubState(act.UnitSubState, true);
}

// What the client wanted in one mode ends with it: nothing would tell the other of its end.
void InstancePlayer::doSetSyncMode(const Zone::UnitSetSyncModeAction& act) {
  // Must be read before the mode changes, since SteeredState depends on it.
  const Ref<State> steered = SteeredState();
  mCurrentSyncMode = act.Mode;
  // Two modes in which the zone moves the unit share the Move state, so a change between them
  // keeps the stick.
  if (SteeredState() == steered) return;
  ForgetStick();
  const State* const next = States().NextState();
  // A state about to begin counts more than the current one: if a skill is next, the old steering
  // ends anyway and needs no idling.
  if ((next ? next : States().CurrentState()) == steered.get()) StartIdle();
}

// ---- Items and buffs ----

void InstancePlayer::doUseItem(const Zone::UnitUseItemAction& act) {
  Inventory().UseInventoryItem(act.Index, act.Count);
}

void InstancePlayer::doPickObject(const Zone::UnitPickObjectAction& act) {
  // The target is set even if nothing with that ID is found below.
  SetCurrentTargetID(act.PickableObjectID);
  if (auto* const item = Parent().Objects().GetObject<InstanceItem>(act.PickableObjectID)) {
    item->PickItem(*this);
  } else if (InstanceUnit* const unit = Parent().Objects().GetUnit(act.PickableObjectID)) {
    PickUnit(*unit);
  }
}

void InstancePlayer::doStopPickObject(const Zone::UnitStopPickObjectAction& act) {
  if (auto* const pick = States().CurrentAs<StatePickObject>()) {
    pick->Stop(act.reason);
    DoSomething();
  }
}

void InstancePlayer::doCancelBuff(const Zone::UnitCancelBuffAction& act) {
  const BuffState* const buff = Buffs().GetBuffByID(act.BuffID);
  // The template decides whether the player may end the buff; others stay, and an unknown ID does
  // nothing.
  if (buff && buff->Data()->IsCancelBySelf) Buffs().RemoveBuff(act.BuffID, BuffState::EndResult_ByClientRemoved);
}

// ---- Guard mode ----

void InstancePlayer::doGuard(const Zone::UnitGuardAction& act) {
  // A repeated action must not throw away orders and focus.
  if (act.guard() == mIsGuard) return;
  SetGuard(act.guard(), false);
  if (mIsGuard) {
    autopilot_->LookAtOnce();
  } else {
    autopilot_->ForgetOrders();
    cleanFocus();
  }
  ResetAI();
}

void InstancePlayer::doAttackTo(const Zone::UnitAttackToAction& act) {
  autopilot_->AttackTo({act.targetX, act.targetY, act.targetZ}, act.attack);
}

void InstancePlayer::doFollowTarget(const Zone::UnitFollowTargetAction& act) {
  autopilot_->ForgetOrders();
  cleanFocus();
  InstanceUnit* const leader = Parent().Objects().GetUnit(act.targetUnitID);
  const bool follows = leader && leader != this;
  if (follows) autopilot_->Follow(*leader, act);
  // An unknown leader, or the player itself, ends guard mode, so this action also stops the
  // following. The event is posted because the client did not ask for the mode as such.
  SetGuard(follows, true);
  ResetAI();
}

void InstancePlayer::doFocusTarget(const Zone::UnitFocuseTargetAction& act) {
  SetCurrentTargetID(act.targetUnitID);
  if (mIsGuard) autopilot_->Focus(Parent().Objects().GetObject(act.targetUnitID));
}

// ---- The rest ----

void InstancePlayer::doReady(const Zone::UnitReadyAction& act) {
  // Carries the ID and not a pointer, as the player may have left the zone before the task runs.
  Parent().queueTask([id = ID(), info = act.info](InstanceZone& zone) {
    auto* const player = zone.Objects().GetObject<InstancePlayer>(id);
    if (!player || player->ready_) return;
    player->ready_ = true;
    if (player->HasComponents()) player->Components().ForceSyncAllComponentFields();
    // After a reconnect, ready_ is false again and the fields are sent anew, but told_ready_ is
    // still true and the scene is not called a second time.
    if (!std::exchange(player->told_ready_, true)) zone.Reports().cb_playerReady(*player, info);
  });
}

void InstancePlayer::doChat(const Zone::ChatAction& act) {
  using enum Zone::ChatMessageType;
  auto chat = New<Zone::ChatEvent>(act.To);
  // The sender comes from the unit and not from the action.
  chat->FromPlayerUUID = UUID();
  chat->Message = act.Message;
  if (act.To == PlayerToForce) {
    chat->Force = Force();
  } else if (act.To == PlayerToPlayer) {
    const InstancePlayer* const addressee = Parent().Objects().GetPlayerByUUID(act.TargetPlayerUUID);
    // A private message to someone who is not in this zone is dropped without an answer.
    if (!addressee) return;
    chat->ToPlayerUUID = addressee->UUID();
  } else if (act.To != PlayerToAll) {
    return;
  }
  Parent().PostEvent(std::move(chat));
}

void InstancePlayer::SyncComponent(const Zone::ComponentFieldChangeAction& act) {
  if (act.Fields) Components().SyncComponentFields(act.ComponentTag, *act.Fields, false, false);
}

}  // namespace QuarnCore::Game3D::Host
