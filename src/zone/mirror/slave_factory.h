#pragma once

#include <string>

#include "core/in_force.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Voxel::Data {
class VoxelWorld;
}

namespace QuarnCore::Game3D::Slave {

// Makes a mirror and all that is in it. A game that has its own kinds makes a derived factory, at start-up.
class ZoneSlaveFactory : public Replaceable<ZoneSlaveFactory> {
 public:
  // Without another, a SimpleZoneSlaveFactory.
  static ZoneSlaveFactory& Factory();

  // Below which the scenes' voxel files lie; the working directory until it is set. Any thread.
  static std::string GameEditorRoot();
  static void SetGameEditorRoot(std::string root);
  // The scene's world from there, loaded once for all zones. A file name that leads out of the root is an error.
  static Ref<Voxel::Data::VoxelWorld> LoadVoxelWorld(const Editor::SceneData& data);

  virtual Ref<LayerZone> CreateClientZoneLayer(Ref<Editor::EditorTemplates> templates, ILayerZoneListener* listener);
  virtual Ref<GameData::Helper::WayPointAstar> CreateWayPointAstar(const Ref<Editor::SceneData>& data);
  virtual Ref<ILayerZoneTerrain> CreateClientTerrain(const Zone::ClientEnterScene& enter, LayerZone& zone);

  // `add` is none for an object that came with a list of all that are in view.
  virtual Ref<LayerSpell> CreateClientSpell(LayerZone& parent, const Ref<Zone::SpellTemplate>& info,
                                            const Zone::SyncSpellInfo& syn, const Ref<Zone::AddSpellEvent>& add);
  virtual Ref<LayerItem> CreateClientItem(LayerZone& parent, const Ref<Zone::ItemTemplate>& info,
                                          const Ref<Zone::SyncItemInfo>& syn, const Ref<Zone::AddItemEvent>& add);
  virtual Ref<LayerUnit> CreateClientUnit(LayerZone& parent, const Ref<Zone::UnitInfo>& info,
                                          const Ref<Zone::SyncUnitInfo>& syn, const Ref<Zone::AddUnitEvent>& add);
  // The actor gets a copy of the template, with the server's properties.
  virtual Ref<LayerPlayer> CreateClientActor(LayerZone& parent, const Ref<Zone::UnitInfo>& info,
                                             const Ref<Zone::LockActorEvent>& add);
  virtual Text ToClientDisplayName(const Zone::UnitInfo& info, const Zone::SyncUnitInfo&) { return info.Name; }

 protected:
  // A unit is constructed, then initialised, since it calls operations that its own kind overrides.
  template <class Unit, class... Args>
  static Ref<Unit> NewUnit(Args&&... args) {
    const auto unit = New<Unit>(std::forward<Args>(args)...);
    try {
      unit->Init();
    } catch (...) {
      unit->Dispose();
      throw;
    }
    return unit;
  }
};

class SimpleZoneSlaveFactory : public ZoneSlaveFactory {};

}  // namespace QuarnCore::Game3D::Slave
