/*
 * Describes how a unit's picking, receiving, inventory and item use events are streamed. They go
 * by their field lists, with no flags and no optional parts, so each listed field is present in
 * each message of its type.
 */
#include "zone/data/messages/events/item_events.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(UnitStartPickObjectEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitStartPickObjectEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x811B));
  QUARN_FIELD(PickTimeMS, WireAs::VS32());
  QUARN_FIELD(PickObjectID, WireAs::VU32());
  QUARN_FIELD(PickStatus);
}

QUARN_DESCRIBE_STREAMED(UnitStopPickObjectEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitStopPickObjectEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x811C));
  QUARN_FIELD(StopReason);
}

QUARN_DESCRIBE_STREAMED(UnitGotZoneItemEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitGotZoneItemEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x811D));
  QUARN_FIELD(ItemObjectID, WireAs::VU32());
}

QUARN_DESCRIBE_STREAMED(UnitSyncInventoryItemEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitSyncInventoryItemEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8114));
  // The template id goes in its default form, slot and count as VS32. Changing a form changes the
  // wire format for both ends.
  QUARN_FIELD(ItemTemplateID);
  QUARN_FIELD(Index, WireAs::VS32());
  QUARN_FIELD(Count, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(UnitUseItemEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitUseItemEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8115));
  QUARN_FIELD(ItemTemplateID);
}

}  // namespace QuarnCore::GameData::Zone
