/*
 * Receives what happens to units, items and players and reports it to whoever watches the unit or
 * the zone. Where a report has a register, it is written before the events are raised, so handlers
 * can read there what has just happened. Tell then raises the unit's event and the zone's in that
 * order, and TellOfAura does the reverse. Some reports do more than tell: a death also counts,
 * drops items and pays the killer.
 */
#include "zone/host/zone/zone_reports.h"

#include "zone/host/combat/formula.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

template <class Interface, class T>
void Remember(Ref<Interface>& place, T& object) {
  // The comparison spares a new Hold when the same object is reported again, as happens with
  // repeated hits on one target.
  if (place.get() != &object) place = Hold(object);
}

// A deed that the unit tells first, and then its zone in the same words.
template <class UnitEvent, class ZoneEvent, class... Args>
void Tell(InstanceUnit& unit, const UnitEvent& ofUnit, const ZoneEvent& ofZone, Args&... args) {
  // Both events get the same arguments, the zone's with the zone in front. For damage that is
  // (target, attacker, HP, source) and then (zone, target, attacker, HP, source). An event whose
  // arguments differ between unit and zone cannot go through here.
  ofUnit(unit, args...);
  ofZone(unit.Parent(), unit, args...);
}

template <class UnitEvent, class ZoneEvent>
void TellOfAura(InstanceUnit& unit, AuraState& aura, Ref<AuraTemplate>& last, const UnitEvent& ofUnit,
                const ZoneEvent& ofZone) {
  // The register comes in by reference, so one helper serves launching, entering and leaving. The
  // zone hears before the unit, so this cannot be replaced by Tell without changing the order
  // handlers see.
  last = aura.Data();
  ofZone(unit.Parent(), unit, aura);
  ofUnit(unit, aura);
}

UnitEvents::HitEvent* AttackEventOf(InstanceUnit& attacker, DamageState state) {
  switch (state) {
    case DamageState::Prepare:
      return &attacker.OnAttack_Prepare;
    case DamageState::Calculation:
      return &attacker.OnAttack_Calculation;
    case DamageState::Hurt:
      return &attacker.OnAttack;
    case DamageState::Kill:
      return &attacker.OnAttack_Kill;
  }
  // A state without a case above gives null, and the caller then raises no event on the attacker.
  return nullptr;
}

}  // namespace

void ZoneReports::cb_unitActivatedCallBack(InstanceUnit& unit) {
  // The unit's place in the space is marked as changed before any handler runs.
  zone_.Space().SpaceDiv().MarkPosDirty(unit.SpaceUserTag());
  Remember(Registers.LastActivatedUnit, unit);
  Tell(unit, unit.OnActivated, zone_.OnUnitActivated);
}

void ZoneReports::cb_unitRebirthCallBack(InstanceUnit& unit) {
  Remember(Registers.LastRebirthUnit, unit);
  Tell(unit, unit.OnRebirth, zone_.OnUnitRebirth);
}

void ZoneReports::cb_unitDamageCallBack(InstanceUnit& target, InstanceUnit& attacker, int32_t reduceHP,
                                        AttackSource& source, DamageState state) {
  Remember(Registers.LastHittedUnit, target);
  Remember(Registers.LastAttackUnit, attacker);
  // One hit can be reported in several states. The attacker's event depends on the state, while
  // the target and the zone are told only at Hurt. A hit of 30 reported as Prepare, Calculation
  // and Hurt raises three events on the attacker but one OnDamage and one OnUnitDamage. The
  // registers above are written in every state.
  if (const auto* event = AttackEventOf(attacker, state)) (*event)(attacker, target, reduceHP, source);
  if (state == DamageState::Hurt) Tell(target, target.OnDamage, zone_.OnUnitDamage, attacker, reduceHP, source);
}

void ZoneReports::cb_unitDeadCallBack(InstanceUnit& unit, InstanceUnit* attacker) {
  // Without an attacker the unit counts as its own killer: its own force is used for the drop, the
  // money is added to itself, and handlers get it as both unit and killer. Handlers therefore
  // never receive a null killer.
  InstanceUnit& killer = attacker ? *attacker : unit;
  zone_.Objects().StatisticForceDead(unit);
  Remember(Registers.LastHittedUnit, unit);
  Remember(Registers.LastKilledUnit, unit);
  Remember(Registers.LastAttackUnit, killer);
  unit.Health().doDead(killer);
  unit.Health().deadDropItems(killer.Force());
  killer.AddMoney(unit.Info()->DropMoney);
  zone_.Formula().OnUnitDead(unit, killer);
  // The events come last, so handlers find the death counted, the items dropped and the money
  // paid. Moving this up would show them a death half done.
  Tell(unit, unit.OnDead, zone_.OnUnitDead, killer);
}

void ZoneReports::cb_unitTransportCallBack(InstanceUnit& unit, const Vector3& oldPos) {
  Tell(unit, unit.OnTransport, zone_.OnUnitTransport, oldPos);
}

void ZoneReports::cb_unitLaunchSkill(InstanceUnit& unit, SkillState& skill) {
  // The register keeps the skill's data and not its running state. Only the zone's event is raised
  // here.
  Registers.LastLaunchSkill = skill.Data();
  Remember(Registers.LastLaunchSkillUnit, unit);
  zone_.OnUnitLaunchSkill(zone_, unit, skill);
}

void ZoneReports::cb_unitPickUnitCallBack(InstanceUnit& picker, InstanceUnit& picked) {
  Remember(Registers.LastPickableUnit, picked);
  zone_.OnUnitPickUnit(zone_, picker, picked);
}

void ZoneReports::cb_unitGotMoneyCallBack(InstanceUnit& unit, int32_t amount) {
  zone_.OnUnitGotMoney(unit, amount);
}

void ZoneReports::cb_unitFinishStory(InstanceUnit& unit, const Text& file) {
  zone_.OnUnitFinishStory(zone_, unit, file);
}

// ---- Items ----

bool ZoneReports::cb_unitTryPickItem(InstanceUnit& unit, InstanceItem& item) {
  // The registers are set before the handlers are asked, so they name the latest attempt even when
  // it is refused. The answer of OnTryPickItem is returned as it is.
  Remember(Registers.LastPickingItem, item);
  Remember(Registers.LastPickingItemUnit, unit);
  return zone_.OnTryPickItem(zone_, unit, item);
}

void ZoneReports::cb_unitFinishPickItem(InstanceUnit& unit, InstanceItem& item) {
  zone_.OnFinishPickItem(zone_, unit, item);
}

void ZoneReports::cb_unitGotInstanceItemCallBack(InstanceUnit& unit, InstanceItem& item) {
  Remember(Registers.LastUnitGotZoneItem, item);
  Tell(unit, unit.OnGotInstanceItem, zone_.OnUnitGotInstanceItem, item);
}

void ZoneReports::cb_unitGotInventoryItemCallBack(InstanceUnit& unit, Ref<ItemTemplate> item, int32_t count) {
  Registers.LastUnitGotInventoryItem = item;
  // The unit's event carries no count while the zone's does, so the two are raised by hand instead
  // of through Tell. A handler that needs the count has to watch the zone. Losing an item works
  // the same way.
  unit.OnGotInventoryItem(unit, item);
  zone_.OnUnitGotInventoryItem(zone_, unit, item, count);
}

void ZoneReports::cb_unitLostInventoryItemCallBack(InstanceUnit& unit, Ref<ItemTemplate> item, int32_t count) {
  Registers.LastUnitLostInventoryItem = item;
  unit.OnLostInventoryItem(unit, item);
  zone_.OnUnitLostInventoryItem(zone_, unit, item, count);
}

void ZoneReports::cb_unitUseItemCallBack(InstanceUnit& unit, Ref<ItemTemplate> item, InstanceUnit& creater) {
  Registers.LastUnitUseItem = item;
  // The user and the creator are separate arguments, and only the item is kept in a register.
  Tell(unit, unit.OnUseItem, zone_.OnUnitUseItem, item, creater);
}

// ---- Buffs, auras and groups ----

void ZoneReports::cb_unitGotBuffCallBack(InstanceUnit& unit, BuffState& buff) {
  // What is kept is the buff's data, so the register does not lead back to the BuffState that was
  // gained.
  Registers.LastUnitGotBuff = buff.Data();
  Tell(unit, unit.OnGotBuff, zone_.OnUnitGotBuff, buff);
}

void ZoneReports::cb_unitLoseBuffCallBack(InstanceUnit& unit, BuffState& buff) {
  Registers.LastUnitLostBuff = buff.Data();
  Tell(unit, unit.OnLoseBuff, zone_.OnUnitLoseBuff, buff);
}

void ZoneReports::cb_OnUnitLaunchAura(InstanceUnit& unit, AuraState& aura) {
  TellOfAura(unit, aura, Registers.LastUnitLaunchAura, unit.OnLaunchAura, zone_.OnUnitLaunchAura);
}

void ZoneReports::cb_OnUnitEnterAura(InstanceUnit& unit, AuraState& aura) {
  TellOfAura(unit, aura, Registers.LastUnitEnterAura, unit.OnEnterAura, zone_.OnUnitEnterAura);
}

void ZoneReports::cb_OnUnitLeaveAura(InstanceUnit& unit, AuraState& aura) {
  TellOfAura(unit, aura, Registers.LastUnitLeaveAura, unit.OnLeaveAura, zone_.OnUnitLeaveAura);
}

void ZoneReports::cb_unitEnterAOI(InstanceUnit& unit, ObjectAoiStatus& group) {
  // The group events carry no zone; a handler reaches it through the unit's Parent.
  zone_.OnUnitEnterAOI(unit, group);
}

void ZoneReports::cb_unitLeaveAOI(InstanceUnit& unit, ObjectAoiStatus& group) {
  zone_.OnUnitLeaveAOI(unit, group);
}

// ---- Players ----

void ZoneReports::cb_playerReady(InstancePlayer& player, const Text& info) {
  zone_.OnPlayerReady(player, info);
}

void ZoneReports::cb_playerTransportScene(InstancePlayer& player, InstanceFlag& flag, int32_t nextSceneID,
                                          const Text& nextScenePosition) {
  // The player comes first, as in Tell, but the zone's event here takes no zone argument, so that
  // helper does not fit.
  player.OnTransportScene(player, flag, nextSceneID, nextScenePosition);
  zone_.OnPlayerTransportScene(player, flag, nextSceneID, nextScenePosition);
}

void ZoneReports::cb_playerCrossScene(InstancePlayer& player, int32_t nextScene) {
  // Only the player has an event for this, so a watcher of the zone does not hear of it.
  player.OnCrossScene(player, nextScene);
}

}  // namespace QuarnCore::Game3D::Host
