/*
 * Builds the one namespace that the executors of zones share. The constructor registers the
 * starting node of each listed family, then the members that scripts may name, first of the
 * classes and then of the interfaces. Callers get it as const, so what belongs to it is registered
 * in the constructor.
 */
#include "zone/trigger/adapter/zone_event_name_space.h"

#include "zone/data/factory/game_properties.h"
#include "zone/data/interfaces/zone.h"
#include "zone/data/settings/config.h"
#include "zone/data/templates/unit_info.h"
#include "zone/trigger/bases/zone_values.h"

namespace QuarnCore::GameData::EventTrigger {

const ZoneEventNameSpace& ZoneEventNameSpace::Instance() {
  // Made once, at the first call, and never deleted, so references to it stay valid even while
  // other statics are destroyed at exit.
  static const auto& instance = *new ZoneEventNameSpace;
  return instance;
}

ZoneEventNameSpace::ZoneEventNameSpace() {
  // Each pair names a family and a node nested in it: for FlagValue, "TriggingRegion" is looked up
  // inside FlagValue. The repeated "Trigging" therefore finds a different node for each family.
  const std::pair<const Type&, std::string_view> families[] = {
      {TypeOf<UnitValue>(), "Trigging"},          {TypeOf<ItemValue>(), "Trigging"},
      {TypeOf<FlagValue>(), "TriggingRegion"},    {TypeOf<PositionValue>(), "PositionOfUnit"},
      {TypeOf<ItemTemplateValue>(), "Trigging"},  {TypeOf<BuffTemplateValue>(), "Trigging"},
      {TypeOf<AuraTemplateValue>(), "Trigging"},  {TypeOf<SpellTemplateValue>(), "Trigging"},
      {TypeOf<SkillTemplateValue>(), "Trigging"},
  };
  for (const auto& [family, initial] : families) RegistBaseValueType(family, &NestedNodeType(family, initial));

  RegistClassFields({&TypeOf<Zone::Config>(), &TypeOf<Zone::UnitInfo>(), &TypeOf<Zone::ItemTemplate>(),
                     &TypeOf<Zone::SkillTemplate>(), &TypeOf<Zone::SpellTemplate>(), &TypeOf<Zone::BuffTemplate>(),
                     &TypeOf<Zone::AuraTemplate>()});
  RegistInterfaceFields({&TypeOf<ICommonConfig>(), &TypeOf<IUnitProperties>(), &TypeOf<ISkillProperties>(),
                         &TypeOf<ISpellProperties>(), &TypeOf<IItemProperties>(), &TypeOf<IBuffProperties>(),
                         &TypeOf<IAuraProperties>(), &TypeOf<ISceneProperties>(), &TypeOf<IZone>(),
                         &TypeOf<IZoneUnit>(), &TypeOf<IZoneItem>(), &TypeOf<IZoneUnitVirtual>(),
                         &TypeOf<IZoneUnitComponent>()});
}

}  // namespace QuarnCore::GameData::EventTrigger
