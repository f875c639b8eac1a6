/*
 * Chooses the class of a new unit from the type in its template, and makes the cartridge that goes
 * with a unit. Both are virtual methods of the factory, so a derived one can replace either.
 */
#include "zone/host/kinds/guard/instance_nature.h"
#include "zone/host/kinds/guard/instance_summon.h"
#include "zone/host/kinds/instance_building.h"
#include "zone/host/kinds/instance_manual.h"
#include "zone/host/kinds/instance_trigger_unit.h"
#include "zone/host/kinds/pet/instance_pet.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/unit_cartridge.h"

namespace QuarnCore::Game3D::Host {

Ref<InstanceUnit> ZoneHostFactory::CreateUnit(InstanceZone& zone, const AddUnit& add) {
  using enum UnitInfo::UnitType;
  // The template must be there, as it is read without a test.
  switch (add.info->UType) {
    case TYPE_PLAYER:
      return New<InstancePlayer>(zone, add);
    case TYPE_PET:
      return New<InstancePet>(zone, add);
    case TYPE_SUMMON:
      return New<InstanceSummon>(zone, add);
    case TYPE_BUILDING:
      return New<InstanceBuilding>(zone, add);
    case TYPE_MANUAL:
      return New<InstanceManual>(zone, add);
    case TYPE_TRIGGER:
      return New<InstanceTriggerUnit>(zone, add);
    case TYPE_NEUTRALITY:
      return New<InstanceNature>(zone, add);
    // A type without a case of its own gives a guard, so no type is refused.
    default:
      return New<InstanceGuard>(zone, add);
  }
}

std::unique_ptr<UnitCartridge> ZoneHostFactory::CreateCartridge(InstanceUnit& owner) {
  return std::make_unique<UnitCartridge>(owner);
}

}  // namespace QuarnCore::Game3D::Host
