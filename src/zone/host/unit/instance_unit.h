#pragma once

#include <functional>
#include <memory>

#include "zone/host/objects/instance_zone_entity.h"
#include "zone/host/unit/bound_events.h"
#include "zone/host/unit/buffs/unit_auras.h"
#include "zone/host/unit/buffs/unit_buffs.h"
#include "zone/host/unit/items/unit_inventory.h"
#include "zone/host/unit/movement/unit_movement.h"
#include "zone/host/unit/skills/skill_caster.h"
#include "zone/host/unit/skills/unit_skills.h"
#include "zone/host/unit/state_machine.h"
#include "zone/host/unit/unit_events.h"
#include "zone/host/unit/unit_health.h"
#include "zone/host/unit/unit_time_lines.h"
#include "zone/host/unit/unit_values.h"
#include "zone/host/zone/environment_vars.h"

namespace QuarnCore::Game3D::Host {

class IUnitStatistic;
class StatePickObject;
class UnitCartridge;

// The game's own companion of a unit.
class IVirtualUnit : public GameData::Instance::IZoneUnitVirtual {
 public:
  virtual void OnInit(InstanceUnit& unit) = 0;
  virtual void OnDispose(InstanceUnit& unit) = 0;
};

// The fighting unit, and the base of its kinds. It has the values and the hooks; skills, buffs, inventory, movement and
// the rest are its parts. A game's own kind may replace all that is virtual and not final; the simulation, its parts
// included, calls that here.
class InstanceUnit : public InstanceZoneEntity, public virtual IZoneUnit, public UnitEvents, public UnitBindingEvents {
 public:
  static constexpr KindOf<InstanceUnit> kKind{ObjectKind::Unit};
  // Whether the pick is over; false begins it again.
  using OnPickDone = std::function<bool(InstanceUnit&, InstanceZoneObject&)>;

  InstanceUnit(InstanceZone& zone, const Host::AddUnit& add, bool staticBlockable = false);
  ~InstanceUnit() override;
  // The zone calls this right after construction: what needs Hold or a virtual call. An override begins with the
  // base's.
  virtual void Init(const Host::AddUnit& add);

  // ---- Its parts ----

  StateMachine& States() { return states_; }
  const StateMachine& States() const { return states_; }
  UnitHealth& Health() { return health_; }
  UnitMovement& Movement() { return movement_; }
  UnitTimeLines& TimeLines() { return time_lines_; }
  UnitSkills& Skills() { return skills_; }
  const UnitSkills& Skills() const { return skills_; }
  SkillCaster& Caster() { return caster_; }
  UnitBuffs& Buffs() { return buffs_; }
  UnitAuras& Auras() { return auras_; }
  UnitInventory& Inventory() { return inventory_; }
  BoundEvents& Scripts() { return scripts_; }
  UnitCartridge& Cartridge() const { return *cartridge_; }
  void SetCartridge(std::unique_ptr<UnitCartridge> cartridge);
  IUnitStatistic& BattleStatistic() const { return *statistic_; }
  void SetStatistic(std::unique_ptr<IUnitStatistic> statistic);

  // ---- Who it is ----

  const Ref<UnitInfo>& Info() const { return mInfo; }
  const Ref<UnitInfo>& TemplateData() const final { return mInfo; }
  int32_t TemplateID() const override { return mInfo->ID; }
  // Both are empty, never none, when the record gave none.
  const Text& Name() const override { return mName; }
  virtual const Text& PlayerUUID() const { return mPlayerUUID; }
  const Text& Alias() const;
  void SetAlias(const Text& alias);
  uint8_t Force() const override { return mForce; }
  virtual void SetForce(uint8_t force) { mForce = force; }

  virtual bool IsPlayer() const { return Is(ObjectKind::Player); }
  virtual bool IsNature() const { return false; }
  bool IsDead() const final { return values_.HP.Value() < 1; }
  // In the zone and alive.
  virtual bool IsActive() const { return Enable() && !IsDead(); }
  virtual bool IsAttackable() const { return Enable(); }
  virtual bool IsControllable() const;
  virtual bool IsSkillControllableByServer() const { return true; }
  virtual bool IsVisible() const { return !time_lines_.IsOn(UnitTimeLines::Invisible); }
  virtual bool IsInvincible() const { return time_lines_.IsOn(UnitTimeLines::Invincible); }
  // A hit does not stagger it.
  virtual bool IsNoneBlock() const { return time_lines_.IsOn(UnitTimeLines::NoneBlock); }
  virtual bool IsStun() const { return time_lines_.IsOn(UnitTimeLines::Stun); }
  virtual bool IsSilent() const { return time_lines_.IsOn(UnitTimeLines::Silent); }
  bool IsNoneSkill() const { return skills_.IsNoneSkill(); }
  bool Moveable() const override { return mInfo->IsMoveable; }
  bool ClientVisible() const override { return true; }
  float Weight() const override { return static_cast<float>(mInfo->Weight); }
  bool IntersectMap() const override { return true; }
  bool IntersectObj() const override { return mIntersectObj && IsVisible(); }
  bool IsStaticBlock() const override { return StaticBlockable() && IsVisible() && IsActive(); }

  // ---- Values; see IZoneUnit ----

  int32_t MaxHP() const override { return values_.HP.Max(); }
  int32_t MaxMP() const override { return values_.MP.Max(); }
  int32_t MaxSP() const override { return values_.SP.Max(); }
  void SetMaxHP(int32_t max, bool autoUpdate = true) override;
  void SetMaxMP(int32_t max, bool autoUpdate = true) override;
  void SetMaxSP(int32_t max, bool autoUpdate = true) override;
  int32_t CurrentHP() const override { return values_.HP.Value(); }
  int32_t CurrentMP() const override { return values_.MP.Value(); }
  int32_t CurrentSP() const override { return values_.SP.Value(); }
  void SetCurrentHP(int32_t hp) override;
  void SetCurrentMP(int32_t mp) override;
  void SetCurrentSP(int32_t sp) override;
  float CurrentHP_Pct() const override;
  float CurrentMP_Pct() const override;
  void AddHP(int32_t hp) override;
  void AddMP(int32_t mp) override;
  void AddSP(int32_t sp) override;
  int32_t CurrentMoney() const override { return values_.Money; }
  void SetCurrentMoney(int32_t money) override;
  // The sum stops at the bounds of 32 bits.
  void AddMoney(int32_t amount);
  int32_t Level() const override { return values_.Level; }
  void SetLevel(int32_t level) override;
  float MoveSpeedSEC() const override { return values_.MoveSpeedSEC; }
  void SetMoveSpeed(float speed) override;
  void AddMoveSpeedPct(float percent) override;
  float SkillActionSpeedRate() const { return values_.SkillActionSpeedRate; }
  float FastCastRate() const { return values_.FastCastRate; }
  void SetSkillActionSpeedRate(float rate) override;
  void SetFastCastRate(float rate) override;
  float Gravity() const override { return Body().Gravity(); }
  void SetGravity(float gravity);
  float ZSpeedSEC() const override { return Body().SpeedZ(); }
  void SetZSpeedSEC(float speed) { Body().SetSpeedZ(speed); }
  uint32_t CurrentTargetID() const override { return values_.CurrentTarget; }
  void SetCurrentTargetID(uint32_t id);
  const Ref<Data::IZoneShape>& ZoneShape() const override { return mZoneShape; }
  void SetZoneShape(Ref<Data::IZoneShape> shape) override;
  // Eight spare numbers, which the game may use and the client follows.
  int32_t Dummy(size_t index) const { return values_.Dummies.at(index); }
  void SetDummy(size_t index, int32_t value);
  // Until a buff with a size comes or goes.
  void SetBodySize(float radius) { mBodySize = radius; }
  void SetBodyHitSize(float radius) { mBodyHitSize = radius; }
  // What each tick of its recovery adds.
  int32_t HealthRecoveryPoint = 0;
  int32_t ManaRecoveryPoint = 0;

  // ---- What the clients see ----

  UnitActionStatus CurrentActionStatus() const override { return mCurrentActionMainState; }
  const Text& CurrentActionSubstate() const override { return mCurrentActionSubState; }
  void SetActionStatus(UnitActionStatus status);
  // None is taken only with `force`.
  void SetActionSubState(const Text& subState, bool force);
  // The unit's one record, brought up to date; buffs, auras and values only with `net`.
  Ref<Zone::SyncUnitInfo> GenSyncUnitInfo(bool net);
  Ref<Zone::SyncObjectInfo> GenSyncInfo(bool net) override;
  void SendForceSync() override;
  void SendForceSyncState();
  void SyncVisibleInfo();
  // A UnitEffectEvent; nothing for no effect.
  void ShowEffect(const Ref<Zone::LaunchEffect>& effect);

  // ---- Deeds. The results tell whether the state was accepted. ----

  using InstanceZoneEntity::FaceTo;
  void FaceTo(float direction) override;
  // By at most that many radians a second.
  void TurnTo(Vector2 target, float turnSpeedSEC, int32_t intervalMS);
  void Transport(const Vector3& pos) final;
  void RemoveFromParent();
  bool changeState(Ref<State> state, bool force = false) { return states_.changeState(std::move(state), force); }
  bool StartIdle(bool force = false);
  bool StartMoveTo(const Vector3& pos) final;
  bool StartFollowTo(InstanceZoneObject& target);
  bool StartEscape(int32_t timeMS, float distance) final;
  Ref<StatePickObject> StartPickProgressSelf(int32_t timeMS, OnPickDone done, const Text& status);
  Ref<StatePickObject> StartPickProgressObject(InstanceZoneObject& object, int32_t timeMS, OnPickDone done,
                                               const Text& status);
  // Makes it the current target, and asks whether it may be picked.
  bool tryPickObject(InstanceUnit* other);
  void PickUnit(InstanceUnit& other);
  void DoFinishStory(const Text& story);
  virtual void doHitAttack(InstanceUnit& attacker, AttackSource& source);
  // Only while it is dead; 0 stands for the maximum.
  virtual bool StartRebirth(int32_t hp, int32_t mp);
  // 0 for one that is removed when it has been dead for long enough.
  virtual int32_t RebirthTimeMS() const { return health_.IsLifeOver() ? 0 : mInfo->RebirthTimeMS; }
  void doAction(const Ref<Zone::ObjectAction>& act);
  // Wakes it, once in its life: as soon as it lives and anything else than its spawn time is to begin. It is asked in
  // the unit's first step, and whenever the state changes.
  void doActivated();
  // Forgets the queued states and decides anew.
  void ResetAI();
  // The decision whenever a state has ended. The plain unit idles unless another state is waiting.
  virtual void DoSomething();

  // ---- What its parts do, for a kind to replace ----

  // The whole list anew; see UnitSkills.
  virtual void InitSkills(const Ref<Zone::LaunchSkill>& baseSkill, const Ref<UnitSkills::Launches>& skills) {
    skills_.InitSkills(baseSkill, skills);
  }
  // Without any event, when it is disposed.
  virtual void clearSkills() { skills_.clearSkills(); }
  virtual SkillState* GetRandomLaunchableSkill() const { return skills_.GetRandomLaunchableSkill(); }
  // Among those that launch by themselves.
  virtual SkillState* GetRandomLaunchableExpectSkill(CastTarget expectTarget) const {
    return skills_.GetRandomLaunchableExpectSkill(expectTarget);
  }
  virtual SkillState* GetRandomLaunchableExpectSkill(const InstanceUnit& target, CastTarget expectTarget,
                                                     AttackReason reason, bool checkRange) const {
    return skills_.GetRandomLaunchableExpectSkill(target, expectTarget, reason, checkRange);
  }
  // Pays for a skill whose actions begin.
  virtual void overLaunchSkill(SkillState& skill, StateSkill& /*performer*/) { caster_.overLaunchSkill(skill); }
  // One of those that launch by themselves; one draw.
  virtual StateSkill* launchRandomSkill(CastTarget expectTarget, const LaunchSkillParam& param) {
    return caster_.launchRandomSkill(expectTarget, param);
  }
  virtual StateSkill* launchRandomSkillForAll(const LaunchSkillParam& param) {
    return caster_.launchRandomSkillForAll(param);
  }
  // The next blow of a combo, or else another skill that reaches the target, in place of one that may be cancelled.
  virtual bool tryLaunchRandomSkillAndCancelCurrentSkill(InstanceUnit& target, bool autoFocus) {
    return caster_.tryLaunchRandomSkillAndCancelCurrentSkill(target, autoFocus);
  }
  // Sets out after a random unit for which it has a skill ready; by default, within its template's guard range.
  virtual bool tryFollowAndLaunchRandomSkillToTargetInRange(float /*range*/, bool autoLaunchOnly) {
    return caster_.tryFollowAndLaunchRandomSkillToTargetInRange(autoLaunchOnly);
  }
  virtual SkillCaster::FollowRange GetFollowRange(const InstanceUnit& target, const SkillTemplate* skill) const {
    return caster_.GetFollowRange(target, skill);
  }
  // The zone's gravity unless one is given.
  virtual Ref<FallingDown> StartJump(float speedZ, std::optional<float> gravity = std::nullopt) {
    return movement_.StartJump(speedZ, gravity);
  }
  // It is carried along; a new move ends the one that runs. The second form begins a move of the first.
  virtual Ref<HitMoveSpeed> StartHitMove(const HitMoveSpeed::Course& course) { return movement_.StartHitMove(course); }
  virtual Ref<HitMoveSpeed> StartHitMove(const Zone::StartMove& move) { return movement_.StartHitMove(move); }
  virtual bool TryRemoveExclusiveBuff(const Host::AddBuff& add) { return buffs_.TryRemoveExclusiveBuff(add); }
  // Whether it takes the ground item: as money, by using it, or into a slot.
  virtual bool tryGotItem(InstanceItem& item) { return inventory_.tryGotItem(item); }
  virtual void clearItemSlots() { inventory_.clearItemSlots(); }
  // Tells its subscribers.
  virtual void RemoveBindEvent(int32_t templateID) { scripts_.RemoveBindEvent(templateID); }
  virtual void ClearBindEvents() { scripts_.ClearBindEvents(); }

  // ---- Variables ----

  int32_t ListEnvironmentVars(ArrayList<Ref<Data::EnvironmentVar>>& list) const override;
  void AddEnvironmentVar(const Text& key, Any value, bool syncToClient) override;
  void SetEnvironmentVar(const Text& key, Any value, bool syncToClient = false) override;
  bool TryGetEnvironmentVar(const Text& key, Any& value) const override;
  auto GetCurrentUnitVars() const { return vars_.ForClient(); }

  // ---- The rest of IZoneUnit, which its parts do ----

  void SendEvent(const Ref<Zone::ObjectEvent>& evt) final;
  const Data::IZoneUnitStatistic& Statistic() const final;
  Ref<Zone::IUnitVisibleData> VisibleInfo() const override;
  void SetVisibleInfo(Ref<Zone::IUnitVisibleData> info, bool post) override;
  Ref<IZoneUnit> LastLaunchSkillTargetUnit() const final;
  Ref<GameData::Instance::IZoneUnitVirtual> Virtual() const final;
  Ref<GameData::Instance::IZoneUnitComponent> GetComponent(const Type& type) final;
  void AddHP(int32_t hp, const Ref<IZoneUnit>& sender) final;
  void AddHP_Pct(float percent, const Ref<IZoneUnit>& sender) final;
  void Rebirth(float hpPercent, float mpPercent) override;
  void Kill() final;
  using InstanceZoneEntity::Pause;
  void Pause(int32_t timeMS) final;
  void Resume() final;
  void LaunchSpell(const Ref<Zone::LaunchSpell>& spell, const Vector3& targetPos) final;
  bool LaunchSkill(int32_t skillID, const Data::LaunchSkillParam& param) final;
  void QueueUnitAction(const GameData::Instance::ForcedOrder& order, OrderDone onStop) override;
  bool ContainsItemInInventory(int32_t itemTemplateID) const override;
  int32_t GetItemCountInInventory(int32_t itemTemplateID) const override;
  int32_t AddItemToEmptyInventory(const Ref<ItemTemplate>& item, int32_t count) override;
  int32_t DropInventoryItemByType(int32_t itemTemplateID, int32_t count) override;
  int32_t ClearInventoryItemByType(int32_t itemTemplateID) override;
  int32_t UseInventoryItemByType(int32_t itemTemplateID, int32_t count) override;
  bool UseItem(const Ref<ItemTemplate>& item, const Ref<IZoneUnit>& creater) final;
  void AddBuff(int32_t buffID, int32_t level) override;
  void AddBuff(int32_t buffID, int32_t level, const Ref<IZoneUnit>& sender) final;
  void RemoveBuff(int32_t buffID) final;
  void ClearBuffs() final;
  bool HasBuff(int32_t buffID) const final;
  int32_t GetBuffOverlay(int32_t buffID) const override;
  bool LaunchAura(int32_t auraID, int32_t level, int32_t fromSkillID) override;
  bool RemoveAura(int32_t auraID) override;
  void ClearAura() override;
  bool HasAura(int32_t auraID) const override;

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceUnit);

 protected:
  friend class StateMachine;
  friend class UnitHealth;
  friend class UnitMovement;

  // ---- For the kinds ----

  // Not for a player, whom the zone lists under it.
  void SetPlayerUUID(const Text& uuid);
  virtual std::unique_ptr<IUnitStatistic> CreateUnitStatistic();
  // Whether its phases run in this step. Death comes also to who is paused.
  virtual bool checkUpdate() { return !IsPaused() || IsDead(); }
  virtual void onUpdateAI() {}
  virtual void onUpdateRecover();
  virtual void updatePhysical();
  virtual void onAction(const Ref<Zone::ObjectAction>&) {}
  virtual void OnResetAI() { DoSomething(); }
  // May replace the state that is about to be accepted.
  virtual void onNewStateBeginChange(State* /*current*/, Ref<State>& /*next*/) {}
  virtual void onStateChanged(State* /*old*/, State& /*now*/) {}
  // For a hit of at least 1 HP.
  virtual void onDamaged(InstanceUnit& /*attacker*/, AttackSource&, int32_t /*reduceHP*/) {}
  virtual void onDead(InstanceUnit& /*killer*/) {}
  // Its walk was blocked by that unit.
  virtual void onMoveBlockWithObject(InstanceUnit&) {}
  // That unit has walked into it: whether it gives way.
  virtual bool onGetaway(InstanceUnit& /*mover*/) { return false; }

  void onAdded() override;
  void onRemoved() override;
  void onUpdate() override;
  void updatePos(Zone::UnitSyncPos& cache) override;
  void ClearEvents() override;
  void Disposing() override;

 private:
  void onInit();
  void UpdateParts();
  void updateSyncFields();
  void GenSyncFields(Zone::UnitFieldChangedEvent& fields) const;
  void RestoreCollisions();
  int32_t DeadCount() const;
  template <size_t kIndex>
  int32_t DummyAt() const {
    return values_.Dummies[kIndex];
  }

  const Ref<UnitInfo> mInfo;
  const Text mName;
  Text mPlayerUUID;
  uint8_t mForce;
  bool has_body_ = false;  // whatever size buffs give it
  bool mIntersectObj = false;
  bool is_init = false;
  bool is_activated_ = false;
  UnitActionStatus mCurrentActionMainState = UnitActionStatus::Idle;
  UnitActionStatus mPrevActionStatus = UnitActionStatus::NA;
  float mPrevLayerUpward = 0;
  Text mCurrentActionSubState;
  Text mPrevActionSubstate;
  UnitValues values_;
  TimeInterval mRecoveryTime;
  const Ref<Zone::SyncUnitInfo> mSyncInfo;
  std::unique_ptr<UnitCartridge> cartridge_;
  std::unique_ptr<IUnitStatistic> statistic_;
  Ref<IVirtualUnit> mUnitVirtual;

  StateMachine states_{*this};
  UnitHealth health_{*this};
  UnitMovement movement_{*this};
  UnitTimeLines time_lines_{*this};
  UnitSkills skills_{*this};
  SkillCaster caster_{*this};
  UnitBuffs buffs_{*this};
  UnitAuras auras_{*this};
  UnitInventory inventory_{*this};
  BoundEvents scripts_{*this};
  EnvironmentVars vars_;
};

}  // namespace QuarnCore::Game3D::Host
