/*
 * Bundles the arguments of each request into one plain record, so that a caller sets just the
 * fields it needs and the rest keep their defaults. There is a record each for units, items,
 * spells and buffs, and a smaller one with options for launching a skill. The records have no
 * methods and check nothing themselves.
 */
#pragma once

#include <optional>

#include "geometry/vectors/vector3.h"
#include "reflection/any.h"

// The arguments with which scripts ask a zone for something new. `arg` is passed through for the caller.

namespace QuarnCore::GameData::Instance {

// Forward declarations are enough here, as the records hold these types through Ref.
class IZonePositionObject;
class IZoneUnit;

}  // namespace QuarnCore::GameData::Instance

namespace QuarnCore::GameData::Zone {

struct AddItemEvent;
struct AddUnitEvent;
struct BuffTemplate;
struct ItemTemplate;
struct LaunchBuff;
struct LaunchSpell;
struct SpellTemplate;
struct UnitInfo;

}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::GameData::Data {

class SpellChainLevelInfo;

struct AddUnit {
  // The trailing underscore is needed because `template` is a keyword.
  Ref<Zone::UnitInfo> template_;
  Text name;
  Text player_uuid;
  Geometry::Vector3 pos;
  float direction = 0;
  uint8_t force = 0;
  int32_t level = 0;
  Ref<Instance::IZoneUnit> summoner;
  Any arg;
  Ref<Zone::AddUnitEvent> out_event;
};

struct AddItem {
  Ref<Zone::ItemTemplate> template_;
  Text name;
  Geometry::Vector3 pos;
  float direction = 0;
  uint8_t force = 0;
  Ref<Instance::IZoneUnit> creater;
  Any arg;
  Ref<Zone::AddItemEvent> out_event;
};

struct AddSpell {
  Ref<Zone::SpellTemplate> template_;
  Ref<Zone::LaunchSpell> launch;
  Ref<Instance::IZonePositionObject> sender;  // what the spell starts from
  Ref<Instance::IZoneUnit> launcher;
  uint32_t targetObjectID = 0;
  Geometry::Vector3 startPos;
  // Empty means that no position was given, which a zero vector could not express, being a valid
  // place.
  std::optional<Geometry::Vector3> targetPos;
  float direction = 0;
  Ref<SpellChainLevelInfo> chain;
  Any arg;
};

struct AddBuff {
  Ref<Zone::BuffTemplate> template_;
  Ref<Zone::LaunchBuff> launch;
  Ref<Instance::IZoneUnit> sender;
  Ref<Instance::IZoneUnit> target;
  bool equip = false;
  int32_t lifeTimeMS = 0;
  int32_t passTimeMS = 0;
  // Holds 0 to 255; larger values would wrap on conversion.
  uint8_t overLayLevel = 0;
  Any arg;
};

struct LaunchSkillParam {
  uint32_t TargetUnitID = 0;
  bool AutoFocusNearTarget = false;
  // Optional for the same reason as targetPos in AddSpell.
  std::optional<Geometry::Vector3> SpellTargetPos;
};

}  // namespace QuarnCore::GameData::Data
