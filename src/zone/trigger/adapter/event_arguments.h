#pragma once

#include "trigger/model/event_interfaces.h"
#include "zone/data/interfaces/zone_fwd.h"

// The scripts of a zone speak the words of the engine of scripts and those of the zone's interfaces.
namespace QuarnCore::GameData::EventTrigger {

using namespace QuarnCore::EventTrigger;
using namespace Instance;

// What a firing in a zone is about. A happening fills the members that it has something for.
struct EventArguments final : IEventArguments {
  Ref<IZoneUnit> TriggingUnit;
  Ref<IEditFlag> TriggingFlag;
  Ref<IZoneItem> TriggingItem;
  Ref<IZoneSpell> TriggingSpell;
  Ref<Zone::ItemTemplate> TriggingItemTemplate;
  Ref<Zone::BuffTemplate> TriggingBuffTemplate;
  Ref<IZoneUnit> TriggingBuffSender;
  Ref<Zone::SkillTemplate> TriggingSkillTemplate;
  Ref<Zone::SpellTemplate> TriggingSpellTemplate;
  Ref<Zone::AuraTemplate> TriggingAuraTemplate;
  Ref<IZoneUnit> TriggingAuraOwner;
  Text TriggingQuestID;
  Text TriggingQuestStatusValue;
  Text TriggingQuestStatusKey;
  Ref<IZoneUnit> IteratingUnit;  // of the pass of a loop
  Ref<IZoneItem> IteratingItem;
  Ref<IAoiStatus> TriggerAoiStatus;

  EventArguments();
  EventArguments(const EventArguments&);
  EventArguments& operator=(const EventArguments&);
  ~EventArguments() override;

  // A copy to hand to an executor or an action. It shares the attributes, if there are any yet.
  Ref<EventArguments> Copy() const;

  // TriggingFlag when it is of that kind.
  Ref<IEditRegion> TriggingRegion() const;
  Ref<IEditWayPoint> TriggingPoint() const;
  Ref<IEditDecoration> TriggingDecoration() const;
  Ref<IEditArea> TriggingArea() const;
};

}  // namespace QuarnCore::GameData::EventTrigger
