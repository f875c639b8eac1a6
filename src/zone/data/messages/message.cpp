/*
 * Describes the abstract bases of the zone's messages and codes the message number that pairs a
 * request with its response. Fields marked NotWritten stay out of the body, so a receiver has to
 * get them in another way.
 */
#include "zone/data/messages/message.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(Action) {
  d.Class("QuarnCore.GameData.Zone.Action", Base<Protocol::IMessage>, Mark::Abstract);
}

QUARN_DESCRIBE(Event) {
  d.Class("QuarnCore.GameData.Zone.Event", Base<Protocol::IMessage>, Mark::Abstract);
  QUARN_FIELD(ErrorMessage, Mark::NotWritten);
}

QUARN_DESCRIBE(ObjectAction) {
  d.Class("QuarnCore.GameData.Zone.ObjectAction", Base<Action>, Mark::Abstract);
  QUARN_FIELD(object_id, Mark::NotWritten);
}

QUARN_DESCRIBE_STREAMED(ObjectEvent) {
  d.Class("QuarnCore.GameData.Zone.ObjectEvent", Base<Event>, Mark::Abstract);
  QUARN_FIELD(object_id, WireAs::VU32());
}

QUARN_DESCRIBE(ActorRequest) {
  d.Class("QuarnCore.GameData.Zone.ActorRequest", Base<ObjectAction>, Mark::Abstract);
}

// There is no call to a base here, because the object_id of an ObjectAction is not encoded. The
// number is the whole shared body.
void ActorRequest::WriteExternal(IO::IOutputStream& output) const {
  output.PutVS32(MessageID());
}
void ActorRequest::ReadExternal(IO::IInputStream& input) {
  SetMessageID(input.GetVS32());
}

QUARN_DESCRIBE(ActorResponse) {
  d.Class("QuarnCore.GameData.Zone.ActorResponse", Base<ObjectEvent>, Mark::Abstract);
}

// The object id goes first and the message number second. ReadExternal has to keep that order, or
// each would be read as the other.
void ActorResponse::WriteExternal(IO::IOutputStream& output) const {
  ObjectEvent::WriteExternal(output);
  output.PutVS32(MessageID());
}
void ActorResponse::ReadExternal(IO::IInputStream& input) {
  ObjectEvent::ReadExternal(input);
  SetMessageID(input.GetVS32());
}

QUARN_DESCRIBE(ZoneEvent) {
  d.Class("QuarnCore.GameData.Zone.ZoneEvent", Base<Event>, Mark::Abstract);
}

QUARN_DESCRIBE(ClientEvent) {
  d.Class("QuarnCore.GameData.Zone.ClientEvent", Base<ZoneEvent>, Mark::Abstract);
}

QUARN_DESCRIBE_STREAMED(PlayerEvent) {
  d.Class("QuarnCore.GameData.Zone.PlayerEvent", Base<ObjectEvent>, Mark::Abstract);
}

}  // namespace QuarnCore::GameData::Zone
