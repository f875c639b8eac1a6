/*
 * Spawns ground items from a list of templates: the entry in turn gives a chance and a template,
 * and each item is built on its own clone of that template.
 */
#include "zone/host/abilities/spawn_item_ability.h"

#include "zone/data/templates/template_manager.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void SpawnItemAbility::addItemInfo(int32_t templateID, float percent) {
  if (const auto info = Zone().Templates()->GetItem(templateID)) mSpawnUnitTemplates.Add({info->Clone(), percent});
}

InstanceZoneObject* SpawnItemAbility::SpawnObject(const TeamMember* member) {
  const Entry& entry = mSpawnUnitTemplates[EntryInTurn()];
  const auto place = DrawPlace(entry.Percent, member);
  // Without a place nothing is added to the zone.
  if (!place) return nullptr;
  return Zone().Objects().AddItem(entry.Item->Clone(), mUnitName, place->pos, place->direction, mUnitForce, nullptr);
}

}  // namespace QuarnCore::Game3D::Host
