/*
 * Describes how the small state records of a unit, and one variable of the zone, are laid out in a
 * message. The streamed descriptions serve for both writing and reading, so a change to a field or
 * its form changes both sides together.
 */
#include "zone/data/messages/sync/client_struct.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone::ClientStruct {

QUARN_DESCRIBE_STREAMED(UnitAuraStatus) {
  d.Struct("QuarnCore.GameData.Zone.ClientStruct+UnitAuraStatus");
  QUARN_FIELD(AuraTemplateID);
  QUARN_FIELD(TotalTime, WireAs::VS32());
  QUARN_FIELD(PassTime, WireAs::VS32());
  QUARN_FIELD(Range);
}

QUARN_DESCRIBE_STREAMED(UnitBuffStatus) {
  d.Struct("QuarnCore.GameData.Zone.ClientStruct+UnitBuffStatus");
  QUARN_FIELD(BuffTemplateID);
  // An object id is unsigned and takes the unsigned form, while the times and the level are
  // signed.
  QUARN_FIELD(SenderID, WireAs::VU32());
  QUARN_FIELD(IsEquip);
  QUARN_FIELD(TotalTime, WireAs::VS32());
  QUARN_FIELD(PassTime, WireAs::VS32());
  QUARN_FIELD(OverlayLevel);
  QUARN_FIELD(BuffLevel, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(UnitSkillStatus) {
  d.Struct("QuarnCore.GameData.Zone.ClientStruct+UnitSkillStatus");
  QUARN_FIELD(SkillTemplateID);
  QUARN_FIELD(PassTime, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(UnitItemStatus) {
  d.Struct("QuarnCore.GameData.Zone.ClientStruct+UnitItemStatus");
  QUARN_FIELD(ItemTemplateID);
  QUARN_FIELD(Count, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(ZoneEnvironmentVar) {
  d.Class("QuarnCore.GameData.Zone.ClientStruct+ZoneEnvironmentVar", Base<IO::IExternalizable>);
  QUARN_FIELD(Key);
  QUARN_FIELD(SyncToClient);
  // The value has no fixed type and may be absent, so it needs a form that can also say none.
  QUARN_FIELD(Value, WireAs::DataOrNone());
}

}  // namespace QuarnCore::GameData::Zone::ClientStruct
