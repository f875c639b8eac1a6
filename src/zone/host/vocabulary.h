#pragma once

#include <cstdint>

#include "core/collections/array_list.h"
#include "core/event.h"
#include "geometry/shapes/bounding_box.h"
#include "geometry/shapes/voxel_shapes.h"
#include "zone/data/interfaces/zone.h"
#include "zone/data/state/attack_kinds.h"
#include "zone/data/state/unit_action_status.h"
#include "zone/data/templates/spell_template.h"
#include "zone/data/templates/unit_info.h"

// The names that all of the simulation speaks, and the rules by which its objects refer to each other.
//
// Who owns. The zone owns its objects and flags, a unit its states, skills, buffs and auras.
//
// Pointers. An object that is removed stays in memory until the step ends. So within one step, arguments, results and
// working lists are plain references, or pointers where there may be none. Whatever is kept for a later step is a
// Ref, made with Hold(object), and may then lead to an object that has left the zone: `Enable` tells.
//
// Cycles. Refs between objects form cycles. `Disposing` does what others can observe; `ReleaseReferences`, which the
// zone calls later and when no code of the object is running, drops every Ref and handler that could lead to an object.
// Member objects and states refer to their owner by a plain reference, and don't use it in their destructors.

namespace QuarnCore::Voxel::Data {
class IVoxelWayPoint;
class VoxelLayer;
class VoxelWorld;
}  // namespace QuarnCore::Voxel::Data

namespace QuarnCore::Log {
class Logger;
}  // namespace QuarnCore::Log

namespace QuarnCore::GameData::Data {
class SpellChainLevelInfo;
}  // namespace QuarnCore::GameData::Data

namespace QuarnCore::GameData::Zone {
struct Action;
struct ActorRequest;
struct ActorResponse;
struct AddItemEvent;
struct AddUnitEvent;
struct Config;
struct Event;
struct GameOverEvent;
struct LockActorEvent;
struct ObjectAction;
struct SyncItemInfo;
struct SyncObjectInfo;
struct SyncUnitInfo;
struct UnitAxisAction;
struct UnitEventTemplate;
struct UnitFieldChangedEvent;
class UnitHitEvent;
struct UnitStatisticData;
struct ZeroGravityFlyOpt;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::GameData::Zone::ZoneEditor {
struct AbilityData;
class EditorTemplates;
struct ItemData;
struct PlayerStartAbilityData;
struct SceneObjectData;
struct SceneTransportAbilityData;
struct SpawnItemAbilityData;
struct SpawnUnitAbilityData;
struct UnitData;
struct UnitTransportAbilityData;
}  // namespace QuarnCore::GameData::Zone::ZoneEditor

namespace QuarnCore::Game3D::ZoneServer {
struct SendEventB2R;
struct SendMessageB2R;
struct SendMessageR2B;
}  // namespace QuarnCore::Game3D::ZoneServer

namespace QuarnCore::Game3D::Host {

// Messages and the rarer records are written Zone::UnitHitEvent, Data::QuestData, Editor::RegionData.
namespace Zone = GameData::Zone;
namespace Data = GameData::Data;
namespace Editor = GameData::Zone::ZoneEditor;

using Geometry::BoundingBox, Geometry::BoundingSphere, Geometry::Vector2, Geometry::Vector3, Geometry::VoxelCylinder,
    Geometry::VoxelFan, Geometry::VoxelRectStripe, Geometry::VoxelStripe;
using Voxel::Data::IVoxelWayPoint, Voxel::Data::VoxelLayer, Voxel::Data::VoxelWorld;

using Data::AttackReason, Data::UnitActionStatus;
using Zone::AuraTemplate, Zone::BuffTemplate, Zone::ItemTemplate, Zone::SkillTemplate, Zone::SpellTemplate,
    Zone::UnitInfo;
using CastTarget = SkillTemplate::CastTarget;
// The skill, spell or buff template that an attack is made with, or none.
using Weapon = const Object*;

using GameData::Instance::Hold, GameData::Instance::IAoiStatus, GameData::Instance::IEditArea,
    GameData::Instance::IEditDecoration, GameData::Instance::IEditFlag, GameData::Instance::IEditRegion,
    GameData::Instance::IEditWayPoint, GameData::Instance::IZone, GameData::Instance::IZoneItem,
    GameData::Instance::IZoneManualUnit, GameData::Instance::IZoneNPC, GameData::Instance::IZoneObject,
    GameData::Instance::IZonePlayer, GameData::Instance::IZonePositionObject, GameData::Instance::IZoneSpell,
    GameData::Instance::IZoneUnit, GameData::Instance::OrderDone, GameData::Instance::Visitor;

class Ability;
class AttackSource;
class AuraState;
class BuffState;
class EditorScene;
class IFormula;
class InstanceFlag;
class InstanceItem;
class InstancePlayer;
class InstanceSpell;
class InstanceUnit;
class InstanceZone;
class InstanceZoneEntity;
class InstanceZoneObject;
class InstanceZonePosition;
class ObjectAoiStatus;
class SkillState;
class State;
class StateSkill;
class ZoneArea;
class ZoneDecoration;
class ZoneRegion;
class ZoneSpaceCellNode;
class ZoneWayPoint;

using UnitList = ArrayList<InstanceUnit*>;

}  // namespace QuarnCore::Game3D::Host
