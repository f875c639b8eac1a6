#pragma once

#include <algorithm>

#include "geometry/cmath.h"
#include "zone/data/scene/scene_object_data.h"

namespace QuarnCore::GameData::Data {
struct IZoneShape;
}

// The kinds of scene objects. Directions are radians; the `WithAngle` forms read and write them in degrees.
namespace QuarnCore::GameData::Zone::ZoneEditor {

struct UnitData : SceneObjectData {
  int32_t UnitTemplateID = 0;
  int32_t UnitLevel = 0;
  uint8_t Force = 0;
  float Direction = 0;
  float Scale = 1;  // only kept
  Text UnitTag;
  Text StartPointName;       // name of the way point the unit starts its path at
  Text CopyDecorationShape;  // name of a decoration whose collision shape the unit copies
  Ref<ArrayList<Ref<UnitAbilityData>>> Abilities = New<ArrayList<Ref<UnitAbilityData>>>();

  UnitData() { Color = ColorValueAttribute::FromARGB(255, 240, 240, 255); }
  float Radius() const override { return 1; }
  ArrayList<Ref<AbilityData>> GetAbilities() const override { return ArrayList<Ref<AbilityData>>(*Abilities); }
  float DirectionWithAngle() const { return CMath::RadianToAngle(Direction); }
  void SetDirectionWithAngle(float angle) { Direction = CMath::AngleToRadian(angle); }

  QUARN_STREAMED(UnitData);
};

struct ItemData : SceneObjectData {
  int32_t ItemTemplateID = 0;
  uint8_t Force = 0;
  float Direction = 0;
  Ref<ArrayList<Ref<ItemAbilityData>>> Abilities = New<ArrayList<Ref<ItemAbilityData>>>();

  ItemData() { Color = ColorValueAttribute::COLOR_YELLOW; }
  float Radius() const override { return 1; }
  ArrayList<Ref<AbilityData>> GetAbilities() const override { return ArrayList<Ref<AbilityData>>(*Abilities); }
  float DirectionWithAngle() const { return CMath::RadianToAngle(Direction); }
  void SetDirectionWithAngle(float angle) { Direction = CMath::AngleToRadian(angle); }

  QUARN_STREAMED(ItemData);
};

// A place that notices units, and may spawn or move them.
struct RegionData : SceneObjectData {
  enum class Shape : int32_t { RECTANGLE, ROUND };

  Shape RegionType = Shape::ROUND;
  float R = 10;
  float W = 10;
  float H = 10;
  Ref<ArrayList<Ref<RegionAbilityData>>> Abilities = New<ArrayList<Ref<RegionAbilityData>>>();

  RegionData() { Color = ColorValueAttribute::COLOR_OLIVE; }
  float Radius() const override { return IsRound() ? R : std::max(W, H) / 2; }
  ArrayList<Ref<AbilityData>> GetAbilities() const override { return ArrayList<Ref<AbilityData>>(*Abilities); }
  bool IsRound() const { return RegionType == Shape::ROUND; }

  QUARN_STREAMED(RegionData);
};
QUARN_DESCRIBED_ENUM(RegionData::Shape);

// A way point.
struct PointData : SceneObjectData {
  bool IsPathAnchor = false;                                // only kept
  Ref<ArrayList<Text>> NextNames = New<ArrayList<Text>>();  // the names of its neighbours
  Ref<ArrayList<Ref<PointAbilityData>>> Abilities = New<ArrayList<Ref<PointAbilityData>>>();

  PointData() { Color = ColorValueAttribute::COLOR_LIGHT_BLUE; }
  float Radius() const override { return 1; }
  ArrayList<Ref<AbilityData>> GetAbilities() const override { return ArrayList<Ref<AbilityData>>(*Abilities); }

  QUARN_STREAMED(PointData);
};

// Scenery, or a wall of air.
struct DecorationData : SceneObjectData {
  enum class Shape : int32_t { RECTANGLE, ROUND, STRIP };

  Shape RegionType = Shape::ROUND;
  float R = 5;
  float W = 10;
  float H = 10;
  float StripDirection = 0;
  bool Blockable = false;
  int32_t BlockValue = ColorValueAttribute::COLOR_GREEN;  // block value when blocking, ARGB
  float GridSizeW = 0;                                    // tile grid width inside an air wall
  float GridSizeH = 0;                                    // tile grid height inside an air wall
  Text ResourceID;                                        // only kept
  Text ResourceID_Enabled;                                // only kept: effect played when it comes into being
  Text ResourceID_Disabled;                               // only kept: effect played when it vanishes
  float Direction = 0;                                    // of the effects
  Text AnimName;                                          // only kept
  float Scale = 1;                                        // only kept
  Text SoundAmbient;                                      // only kept
  Ref<ArrayList<Ref<DecorationAbilityData>>> Abilities = New<ArrayList<Ref<DecorationAbilityData>>>();

  DecorationData() { Color = ColorValueAttribute::COLOR_LIGHT_GREEN; }
  float Radius() const override { return IsRound() ? R : std::max(W, H) / 2; }
  ArrayList<Ref<AbilityData>> GetAbilities() const override { return ArrayList<Ref<AbilityData>>(*Abilities); }
  bool IsRound() const { return RegionType == Shape::ROUND; }
  bool IsShapDirectionality() const { return RegionType == Shape::STRIP; }
  float DirectionWithAngle() const { return CMath::RadianToAngle(Direction); }
  void SetDirectionWithAngle(float angle) { Direction = CMath::AngleToRadian(angle); }
  float StripDirectionWithAngle() const { return CMath::RadianToAngle(StripDirection); }
  void SetStripDirectionWithAngle(float angle) { StripDirection = CMath::AngleToRadian(angle); }

  // What it blocks; none for a RegionType that is no member.
  Ref<Data::IZoneShape> ToZoneShape() const;
  // Appends the places of its tiles, in its own frame: along a strip is x. A grid that is absurdly fine is an
  // OverflowError.
  void GetResourcePoints(ArrayList<Geometry::Vector2>& list) const;

  QUARN_STREAMED(DecorationData);
};
QUARN_DESCRIBED_ENUM(DecorationData::Shape);

// A force's ground.
struct AreaData : SceneObjectData {
  uint8_t Force = 0;  // only kept
  float W = 10;
  float H = 10;
  Ref<ArrayList<Ref<AreaAbilityData>>> Abilities = New<ArrayList<Ref<AreaAbilityData>>>();

  AreaData() { Color = ColorValueAttribute::COLOR_RED; }
  float Radius() const override { return std::max(W, H) / 2; }
  ArrayList<Ref<AbilityData>> GetAbilities() const override { return ArrayList<Ref<AbilityData>>(*Abilities); }

  QUARN_STREAMED(AreaData);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
