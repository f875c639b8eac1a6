/*
 * Describes the events that concern the zone as a whole: scripts, the end of the game,
 * decorations, environment variables, music and flag tags. These are plain field lists on
 * ZoneEvent, with no hand-written bodies and no work before or after the wire.
 */
#include "zone/data/messages/events/zone_events.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(DoScriptEvent) {
  d.Class("QuarnCore.GameData.Zone.DoScriptEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8007));
  QUARN_FIELD(ScriptFileName);
}

QUARN_DESCRIBE_STREAMED(ScriptCommandEvent) {
  d.Class("QuarnCore.GameData.Zone.ScriptCommandEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8008));
  QUARN_FIELD(message);
}

QUARN_DESCRIBE_STREAMED(GameOverEvent) {
  d.Class("QuarnCore.GameData.Zone.GameOverEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8009));
  QUARN_FIELD(message);
  QUARN_FIELD(WinForce);
  QUARN_FIELD(ExtandData);
}

QUARN_DESCRIBE_STREAMED(DecorationChangedEvent) {
  d.Class("QuarnCore.GameData.Zone.DecorationChangedEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x800A));
  QUARN_FIELD(Name);
  QUARN_FIELD(Enable);
}

// Has the same key and value forms as PlayerSyncEnvironmentVarEvent, but builds on ZoneEvent, so
// the variable belongs to the zone and not to a unit.
QUARN_DESCRIBE_STREAMED(SyncEnvironmentVarEvent) {
  d.Class("QuarnCore.GameData.Zone.SyncEnvironmentVarEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x800B));
  QUARN_FIELD(Key);
  // The form admits a variable without a value.
  QUARN_FIELD(Value, WireAs::DataOrNone());
}

QUARN_DESCRIBE_STREAMED(ChangeBGMEvent) {
  d.Class("QuarnCore.GameData.Zone.ChangeBGMEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x800C));
  QUARN_FIELD(FileName);
}

QUARN_DESCRIBE_STREAMED(FlagTagChangedEvent) {
  d.Class("QuarnCore.GameData.Zone.FlagTagChangedEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x800D));
  QUARN_FIELD(Name);
  QUARN_FIELD(Tag);
}

}  // namespace QuarnCore::GameData::Zone
