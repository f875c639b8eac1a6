/*
 * Builds the module that describes the zone's trigger nodes and hands out a reference to it. The
 * basic node types go in first; then a list of functions fills the module through one Catalogue.
 * The module also carries InstallNodes, which gives the zone editor three functions that make
 * default nodes.
 */
#include "zone/trigger/zone_trigger_types.h"

#include "reflection/access/reflection_util.h"
#include "zone/data/scene/scene_events.h"
#include "zone/data/zone_data_types.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore {
namespace {

using namespace GameData::EventTrigger;

template <class Kind, NodeName kName>
Ref<Kind> NewNamed() {
  // The name is a template argument, so each name yields a plain function without parameters that
  // can be handed on.
  return Reflection::ReflectionUtil::CreateInterface<Kind>(ZoneNodeName(kName.letters));
}

void InstallNodes() {
  // Functions are passed, not finished nodes; their places tell them apart, two triggers and then
  // an action.
  GameData::Zone::ZoneEditor::InstallZoneNodes({NewNamed<AbstractTrigger, "SceneInitialized">,
                                                NewNamed<AbstractTrigger, "BindingUnitDamaged">,
                                                NewNamed<AbstractAction, "UnitAddBuffAction">});
}

Module ZoneTriggerModule() {
  Module module{"QuarnCore.GameData.EventTrigger", {}, {&ZoneDataTypes}, &InstallNodes};
  AddNodes<ZoneAbstractAction, ZoneAbstractCondition, ZoneAbstractTrigger, LocalVar>(module);
  AddNodes<ZoneBooleanValue, ZoneIntegerValue, ZoneRealValue, ZoneStringValue>(module);
  AddNodes<UnitValue, ItemValue, FlagValue, PositionValue>(module);
  AddNodes<BuffTemplateValue, ItemTemplateValue, SkillTemplateValue, SpellTemplateValue, AuraTemplateValue>(module);

  // The catalogue writes into the local `module`, which is returned only after the last function
  // has run.
  Catalogue nodes(module);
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

}  // namespace

const Module& ZoneTriggerTypes() {
  // Built on the first call and never deleted, so the reference stays valid even while other
  // statics are destroyed at exit.
  static const Module& module = *new Module(ZoneTriggerModule());
  return module;
}

}  // namespace QuarnCore
