/*
 * Holds the steps by which a unit takes an item and what its inventory then shows. Picking starts
 * and stops with plain ObjectEvents; the got, sync and use events are ActorMessages too and answer
 * ObjectID() with the unit's id. Picked and received things are named by object id, those in the
 * inventory by template id.
 */
#pragma once

#include "zone/data/messages/message.h"

// What a unit picks, gets, holds and uses.
namespace QuarnCore::GameData::Zone {

struct UnitStartPickObjectEvent : ObjectEvent {
  int32_t PickTimeMS = 0;
  // The thing that is picked; the unit that picks it is in the base.
  uint32_t PickObjectID = 0;
  Text PickStatus;

  UnitStartPickObjectEvent() = default;
  UnitStartPickObjectEvent(uint32_t unit_id, int32_t pickTimeMS, uint32_t pickObjectID, Text status)
      : ObjectEvent(unit_id), PickTimeMS(pickTimeMS), PickObjectID(pickObjectID), PickStatus(std::move(status)) {}
  QUARN_STREAMED(UnitStartPickObjectEvent);
};

struct UnitStopPickObjectEvent : ObjectEvent {
  Text StopReason;

  UnitStopPickObjectEvent() = default;
  UnitStopPickObjectEvent(uint32_t unit_id, Text reason) : ObjectEvent(unit_id), StopReason(std::move(reason)) {}
  QUARN_STREAMED(UnitStopPickObjectEvent);
};

struct UnitGotZoneItemEvent : ObjectEvent, ActorMessage {
  uint32_t ItemObjectID = 0;

  UnitGotZoneItemEvent() = default;
  UnitGotZoneItemEvent(uint32_t unit_id, uint32_t itemObjectID) : ObjectEvent(unit_id), ItemObjectID(itemObjectID) {}
  // Gives the unit that got the item, not ItemObjectID. It returns the base's own field, so the
  // two can't differ.
  uint32_t ObjectID() const override { return object_id; }
  QUARN_STREAMED(UnitGotZoneItemEvent);
};

// Speaks of one slot, so changes in several slots need several events.
struct UnitSyncInventoryItemEvent : ObjectEvent, ActorMessage {
  int32_t ItemTemplateID = 0;
  int32_t Index = 0;  // of the slot
  int32_t Count = 0;

  UnitSyncInventoryItemEvent() = default;
  UnitSyncInventoryItemEvent(uint32_t unit_id, int32_t templateID, int32_t index, int32_t count)
      : ObjectEvent(unit_id), ItemTemplateID(templateID), Index(index), Count(count) {}
  uint32_t ObjectID() const override { return object_id; }
  QUARN_STREAMED(UnitSyncInventoryItemEvent);
};

struct UnitUseItemEvent : ObjectEvent, ActorMessage {
  int32_t ItemTemplateID = 0;

  UnitUseItemEvent() = default;
  UnitUseItemEvent(uint32_t unit_id, int32_t templateID) : ObjectEvent(unit_id), ItemTemplateID(templateID) {}
  uint32_t ObjectID() const override { return object_id; }
  QUARN_STREAMED(UnitUseItemEvent);
};

}  // namespace QuarnCore::GameData::Zone
