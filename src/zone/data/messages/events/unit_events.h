#pragma once

#include <span>

#include "zone/data/messages/message.h"

// Changes of one unit's state, beside those of its skills, fights, buffs and items.

namespace QuarnCore {

class MultiTimeLine;

}  // namespace QuarnCore

namespace QuarnCore::GameData::Zone {

struct IUnitVisibleData;
struct LaunchEffect;

struct UnitEffectEvent : ObjectEvent {
  Ref<LaunchEffect> effect;
  uint32_t effect_sn = 0;

  UnitEffectEvent() = default;
  UnitEffectEvent(uint32_t unit_id, Ref<LaunchEffect> effect) : ObjectEvent(unit_id), effect(std::move(effect)) {}
  void BeforeWrite(const TemplateManager& templates) override;
  void EndRead(const TemplateManager& templates) override;
  QUARN_STREAMED(UnitEffectEvent);
};

struct UnitDoActionEvent : ObjectEvent {
  Text ActionName;

  UnitDoActionEvent() = default;
  UnitDoActionEvent(uint32_t unit_id, Text actionName) : ObjectEvent(unit_id), ActionName(std::move(actionName)) {}
  QUARN_STREAMED(UnitDoActionEvent);
};

// Which of the unit's time lines are on.
struct UnitSyncMultiTimeLine : ObjectEvent {
  Ref<ArrayList<bool>> timelines;

  using ObjectEvent::ObjectEvent;
  // Takes over the states of the lines; true when one of them, or their number, has changed.
  bool Update(std::span<const MultiTimeLine* const> lines);
  QUARN_STREAMED(UnitSyncMultiTimeLine);
};

struct UnitJumpEvent : ObjectEvent {
  float ZSpeed = 0;
  float ZLimit = 0;
  float ZGravity = 0;

  UnitJumpEvent() = default;
  UnitJumpEvent(uint32_t unit_id, float zspeed, float zgravity, float zlimit)
      : ObjectEvent(unit_id), ZSpeed(zspeed), ZLimit(zlimit), ZGravity(zgravity) {}
  QUARN_STREAMED(UnitJumpEvent);
};

struct UnitVisibleChangedEvent : ObjectEvent {
  Ref<IUnitVisibleData> data;

  UnitVisibleChangedEvent() = default;
  UnitVisibleChangedEvent(uint32_t unit_id, Ref<IUnitVisibleData> data) : ObjectEvent(unit_id), data(std::move(data)) {}
  QUARN_STREAMED(UnitVisibleChangedEvent);
};

struct PauseStateChangeEvent : ObjectEvent {
  bool Pause = false;

  QUARN_STREAMED(PauseStateChangeEvent);
};

}  // namespace QuarnCore::GameData::Zone
