/*
 * Gives the events for a unit's own player their wire form. A description ties a type to its name,
 * its base, a message type number and its fields, with a WireAs form where the default one doesn't
 * serve. PlayerCDEvent is the exception: its description stands beside a hand-written body,
 * because its mask decides which values travel. Sender and receiver have to agree on type numbers,
 * field order and forms, so a change to any of them must reach both ends together.
 */
#include "zone/data/messages/events/player_events.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(PlayerGuardEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerGuardEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8232));
  QUARN_FIELD(bits);
  QUARN_FIELD(reason);
}

QUARN_DESCRIBE(PlayerCDEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerCDEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8400));
  QUARN_FIELD(mask);
  QUARN_FIELD(decrease_timeMS);
  QUARN_FIELD(decrease_pct);
  QUARN_FIELD(skill_template_id);
}

// The mask goes first, since the reader needs its flags to know what follows. With "all" and
// "decrease time" set, the body is the mask and decrease_timeMS; with just "decrease pct" set, it
// is the mask, skill_template_id and decrease_pct. The clear flag brings no value of its own.
QUARN_DEFINE_BODY(PlayerCDEvent) {
  body.Inherited(Base<PlayerEvent>);
  body(self.mask);
  if (!self.is_all()) body(self.skill_template_id);
  // The fraction goes ahead of the time, although the fields and their bits stand the other way
  // round. Swapping these two lines changes the format whenever both flags are set.
  if (self.is_decrease_pct()) body(self.decrease_pct);
  if (self.is_decrease_time()) body(self.decrease_timeMS, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(PlayerSkillChangedEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerSkillChangedEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8401));
  QUARN_FIELD(unitFastCastRate);
  QUARN_FIELD(baseSkill);
  QUARN_FIELD(skills);
}

QUARN_DESCRIBE_STREAMED(PlayerSkillAddedEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerSkillAddedEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8404));
  QUARN_FIELD(Skill);
  QUARN_FIELD(IsDefault);
}

QUARN_DESCRIBE_STREAMED(PlayerSkillRemovedEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerSkillRemovedEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8405));
  QUARN_FIELD(SkillID);
}

QUARN_DESCRIBE_STREAMED(PlayerSkillStopEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerSkillStopEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8403));
  QUARN_FIELD(SkillID);
}

// Has no message type number, because a State travels as an element of Skills and not as a
// message.
QUARN_DESCRIBE_STREAMED(PlayerSkillActiveChangedEvent::State) {
  d.Struct("QuarnCore.GameData.Zone.PlayerSkillActiveChangedEvent+State");
  QUARN_FIELD(SkillTemplateID);
  QUARN_FIELD(ST);
}

QUARN_DESCRIBE_STREAMED(PlayerSkillActiveChangedEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerSkillActiveChangedEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8407));
  QUARN_FIELD(Skills, WireAs::Counted<WireAs::VS32, WireAs::NoHead>());
}

QUARN_DESCRIBE_STREAMED(PlayerSkillTimeChangedEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerSkillTimeChangedEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8408));
  QUARN_FIELD(SkillTemplateID);
  QUARN_FIELD(SkillPassTimeMS, WireAs::VS32());
  QUARN_FIELD(SkillTotalTimeMS, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(PlayerFocuseTargetEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerFocuseTargetEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8409));
  QUARN_FIELD(targetUnitID, WireAs::VU32());
  QUARN_FIELD(expectTarget);
}

QUARN_DESCRIBE_STREAMED(PlayerScriptCommandEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerScriptCommandEvent", Base<PlayerEvent>, IO::MessageTypeAttribute(0x8406));
  QUARN_FIELD(message);
}

QUARN_DESCRIBE_STREAMED(PlayerSyncEnvironmentVarEvent) {
  // The base named here has to match the one the struct derives from, which is ObjectEvent and not
  // PlayerEvent.
  d.Class("QuarnCore.GameData.Zone.PlayerSyncEnvironmentVarEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8402));
  QUARN_FIELD(Key);
  QUARN_FIELD(Value, WireAs::DataOrNone());
}

}  // namespace QuarnCore::GameData::Zone
