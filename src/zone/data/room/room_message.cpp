/*
 * Writes and reads the MessageID as a signed 32-bit number at the start of the body; the two
 * methods must change together.
 */
#include "zone/data/room/room_message.h"

#include "io/codec/streamed.h"

namespace QuarnCore::Game3D::ZoneServer {

QUARN_DESCRIBE(NumberedMessage) {
  d.Class("QuarnCore.Game3D.ZoneServer.NumberedMessage", Base<Protocol::NetMessage>, Mark::Abstract);
}

void NumberedMessage::WriteExternal(IO::IOutputStream& output) const {
  output.PutS32(MessageID());
}
void NumberedMessage::ReadExternal(IO::IInputStream& input) {
  SetMessageID(input.GetS32());
}

}  // namespace QuarnCore::Game3D::ZoneServer
