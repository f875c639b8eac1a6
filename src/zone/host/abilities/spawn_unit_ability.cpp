/*
 * Spawns units from a list of entries, each with its info, level and chance. SpawnObject adds one
 * unit and gives a guard its post; OnObjectSpawned then hooks guards onto the start path, if one
 * is set. The path is followed only from the unit's activation, so the hook is a handler that
 * carries its own copy of the path settings.
 */
#include "zone/host/abilities/spawn_unit_ability.h"

#include <algorithm>

#include "zone/data/scene/scene_abilities.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/flags/zone_decoration.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// Null for everything but guards, so callers use it both as the test and as the cast.
IZoneNPC* AsSpawnedGuard(InstanceUnit& unit) {
  return unit.Is(ObjectKind::Guard) ? dynamic_cast<IZoneNPC*>(&unit) : nullptr;
}

}  // namespace

SpawnUnitAbility::SpawnUnitAbility(InstanceZone& zone, const Ref<Editor::SpawnUnitAbilityData>& data)
    : AbstractSpawnAbility(zone, data), metaData(data) {}

void SpawnUnitAbility::addUnitInfo(Ref<UnitInfo> info, int32_t level, float percent) {
  mSpawnUnitTemplates.Add({std::move(info), level, percent});
}

void SpawnUnitAbility::addUnitInfo(int32_t templateID, int32_t level, float percent) {
  if (const auto info = Zone().Templates()->GetUnit(templateID)) addUnitInfo(info->Clone(), level, percent);
}

void SpawnUnitAbility::addUnits(const ArrayList<int32_t>& templateIDs, int32_t level) {
  for (const int32_t templateID : templateIDs) addUnitInfo(templateID, level, 100);
}

ZoneWayPoint* SpawnUnitAbility::setStartPath(InstanceZone& zone, const Text& name, int32_t holdMinTimeMS,
                                             int32_t holdMaxTimeMS) {
  // An unknown name clears the path set before; the old hold times may then stay, as they are read
  // only together with a path.
  mStartPath = zone.Flags().getFlagAs<ZoneWayPoint>(name);
  if (mStartPath) {
    mStartPathMinHoldTimeMS = holdMinTimeMS;
    mStartPathMaxHoldTimeMS = holdMaxTimeMS;
  }
  return mStartPath;
}

int32_t SpawnUnitAbility::AliveCount() const {
  const auto units = Zone().ObjectPool().AllocList<InstanceUnit*>();
  getSpawnedObjects(*units);
  return static_cast<int32_t>(std::ranges::count_if(*units, [](const auto* unit) { return !unit->IsDead(); }));
}

InstanceZoneObject* SpawnUnitAbility::SpawnObject(const TeamMember* member) {
  // A copy, which stays valid even if the list of entries changes while the unit is being added.
  const Entry entry = mSpawnUnitTemplates[EntryInTurn()];
  const auto place = DrawPlace(entry.Percent, member);
  if (!place) return nullptr;
  AddUnit add =
      ObjectRegistry::UnitRecord(entry.Unit, mUnitName, mUnitForce, entry.Level, place->pos, place->direction);
  InstanceUnit* const unit = Zone().Objects().TryAddUnit(add);
  if (!unit) return nullptr;
  if (IZoneNPC* guard = AsSpawnedGuard(*unit)) guard->SetOrginPosition(place->pos);
  // The decoration is looked up at each spawn; if none has that name, the unit keeps its own
  // shape.
  if (const auto* decoration = Zone().Flags().getFlagAs<ZoneDecoration>(metaData->CopyDecorationShape)) {
    decoration->LendShapeTo(*unit);
  }
  return unit;
}

void SpawnUnitAbility::OnObjectSpawned(InstanceZoneObject& object) {
  InstanceUnit& unit = Required(object.AsKind<InstanceUnit>());
  if (mStartPath && AsSpawnedGuard(unit)) SendAlongPathWhenActivated(unit);
}

// The handler goes with the unit's other handlers when that is removed.
void SpawnUnitAbility::SendAlongPathWhenActivated(InstanceUnit& guard) const {
  // The path and times are captured by value, so a later setStartPath affects only the guards
  // spawned after it.
  guard.OnActivated.Subscribe(
      [start = mStartPath, least = mStartPathMinHoldTimeMS, most = mStartPathMaxHoldTimeMS](InstanceUnit& unit) {
        // Both must be zero for a march: times of 0 and 2000 already make it a patrol.
        if (least == 0 && most == 0) {
          AsSpawnedGuard(unit)->AttackTo(Hold(*start));
        } else {
          AsSpawnedGuard(unit)->PatrolWith(Hold(*start), least, most);
        }
      });
}

}  // namespace QuarnCore::Game3D::Host
