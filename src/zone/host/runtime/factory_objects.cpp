/*
 * Makes the spells and items of a zone, the hate system of a unit and the abilities of a region.
 * For an ability, control starts in CreateAbility, which checks the owner, finds the record's type
 * and passes it to the matching Create method. The spawners are then filled in two steps:
 * ConfigureWaves copies the settings common to both, and its caller adds what is to be spawned.
 */
#include "zone/data/scene/scene_abilities.h"
#include "zone/host/abilities/spawn_item_ability.h"
#include "zone/host/abilities/spawn_unit_ability.h"
#include "zone/host/abilities/transport_abilities.h"
#include "zone/host/combat/hate_system.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/spells/instance_spell.h"

namespace QuarnCore::Game3D::Host {

namespace {

// What the records of the two spawners have in common.
void ConfigureWaves(AbstractSpawnAbility& spawner, const auto& data) {
  // The record type is a template parameter, so both records must have fields of these names or
  // this does not compile.
  spawner.setDelayTime(data.StartTimeDelayMS);
  spawner.setSpawnInterval(data.IntervalMS);
  spawner.setSpawnCount(data.OnceCount);
  spawner.setSpawnEffect(data.SpawnEffect);
  spawner.setLimitedAliveCount(data.AliveLimit);
  spawner.setLimitedSpawnCount(data.TotalLimit);
  spawner.setSpawnWithoutAlive(data.WithoutAlive);
  spawner.setResetOnWithoutAlive(data.ResetOnWithoutAlive);
  spawner.setUnitTag(data.UnitTag);
  spawner.setUnitName(data.UnitName);
  spawner.setUnitForce(data.Force);
  spawner.setStartDirection(data.StartDirection);
}

}  // namespace

Ref<InstanceSpell> ZoneHostFactory::CreateSpell(InstanceZone& zone, const AddSpell& add) {
  return New<InstanceSpell>(zone, add);
}

Ref<InstanceItem> ZoneHostFactory::CreateItem(InstanceZone& zone, const AddItem& add) {
  return New<InstanceItem>(zone, add);
}

std::unique_ptr<HateSystem> SimpleZoneHostFactory::CreateHateSystem(InstanceUnit& owner) {
  return std::make_unique<SimpleHateSystem>(owner);
}

Ref<Ability> ZoneHostFactory::CreateAbility(const Ref<Editor::AbilityData>& data, InstanceAttributes& owner) {
  auto* region = dynamic_cast<ZoneRegion*>(&owner);
  // The pointer form of the cast gives null for an owner that isn't a region, and such an owner
  // gets no ability.
  if (!region) return nullptr;
  // The first match wins, so a record type derived from one of these has to be tested before its
  // base.
  if (const auto units = As<Editor::SpawnUnitAbilityData>(data)) return CreateSpawnUnit(units, *region);
  if (const auto items = As<Editor::SpawnItemAbilityData>(data)) return CreateSpawnItem(items, *region);
  if (const auto portal = As<Editor::UnitTransportAbilityData>(data)) return CreateUnitTransport(portal, *region);
  if (const auto gate = As<Editor::SceneTransportAbilityData>(data)) return CreateSceneTransport(gate, *region);
  return nullptr;
}

Ref<Ability> ZoneHostFactory::CreateSpawnUnit(const Ref<Editor::SpawnUnitAbilityData>& data, ZoneRegion& region) {
  const auto spawner = New<SpawnUnitAbility>(region.Parent(), data);
  ConfigureWaves(*spawner, *data);
  // Both lists may be present and then add up: this one has a single level for all its IDs, the
  // next gives each entry its own level and percentage.
  if (data->UnitTemplatesID) spawner->addUnits(*data->UnitTemplatesID, data->UnitLevel);
  if (data->UnitTemplates) {
    for (const auto& entry : *data->UnitTemplates)
      spawner->addUnitInfo(entry->UnitTemplateID, entry->UnitLevel, entry->Percent);
  }
  spawner->setTeamFormation(data->TFormation);
  spawner->setStartPath(region.Parent(), data->StartPointName, data->StartPathHoldMinTimeMS,
                        data->StartPathHoldMaxTimeMS);
  return spawner;
}

Ref<Ability> ZoneHostFactory::CreateSpawnItem(const Ref<Editor::SpawnItemAbilityData>& data, ZoneRegion& region) {
  const auto spawner = New<SpawnItemAbility>(region.Parent(), data);
  ConfigureWaves(*spawner, *data);
  // A record without a list still gives a spawner, with its waves set but no items added.
  if (data->ItemTemplates) {
    for (const auto& entry : *data->ItemTemplates) spawner->addItemInfo(entry->ItemTemplateID, entry->Percent);
  }
  return spawner;
}

Ref<Ability> ZoneHostFactory::CreateUnitTransport(const Ref<Editor::UnitTransportAbilityData>& data,
                                                  ZoneRegion& region) {
  return New<TransportUnitAbility>(region.Parent(), data);
}

Ref<Ability> ZoneHostFactory::CreateSceneTransport(const Ref<Editor::SceneTransportAbilityData>& data,
                                                   ZoneRegion& region) {
  return New<TransportSceneAbility>(region.Parent(), data);
}

}  // namespace QuarnCore::Game3D::Host
