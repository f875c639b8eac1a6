/*
 * Writes units, items and spells to a stream and reads them back, with one body per kind serving
 * both directions. When writing, a body first sets presence flags in the mask from the fields,
 * then sends the mask, the common part and its own fields. When reading, the mask comes in first
 * and decides which optional fields follow. SyncObjectsEvent carries a counted list of such
 * records.
 */
#include "zone/data/messages/sync/sync_info.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

namespace {

bool IsGiven(const Text& text) {
  return text && !text->empty();
}

}  // namespace

QUARN_DESCRIBE(IUnitVisibleData) {
  d.Class("QuarnCore.GameData.Zone.IUnitVisibleData", Base<IO::IExternalizable>, Mark::Abstract);
}

QUARN_DESCRIBE(SyncObjectInfo) {
  d.Class("QuarnCore.GameData.Zone.SyncObjectInfo", Base<IO::IExternalizable>, Mark::Abstract);
  QUARN_FIELD(ObjectID);
  QUARN_FIELD(TemplateID);
  QUARN_FIELD(pos);
  QUARN_FIELD(direction);
  QUARN_FIELD(ExtData);
}

// The mask lives in the derived kinds, each with its own bit for ExtData (1 in a unit, 4 in an
// item or a spell), so presence is asked through the virtual HasExtData. A derived body must
// therefore stream its mask before it calls this one.
QUARN_DEFINE_BODY(SyncObjectInfo) {
  body(self.ObjectID, WireAs::VU32());
  body(self.TemplateID);
  body(self.pos);
  body(self.direction);
  if (self.HasExtData()) body(self.ExtData);
}

QUARN_DESCRIBE(SyncUnitInfo) {
  d.Class("QuarnCore.GameData.Zone.SyncUnitInfo", Base<SyncObjectInfo>, IO::MessageTypeAttribute(0x9010));
  QUARN_FIELD(Name);
  QUARN_FIELD(Alias);
  QUARN_FIELD(Force);
  QUARN_FIELD(Level);
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(status);
  QUARN_FIELD(sub_status);
  QUARN_FIELD(speed_z);
  QUARN_FIELD(fields);
  QUARN_FIELD(CurrentBuffStatus);
  QUARN_FIELD(CurrentAuraStatus);
  QUARN_FIELD(VisibleInfo);
  QUARN_FIELD(mask);
}

QUARN_DEFINE_BODY(SyncUnitInfo) {
  // Compiled for writing alone, since a reader has to keep the flags that arrived. The touch and
  // blockable flags are not derived from a field, so they go out as their setters left them.
  if constexpr (!body.kReads) {
    self.mask.Set(SyncUnitInfo::kName, IsGiven(self.Name));
    self.mask.Set(SyncUnitInfo::kPlayerUUID, IsGiven(self.PlayerUUID));
    self.mask.Set(SyncUnitInfo::kAlias, IsGiven(self.Alias));
    self.mask.Set(SyncUnitInfo::kExtData, self.ExtData != nullptr);
  }
  body(self.mask);
  body.Inherited(Base<SyncObjectInfo>);
  body(self.Force);
  body(self.Level, WireAs::VS32());
  if (self.HasName()) body(self.Name);
  if (self.HasPlayerUUID()) body(self.PlayerUUID);
  if (self.HasAlias()) body(self.Alias);
  body(self.VisibleInfo, WireAs::OrNone());
  // Auras go before buffs, though the description above names them the other way round: the wire
  // order is the order of these calls.
  body(self.CurrentAuraStatus);
  body(self.CurrentBuffStatus);
  body(self.status);
  body(self.sub_status);
  body(self.speed_z);
  // Dereferenced without a check, so fields must be set in both directions; the member's
  // initializer provides an object.
  body(*self.fields, WireAs::NoHead());
}

QUARN_DESCRIBE(SyncItemInfo) {
  d.Class("QuarnCore.GameData.Zone.SyncItemInfo", Base<SyncObjectInfo>, IO::MessageTypeAttribute(0x9011));
  QUARN_FIELD(Name);
  QUARN_FIELD(Alias);
  QUARN_FIELD(Force);
  QUARN_FIELD(ItemTotalTimeMS);
  QUARN_FIELD(ItemExpireTimeMS);
  QUARN_FIELD(PickTimes);
  QUARN_FIELD(mask);
}

QUARN_DEFINE_BODY(SyncItemInfo) {
  if constexpr (!body.kReads) {
    self.mask.Set(SyncItemInfo::kName, IsGiven(self.Name));
    self.mask.Set(SyncItemInfo::kAlias, IsGiven(self.Alias));
    self.mask.Set(SyncItemInfo::kExtData, self.ExtData != nullptr);
  }
  body(self.mask);
  body.Inherited(Base<SyncObjectInfo>);
  body(self.Force);
  // The time left goes before the total, the reverse of the declaration; both directions share
  // this order.
  body(self.ItemExpireTimeMS, WireAs::VS32());
  body(self.ItemTotalTimeMS, WireAs::VS32());
  if (self.HasName()) body(self.Name);
  if (self.HasAlias()) body(self.Alias);
  body(self.PickTimes, WireAs::VS32());
}

QUARN_DESCRIBE(SyncSpellInfo) {
  d.Class("QuarnCore.GameData.Zone.SyncSpellInfo", Base<SyncObjectInfo>, IO::MessageTypeAttribute(0x9012));
  QUARN_FIELD(Force);
  QUARN_FIELD(CurSpeed);
  QUARN_FIELD(mask);
}

QUARN_DEFINE_BODY(SyncSpellInfo) {
  if constexpr (!body.kReads) self.mask.Set(SyncSpellInfo::kExtData, self.ExtData != nullptr);
  body(self.mask);
  body.Inherited(Base<SyncObjectInfo>);
  body(self.Force);
  // Nothing here derives the speed flag from CurSpeed: whoever fills the record calls
  // SetHasSpeed(true), or the speed is left out and a fresh reader keeps 0.
  if (self.HasSpeed()) body(self.CurSpeed);
}

QUARN_DESCRIBE_STREAMED(SyncObjectsEvent) {
  d.Class("QuarnCore.GameData.Zone.SyncObjectsEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x9001));
  // A record that is read as none still takes its place in the list, so receivers must expect null
  // entries.
  QUARN_FIELD(Objects, WireAs::Counted<WireAs::VS32, WireAs::OrNone>());
}

}  // namespace QuarnCore::GameData::Zone
