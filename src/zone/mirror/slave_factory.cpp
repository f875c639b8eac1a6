/*
 * Builds the parts of a mirror: the zone, its terrain and path finder, and the spells, items,
 * units and actor in it. The editor root is state of the whole process; it reaches a zone through
 * LoadVoxelWorld, when the terrain is made. Items and units also take over the sender of their add
 * event.
 */
#include "zone/mirror/slave_factory.h"

#include <filesystem>
#include <mutex>

#include "files/join_inside.h"
#include "voxel/world/voxel_world_manager.h"
#include "zone/data/helpers/way_point_astar.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/objects/layer_item.h"
#include "zone/mirror/space/voxel_client_terrain.h"
#include "zone/mirror/spell/layer_spell.h"

namespace QuarnCore::Game3D::Slave {
namespace {

// Guards editor_root, which is returned by copy so that no caller reads it outside the lock.
std::mutex editor_root_lock;
Text editor_root;

}  // namespace

ZoneSlaveFactory& ZoneSlaveFactory::Factory() {
  return CurrentOr<SimpleZoneSlaveFactory>();
}

std::string ZoneSlaveFactory::GameEditorRoot() {
  const std::lock_guard guard(editor_root_lock);
  // The working directory is asked for anew on each call until a root is set.
  return editor_root ? *editor_root : std::filesystem::current_path().string();
}

void ZoneSlaveFactory::SetGameEditorRoot(std::string root) {
  const std::lock_guard guard(editor_root_lock);
  editor_root = std::move(root);
}

Ref<Voxel::Data::VoxelWorld> ZoneSlaveFactory::LoadVoxelWorld(const Editor::SceneData& data) {
  std::string name = data.VoxelFileName.value_or("");
  // Leading separators go, so "/maps/a" becomes "maps/a" and is joined as a relative path. A name
  // of nothing but separators becomes empty, since the search then gives npos and everything is
  // erased.
  name.erase(0, name.find_first_not_of("/\\"));
  Ref<Voxel::Data::VoxelWorld> world;
  Voxel::Data::VoxelWorldManager::Instance().TryGetOrCreateVoxelWorld(IO::JoinInside(GameEditorRoot(), name), world);
  return world;
}

Ref<LayerZone> ZoneSlaveFactory::CreateClientZoneLayer(Ref<Editor::EditorTemplates> templates,
                                                       ILayerZoneListener* listener) {
  return New<LayerZone>(std::move(templates), listener);
}

Ref<GameData::Helper::WayPointAstar> ZoneSlaveFactory::CreateWayPointAstar(const Ref<Editor::SceneData>& data) {
  return New<GameData::Helper::WayPointAstar>(data);
}

Ref<ILayerZoneTerrain> ZoneSlaveFactory::CreateClientTerrain(const Zone::ClientEnterScene&, LayerZone& zone) {
  // zone.Data() is dereferenced, so the zone needs its scene data before its terrain is made.
  return New<VoxelClientTerrain3D>(zone, LoadVoxelWorld(*zone.Data()));
}

Ref<LayerSpell> ZoneSlaveFactory::CreateClientSpell(LayerZone& parent, const Ref<Zone::SpellTemplate>& info,
                                                    const Zone::SyncSpellInfo& syn,
                                                    const Ref<Zone::AddSpellEvent>& add) {
  // A spell is handed the add event itself; EventSender is not set here, as it is for items and
  // units.
  return New<LayerSpell>(info, syn, parent, add);
}

Ref<LayerItem> ZoneSlaveFactory::CreateClientItem(LayerZone& parent, const Ref<Zone::ItemTemplate>& info,
                                                  const Ref<Zone::SyncItemInfo>& syn,
                                                  const Ref<Zone::AddItemEvent>& add) {
  const auto item = New<LayerItem>(info, syn, parent);
  // Without an add event, EventSender is left as it was constructed.
  if (add) item->EventSender = add->sender;
  return item;
}

Ref<LayerUnit> ZoneSlaveFactory::CreateClientUnit(LayerZone& parent, const Ref<Zone::UnitInfo>& info,
                                                  const Ref<Zone::SyncUnitInfo>& syn,
                                                  const Ref<Zone::AddUnitEvent>& add) {
  const auto unit = NewUnit<LayerUnit>(info, syn, parent);
  if (add) unit->EventSender = add->sender;
  return unit;
}

Ref<LayerPlayer> ZoneSlaveFactory::CreateClientActor(LayerZone& parent, const Ref<Zone::UnitInfo>& info,
                                                     const Ref<Zone::LockActorEvent>& add) {
  // Properties is replaced on a clone, so the info passed in keeps its own. The lock event must
  // not be null, unlike the add event of an item or unit.
  const Ref<Zone::UnitInfo> own = info->Clone();
  own->Properties = add->GameServerProp;
  return NewUnit<LayerPlayer>(own, add, parent);
}

}  // namespace QuarnCore::Game3D::Slave
