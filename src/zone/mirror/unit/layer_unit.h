/*
 * Shows one unit to the game while the simulation decides what happens to it. Position, direction
 * and main state each have two sides, the one last told and the one shown, and the ticks bring the
 * second to the first. Init() follows construction, OnAdded() supplies what the unit already
 * carries, and from then on events and ticks drive it. The virtual Do methods are where a derived
 * unit adds to or replaces the answer to an event, and listeners hear of changes through the
 * LayerUnitEvents base.
 */
#pragma once

#include <array>
#include <optional>

#include "zone/data/messages/events/buff_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/events/unit_field_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/data/state/unit_time_line.h"
#include "zone/data/templates/unit_info.h"
#include "zone/mirror/objects/layer_entity.h"
#include "zone/mirror/space/layer_terrain.h"
#include "zone/mirror/unit/flight.h"
#include "zone/mirror/unit/unit_events.h"

namespace QuarnCore::Game3D::Slave {

// The copy of a fighting unit: its numbers, its shown state and position, its skills and buffs.
class LayerUnit : public LayerZoneEntity, public LayerUnitEvents {
 public:
  // Leaves mLocalPos empty. Until Init() has run, Position() falls back to mPos, but LocalPos(),
  // IsInAir(), Gravity() and ForceSyncPos() must not be called, as they use mLocalPos unchecked.
  LayerUnit(Ref<Zone::UnitInfo> info, Ref<Zone::SyncUnitInfo> syn, LayerZone& parent);
  // Follows the construction at once. It needs the zone's terrain.
  virtual void Init();

  // These two have to stay declared above the other fields: members are initialised in the order
  // of declaration, and TurnSpeedSEC, mMoveSpeedSEC, mTouchObj and others are read out of them.
  const Ref<Zone::UnitInfo> Info;
  const Ref<Zone::SyncUnitInfo> SyncInfo;  // later events change its Level and VisibleInfo

  // ---- Who it is ----

  int32_t TemplateID() const override { return Info->ID; }
  const Text& TemplateName() const { return Info->Name; }
  Text Name() const override { return SyncInfo->Name; }
  // Made once in the constructor, so a later change to SyncInfo doesn't show in it.
  Text DisplayName() const override { return mDisplayName; }
  const Text& Alias() const { return SyncInfo->Alias; }
  const Text& PlayerUUID() const { return SyncInfo->PlayerUUID; }
  uint8_t Force() const { return SyncInfo->Force; }
  int32_t Level() const { return SyncInfo->Level; }

  // ---- Its numbers ----

  int32_t HP() const { return mHP; }
  int32_t MP() const { return mMP; }
  int32_t SP() const { return mSP; }
  int32_t MaxHP() const { return mMaxHP; }
  int32_t MaxMP() const { return mMaxMP; }
  int32_t MaxSP() const { return mMaxSP; }
  int32_t Money() const { return mMoney; }
  float MoveSpeedSEC() const { return mMoveSpeedSEC; }
  float FastCastRate() const { return mFastCastRate; }
  uint32_t CurrentTarget = 0;
  // Spare values for a game's own use.
  int32_t Dummy_0 = 0, Dummy_1 = 0, Dummy_2 = 0, Dummy_3 = 0, Dummy_4 = 0, Dummy_5 = 0, Dummy_6 = 0, Dummy_7 = 0;
  Any GetEnvironmentVar(const std::string& key) const { return mEnvironmentVarMap.Get(key); }
  auto ListEnvironmentVars() const { return mEnvironmentVarMap.Keys(); }

  // ---- Its body ----

  float BodyBlockSize() const override { return mBodySize; }
  float BodyHitSize() const { return mBodyHitSize; }
  float BodyHeight() const override { return Info->BodyHeight; }
  // Until a buff comes or goes.
  void SetBodySize(float size) { mBodySize = size; }
  void SetBodyHitSize(float size) { mBodyHitSize = size; }
  // Stands at the shown position, not the simulation's, and is as wide as the hit size, which may
  // differ from the size used for blocking.
  Geometry::VoxelCylinder VoxelHitBody() const { return {Position(), mBodyHitSize, BodyHeight()}; }
  const IZoneShape* ZoneShape() const override { return mZoneShape.get(); }
  // Asks for both the state and the HP, since the shown state can trail behind the numbers;
  // whichever tells of death first ends the touching. mHP starts at 0, so a unit touches nothing
  // before its numbers have come.
  bool TouchObj() const override { return mTouchObj && mCurrentMainState != UnitActionStatus::Dead && mHP > 0; }
  bool TouchMap() const override { return SyncInfo->IsTouchMap(); }
  bool IsStaticBlock() const override { return TouchObj() && SyncInfo->StaticBlockable() && IsActive() && IsEnable(); }

  // ---- Where it is shown ----

  ILayerUnitPosition& LocalPos() const { return *mLocalPos; }
  Vector3 Position() const override { return mLocalPos ? mLocalPos->Position() : mPos; }
  virtual bool IsInAir() const { return mLocalPos->IsInAir(); }
  float Gravity() const { return mLocalPos->Gravity(); }
  void SetGravity(float gravity) { mLocalPos->SetGravity(gravity); }
  float LayerUpward = 0;  // the floor that the simulation has it on
  bool IsNeedFixPos(const ILayerUnitPosition& local_pos, const Vector3& remote_pos) const;
  // Sets mPos and the shown position together, which leaves no gap for UpdatePos() to close.
  void ForceSyncPos(const Vector3& pos) override;

  // It turns toward a new direction at its own speed; a building faces there at once.
  float TurnSpeedSEC;
  // The direction it is turning toward. SetDirection() writes it too, so it need not be what the
  // simulation last sent.
  float ServerDirection() const { return mDirectionChange; }
  // An exact comparison: turning goes on until a step lands on the very value.
  bool IsTurning() const { return mDirectionChange != mDirection; }
  void SetDirection(float direction) override {
    SetDirection(direction, Info->UType != Zone::UnitInfo::UnitType::TYPE_BUILDING);
  }
  // With `smooth` only the goal is set and the ticks do the turning; without it the shown
  // direction jumps there as well.
  void SetDirection(float direction, bool smooth);

  // Replaces a running fall; none, and no change, without a speed. The zone's gravity stands for one not above 0.
  Ref<FallingDown> StartFly(float z_speed, float gravity, float z_limit);
  // Not the same as IsInAir(): after EndFall() this is false at once, though the body may still be
  // above the floor.
  bool IsFallingDown() const { return mHitFlyState && !mHitFlyState->IsEnd; }
  // Only marks the fall as over; the next Update() lets go of it. Does nothing when there is none.
  void EndFall();
  // May be none, which IsZeroGravityFly() counts as not flying.
  Ref<ZeroGravityFlyComponent> ZeroGravityFly();
  bool IsZeroGravityFly();

  // ---- What it is doing ----

  virtual bool IsActive() const { return mHP > 0; }
  // The shown state. A unit that has stopped in the simulation can still be moving here.
  UnitActionStatus CurrentState() const { return mCurrentMainState; }
  const Text& CurrentSubState() const { return mCurrentSubState; }
  // What the simulation last said, which the shown state may follow later.
  UnitActionStatus RemoteStatus() const { return mRemoteState.UnitMainState(); }
  // These are announced at the end of the unit's update; only the last one at once.
  void ForceSyncCurrentState(UnitActionStatus state, const Text& sub);
  // Takes only the parts that `pos` is flagged to carry; the others keep their value.
  void SyncCurrentState(const Zone::UnitSyncPos& pos);
  void SyncCurrentSubState(const Zone::UnitSyncPos& pos);
  void PreSetCurrentMainState(UnitActionStatus state, const Ref<Zone::ObjectEvent>& msg);

  using TimeLine = GameData::Data::UnitTimeLine;
  bool IsTimeLineEnable(int32_t index) const;
  // Adds to the end of `list` without clearing it first.
  void GetMultiTimeLineStatus(ArrayList<bool>& list) const { list.AddRange(mTimeLines); }
  virtual bool IsNoneBlock() const { return IsTimeLineEnable(TimeLine::NoneBlock); }
  virtual bool IsStun() const { return IsTimeLineEnable(TimeLine::Stun); }
  // The line says the opposite, so a unit without any time lines yet is visible.
  virtual bool IsVisible() const { return !IsTimeLineEnable(TimeLine::Invisible); }
  virtual bool IsInvincible() const { return IsTimeLineEnable(TimeLine::Invincible); }
  virtual bool IsSilent() const { return IsTimeLineEnable(TimeLine::Silent); }
  // How much of the wait for its rebirth has passed; 0 when it does not wait.
  float GetDeadTimeCD() const { return mDeadTime ? mDeadTime->Percent() : 0; }
  const Ref<PickTimer>& PickEvent() const { return mPickEvent; }

  // Whether its skills, buffs and items stand still. Death also comes to who is paused.
  bool IsHeld() const { return IsPaused() && mHP > 0; }

  // ---- Skills ----

  int32_t BaseSkillID = 0;
  const SkillMap& Skills() const { return mSkillStatus; }
  Ref<SkillState> GetSkillState(int32_t templateID) const { return mSkillStatus.Get(templateID); }
  // The list is a copy, so skills may come and go while a caller walks through it; the SkillState
  // objects in it are the unit's own.
  ArrayList<Ref<SkillState>> GetSkillStatus() const { return mSkillStatus.Skills(); }
  float GetSkillAttackRange(const Zone::SkillTemplate& skill) const;
  const Ref<ISkillAction>& CurrentSkillAction() const { return mCurrentSkillAction; }
  Ref<Zone::UnitActionData> CurrentSkillActionData() const;

  bool IsChanttingSkill() const { return mChantingSkill.has_value(); }
  // This and the next two answer 0 or none when nothing is being chanted, so they can be called
  // without asking IsChanttingSkill() first.
  int32_t ChantingSkillPassMS() const { return mChantingSkill ? mChantingSkill->PassTimeMS() : 0; }
  int32_t ChantingSkillTotalMS() const { return mChantingSkill ? mChantingSkill->TotalTimeMS() : 0; }
  Ref<Zone::SkillTemplate> ChantingSkillData() const { return mChantingSkill ? mChantingSkill->Tag : nullptr; }
  Ref<SkillState> ChantingSkill() const;

  // To those of its template.
  virtual void ResetSkills();
  void InitSkills(const Ref<Zone::SkillTemplate>& baseSkill, const ArrayList<Ref<Zone::SkillTemplate>>& skills);
  void AddSkill(const Ref<Zone::SkillTemplate>& skill, bool isDefault);
  void RemoveSkill(int32_t skillTemplateID);
  void SyncSkillStatus(const Ref<Array<Zone::ClientStruct::UnitSkillStatus>>& skills);
  virtual void invokeSkillActionStart(const Ref<ISkillAction>& act) { OnSkillActionStart(*this, act); }

  // ---- Buffs and auras. Those of unknown templates are ignored. ----

  Ref<BuffState> GetBuff(int32_t tempID, uint32_t senderID = 0) const { return mBuffStatus.Get(tempID, senderID); }
  ArrayList<Ref<BuffState>> GetBuffStatus() const { return mBuffStatus.States(); }
  // Kept by template ID alone: unlike the buffs, there is at most one of each template, whoever
  // sent it.
  Ref<AuraState> GetAura(int32_t tempID) const { return mAuraStatus.Get(tempID); }
  ArrayList<Ref<AuraState>> GetAuraStatus() const { return ArrayList<Ref<AuraState>>(mAuraStatus.Values()); }
  // Adds the buff, or refreshes the one that is there.
  void TryAddBuff(const Zone::ClientStruct::UnitBuffStatus& buff);
  void TryRemoveBuff(int32_t buffTempalteID, uint32_t senderID);
  void SyncBuffStatus(const Ref<Array<Zone::ClientStruct::UnitBuffStatus>>& buffs);
  void SyncAuraStatus(const Ref<Array<Zone::ClientStruct::UnitAuraStatus>>& auras);

  // ---- What the mirror calls ----

  void OnAdded() override;
  void DoEvent(const Ref<Zone::ObjectEvent>& e) override;
  void SyncPos(const Zone::UnitSyncPos& pos) override;

 protected:
  void Disposing() override;
  void UpdateAI() override;
  void Update() override;
  // Does the turning as well as the moving. TurnStep() is private, so an override that doesn't
  // call this one loses the turning of each tick.
  virtual void UpdatePos(int32_t intervalMS);
  // An override has to go on feeding mRemoteState, which RemoteStatus() and UpdatePos() read.
  virtual void SyncState(const Zone::UnitSyncPos& pos);

  // Also called by Init() with the fields of SyncInfo, before ResetSkills() and OnAdded(), so an
  // override can't count on skills, buffs or auras being there.
  virtual void DoSync(const Zone::UnitFieldChangedEvent& syn);
  virtual void DoUnitForceSyncPosEvent(const Zone::UnitForceSyncPosEvent& e);
  virtual void DoForceSyncStateEvent(const Zone::UnitForceSyncStateEvent& e);
  // Turns at once, even for a unit that would otherwise turn at its own speed.
  void DoForceSyncFaceEvent(const Zone::ObjectForceSyncFaceEvent& e) override { SetDirection(e.Direction, false); }
  virtual void DoJump(const Zone::UnitJumpEvent& e) { StartFly(e.ZSpeed, e.ZGravity, e.ZLimit); }
  virtual void DoHit(const Zone::UnitHitEvent&) {}
  virtual void DoDamage(const Ref<Zone::UnitDamageEvent>& e);
  virtual void DoDead(const Zone::UnitDeadEvent& me);
  // Ends only the wait, after which GetDeadTimeCD() is 0. HP and state are not touched here.
  virtual void DoRebirth(const Zone::UnitRebirthEvent&) { mDeadTime.reset(); }
  virtual void DoLevelUp() { PlayEffect(Info->LevelUpEffect); }
  virtual void DoStartPick(const Ref<Zone::UnitStartPickObjectEvent>& pick);
  virtual void DoStopPick(const Ref<Zone::UnitStopPickObjectEvent>& pick);
  virtual void DoUnitVisibleChangedEvent(const Zone::UnitVisibleChangedEvent& evt);
  virtual void DoSyncUnitVarEvent(const Zone::PlayerSyncEnvironmentVarEvent& e);
  virtual void DoPlayerScriptCommandEvent(const Zone::PlayerScriptCommandEvent& e) {
    OnScriptCommand(*this, e.message);
  }
  void DoUnitSyncMultiTimeLine(const Zone::UnitSyncMultiTimeLine& e);
  void DoComponentFieldChange(const Zone::ComponentFieldChangeEvent& e);

  virtual void DoSkillChanged(const Zone::PlayerSkillChangedEvent& e);
  virtual void DoSkillAdded(const Zone::PlayerSkillAddedEvent& e) { AddSkill(e.Skill, e.IsDefault); }
  virtual void DoSkillRemoved(const Zone::PlayerSkillRemovedEvent& e) { RemoveSkill(e.SkillID); }
  virtual void DoPlayerSkillActiveChangedEvent(const Zone::PlayerSkillActiveChangedEvent& e);
  virtual void DoSkillCDChanged(const Zone::PlayerCDEvent& evt);
  virtual void DoPlayerSkillTimeChangedEvent(const Zone::PlayerSkillTimeChangedEvent& e);
  virtual void DoUnitChantSkillEvent(const Ref<Zone::UnitChantSkillEvent>& e);
  virtual void DoLaunchSkill(const Ref<Zone::UnitLaunchSkillEvent>& me);
  virtual void DoChangeAction(const Zone::UnitSkillActionChangeEvent& e);
  virtual void DoPlayerSkillStopEvent(const Zone::PlayerSkillStopEvent& e);
  virtual void doLaunchSkillAction(const Ref<SkillState>& ss, const Ref<Zone::UnitLaunchSkillEvent>& me);
  virtual Ref<ISkillAction> CreateSkillAction(const Ref<SkillState>& ss) { return New<UnitSkillAction>(*this, ss); }
  virtual void invokeLaunchSkill(const Ref<SkillState>& ss, const Ref<Zone::UnitLaunchSkillEvent>& me) {
    OnLaunchSkill(*this, ss, me);
  }
  // Steps the running action, and drops it once it is done.
  void updateSkillAction(int32_t intervalMS);
  void clearSkillAction();
  // Part of DoChangeAction: the running action follows the simulation.
  virtual void advanceSkillAction(const Zone::UnitSkillActionChangeEvent& e);

  virtual void DoLaunchBuff(const Zone::UnitLaunchBuffEvent& me);
  virtual void DoSyncBuff(const Zone::UnitSyncBuffEvent& e) { TryAddBuff(e.sync); }
  virtual void DoStopBuff(const Zone::UnitStopBuffEvent& e) { TryRemoveBuff(e.buffTemplateID, e.senderID); }
  virtual void DoLaunchAura(const Zone::UnitLaunchAuraEvent& me);
  virtual void DoStopAura(const Zone::UnitStopAuraEvent& e) { mAuraStatus.Remove(e.auraTemplateID); }

  // What the simulation last said, fed by SyncState() and ForceState(). It is kept apart from
  // mCurrentMainState so that the shown state can lag and be set from it later.
  Zone::UnitSyncPos mRemoteState;
  HashMap<Text, Any> mEnvironmentVarMap;

 private:
  void ForceState(uint8_t state, const Text& sub);
  // Marks the change for UpdateState(); a main state written directly to its field would not be
  // announced.
  void SetMainState(UnitActionStatus state);
  void UpdateState(const Ref<Zone::ObjectEvent>& msg);
  void TurnStep(int32_t intervalMS);
  void UpdateSkills(int32_t intervalMS);
  void UpdateBuffs(int32_t intervalMS);
  void RaiseSkillChanged();
  // As the simulation does.
  void FitBody();
  void PutAura(const Zone::ClientStruct::UnitAuraStatus& aura);

  const Text mDisplayName;
  const bool IsAttackRangeIncludeBodySize;
  int32_t mHP = 0, mMP = 0, mSP = 0, mMaxHP = 0, mMaxMP = 0, mMaxSP = 0, mMoney = 0;
  float mMoveSpeedSEC;
  float mFastCastRate = 0;
  float mBodySize;
  float mBodyHitSize;
  bool mTouchObj;
  Ref<IZoneShape> mZoneShape;

  std::unique_ptr<ILayerUnitPosition> mLocalPos;
  // The goal of the turn, an absolute direction and not a difference. It equals mDirection when
  // the unit isn't turning.
  float mDirectionChange;
  // Shared with the caller of StartFly(): either side may end it, and Update() drops it once it is
  // ended or the body is no longer in the air.
  Ref<FallingDown> mHitFlyState;

  UnitActionStatus mCurrentMainState = UnitActionStatus::NA;
  Text mCurrentSubState;
  bool mMarkMainStateDirty = true;  // changed since it was last announced, also if it was changed back
  // Both marks start set, so the first update announces the state even if nothing has changed
  // since construction.
  bool mMarkSubStateDirty = true;
  ArrayList<bool> mTimeLines;
  // Empty while the unit isn't waiting. It runs on while the unit is paused, as Update() counts it
  // before asking IsHeld().
  std::optional<TimeExpire> mDeadTime;
  Ref<PickTimer> mPickEvent;

  SkillMap mSkillStatus;
  Ref<SkillState> mLastLaunchSkill;
  std::optional<TimeExpireOf<Ref<Zone::SkillTemplate>>> mChantingSkill;
  Ref<ISkillAction> mCurrentSkillAction;
  BuffMap mBuffStatus;
  HashMap<int32_t, Ref<AuraState>> mAuraStatus;
};

}  // namespace QuarnCore::Game3D::Slave
