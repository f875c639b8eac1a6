/*
 * Describes the system messages to reflection and the codec, giving each its message type number
 * and, where needed, the form in which a field travels. Ping and Pong work as a pair around one
 * timestamp, while the others report text or server counters.
 */
#include "zone/data/messages/system_messages.h"

#include "core/cutils.h"
#include "zone/data/messages/payload.h"
#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(Ping) {
  d.Class("QuarnCore.GameData.Zone.Ping", Base<Action>, IO::MessageTypeAttribute(0x8600));
  QUARN_FIELD(DayOfMS, WireAs::VS64());
  QUARN_FIELD(provider);
  QUARN_FIELD(input, Payload());
}

// DayOfMS has no initializer in the struct, so this constructor is what gives it a value. The
// stamp is taken when the object is made, not when it is sent, so time spent waiting to be sent
// counts towards a measured round trip.
Ping::Ping() : DayOfMS(CUtils::TickTimeMS()) {}

QUARN_DESCRIBE_STREAMED(Pong) {
  d.Class("QuarnCore.GameData.Zone.Pong", Base<Event>, IO::MessageTypeAttribute(0x8601));
  QUARN_FIELD(ClientTimeDayOfMS, WireAs::VS64());
  QUARN_FIELD(output, Payload());
}

QUARN_DESCRIBE_STREAMED(TestMessageBox) {
  d.Class("QuarnCore.GameData.Zone.TestMessageBox", Base<Event>, IO::MessageTypeAttribute(0x8603));
  QUARN_FIELD(msg);
}

QUARN_DESCRIBE_STREAMED(ServerStatusB2C) {
  d.Class("QuarnCore.GameData.Zone.ServerStatusB2C", Base<Event>, IO::MessageTypeAttribute(0x8604));
  QUARN_FIELD(ActiveVornCount, WireAs::VS32());
  QUARN_FIELD(ActiveInstanceZoneCount, WireAs::VS32());
  QUARN_FIELD(AllocVornCount, WireAs::VS32());
  QUARN_FIELD(AllocInstanceZoneCount, WireAs::VS32());
}

// Replaces the four counters together. They share one type, so swapped arguments would compile
// unnoticed: both active counts come first, then both allocated ones, objects before zones in each
// pair.
void ServerStatusB2C::Update(int32_t activeObjectCount, int32_t activeZoneCount, int32_t allocObjectCount,
                             int32_t allocZoneCount) {
  ActiveVornCount = activeObjectCount;
  ActiveInstanceZoneCount = activeZoneCount;
  AllocVornCount = allocObjectCount;
  AllocInstanceZoneCount = allocZoneCount;
}

QUARN_DESCRIBE_STREAMED(ServerExceptionB2C) {
  d.Class("QuarnCore.GameData.Zone.ServerExceptionB2C", Base<Event>, IO::MessageTypeAttribute(0x8605));
  QUARN_FIELD(Message);
  QUARN_FIELD(StackTrace);
}

}  // namespace QuarnCore::GameData::Zone
