/*
 * Describes the record of a unit's scripted events and finds one of them by name.
 */
#include "zone/data/templates/unit_event_template.h"

#include "zone/data/records/describe.h"
#include "zone/data/scene/scene_events.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(UnitEventTemplate) {
  d.Class("QuarnCore.GameData.Zone.UnitEventTemplate", Base<ITemplateData>, IO::MessageTypeAttribute(0x4015),
          DescAttribute("单位事件触发"));
  QUARN_FIELD(ID, DescAttribute("ID"));
  QUARN_FIELD(Name, DescAttribute("单位事件触发名字"), LocalizationTextAttribute());
  QUARN_FIELD(IsDuplicating, DescAttribute("触发器支持多个实例"));
  QUARN_FIELD(Events, DescAttribute("所有事件"));
}

// Scans in list order and skips empty entries. If two events share a name, the later one can't be
// reached here; a missing list counts as no match.
Ref<ZoneEditor::UnitEvent> UnitEventTemplate::GetEvent(const Text& name) const {
  if (!Events) return nullptr;
  for (const auto& event : *Events) {
    if (event && event->Name == name) return event;
  }
  return nullptr;
}

}  // namespace QuarnCore::GameData::Zone
