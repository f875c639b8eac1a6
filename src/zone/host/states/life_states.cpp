/*
 * Holds the states in which a unit does not act by its own decision: stunned, dead and being
 * revived. A corpse counts down to its removal or its rebirth, and the rebirth state then leads to
 * spawning, to the unit's next decision, or back to death. In each, onBlock returns true to let
 * the new state in.
 */
#include "zone/host/states/life_states.h"

#include "zone/host/states/basic_states.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

StateStun::StateStun(InstanceUnit& owner) : State(owner) {
  MarkKind(StateKind::Stun);
  MarkKind(StateKind::NoneControllable);
}

bool StateStun::onBlock(State& newState) {
  // Death gets in only if the unit really is dead. Once the stun is over, any state may follow.
  return newState.Is(StateKind::Damage) || (unit.IsDead() && newState.Is(StateKind::Dead)) ||
         newState.IsCounterSkill() || !unit.IsStun();
}

void StateStun::onStart() {
  unit.SetActionStatus(UnitActionStatus::Stun);
}

void StateStun::onUpdate() {
  if (!unit.IsStun()) unit.DoSomething();
}

StateDead::StateDead(InstanceUnit& owner, InstanceZoneObject& killer, bool isCrushed)
    : State(owner), attacker(Hold(killer)), crushed(isCrushed) {
  MarkKind(StateKind::Dead);
  MarkKind(StateKind::NoneControllable);
}

bool StateDead::onBlock(State& newState) {
  // A unit that is no longer dead may leave for any state, however it was revived.
  return newState.Is(StateKind::Rebirth) || !unit.IsDead();
}

void StateDead::onStart() {
  unit.SetActionStatus(UnitActionStatus::Dead);
  rebirth_time.Reset(unit.RebirthTimeMS());
  dead_time.Reset(unit.Info()->DeadTimeMS);
  if (const auto& spell = unit.Info()->DeadLaunchSpell)
    zone.Spells().unitLaunchSpell(unit, spell, 0, {unit.Position()});
}

void StateDead::onUpdate() {
  // A rebirth time above 0 keeps the corpse from being removed. With a dead time of 3000 and a
  // rebirth time of 10000, nothing happens at 3000 and the rebirth starts at 10000; with a rebirth
  // time of 0, the unit is removed at 3000.
  const bool returns = unit.RebirthTimeMS() > 0;
  if (dead_time.Update(zone.UpdateIntervalMS()) && !returns) unit.RemoveFromParent();
  if (rebirth_time.Update(zone.UpdateIntervalMS()) && returns) unit.StartRebirth(0, 0);
}

StateRebirth::StateRebirth(InstanceUnit& owner, int32_t hp, int32_t mp) : State(owner), max_hp(hp), max_mp(mp) {
  MarkKind(StateKind::Rebirth);
  MarkKind(StateKind::NoneControllable);
}

void StateRebirth::onStart() {
  unit.SetActionStatus(UnitActionStatus::Rebirth);
}

void StateRebirth::onUpdate() {
  // The flag is set before the revival because onBlock refuses other states until then, including
  // those requested below. It also makes later updates do nothing, so the unit is revived once.
  if (std::exchange(is_done, true)) return;
  unit.Health().doRebirth(max_hp, max_mp);
  if (unit.IsDead()) {  // whoever was told of it has taken its life again
    // No other killer is known here, so the unit stands in as its own.
    unit.changeState(New<StateDead>(unit, unit, false));
    return;
  }
  if (unit.IsPaused()) unit.SetActionStatus(UnitActionStatus::Idle);  // it sleeps on, in this state
  if (const int32_t spawnTimeMS = unit.Info()->SpawnTimeMS; spawnTimeMS > 0) {
    unit.changeState(New<StateSpawn>(unit, spawnTimeMS));
  } else {
    unit.DoSomething();
  }
}

}  // namespace QuarnCore::Game3D::Host
