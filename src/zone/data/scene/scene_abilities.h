#pragma once

#include "zone/data/records/unit_options.h"
#include "zone/data/templates/unit_info.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// The settings of a behaviour that a designer attaches to a scene or to one of its objects.
struct AbilityData : FuncRecord {
  Text Name;

  // The name, or without one that of the class.
  std::string ToString() const;

  QUARN_STREAMED(AbilityData);
};

// Each kind of owner takes its own kind of ability. Only regions have concrete ones.
struct SceneAbilityData : AbilityData {
  QUARN_STREAMED(SceneAbilityData);
};
struct UnitAbilityData : AbilityData {
  QUARN_STREAMED(UnitAbilityData);
};
struct ItemAbilityData : AbilityData {
  QUARN_STREAMED(ItemAbilityData);
};
struct RegionAbilityData : AbilityData {
  QUARN_STREAMED(RegionAbilityData);
};
struct DecorationAbilityData : AbilityData {
  QUARN_STREAMED(DecorationAbilityData);
};
struct PointAbilityData : AbilityData {
  QUARN_STREAMED(PointAbilityData);
};
struct AreaAbilityData : AbilityData {
  QUARN_STREAMED(AreaAbilityData);
};

// Where the players of one force start.
struct PlayerStartAbilityData : RegionAbilityData {
  int32_t START_Force = 0;          // force whose players start here
  int32_t TestActorTemplateID = 1;  // unit template of the test actor
  int32_t TestActorLevel = 0;       // level of the test actor
  float Direction = 0;              // facing of the started unit
  Ref<ZeroGravityFlyOpt> FlyOpt;    // flight options of the started unit

  QUARN_STREAMED(PlayerStartAbilityData);
};

struct SpawnUnitAbilityData : RegionAbilityData {
  struct SpawnUnit : WithFuncID<IO::IExternalizable> {
    int32_t UnitTemplateID = 0;
    int32_t UnitLevel = 0;
    float Percent = 100;  // its chance at each spawn

    std::string ToString() const { return std::to_string(UnitTemplateID); }

    QUARN_STREAMED(SpawnUnit);
  };

  Ref<ArrayList<Ref<SpawnUnit>>> UnitTemplates = New<ArrayList<Ref<SpawnUnit>>>();
  // The older form, without levels and chances.
  Ref<ArrayList<int32_t>> UnitTemplatesID = New<ArrayList<int32_t>>();
  int32_t UnitLevel = 0;         // level of spawned units
  int32_t StartTimeDelayMS = 0;  // delay before the first spawn, ms
  int32_t IntervalMS = 5000;     // time between spawns, ms
  int32_t OnceCount = 5;
  int32_t TotalLimit = 0;     // most units spawned in total, 0 = no limit
  int32_t AliveLimit = 0;     // most spawned units alive at once, 0 = no limit
  bool WithoutAlive = false;  // spawn again only when all spawned units are dead
  uint8_t Force = 0;          // force of spawned units
  Text UnitTag;               // tag given to spawned units
  Text UnitName;              // name given to spawned units
  // When none of its units is alive, the spawner restarts its timing (the wait is then StartTimeDelayMS).
  bool ResetOnWithoutAlive = false;
  Text StartPointName;                 // way point the spawned units start their path at
  int32_t StartPathHoldMinTimeMS = 0;  // least wait at a way point before moving on, ms
  int32_t StartPathHoldMaxTimeMS = 0;  // longest wait at a way point before moving on, ms
  Text CopyDecorationShape;            // decoration whose collision shape spawned units copy
  float StartDirection = -1;           // initial facing, used only when at least 0
  Ref<LaunchEffect> SpawnEffect;       // effect played when a unit is spawned
  Ref<TeamFormation> TFormation;       // formation of the units of one spawn

  Ref<ArrayList<int32_t>> UnitTemplatesGroupID() const { return UnitTemplatesID; }
  void SetUnitTemplatesGroupID(Ref<ArrayList<int32_t>> value) { UnitTemplatesID = std::move(value); }

  QUARN_STREAMED(SpawnUnitAbilityData);
};

// Its fields mean what those of the unit spawner do.
struct SpawnItemAbilityData : RegionAbilityData {
  struct SpawnItem : WithFuncID<IO::IExternalizable> {
    int32_t ItemTemplateID = 0;
    float Percent = 100;  // its chance at each spawn

    std::string ToString() const { return std::to_string(ItemTemplateID); }

    QUARN_STREAMED(SpawnItem);
  };

  Ref<ArrayList<Ref<SpawnItem>>> ItemTemplates = New<ArrayList<Ref<SpawnItem>>>();
  int32_t StartTimeDelayMS = 0;
  int32_t IntervalMS = 5000;
  int32_t OnceCount = 5;
  int32_t TotalLimit = 0;
  int32_t AliveLimit = 0;
  bool WithoutAlive = false;
  uint8_t Force = 0;
  Text UnitTag;
  Text UnitName;
  Ref<LaunchEffect> SpawnEffect;
  float StartDirection = -1;
  bool ResetOnWithoutAlive = false;

  QUARN_STREAMED(SpawnItemAbilityData);
};

// Moves units to another place of the scene.
struct UnitTransportAbilityData : RegionAbilityData {
  Text NextPosition;  // name of the scene object the unit is moved to
  // The only unit type accepted, unless all are.
  UnitInfo::UnitType AcceptUnitType = UnitInfo::UnitType::TYPE_PLAYER;
  bool AcceptUnitTypeForAll = false;  // accept every unit type (AcceptUnitType is then ignored)
  uint8_t AcceptForce = 0;            // the only force accepted, unless all are
  bool AcceptForceForAll = false;     // accept every force (AcceptForce is then ignored)
  bool AcceptAoiStatus = true;        // also transport units across area-of-interest planes
  Ref<LaunchEffect> TransportEffect;  // effect played on transport

  QUARN_STREAMED(UnitTransportAbilityData);
};

// A gate to another scene.
struct SceneTransportAbilityData : RegionAbilityData {
  int32_t NextSceneID = 0;
  Text NextScenePosition;  // a way point of that scene
  uint8_t AcceptForce = 0;
  bool AcceptForceForAll = false;
  bool AcceptAoiStatus = true;
  Ref<LaunchEffect> TransportEffect;

  QUARN_STREAMED(SceneTransportAbilityData);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
