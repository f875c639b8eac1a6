/*
 * Carries out what scripts ask of a unit. Most methods only translate the arguments and pass the
 * call on to the part in charge, such as health, inventory, buffs, auras or the skill caster.
 * Forced orders go a longer way: OrderPlayer turns each into a state, and the state machine offers
 * or queues it. HP changes made here go through ReduceHP and so bypass the combat formula.
 */
#include "zone/data/state/add_records.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/states/orders.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_statistic.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// None for an empty reference as well as for a unit of another class. The callers differ in what
// they make of that: AddHP lets the unit count as its own attacker, AddBuff does nothing, and
// UseItem passes the none on.
InstanceUnit* FightingUnit(const Ref<IZoneUnit>& unit) {
  return dynamic_cast<InstanceUnit*>(unit.get());
}

// The state that plays a forced order; none for one that is over at once.
struct OrderPlayer {
  InstanceUnit& unit;
  // Refers to the callback of the caller, and playing an order moves it away, so one player serves
  // for one order only.
  OrderDone& done;

  Ref<State> operator()(const GameData::Instance::ForcedIdle& order) const {
    return NewIdleOrder(unit, OrderKind::Forced, order.TimeSEC, std::move(done));
  }
  Ref<State> operator()(const GameData::Instance::ForcedDoAction& order) const {
    return NewActionOrder(unit, OrderKind::Forced, order.TimeSEC, order.ActionName, std::move(done));
  }
  Ref<State> operator()(const GameData::Instance::ForcedMove& order) const {
    return NewMoveOrder(unit, OrderKind::Forced, order.Pos, std::move(done));
  }
  Ref<State> operator()(const GameData::Instance::ForcedLaunchSkill& order) const {
    return NewSkillOrder(unit, OrderKind::Forced, order.SkillTemplateID, order.RandomSkill, std::move(done));
  }
  Ref<State> operator()(const GameData::Instance::ForcedFaceTo& order) const {
    // Turning takes no time and needs no state. A dead unit is not turned, but the end of its
    // order is still told below.
    if (!unit.IsDead()) unit.FaceTo(order.Direction);
    // The callback is handed to the zone instead of being called here; an order without one has
    // nothing to tell.
    if (done) unit.Parent().Run(std::move(done));
    return nullptr;
  }
};

}  // namespace

void InstanceUnit::QueueUnitAction(const GameData::Instance::ForcedOrder& order, OrderDone onStop) {
  // No state means that the order is already over, so nothing reaches the state machine.
  if (Ref<State> state = std::visit(OrderPlayer{*this, onStop}, order)) states_.queueCurrentState(std::move(state));
}

void InstanceUnit::SendEvent(const Ref<Zone::ObjectEvent>& evt) {
  PostEvent(evt);
}
const Data::IZoneUnitStatistic& InstanceUnit::Statistic() const {
  return *statistic_;
}
Ref<IZoneUnit> InstanceUnit::LastLaunchSkillTargetUnit() const {
  return caster_.LastTarget();
}
Ref<GameData::Instance::IZoneUnitVirtual> InstanceUnit::Virtual() const {
  return mUnitVirtual;
}
Ref<GameData::Instance::IZoneUnitComponent> InstanceUnit::GetComponent(const Type& type) {
  return HasComponents() ? As<GameData::Instance::IZoneUnitComponent>(Components().GetComponent(type, true)) : nullptr;
}

void InstanceUnit::AddHP(int32_t hp, const Ref<IZoneUnit>& sender) {
  // Healing is a negative reduction: 50 HP to add become a reduction by -50. The negation is done
  // in 64 bits because that of INT32_MIN does not fit into 32. A negative hp can kill, with all
  // that ReduceHP does on a death, while a dead unit is left as it is and can't be revived this
  // way.
  health_.ReduceHP(ClampToInt(-int64_t{hp}), FightingUnit(sender), true);
}
void InstanceUnit::AddHP_Pct(float percent, const Ref<IZoneUnit>& sender) {
  // The share is one of the maximum, not of the HP that are left.
  AddHP(TakePercent(percent, MaxHP()), sender);
}
void InstanceUnit::Rebirth(float hpPercent, float mpPercent) {
  // Has an effect only on a dead unit, as StartRebirth refuses a living one. A share that comes to
  // 0 is later read by doRebirth as the maximum.
  StartRebirth(TakePercent(hpPercent, MaxHP()), TakePercent(mpPercent, MaxMP()));
}
void InstanceUnit::Kill() {
  // Without a killer the unit itself is booked as the one who killed it.
  health_.Kill(nullptr, true);
}
void InstanceUnit::Pause(int32_t timeMS) {
  Pause(true, timeMS);
}
void InstanceUnit::Resume() {
  Pause(false, 0);
}

void InstanceUnit::LaunchSpell(const Ref<Zone::LaunchSpell>& spell, const Vector3& targetPos) {
  Parent().Spells().unitLaunchSpell(*this, spell, 0, {Position(), 0, targetPos});
}

bool InstanceUnit::LaunchSkill(int32_t skillID, const Data::LaunchSkillParam& param) {
  // Only these three values are taken over from the script; the level is set here, whatever it
  // asked for.
  LaunchSkillParam own(param.TargetUnitID, param.SpellTargetPos, param.AutoFocusNearTarget);
  own.SkillLv = 0;
  return caster_.launchSkill(skillID, own) != nullptr;
}

// ---- Inventory ----

bool InstanceUnit::ContainsItemInInventory(int32_t itemTemplateID) const {
  return inventory_.ContainsItemInInventory(itemTemplateID);
}
int32_t InstanceUnit::GetItemCountInInventory(int32_t itemTemplateID) const {
  return inventory_.GetItemCountInInventory(itemTemplateID);
}
int32_t InstanceUnit::AddItemToEmptyInventory(const Ref<ItemTemplate>& item, int32_t count) {
  return inventory_.AddItemToEmptyInventory(item, count);
}
int32_t InstanceUnit::DropInventoryItemByType(int32_t itemTemplateID, int32_t count) {
  return inventory_.DropInventoryItemByType(itemTemplateID, count);
}
int32_t InstanceUnit::ClearInventoryItemByType(int32_t itemTemplateID) {
  // No count can exceed INT32_MAX, so this asks for all the items of the type.
  return inventory_.DropInventoryItemByType(itemTemplateID, INT32_MAX);
}
int32_t InstanceUnit::UseInventoryItemByType(int32_t itemTemplateID, int32_t count) {
  return inventory_.UseInventoryItemByType(itemTemplateID, count);
}
bool InstanceUnit::UseItem(const Ref<ItemTemplate>& item, const Ref<IZoneUnit>& creater) {
  return inventory_.UseItem(item, FightingUnit(creater));
}

// ---- Buffs and auras ----

void InstanceUnit::AddBuff(int32_t buffID, int32_t level) {
  buffs_.AddBuff(buffID, level, *this);
}
void InstanceUnit::AddBuff(int32_t buffID, int32_t level, const Ref<IZoneUnit>& sender) {
  // Unlike the overload without a sender, this one does not fall back on the unit itself: without
  // a fighting sender no buff is added.
  if (InstanceUnit* from = FightingUnit(sender)) buffs_.AddBuff(buffID, level, *from);
}
void InstanceUnit::RemoveBuff(int32_t buffID) {
  buffs_.RemoveBuff(buffID, BuffState::EndResult_ByCode);
}
void InstanceUnit::ClearBuffs() {
  buffs_.ClearBuffs(BuffState::EndResult_ByCode);
}
bool InstanceUnit::HasBuff(int32_t buffID) const {
  return buffs_.GetBuffByID(buffID) != nullptr;
}
int32_t InstanceUnit::GetBuffOverlay(int32_t buffID) const {
  const BuffState* buff = buffs_.GetBuffByID(buffID);
  // 0 tells that the unit doesn't have the buff.
  return buff ? buff->OverlayLevel() : 0;
}
bool InstanceUnit::LaunchAura(int32_t auraID, int32_t level, int32_t fromSkillID) {
  return auras_.LaunchAura(auraID, level, fromSkillID);
}
bool InstanceUnit::RemoveAura(int32_t auraID) {
  return auras_.RemoveAura(auraID);
}
void InstanceUnit::ClearAura() {
  auras_.ClearAura();
}
bool InstanceUnit::HasAura(int32_t auraID) const {
  return auras_.HasAura(auraID);
}

}  // namespace QuarnCore::Game3D::Host
