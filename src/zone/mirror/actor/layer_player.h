#pragma once

#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/mirror/actor/actor_items.h"
#include "zone/mirror/actor/actor_moves.h"
#include "zone/mirror/actor/agents.h"
#include "zone/mirror/actor/skill_prediction.h"
#include "zone/mirror/unit/layer_unit.h"
#include "zone/mirror/zone_requests.h"

namespace QuarnCore::Game3D::Slave {

// The unit that the local player controls. Who moves it, the zone's ActorSyncMode says: the simulation, to which the
// input is then forwarded, or the client, which then predicts moves and skills and reports where the actor is. While it
// guards, the simulation plays it and it is mirrored like any unit.
class LayerPlayer : public LayerUnit {
 public:
  // The response is none when the request timed out, or was answered with another class.
  template <class Response>
  using ResponseHandler = std::function<void(ZoneRequest& req, const Ref<Response>& response)>;
  static constexpr int32_t kRequestTimeOutMS = 15000;

  LayerPlayer(Ref<Zone::UnitInfo> unit, Ref<Zone::LockActorEvent> info, LayerZone& parent);
  void Init() override;

  const Ref<Zone::LockActorEvent> LoginData;
  bool IsSkillAutoFocusTarget = false;
  bool IsGuard = false;
  bool IsReady = false;

  ActorAgents& Agents() { return agents_; }
  const ActorItems& Items() const { return items_; }
  ActorMoves& Moves() const { return *moves_; }

  const Ref<Zone::PlayerFocuseTargetEvent>& LastFocusTarget() const { return mFocusTarget; }
  uint32_t TargetUnitID() const { return mFocusTarget ? mFocusTarget->targetUnitID : 0; }
  // When the target is another than before; none when the mirror does not have it.
  Event<LayerPlayer&, Ref<LayerZoneObject>, Zone::SkillTemplate::CastTarget> OnGuardFocusTarget;

  bool TouchObj() const override;
  bool IsClientControlMove() const;
  virtual bool IsCanControlMove() const;
  virtual bool IsCanControlFaceTo() const;
  Ref<SkillState> CurrentSkillState() const { return CurrentSkillAction() ? CurrentSkillAction()->State() : nullptr; }

  // ---- Input that counts for the next tick; the last one given does. A guarding actor takes none. ----

  virtual void SendUnitAxisAngle(float angle, float distance, float faceto);
  virtual void SendUnit3DAxisAngle(float angle, float distance, float faceto, float zspeed, float xyspeed);
  // False unless the client moves the actor. It drops the stick's input either way.
  virtual bool SendUpdatePos(const Vector3& pos, float direction, UnitActionStatus st, Text subst);

  // ---- Commands, which leave at once ----

  virtual void SendAction(const Ref<Zone::ObjectAction>& act);
  virtual void SendRequest(const Ref<Zone::ActorRequest>& req, ZoneRequest::Handler handler, int32_t timeOutMS);
  template <class Response>
  void SendActorRequest(const Ref<Zone::ActorRequest>& req, ResponseHandler<Response> handler, int32_t timeOutMS) {
    if (!handler) return SendRequest(req, nullptr, kRequestTimeOutMS);
    SendRequest(
        req, [handler](ZoneRequest& sent) { handler(sent, As<Response>(sent.ResponseMessage)); }, timeOutMS);
  }

  // Only the first call sends. Until then the simulation lets the actor stand.
  virtual void SendReady();
  // Nothing in a state that the player can't steer.
  virtual void SendJump(float direction, float moveSpeed, float zspeed = kUnset, float gravite = kUnset);
  virtual void SendCustomAction(Text custom_substate);
  virtual void SendUnitFaceTo(float d);
  void SendUnitFaceTo(float wx, float wy);
  virtual void SendUnitStopMove();
  virtual void SendUnitGuard(bool automatic, Text reason = {});
  virtual void SendUnitAttackMoveTo(const Vector3& target, bool attack);
  virtual void SendUnitFocuseTarget(uint32_t targetID);
  // The actor guards while it follows; target 0 ends that.
  virtual void SendUnitFolloweTarget(uint32_t targetID, bool attack, float minD, float maxD, float tpD, int32_t slot);
  virtual void SendUnitUseItem(int32_t index, int32_t count);
  virtual void SendUnitPickObject(uint32_t pickableID);
  virtual void SendUnitStopPick(Text reason);
  virtual void SendCancelBuff(int32_t buffID);
  virtual void SendSetSubState(Text substate);

  // Nothing is sent for a skill that the actor does not have.
  virtual void SendUnitLaunchSkill(const Ref<Zone::UnitLaunchSkillRequest>& launch,
                                   ResponseHandler<Zone::UnitLaunchSkillResponse> callback);
  void SendUnitLaunchSkill(int32_t skillID, uint32_t targetObjectID = 0);
  void SendUnitLaunchSkill(int32_t skillID, std::optional<Vector3> spellTargetPos);
  void SendUnitLaunchNormalAttack(std::optional<Vector3> spellTargetPos = {}) {
    SendUnitLaunchSkill(BaseSkillID, spellTargetPos);
  }

  // ---- Prediction ----

  void PreFaceTo(float d) { SetDirection(d, false); }
  void PreFaceTo(float x, float y);
  void PreTurn(float add) { PreFaceTo(mDirection + add); }
  void PreTurnTo(Vector2 target, float turnSpeed, int32_t intervalMS);
  // Ends a running one.
  virtual Ref<PreSkillStartMove> PreSkillMove(const Zone::StartMove& move);
  // The first in the skill's fan, else the nearest, to which the actor would have to turn. Null when none is in reach.
  virtual LayerUnit* PreGetSkillAttackableFirstTarget(const Zone::SkillTemplate& skill, bool& directionChange);

  // ---- What the mirror calls ----

  void OnAdded() override;
  void DoEvent(const Ref<Zone::ObjectEvent>& e) override;
  void SyncPos(const Zone::UnitSyncPos& pos) override;

 protected:
  void Disposing() override;
  void UpdateAI() override;
  void Update() override;
  void UpdatePos(int32_t intervalMS) override;
  void SyncState(const Zone::UnitSyncPos& st) override;
  Ref<ISkillAction> CreateSkillAction(const Ref<SkillState>& ss) override;

  void DoUnitForceSyncPosEvent(const Zone::UnitForceSyncPosEvent& e) override;
  void DoForceSyncStateEvent(const Zone::UnitForceSyncStateEvent& e) override;
  void DoJump(const Zone::UnitJumpEvent& e) override;
  void DoStopPick(const Ref<Zone::UnitStopPickObjectEvent>& pick) override;
  void advanceSkillAction(const Zone::UnitSkillActionChangeEvent&) override {}  // it has followed already
  virtual void DoSyncItem(const Zone::UnitSyncInventoryItemEvent& me) { items_.SyncItem(me); }
  virtual void DoUseItem(const Zone::UnitUseItemEvent& me) { items_.UseItem(me.ItemTemplateID); }

  std::unique_ptr<ActorMoves> moves_ = std::make_unique<ActorMoves>(*this);

 private:
  bool IsClientMode() const;
  Ref<PreSkillByClient> PredictedSkill() const { return As<PreSkillByClient>(CurrentSkillAction()); }
  void SetAxis(Ref<Zone::UnitAxisAction> axis, float angle, float distance, float faceto);
  void DropInput();
  void AnnounceSyncMode();
  // Tells the simulation that the client has taken its word.
  void Acknowledge(const Vector3& pos, float direction, UnitActionStatus state);
  void EndSkillUnlessRemote();
  void DoOwnActionChange(const Zone::UnitSkillActionChangeEvent& e) { LayerUnit::advanceSkillAction(e); }
  void SetGuard(bool guard);
  void DoGuard(const Zone::PlayerGuardEvent& e);
  void DoFocusTarget(const Ref<Zone::PlayerFocuseTargetEvent>& e);

  // The tick of an actor that the client moves. The two halves of steering give the state to report.
  void Control(int32_t intervalMS);
  UnitActionStatus SteerByStick(const Ref<Zone::UnitAxisAction>& axis, int32_t intervalMS);
  UnitActionStatus SteerAtRest(const Ref<Zone::UnitAxisAction>& axis, int32_t intervalMS);
  UnitActionStatus Unsteered();
  UnitActionStatus OrJump(UnitActionStatus grounded);
  void ReportPosition(UnitActionStatus state);

  ActorAgents agents_{*this};
  ActorItems items_{*this};
  Ref<Zone::PlayerFocuseTargetEvent> mFocusTarget;
  Zone::SyncMode mCurrentSyncMode{};
  Ref<Zone::UnitAxisAction> mSendAxis;
  Ref<Zone::UnitUpdatePosAction> mSendPos;
  Ref<Zone::UnitUpdatePosAction> mLastSendPos;
  Ref<PreSkillStartMove> mSkillMove;
};

}  // namespace QuarnCore::Game3D::Slave
