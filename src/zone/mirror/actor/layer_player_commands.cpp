/*
 * Turns the player's commands into actions and requests and hands them to the zone, which sends
 * them. Stick input and given positions are the exception: they wait in mSendAxis and mSendPos,
 * where giving one clears the other, until the tick plays or forwards them. Commands that stand
 * against walking, such as stopping, picking or guarding, drop that input first, so that the same
 * tick does not steer on after them. Most commands change nothing locally and wait for the
 * simulation's events; jumping and guarding also take effect here at once.
 */
#include <cmath>

#include "zone/data/messages/actions/unit_actions.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"

// The player's commands, as actions for the simulation.
namespace QuarnCore::Game3D::Slave {

void LayerPlayer::SendAction(const Ref<Zone::ObjectAction>& act) {
  Parent().SendAction(act);
}

void LayerPlayer::SendRequest(const Ref<Zone::ActorRequest>& req, ZoneRequest::Handler handler, int32_t timeOutMS) {
  Parent().SendRequest(req, std::move(handler), timeOutMS);
}

void LayerPlayer::DropInput() {
  mSendAxis = nullptr;
  mSendPos = nullptr;
}

// A waiting position is dropped even when the actor guards and the stick is refused. SteerAtRest
// relies on the two never being set together.
void LayerPlayer::SetAxis(Ref<Zone::UnitAxisAction> axis, float angle, float distance, float faceto) {
  mSendPos = nullptr;
  if (IsGuard) return;
  axis->angle = angle;
  axis->distance = distance;
  axis->faceto = faceto;
  mSendAxis = std::move(axis);
}

// A distance of 0 is still input: the actor rests but turns to faceto, unlike a tick with no axis
// at all.
void LayerPlayer::SendUnitAxisAngle(float angle, float distance, float faceto) {
  SetAxis(New<Zone::UnitAxisAction>(ObjectID()), angle, distance, faceto);
}

void LayerPlayer::SendUnit3DAxisAngle(float angle, float distance, float faceto, float zspeed, float xyspeed) {
  const auto axis = New<Zone::UnitAxis3DAction>(ObjectID());
  axis->ZControlSpeed = zspeed;
  axis->XYControlSpeed = xyspeed;
  SetAxis(axis, angle, distance, faceto);
}

bool LayerPlayer::SendUpdatePos(const Vector3& pos, float direction, UnitActionStatus st, Text subst) {
  mSendAxis = nullptr;
  if (!IsClientControlMove()) return false;
  // While the client keeps control, this object is not what gets sent: SteerAtRest tries to place
  // the actor there, and ReportPosition tells where it then stands. It goes out itself if the
  // server has taken over before the tick.
  mSendPos = New<Zone::UnitUpdatePosAction>(ObjectID(), pos, direction, st, std::move(subst));
  return true;
}

void LayerPlayer::SendReady() {
  if (!std::exchange(IsReady, true)) SendAction(New<Zone::UnitReadyAction>(ObjectID()));
}

void LayerPlayer::SendJump(float direction, float moveSpeed, float zspeed, float gravite) {
  if (StateHelper::NotControllable(CurrentState())) return;
  SendAction(New<Zone::UnitJumpAction>(ObjectID(), direction, moveSpeed, zspeed, gravite));
  // This is the same test as in DoJump, so the flight starts in one of the two places and not in
  // both. An unset zspeed is NaN and falls back to the unit's JumpZSpeed, while gravite is passed
  // on as given.
  if (IsClientMode()) StartFly(std::isnan(zspeed) ? Info->JumpZSpeed : zspeed, gravite, kUnset);
}

void LayerPlayer::SendCustomAction(Text custom_substate) {
  SendAction(New<Zone::UnitClientCustomMoveAction>(0, std::move(custom_substate)));
}

// This just asks the simulation to turn the actor. PreFaceTo is what turns it locally.
void LayerPlayer::SendUnitFaceTo(float d) {
  SendAction(New<Zone::UnitFaceToAction>(ObjectID(), d));
}

void LayerPlayer::SendUnitFaceTo(float wx, float wy) {
  SendUnitFaceTo(CMath::GetDegree(X(), Y(), wx, wy));
}

void LayerPlayer::SendUnitStopMove() {
  DropInput();
  SendAction(New<Zone::UnitStopMoveAction>(ObjectID()));
}

void LayerPlayer::SendUnitGuard(bool automatic, Text reason) {
  DropInput();
  // Guarding is set before the simulation answers, so input given from here on is refused at once.
  SetGuard(automatic);
  SendAction(New<Zone::UnitGuardAction>(ObjectID(), automatic, std::move(reason)));
}

void LayerPlayer::SendUnitAttackMoveTo(const Vector3& target, bool attack) {
  SendAction(New<Zone::UnitAttackToAction>(ObjectID(), target.X, target.Y, target.Z, attack));
}

void LayerPlayer::SendUnitFocuseTarget(uint32_t targetID) {
  SendAction(New<Zone::UnitFocuseTargetAction>(ObjectID(), targetID));
}

void LayerPlayer::SendUnitFolloweTarget(uint32_t targetID, bool attack, float minD, float maxD, float tpD,
                                        int32_t slot) {
  // Input that is already waiting needs no dropping when a follow begins: the tick of a guarding
  // actor ignores it and clears it at the end.
  SetGuard(targetID != 0);
  const auto follow = New<Zone::UnitFollowTargetAction>(ObjectID(), targetID);
  follow->autoAttack = attack;
  follow->minDistance = minD;
  follow->maxDistance = maxD;
  follow->tpDistance = tpD;
  follow->slotIndex = slot;
  SendAction(follow);
}

void LayerPlayer::SendUnitUseItem(int32_t index, int32_t count) {
  SendAction(New<Zone::UnitUseItemAction>(ObjectID(), index, count));
}

void LayerPlayer::SendUnitPickObject(uint32_t pickableID) {
  DropInput();
  SendAction(New<Zone::UnitPickObjectAction>(ObjectID(), pickableID));
}

void LayerPlayer::SendUnitStopPick(Text reason) {
  DropInput();
  SendAction(New<Zone::UnitStopPickObjectAction>(ObjectID(), std::move(reason)));
}

void LayerPlayer::SendCancelBuff(int32_t buffID) {
  // A buff that the mirror does not know on this actor is skipped without a message.
  if (GetBuff(buffID)) SendAction(New<Zone::UnitCancelBuffAction>(ObjectID(), buffID));
}

void LayerPlayer::SendSetSubState(Text substate) {
  SendAction(New<Zone::UnitSetSubStateAction>(ObjectID(), std::move(substate)));
}

void LayerPlayer::SendUnitLaunchSkill(const Ref<Zone::UnitLaunchSkillRequest>& launch,
                                      ResponseHandler<Zone::UnitLaunchSkillResponse> callback) {
  const Ref<SkillState> state = GetSkillState(launch->SkillID);
  // The callback is not called in this case, so a caller must not wait for it.
  if (!state) return DropInput();
  // The stick stays held only when the action that plays next lets the actor walk.
  const auto running = PredictedSkill();
  // With a predicted skill running, its own queue is looked at, even if another skill is launched;
  // otherwise the first action of the launched one counts. A running skill at index 1 gives next
  // 2, and with two actions in the queue there is no such action, so the stick is dropped.
  const auto& actions = *(running ? running->SkillData() : state->Data)->ActionQueue;
  const int32_t next = running ? running->CurrentActionIndex() + 1 : 0;
  const bool keeps_moving = next < actions.Count() && actions[next] && actions[next]->IsControlMoveable;
  // A null callback is allowed: SendActorRequest then sends the request without a handler.
  SendActorRequest(launch, std::move(callback), kRequestTimeOutMS);
  if (!keeps_moving) DropInput();
}

void LayerPlayer::SendUnitLaunchSkill(int32_t skillID, uint32_t targetObjectID) {
  SendUnitLaunchSkill(
      New<Zone::UnitLaunchSkillRequest>(ObjectID(), skillID, IsSkillAutoFocusTarget, targetObjectID, std::nullopt),
      nullptr);
}

// The place has no default value, so a call with just the skill's id takes the overload above,
// with target 0 and no place.
void LayerPlayer::SendUnitLaunchSkill(int32_t skillID, std::optional<Vector3> spellTargetPos) {
  SendUnitLaunchSkill(New<Zone::UnitLaunchSkillRequest>(ObjectID(), skillID, IsSkillAutoFocusTarget, 0, spellTargetPos),
                      nullptr);
}

}  // namespace QuarnCore::Game3D::Slave
