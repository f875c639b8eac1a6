#pragma once

#include "trigger/runtime/event_api.h"
#include "zone/trigger/adapter/event_arguments.h"

namespace QuarnCore::GameData::EventTrigger {

// The services of a zone for one event. An event of a unit uses the zone's variables too.
// The zone outlives it: it owns all that holds an executor.
class ZoneEventTriggerAdapterAPI final : public IEventAPI {
 public:
  explicit ZoneEventTriggerAdapterAPI(IZone& zone) : zone_(zone) {}
  explicit ZoneEventTriggerAdapterAPI(Ref<IZoneUnit> unit);

  IZone& Zone() const { return zone_; }
  // None for an event of the scene.
  const Ref<IZoneUnit>& Unit() const { return unit_; }
  const GameData::Zone::TemplateManager& Templates() const;

  std::string ToString() const override;
  IRandom& RandomN() override;
  void Run(std::function<void()> task) override;
  Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) override;
  // Only a variable that was declared so is sent to the clients.
  void SetEnvironmentVar(std::string_view key, const Any& value) override;
  bool TryGetEnvironmentVar(std::string_view key, Any& value) const override;

 private:
  IZone& zone_;
  Ref<IZoneUnit> unit_;
};

}  // namespace QuarnCore::GameData::EventTrigger
