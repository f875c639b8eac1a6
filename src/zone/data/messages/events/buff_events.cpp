/*
 * Lays out the messages by which buffs and auras start, sync and stop on a unit. Only
 * UnitLaunchBuffEvent has a body written by hand: its mask goes ahead and tells the reader which
 * of the level, time and overlay fields follow. The others are streamed from their field lists.
 */
#include "zone/data/messages/events/buff_events.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(UnitLaunchBuffEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitLaunchBuffEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8112));
  QUARN_FIELD(bitMask);
  QUARN_FIELD(buffTemplateID);
  QUARN_FIELD(buffTimeMS);
  QUARN_FIELD(buffLevel);
  QUARN_FIELD(passTimeMS);
  QUARN_FIELD(overlayLevel);
  QUARN_FIELD(senderID);
}

// A buff with level 3, no overlay and no equipment flag sends mask, template, sender, level and
// both times. An equipment's buff with level 0 and no overlay ends after the sender. A skipped
// field keeps the value the reading event already had, 0 when newly made.
QUARN_DEFINE_BODY(UnitLaunchBuffEvent) {
  body.Inherited(Base<ObjectEvent>);
  body(self.bitMask);
  body(self.buffTemplateID);
  body(self.senderID, WireAs::VU32());
  if (self.IsLevel()) body(self.buffLevel, WireAs::VS32());
  if (!self.IsEquip()) {
    body(self.buffTimeMS, WireAs::VS32());
    body(self.passTimeMS, WireAs::VS32());
  }
  if (self.IsOverlayLevel()) body(self.overlayLevel);
}

UnitLaunchBuffEvent::UnitLaunchBuffEvent(uint32_t unit_id, int32_t templateID, uint32_t senderID, int32_t timeMS,
                                         bool equip, int32_t level, uint8_t overlayLevel, int32_t passTimeMS)
    : ObjectEvent(unit_id),
      buffTemplateID(templateID),
      buffTimeMS(timeMS),
      buffLevel(level),
      passTimeMS(passTimeMS),
      overlayLevel(overlayLevel),
      senderID(senderID) {
  // The flags are derived from the arguments once. Code that later changes buffLevel or
  // overlayLevel must set the matching flag too, or the new value isn't sent.
  SetIsEquip(equip);
  SetIsLevel(level != 0);
  SetIsOverlayLevel(overlayLevel != 0);
}

QUARN_DESCRIBE_STREAMED(UnitStopBuffEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitStopBuffEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8113));
  QUARN_FIELD(buffTemplateID);
  QUARN_FIELD(senderID, WireAs::VU32());
}

QUARN_DESCRIBE_STREAMED(UnitSyncBuffEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitSyncBuffEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8122));
  QUARN_FIELD(sync);
}

QUARN_DESCRIBE_STREAMED(UnitLaunchAuraEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitLaunchAuraEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8151));
  QUARN_FIELD(auraTemplateID);
  QUARN_FIELD(auraTimeMS, WireAs::VS32());
  QUARN_FIELD(passTimeMS, WireAs::VS32());
  QUARN_FIELD(range);
}

QUARN_DESCRIBE_STREAMED(UnitStopAuraEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitStopAuraEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8152));
  QUARN_FIELD(auraTemplateID);
}

}  // namespace QuarnCore::GameData::Zone
