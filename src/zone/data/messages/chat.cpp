/*
 * Describes the chat and speech bubble messages for the serializer, each with its type number and
 * fields. ChatAction and the bubble types are streamed straight from their field lists, while
 * ChatEvent has a body of its own because its fields depend on To. That one body serves both
 * directions, so a change to it alters writing and reading together.
 */
#include "zone/data/messages/chat.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(ChatMessageType) {
  d.Enum("QuarnCore.GameData.Zone.ChatMessageType");
  QUARN_VALUE(SystemToAll);
  QUARN_VALUE(SystemToForce);
  QUARN_VALUE(SystemToPlayer);
  QUARN_VALUE(PlayerToAll);
  QUARN_VALUE(PlayerToForce);
  QUARN_VALUE(PlayerToPlayer);
}

QUARN_DESCRIBE_STREAMED(ChatAction) {
  d.Class("QuarnCore.GameData.Zone.ChatAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8500));
  QUARN_FIELD(To);
  QUARN_FIELD(Message);
  QUARN_FIELD(TargetPlayerUUID);
}

QUARN_DESCRIBE(ChatEvent) {
  d.Class("QuarnCore.GameData.Zone.ChatEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8501));
  QUARN_FIELD(To);
  QUARN_FIELD(Message);
  QUARN_FIELD(FromPlayerUUID);
  QUARN_FIELD(ToPlayerUUID);
  QUARN_FIELD(Force);
}

// To goes first, since the reader needs it to know which of the later fields follow. PlayerToForce
// sends Message, FromPlayerUUID and Force; SystemToAll sends Message alone.
QUARN_DEFINE_BODY(ChatEvent) {
  using enum ChatMessageType;
  body(self.To);
  body(self.Message);
  if (self.To == PlayerToAll || self.To == PlayerToForce || self.To == PlayerToPlayer) body(self.FromPlayerUUID);
  if (self.To == SystemToForce || self.To == PlayerToForce) body(self.Force);
  if (self.To == SystemToPlayer || self.To == PlayerToPlayer) body(self.ToPlayerUUID);
}

QUARN_DESCRIBE_STREAMED(BubbleTalkEvent::TalkInfo) {
  d.Class("QuarnCore.GameData.Zone.BubbleTalkEvent+TalkInfo", Base<IO::IExternalizable>);
  QUARN_FIELD(TalkUnit, WireAs::VU32());
  QUARN_FIELD(TalkContent);
  QUARN_FIELD(TalkActionType);
  QUARN_FIELD(TalkDelayTimeMS, WireAs::VS32());
  QUARN_FIELD(TalkKeepTimeMS, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(BubbleTalkEvent) {
  d.Class("QuarnCore.GameData.Zone.BubbleTalkEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8502));
  QUARN_FIELD(PauseBattle);
  QUARN_FIELD(TalkInfos, WireAs::List<WireAs::NoHead>());
}

}  // namespace QuarnCore::GameData::Zone
