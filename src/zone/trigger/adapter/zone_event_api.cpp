/*
 * Passes an event's requests on to its zone, so that variables, timers, tasks and random numbers
 * belong to the zone and not to the event, even when the event is bound to a unit.
 */
#include "zone/trigger/adapter/zone_event_api.h"

#include "zone/data/interfaces/zone.h"

namespace QuarnCore::GameData::EventTrigger {

// The unit must not be none. zone_ is declared before unit_, so the zone is read from `unit`
// before the move empties it; with the members swapped, this would dereference an empty reference.
ZoneEventTriggerAdapterAPI::ZoneEventTriggerAdapterAPI(Ref<IZoneUnit> unit)
    : zone_(unit->Zone()), unit_(std::move(unit)) {}

const Zone::TemplateManager& ZoneEventTriggerAdapterAPI::Templates() const {
  return *zone_.Templates();
}

std::string ZoneEventTriggerAdapterAPI::ToString() const {
  return "QuarnCore.GameData.EventTrigger.ZoneEventTriggerAdapterAPI";
}

IRandom& ZoneEventTriggerAdapterAPI::RandomN() {
  return zone_.RandomN();
}

void ZoneEventTriggerAdapterAPI::Run(std::function<void()> task) {
  zone_.Run(std::move(task));
}

Ref<TimeTaskMS> ZoneEventTriggerAdapterAPI::AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat,
                                                        TickHandler handler) {
  return zone_.AddTimeTask(intervalMS, delayMS, repeat, std::move(handler));
}

void ZoneEventTriggerAdapterAPI::SetEnvironmentVar(std::string_view key, const Any& value) {
  zone_.SetEnvironmentVar(Text(key), value, false);
}

bool ZoneEventTriggerAdapterAPI::TryGetEnvironmentVar(std::string_view key, Any& value) const {
  return zone_.TryGetEnvironmentVar(Text(key), value);
}

}  // namespace QuarnCore::GameData::EventTrigger
