/*
 * Assembles the data types of the zone into one module that is built once and shared.
 * ZoneDataModule starts with a module that refers to TriggerTypes, appends the types group by
 * group through AddTypes and finally passes it to AddMessageTypes. ZoneDataTypes runs this on its
 * first call and returns the same object ever after. A new data type has to be named in one of
 * these lists, or added by AddMessageTypes, to become part of the module.
 */
#include "zone/data/zone_data_types.h"

#include "trigger/trigger_types.h"
#include "zone/data/factory/simple_data_factory.h"
#include "zone/data/messages/message_types.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore {
namespace {

template <class... T>
void AddTypes(Module& module) {
  // The pack expands to a list of addresses, appended in the order written. The module stores only
  // pointers, so the TypeOf objects must outlive it.
  module.Types.insert(module.Types.end(), {&TypeOf<T>...});
}

Module ZoneDataModule() {
  using namespace GameData;
  using namespace GameData::Simple;
  using namespace GameData::Zone;
  using namespace GameData::Zone::ZoneEditor;
  Module module{"QuarnCore.GameData", {}, {&TriggerTypes}};
  AddTypes<ICommonConfig, IUnitProperties, IAttackProperties, IBuffProperties, IItemProperties, ISkillProperties,
           ISpellProperties, ISceneProperties, IAuraProperties, IEffectProperties, SimpleCFG, SimpleUnitProperties,
           SimpleAttackProperties, SimpleBuffProperties, SimpleItemProperties, SimpleSkillProperties,
           SimpleSpellProperties, SimpleSceneProperties, SimpleAuraProperties, SimpleEffectProperties>(module);
  AddTypes<Config, MapBlockBrushFlag, TerrainDefinitionMap::MapBlockBrush, TerrainDefinitionMap,
           UnitActionDefinitionMap::UnitActionKeyFrame, UnitActionDefinitionMap::UnitAction, UnitActionDefinitionMap>(
      module);
  // Nested types are named separately, because AddTypes adds exactly its arguments and nothing
  // that is declared inside them.
  AddTypes<AttackProp::HitMoveType, AttackProp, FuncRecord, ISNData, BaseKeyFrame, UseItem, DropItem, DropItemList,
           InventoryItem, LaunchEffect::WarningType, LaunchEffect, LaunchSkill, SeekingExpect, LaunchSpell::PosType,
           LaunchSpell::LaunchSpllSenderUnit, LaunchSpell, LaunchBuff, LaunchAura, SummonUnit, StartMove,
           BlinkMove::BlinkMoveType, BlinkMove, TeamFormation::Formation, TeamFormation, ZeroGravityFlyOpt,
           UnitAnimation>(module);
  AddTypes<AuraTemplate, BuffTemplate::KeyFrame, BuffTemplate, ItemTemplate, SkillTemplate::CastTarget,
           SkillTemplate::SelectRange, SkillTemplate, SpellTemplate::MotionType, SpellTemplate::Shape,
           SpellTemplate::VoxelAnchor, SpellTemplate::HitVoxelAnchor, SpellTemplate::AoeMotionType,
           SpellTemplate::KeyFrame, SpellTemplate, ITemplateData, UnitActionData::TargetPosEnum, UnitActionData,
           UnitActionData::KeyFrame, UnitActionData::StatusChange, UnitActionData::AttackShape::Shape,
           UnitActionData::AttackShape, UnitActionData::ThrowTarget, UnitEventTemplate, UnitInfo::UnitType, UnitInfo>(
      module);
  AddTypes<AbilityData, SceneAbilityData, UnitAbilityData, ItemAbilityData, RegionAbilityData, DecorationAbilityData,
           PointAbilityData, AreaAbilityData, PlayerStartAbilityData, SpawnUnitAbilityData,
           SpawnUnitAbilityData::SpawnUnit, UnitTransportAbilityData, SceneTransportAbilityData, SpawnItemAbilityData,
           SpawnItemAbilityData::SpawnItem, SceneData, IZoneEnvironmentVar, EventLocalVars, EventTriggers,
           EventConditions, EventActions, EventRecord, ZoneEditor::ZoneEvent, UnitEvent, ZoneVar, SceneObjectData,
           UnitData, ItemData, RegionData::Shape, RegionData, PointData, DecorationData::Shape, DecorationData,
           AreaData, TerrainData, VoxelInfo, ZoneInfo>(module);
  // Comes last, after all the lists above have been appended.
  AddMessageTypes(module);
  return module;
}

}  // namespace

const Module& ZoneDataTypes() {
  // A local static is initialised once, and concurrent first callers wait for it. The module is
  // deliberately never deleted, so the reference stays valid even while other statics are
  // destroyed at exit.
  static const Module& module = *new Module(ZoneDataModule());
  return module;
}

}  // namespace QuarnCore
