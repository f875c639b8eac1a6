#include "zone/mirror/objects/object_map.h"

#include "zone/mirror/objects/layer_item.h"
#include "zone/mirror/spell/layer_spell.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {

Ref<LayerUnit> LayerObjectMap::GetUnitByTemplateID(int32_t templateID) const {
  return Hold(ForEachUnits([&](LayerUnit& unit) { return unit.TemplateID() == templateID; }));
}

LayerEditorUnit* LayerObjectMap::GetUnitFlagByTemplateID(int32_t templateID) const {
  return FindFlag<LayerEditorUnit>([&](LayerEditorUnit& flag) { return flag.Data->UnitTemplateID == templateID; });
}

void LayerObjectMap::Add(const Ref<LayerZoneObject>& obj) {
  const uint32_t id = obj->ObjectID();
  objects_.Add(id, obj);
  if (const auto unit = As<LayerUnit>(obj)) {
    units_.Add(id, unit);
    if (const Text& uuid = unit->PlayerUUID(); uuid && !uuid->empty()) players_.Put(*uuid, unit);
  } else if (const auto item = As<LayerItem>(obj)) {
    items_.Add(id, item);
  } else if (const auto spell = As<LayerSpell>(obj)) {
    spells_.Add(id, spell);
  }
}

Ref<LayerZoneObject> LayerObjectMap::RemoveObjectByKey(uint32_t id) {
  Ref<LayerZoneObject> removed;
  if (!objects_.TryRemove(id, removed)) return nullptr;
  items_.Remove(id);
  spells_.Remove(id);
  if (Ref<LayerUnit> unit; units_.TryRemove(id, unit)) {
    // Not by its identity: a simulation in this process may have changed that in the record that they share.
    for (const auto& [uuid, player] : players_) {
      if (player != unit) continue;
      players_.Remove(uuid);
      break;
    }
  }
  return removed;
}

// Emptied first: an agent that ends with its actor may look into the zone.
void LayerObjectMap::Dispose() {
  const LayerObjectMap gone = std::exchange(*this, {});
  for (const auto& object : gone.Objects()) object->Dispose();
  for (const auto& flag : gone.Flags()) flag->Dispose();
}

}  // namespace QuarnCore::Game3D::Slave
