/*
 * Declares, without defining them, the types that the zone interfaces pass by reference, pointer
 * or Ref, so a header can name them without pulling in their definitions. Code that reads a member
 * or creates such an object must include the real definition first.
 */
#pragma once

#include <cstdint>

// The names that the interfaces of a running zone speak of.

namespace QuarnCore {
class IRandom;
class TimeTaskMS;
}  // namespace QuarnCore

namespace QuarnCore::Geometry {
struct BoundingBox;
struct BoundingSphere;
struct VoxelCylinder;
}  // namespace QuarnCore::Geometry

namespace QuarnCore::GameData::Data {
// The fixed underlying type makes an enum complete here, so interfaces can take and return it by
// value. The definition must repeat the same type, or code that sees both won't compile.
enum class AttackReason : uint8_t;
enum class UnitActionStatus : uint8_t;
struct AddItem;
struct AddUnit;
struct EnvironmentVar;
struct IZoneShape;
class IZoneUnitStatistic;
struct LaunchSkillParam;
struct QuestData;
}  // namespace QuarnCore::GameData::Data

namespace QuarnCore::GameData::Zone {
struct AuraTemplate;
struct BuffTemplate;
struct ItemTemplate;
struct IUnitVisibleData;
struct LaunchSpell;
struct ObjectEvent;
struct SkillTemplate;
struct SpellTemplate;
class TemplateManager;
struct UnitInfo;
struct ZoneEvent;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::GameData::Zone::ZoneEditor {
struct AreaData;
struct DecorationData;
struct PointData;
struct RegionData;
struct SceneData;
}  // namespace QuarnCore::GameData::Zone::ZoneEditor

namespace QuarnCore::GameData::Instance {
class IAoiStatus;
class IEditArea;
class IEditDecoration;
class IEditFlag;
class IEditRegion;
class IEditWayPoint;
class IZone;
class IZoneItem;
class IZoneManualUnit;
class IZoneNPC;
class IZoneObject;
class IZonePlayer;
class IZonePositionObject;
class IZoneSpell;
class IZoneUnit;
}  // namespace QuarnCore::GameData::Instance
