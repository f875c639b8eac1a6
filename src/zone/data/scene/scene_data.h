#pragma once

#include "core/collections/hash_map.h"
#include "core/function_ref.h"
#include "zone/data/scene/scene_events.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/data/scene/terrain_data.h"

namespace QuarnCore {
class IRandom;
}
namespace QuarnCore::GameData::Zone {
class TemplateManager;
}

namespace QuarnCore::GameData::Zone::ZoneEditor {

// One battle map as the editor saved it. Writing it, and asking for its grid or its serial-numbered records, fill
// caches: one thread at a time.
struct SceneData : ITemplateData {
  int32_t ID = 0;
  Text FileName;
  Text VoxelFileName;             // appended to the game-data root as it is, so it may begin with a slash
  Text BGM;                       // only kept
  Text ResourceProperty;          // only kept
  int32_t TotalTimeLimitSEC = 0;  // only kept: 0 for no limit
  Text Name;
  Text Desc;
  Ref<Array<Text>> Attributes;  // of the zone; each a key, an equals sign and a value
  int32_t SpaceDiv = 18;        // the cell size of the zone's spatial index; at least 2
  int32_t MaxPlayer = 10;       // only kept
  int32_t MaxUnit = 10000;
  bool RemoveUnitOnDisconnect = false;  // only kept
  int32_t DefaultUnitLevel = 0;         // when above 0, what the zone gives every level that is 0
  Ref<ArrayList<Ref<PointData>>> Points = New<ArrayList<Ref<PointData>>>();
  Ref<ArrayList<Ref<RegionData>>> Regions = New<ArrayList<Ref<RegionData>>>();
  Ref<ArrayList<Ref<DecorationData>>> Decorations = New<ArrayList<Ref<DecorationData>>>();
  Ref<ArrayList<Ref<UnitData>>> Units = New<ArrayList<Ref<UnitData>>>();
  Ref<ArrayList<Ref<ItemData>>> Items = New<ArrayList<Ref<ItemData>>>();
  Ref<ArrayList<Ref<AreaData>>> Areas = New<ArrayList<Ref<AreaData>>>();
  Ref<VoxelInfo> Voxel;
  Ref<TerrainData> Terrain;
  Ref<ArrayList<Ref<SceneAbilityData>>> Abilities = New<ArrayList<Ref<SceneAbilityData>>>();
  Text Script;
  Ref<ArrayList<Ref<ZoneEvent>>> Events = New<ArrayList<Ref<ZoneEvent>>>();
  Ref<ArrayList<Ref<IZoneEnvironmentVar>>> EnvironmentVars = New<ArrayList<Ref<IZoneEnvironmentVar>>>();
  Ref<ISceneProperties> Properties;  // the game's own

  SceneData();
  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }
  const Ref<ZoneInfo>& ZoneData() const { return Terrain->ZoneData(); }
  void SetTerrain(const Ref<ZoneInfo>& zonedata, bool save) { Terrain->SetTerrain(zonedata, save); }

  // ---- Forms ----

  // The client's form is the beginning of the full one. It lacks the grid's cells, the abilities, the script, the
  // events and the variables, but has the serial-numbered records of all of them.
  void WriteExternalByClient(IO::IOutputStream& output) const;
  void ReadExternalByClient(IO::IInputStream& input);
  // Written and read back with the persistence codec.
  Ref<SceneData> Clone() const { return StaticCast<SceneData>(CloneObject()); }
  Ref<Object> CloneObject() const override;
  // As of the last write or read; before those, as of the first call.
  const Ref<ArrayList<Ref<ISNData>>>& GetSerialDatas() const;

  // ---- Objects ----

  using FlagTest = FunctionRef<bool(const SceneObjectData&)>;
  // The first of the regions, decorations, way points, units, items and areas, in that order; or none.
  Ref<SceneObjectData> FindFlag(FlagTest predicate) const;
  bool TryFindFlag(FlagTest predicate, Ref<SceneObjectData>& flag) const {
    return (flag = FindFlag(predicate)) != nullptr;
  }
  Ref<SceneObjectData> GetFlagByName(const Text& name) const;
  // Whether any decoration blocks.
  bool IsDecorationChanged() const;
  template <class T>
  Ref<T> GetAbilityOf() const {
    for (const auto& ability : *Abilities) {
      if (Ref<T> found = As<T>(ability)) return found;
    }
    return nullptr;
  }

  // ---- Where players start ----

  // By force; of its enabled regions the last.
  HashMap<int32_t, Ref<RegionData>> GetStartRegions() const;
  // Enabled or not, once for each of its start abilities.
  ArrayList<Ref<RegionData>> GetStartRegionsList() const;
  // Of one start ability, drawn from `random` or else from the shared source; 0 without any.
  int32_t GetTestActorTemplateID(IRandom* random) const;
  // The first start region, behind a shuffle if a source is given, and its first start ability.
  bool TryGetTestRegion(Ref<RegionData>& region, Ref<PlayerStartAbilityData>& start, IRandom* random) const;
  // The same among those whose test actor is a known unit. `info` is a clone of that, made a player.
  bool TryGetTestUnit(const TemplateManager& templates, Ref<RegionData>& region, Ref<PlayerStartAbilityData>& start,
                      Ref<UnitInfo>& info, IRandom* random) const;

  // ---- Merging: see scene_merge.h ----

  struct CombineConflictInfo;
  class CombineDataException;
  // Replaces the objects, abilities, events and variables by those of the scenes, which it then shares with them, and
  // appends their attributes. Equal elements of one name are taken once; unequal ones are a CombineDataException. A
  // failure leaves this scene as it was.
  void Combine(const ArrayList<Ref<SceneData>>& scenes);

  QUARN_STREAMED(SceneData);

 private:
  void WriteForm(IO::IOutputStream& output, bool client) const;
  void ReadForm(IO::IInputStream& input, bool client);

  float PathFinderDistanceLimit = 100;  // only kept
  int32_t PathFinderStepLimit = 100;    // only kept
  mutable Ref<ArrayList<Ref<ISNData>>> serial_datas;
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
