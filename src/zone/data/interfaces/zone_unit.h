#pragma once

#include <functional>
#include <variant>

#include "zone/data/interfaces/zone_object.h"

namespace QuarnCore::GameData::Instance {

// The game's own companion of a unit, and a part that can be added to one. Scripts read their members by name.
class IZoneUnitVirtual {
 public:
  virtual ~IZoneUnitVirtual() = default;
  QUARN_DESCRIBED(IZoneUnitVirtual);
};
class IZoneUnitComponent {
 public:
  virtual ~IZoneUnitComponent() = default;
  QUARN_DESCRIBED(IZoneUnitComponent);
};

// The orders of a cut-scene, which override whatever a unit is doing.
struct ForcedIdle {
  float TimeSEC = 0;
};
struct ForcedMove {
  Vector3 Pos;
};
struct ForcedFaceTo {
  float Direction = 0;
};
struct ForcedLaunchSkill {
  int32_t SkillTemplateID = 0;
  bool RandomSkill = false;
};
struct ForcedDoAction {
  Text ActionName;
  float TimeSEC = 0;
};
using ForcedOrder = std::variant<ForcedIdle, ForcedMove, ForcedFaceTo, ForcedLaunchSkill, ForcedDoAction>;

// Runs once when an order ends, finished or cut short. May be empty.
using OrderDone = std::function<void()>;

class IZoneUnit : public virtual IZoneObject, public IZoneEnvironmentObject {
 public:
  virtual const Ref<Zone::UnitInfo>& TemplateData() const = 0;
  virtual void SendEvent(const Ref<Zone::ObjectEvent>& evt) = 0;
  virtual uint8_t Force() const = 0;
  virtual bool IsDead() const = 0;
  virtual Data::UnitActionStatus CurrentActionStatus() const = 0;
  virtual const Text& CurrentActionSubstate() const = 0;
  virtual const Data::IZoneUnitStatistic& Statistic() const = 0;
  virtual const Ref<Data::IZoneShape>& ZoneShape() const = 0;
  virtual void SetZoneShape(Ref<Data::IZoneShape> shape) = 0;
  virtual Ref<Zone::IUnitVisibleData> VisibleInfo() const = 0;
  virtual void SetVisibleInfo(Ref<Zone::IUnitVisibleData> info, bool post) = 0;
  virtual Ref<IZoneUnit> LastLaunchSkillTargetUnit() const = 0;
  virtual uint32_t CurrentTargetID() const = 0;
  virtual Ref<IZoneUnitVirtual> Virtual() const = 0;
  virtual Ref<IZoneUnitComponent> GetComponent(const Type& type) = 0;

  // ---- Values. Each is cut to its range; a change reaches the client with the unit's next update. ----

  virtual int32_t MaxHP() const = 0;
  virtual int32_t MaxMP() const = 0;
  virtual int32_t MaxSP() const = 0;
  // With `autoUpdate` the current value becomes the new maximum.
  virtual void SetMaxHP(int32_t max, bool autoUpdate = true) = 0;
  virtual void SetMaxMP(int32_t max, bool autoUpdate = true) = 0;
  virtual void SetMaxSP(int32_t max, bool autoUpdate = true) = 0;
  virtual int32_t CurrentHP() const = 0;
  virtual int32_t CurrentMP() const = 0;
  virtual int32_t CurrentSP() const = 0;
  virtual void SetCurrentHP(int32_t hp) = 0;
  virtual void SetCurrentMP(int32_t mp) = 0;
  virtual void SetCurrentSP(int32_t sp) = 0;
  virtual float CurrentHP_Pct() const = 0;
  virtual float CurrentMP_Pct() const = 0;
  virtual int32_t CurrentMoney() const = 0;
  virtual void SetCurrentMoney(int32_t money) = 0;
  virtual int32_t Level() const = 0;
  virtual void SetLevel(int32_t level) = 0;
  virtual float MoveSpeedSEC() const = 0;
  virtual float Gravity() const = 0;
  virtual float ZSpeedSEC() const = 0;
  // These three do nothing for a dead unit.
  virtual void AddHP(int32_t hp) = 0;
  virtual void AddMP(int32_t mp) = 0;
  virtual void AddSP(int32_t sp) = 0;
  // As a hit that the client sees; a negative amount can kill. The sender may be none.
  virtual void AddHP(int32_t hp, const Ref<IZoneUnit>& sender) = 0;
  virtual void AddHP_Pct(float percent, const Ref<IZoneUnit>& sender) = 0;
  virtual void Rebirth(float hpPercent, float mpPercent) = 0;
  virtual void AddMoveSpeedPct(float percent) = 0;
  virtual void SetMoveSpeed(float speed) = 0;
  virtual void SetSkillActionSpeedRate(float rate) = 0;
  virtual void SetFastCastRate(float rate) = 0;

  // ---- Deeds. The running state may refuse those that start another; their result tells. ----

  // Without end for a time below 1.
  virtual void Pause(int32_t timeMS) = 0;
  virtual void Resume() = 0;
  virtual void LaunchSpell(const Ref<Zone::LaunchSpell>& spell, const Vector3& targetPos) = 0;
  virtual bool LaunchSkill(int32_t skillID, const Data::LaunchSkillParam& param) = 0;
  virtual bool StartMoveTo(const Vector3& pos) = 0;
  virtual bool StartEscape(int32_t timeMS, float distance) = 0;
  virtual void FaceTo(float direction) = 0;
  virtual void Transport(const Vector3& pos) = 0;
  virtual void Kill() = 0;
  // A turn is made at once, and its `onStop` runs with the zone's next tasks.
  virtual void QueueUnitAction(const ForcedOrder& order, OrderDone onStop) = 0;

  // ---- Inventory. The results count items. ----

  virtual bool ContainsItemInInventory(int32_t itemTemplateID) const = 0;
  virtual int32_t GetItemCountInInventory(int32_t itemTemplateID) const = 0;
  virtual int32_t AddItemToEmptyInventory(const Ref<Zone::ItemTemplate>& item, int32_t count) = 0;
  virtual int32_t DropInventoryItemByType(int32_t itemTemplateID, int32_t count) = 0;
  virtual int32_t ClearInventoryItemByType(int32_t itemTemplateID) = 0;
  virtual int32_t UseInventoryItemByType(int32_t itemTemplateID, int32_t count) = 0;
  // Without a creator, the unit itself is the source of the item's spells, summons and buffs.
  virtual bool UseItem(const Ref<Zone::ItemTemplate>& item, const Ref<IZoneUnit>& creater) = 0;

  // ---- Buffs and auras ----

  virtual void AddBuff(int32_t buffID, int32_t level) = 0;
  // The template is the sender's; without a sender nothing is added.
  virtual void AddBuff(int32_t buffID, int32_t level, const Ref<IZoneUnit>& sender) = 0;
  virtual void RemoveBuff(int32_t buffID) = 0;
  virtual void ClearBuffs() = 0;
  virtual bool HasBuff(int32_t buffID) const = 0;
  virtual int32_t GetBuffOverlay(int32_t buffID) const = 0;
  virtual bool LaunchAura(int32_t auraID, int32_t level, int32_t fromSkillID) = 0;
  virtual bool RemoveAura(int32_t auraID) = 0;
  virtual void ClearAura() = 0;
  virtual bool HasAura(int32_t auraID) const = 0;

  QUARN_DESCRIBED(IZoneUnit);
};

class IZonePlayer : public virtual IZoneUnit {
 public:
  virtual const Text& UUID() const = 0;
  // Whether it fights by itself.
  virtual bool IsGuard() const = 0;
  virtual bool IsReady() const = 0;

  virtual Ref<Data::QuestData> GetQuest(const Text& questID) const = 0;
  virtual bool IsQuestAccepted(const Text& questID) const = 0;
  // Requests to the quest system. The player's quests change only when that has confirmed.
  virtual void DoAcceptQuest(const Text& questID, const Text& args) = 0;
  virtual void DoCommitQuest(const Text& questID, const Text& args) = 0;
  virtual void DoDropQuest(const Text& questID, const Text& args) = 0;
  virtual void DoUpdateQuestStatus(const Text& questID, const Text& key, const Text& value) = 0;

  QUARN_DESCRIBED(IZonePlayer);
};

// A unit that the computer controls.
class IZoneNPC : public virtual IZoneUnit {
 public:
  virtual void SetOrginPosition(const Vector3& pos) = 0;
  virtual void AttackTo(const Ref<IEditWayPoint>& start) = 0;
  virtual void PatrolWith(const Ref<IEditWayPoint>& start, int32_t holdMinTimeMS, int32_t holdMaxTimeMS) = 0;
  virtual void GuardUnit(const Ref<IZoneUnit>& vip) = 0;
  virtual void FollowAndAttack(const Ref<IZoneUnit>& target, Data::AttackReason reason) = 0;

  QUARN_DESCRIBED(IZoneNPC);
};

// A unit that does only what scripts queue for it, one order after another.
class IZoneManualUnit : public virtual IZoneUnit {
 public:
  virtual void FocuseAttack(const Ref<IZoneUnit>& target) = 0;
  virtual void QueueIdle(float timeSEC, OrderDone done) = 0;
  virtual void QueueDoAction(float timeSEC, const Text& actionName, OrderDone done) = 0;
  virtual void QueueMoveTo(const Vector3& pos, OrderDone done) = 0;
  virtual void QueueLaunchSkill(int32_t skillID, bool random, OrderDone done) = 0;
  // A wait that is still pending ends at once.
  virtual void Wait(float timeSEC, OrderDone done) = 0;

  QUARN_DESCRIBED(IZoneManualUnit);
};

}  // namespace QuarnCore::GameData::Instance
