/*
 * Carries the start, state and end of buffs and auras for one unit, which the ObjectEvent base
 * names. A launch gives the template and two times, and a stop names the template again; for buffs
 * both also name the sender. UnitLaunchBuffEvent keeps a mask next to its values, and its
 * constructor with arguments sets the two to match.
 */
#pragma once

#include "sync/bit_set.h"
#include "zone/data/messages/message.h"
#include "zone/data/messages/sync/client_struct.h"

// Buffs and auras that start and end on a unit.
namespace QuarnCore::GameData::Zone {

// The flags decide what is written, so an event made by default and filled by hand needs
// SetIsLevel and SetIsOverlayLevel for those values to go out. Its two times go unless IsEquip is
// set.
struct UnitLaunchBuffEvent : ObjectEvent {
  BitSet8 bitMask;
  int32_t buffTemplateID = 0;
  int32_t buffTimeMS = 0;  // the times of an equipment's buff don't travel
  int32_t buffLevel = 0;
  int32_t passTimeMS = 0;
  uint8_t overlayLevel = 0;
  uint32_t senderID = 0;

  UnitLaunchBuffEvent() = default;
  UnitLaunchBuffEvent(uint32_t unit_id, int32_t templateID, uint32_t senderID, int32_t timeMS, bool equip,
                      int32_t level, uint8_t overlayLevel, int32_t passTimeMS);

  // The bit numbers are part of the wire format, 0 for equipment, 1 for overlay and 2 for level,
  // so both ends must agree on them.
  bool IsEquip() const { return bitMask.Get(0); }
  void SetIsEquip(bool value) { bitMask.Set(0, value); }
  bool IsOverlayLevel() const { return bitMask.Get(1); }
  void SetIsOverlayLevel(bool value) { bitMask.Set(1, value); }
  bool IsLevel() const { return bitMask.Get(2); }
  void SetIsLevel(bool value) { bitMask.Set(2, value); }
  QUARN_STREAMED(UnitLaunchBuffEvent);
};

struct UnitStopBuffEvent : ObjectEvent {
  int32_t buffTemplateID = 0;
  uint32_t senderID = 0;

  UnitStopBuffEvent() = default;
  UnitStopBuffEvent(uint32_t unit_id, int32_t templateID, uint32_t senderID)
      : ObjectEvent(unit_id), buffTemplateID(templateID), senderID(senderID) {}
  QUARN_STREAMED(UnitStopBuffEvent);
};

struct UnitSyncBuffEvent : ObjectEvent {
  ClientStruct::UnitBuffStatus sync;

  QUARN_STREAMED(UnitSyncBuffEvent);
};

struct UnitLaunchAuraEvent : ObjectEvent {
  int32_t auraTemplateID = 0;
  int32_t auraTimeMS = 0;
  int32_t passTimeMS = 0;
  float range = 0;

  UnitLaunchAuraEvent() = default;
  UnitLaunchAuraEvent(uint32_t unit_id, int32_t templateID, int32_t timeMS, int32_t passTimeMS, float range)
      : ObjectEvent(unit_id), auraTemplateID(templateID), auraTimeMS(timeMS), passTimeMS(passTimeMS), range(range) {}
  QUARN_STREAMED(UnitLaunchAuraEvent);
};

struct UnitStopAuraEvent : ObjectEvent {
  int32_t auraTemplateID = 0;

  UnitStopAuraEvent() = default;
  UnitStopAuraEvent(uint32_t unit_id, int32_t templateID) : ObjectEvent(unit_id), auraTemplateID(templateID) {}
  QUARN_STREAMED(UnitStopAuraEvent);
};

}  // namespace QuarnCore::GameData::Zone
