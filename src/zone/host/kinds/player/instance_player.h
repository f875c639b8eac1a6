#pragma once

#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/state/variables.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::GameData::Zone {
struct ChatAction;
struct ComponentFieldChangeAction;
struct UnitCancelBuffAction;
struct UnitFocuseTargetAction;
struct UnitGetStatisticRequest;
struct UnitGetStatisticResponse;
struct UnitGuardAction;
struct UnitLaunchSkillRequest;
struct UnitPickObjectAction;
struct UnitReadyAction;
struct UnitSetSubStateAction;
struct UnitStopPickObjectAction;
struct UnitUseItemAction;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::Game3D::Host {

class Autopilot;
class StateFollowAndAttack;
class StateFollowAndPickItem;
struct ControlStates;

// The unit that a client controls, by actions. Either the zone moves it from the client's joystick, or the client
// reports where it is; in guard mode it fights by itself. An action that does not apply is dropped without a word.
class InstancePlayer : public InstanceUnit, public virtual IZonePlayer {
 public:
  static constexpr KindOf<InstancePlayer> kKind{ObjectKind::Player};
  InstancePlayer(InstanceZone& zone, const Host::AddUnit& add);
  ~InstancePlayer() override;

  // (player, flag, next scene, position there)
  Event<InstancePlayer&, InstanceFlag&, int32_t, Text> OnTransportScene;
  Event<InstancePlayer&, int32_t> OnCrossScene;
  // Of the connection that drives it; its owner sets it.
  Text ClientID;

  const Text& UUID() const override { return PlayerUUID(); }
  // Until its client has reported that, its physics only ends what throws it or lets it fall.
  bool IsReady() const override { return ready_; }
  bool IsGuard() const override { return mIsGuard; }
  void SetGuard(bool guard, bool post);
  Zone::SyncMode ClientSyncMode() const { return mCurrentSyncMode; }
  bool IsSkillControllableByServer() const override { return mIsGuard || !IsMovedByClient(); }
  bool IntersectObj() const override;
  void DoSomething() override;

  // ---- For whoever connects it to a client ----

  // What hands the unit to its client.
  virtual Ref<Zone::LockActorEvent> GenLockActorEvent(const Text& displayName, float inRange, float outRange,
                                                      int32_t updateIntervalMS);
  virtual void OnConnected(const Host::AddUnit&) {}
  virtual void OnReconnected(const Host::AddUnit&);
  virtual void OnDisconnected();
  virtual Ref<Object> GetLastZoneSaveData() { return nullptr; }

  // ---- Its open quests (player_quests.cpp). Lookups and changes give none for a quest that is not open. ----

  virtual void InitQuestData(const ArrayList<Ref<Data::QuestData>>& quests);
  Ref<Data::QuestData> GetQuest(const Text& quest) const override;
  bool IsQuestAccepted(const Text& quest) const override;
  virtual Text GetQuestStatus(const Text& quest, const Text& key) const;
  void DoAcceptQuest(const Text& quest, const Text& args) override;
  void DoCommitQuest(const Text& quest, const Text& args) override;
  void DoDropQuest(const Text& quest, const Text& args) override;
  void DoUpdateQuestStatus(const Text& quest, const Text& key, const Text& value) override;
  // For the zone, when the quest system has confirmed a change.
  Ref<Data::QuestData> doQuestAccepted(const Text& quest);
  Ref<Data::QuestData> doQuestCommitted(const Text& quest) { return CloseQuest(quest, Data::QuestState::Commited); }
  Ref<Data::QuestData> doQuestDropped(const Text& quest) { return CloseQuest(quest, Data::QuestState::Uncharted); }
  Ref<Data::QuestData> doQuestStatusChanged(const Text& quest, const Text& key, const Text& value);

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstancePlayer);

 protected:
  friend class Autopilot;

  // ---- What it does without being steered, for a kind to replace ----

  // In each step, before and after its skill.
  virtual void updateGuard();
  virtual void updateAttackTo();
  // Now and then in guard mode while it has no focus: takes one.
  virtual void doCheckGuard();
  // The nearest around it, or none.
  virtual InstanceUnit* findGuardTarget(CastTarget expectTarget, AttackReason reason) const;
  virtual InstanceItem* findGuardPickItem() const;
  // The state that goes after the new focus; none when it may not have that one.
  virtual StateFollowAndAttack* doFocusAttack(InstanceUnit& target, CastTarget expectTarget);
  virtual StateFollowAndPickItem* doFocusPickItem(InstanceItem& item);
  virtual void cleanFocus();
  // The decision in guard mode: the first of these three that keeps it busy, or else its order to go somewhere.
  virtual void DoGuardSomething();
  virtual bool TryCheckFollowTarget();
  virtual bool TryCheckPickItem();
  virtual bool TryCheckFocusTarget();
  // In guard mode, when there is no way to an item, an enemy or the leader: true keeps it from other business.
  virtual bool onFocusItemNoWay() { return false; }
  virtual bool onFocusTargetNoWay() { return false; }
  virtual bool onFollowTargetNoWay() { return false; }

  // ---- Actions (player_actions.cpp) ----

  void onAction(const Ref<Zone::ObjectAction>& act) override;
  // None for a request that it does not know.
  virtual Ref<Zone::ActorResponse> onRequest(const Ref<Zone::ActorRequest>& request);
  // True when it was launched. One that a running skill holds up waits for its turn, until a later one replaces it.
  virtual bool doLaunchSkill(Ref<Zone::UnitLaunchSkillRequest> request);
  virtual Ref<Zone::UnitGetStatisticResponse> doGetStatisticRequest(const Zone::UnitGetStatisticRequest& request);

  virtual void doReady(const Zone::UnitReadyAction& act);
  virtual void doGuard(const Zone::UnitGuardAction& act);
  virtual void doAttackTo(const Zone::UnitAttackToAction& act);
  virtual void doFollowTarget(const Zone::UnitFollowTargetAction& act);
  virtual void doFocusTarget(const Zone::UnitFocuseTargetAction& act);
  virtual void doChat(const Zone::ChatAction& act);
  virtual void doSetSyncMode(const Zone::UnitSetSyncModeAction& act);

  // Those below need this to hold.
  virtual bool CheckUnitStatusBeforeDoAction() { return !IsDead(); }
  virtual void doUnitUpdatePos(const Zone::UnitUpdatePosAction& report);
  virtual void doAxis(const Zone::UnitAxisAction& axis);
  virtual void doCustomMove(const Zone::UnitClientCustomMoveAction& act);
  virtual void doFaceTo(const Zone::UnitFaceToAction& act);
  virtual void doJump(const Zone::UnitJumpAction& act);
  virtual void doStopMove(const Zone::UnitStopMoveAction& act);
  virtual void doUseItem(const Zone::UnitUseItemAction& act);
  virtual void doPickObject(const Zone::UnitPickObjectAction& act);
  virtual void doStopPickObject(const Zone::UnitStopPickObjectAction& act);
  virtual void doCancelBuff(const Zone::UnitCancelBuffAction& act);
  virtual void doUnitSetSubStateAction(const Zone::UnitSetSubStateAction& act);

  virtual void updateCurrentSkill();
  void onAdded() override;
  void onUpdateAI() override;
  void updatePhysical() override;
  void OnResetAI() override;
  void onStateChanged(State* old, State& now) override;
  void Disposing() override;

 private:
  bool IsMovedByClient() const { return mCurrentSyncMode == Zone::SyncMode::MoveByClient_PreSkillByClient; }
  bool AcceptsReport(const Zone::UnitUpdatePosAction& report) const;
  void LetGoOfStick();
  void ForgetStick();
  void EndSteering();
  // The state in which the client moves it, by the sync mode.
  Ref<State> SteeredState() const;
  void SyncComponent(const Zone::ComponentFieldChangeAction& act);
  // Calls the first of the handlers that takes an action of that kind.
  template <class... Actions>
  bool Dispatch(const Zone::ObjectAction& act, void (InstancePlayer::*... handlers)(const Actions&));
  Ref<Data::QuestData> CloseQuest(const Text& quest, Data::QuestState state);

  bool ready_ = false;
  bool told_ready_ = false;  // its scene, which hears of it once
  bool mIsGuard = false;
  Zone::SyncMode mCurrentSyncMode = Zone::SyncMode::ForceByServer;
  Ref<Zone::UnitLaunchSkillRequest> mWaitingSkill;
  HashMap<Text, Ref<Data::QuestData>> mQuests;
  const std::unique_ptr<ControlStates> controls_;
  const std::unique_ptr<Autopilot> autopilot_;
};

}  // namespace QuarnCore::Game3D::Host
