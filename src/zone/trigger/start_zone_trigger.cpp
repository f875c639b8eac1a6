/*
 * Builds the one module that holds the zone's node classes and hands it to the scene events,
 * together with functions that create their default nodes. The abstract families go in first; then
 * each subject adds its own nodes through a shared Catalogue that writes into the same module.
 */
#include "zone/trigger/start_zone_trigger.h"

#include "reflection/access/reflection_util.h"
#include "zone/data/scene/scene_events.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore {
namespace {

using namespace GameData::EventTrigger;

Module ZoneTriggerModule() {
  Module module{"QuarnCore.GameData.EventTrigger", {}};
  AddNodes<ZoneAbstractAction, ZoneAbstractCondition, ZoneAbstractTrigger, LocalVar>(module);
  AddNodes<ZoneBooleanValue, ZoneIntegerValue, ZoneRealValue, ZoneStringValue>(module);
  AddNodes<UnitValue, ItemValue, FlagValue, PositionValue>(module);
  AddNodes<BuffTemplateValue, ItemTemplateValue, SkillTemplateValue, SpellTemplateValue, AuraTemplateValue>(module);

  Catalogue nodes(module);
  // A subject's nodes get into the module only through its function in this list, so a new subject
  // has to be added here.
  for (const auto add :
       {AddHappeningTriggers, AddSceneTriggers,   AddFlagActions,    AddSpawnActions,        AddUnitActions,
        AddIterationActions,  AddUnitOrders,      AddNpcOrders,      AddPresentationActions, AddUnitValues,
        AddFlagAndItemValues, AddPositionValues,  AddZoneConditions, AddZoneIntegers,        AddRealsAndTexts,
        AddZoneVariables,     AddAttributeValues, AddFieldValues,    AddTemplateValues,      AddQuestNodes,
        AddAoiNodes}) {
    add(nodes);
  }
  return module;
}

template <class Kind, NodeName kName>
Ref<Kind> NewNamed() {
  return Reflection::ReflectionUtil::CreateInterface<Kind>(ZoneNodeName(kName.letters));
}

}  // namespace

void StartZoneTrigger() {
  // The static runs the lambda on the first call only, and calls from other threads wait for it to
  // finish. If it throws, the next call tries again.
  [[maybe_unused]] static const Module& module = []() -> const Module& {
    // Allocated and never deleted, because the installed nodes keep being reached through this
    // address after the function returns.
    const Module& nodes = *new Module(ZoneTriggerModule());
    // The creators are passed as functions, not called here, so each new default node is an object
    // of its own.
    GameData::Zone::ZoneEditor::InstallZoneNodes({&nodes, NewNamed<AbstractTrigger, "SceneInitialized">,
                                                  NewNamed<AbstractTrigger, "BindingUnitDamaged">,
                                                  NewNamed<AbstractAction, "UnitAddBuffAction">});
    return nodes;
  }();
}

}  // namespace QuarnCore
