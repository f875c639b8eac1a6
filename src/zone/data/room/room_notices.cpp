/*
 * Describes the messages about players, rooms and events that pass between a battle node's host
 * and a game server, along with the room listings and a text command. Each builds on
 * NumberedMessage, so its body starts with the MessageID before its own fields. Peers recognise a
 * message by its type id, so these ids must agree on both sides.
 */
#include "zone/data/room/room_notices.h"

#include "zone/data/room/room_forms.h"

namespace QuarnCore::Game3D::ZoneServer {

QUARN_DESCRIBE_STREAMED(PlayerEnterRoomNotifyB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.PlayerEnterRoomNotifyB2R", Base<NumberedMessage>,
          IO::MessageTypeAttribute(0xAC04));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(RoomID);
}

QUARN_DESCRIBE_STREAMED(PlayerLeaveBattleNotifyB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.PlayerLeaveBattleNotifyB2R", Base<NumberedMessage>,
          IO::MessageTypeAttribute(0xAC05));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(RoomID);
}

// The kick names the server and the player but no room, unlike the enter and leave notices.
QUARN_DESCRIBE_STREAMED(KickPlayerR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.KickPlayerR2B", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAC0F));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(PlayerUUID);
}

QUARN_DESCRIBE_STREAMED(ServerInfoNotifyB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.ServerInfoNotifyB2R", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAC07));
  QUARN_FIELD(ClientConnectString);
  QUARN_FIELD(Dummy);
  QUARN_FIELD(CurRoomCount);
  QUARN_FIELD(MaxRoomCount);
  QUARN_FIELD(AllRooms);
}

QUARN_DESCRIBE_STREAMED(RoomInfoNotifyB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.RoomInfoNotifyB2R", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAC09));
  QUARN_FIELD(Room);
}

QUARN_DESCRIBE_STREAMED(DestroyRoomNotifyB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.DestroyRoomNotifyB2R", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAC0B));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(RoomID);
}

// Its id lies outside the block of its neighbours, and peers know it so.
QUARN_DESCRIBE_STREAMED(RoomEventNotifyB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.RoomEventNotifyB2R", Base<NumberedMessage>, IO::MessageTypeAttribute(0x8A0D));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(RoomID);
  // Boxed puts the byte length before the object, so a reader that takes in fewer bytes than were
  // written still ends up after the block. A null ExtData is also written through this form.
  QUARN_FIELD(ExtData, WireAs::Boxed());
}

// The fields and their form match RoomEventNotifyB2R, with the direction reversed. The type ids
// differ, so the two directions remain separate messages.
QUARN_DESCRIBE_STREAMED(RoomEventNotifyR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.RoomEventNotifyR2B", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAC0E));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(RoomID);
  QUARN_FIELD(ExtData, WireAs::Boxed());
}

QUARN_DESCRIBE_STREAMED(RoomDesc) {
  d.Class("QuarnCore.Game3D.ZoneServer.RoomDesc", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAD00));
  QUARN_FIELD(Info);
  QUARN_FIELD(Data);
}

// With no fields of its own, the body is just the MessageID.
QUARN_DESCRIBE_STREAMED(QueryAllRoomDesc) {
  d.Class("QuarnCore.Game3D.ZoneServer.QueryAllRoomDesc", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAD01));
}

QUARN_DESCRIBE_STREAMED(AllRoomDesc) {
  d.Class("QuarnCore.Game3D.ZoneServer.AllRoomDesc", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAD02));
  QUARN_FIELD(Rooms);
}

QUARN_DESCRIBE_STREAMED(EchoTextCommand) {
  d.Class("QuarnCore.Game3D.ZoneServer.EchoTextCommand", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAD03));
  QUARN_FIELD(Command);
}

}  // namespace QuarnCore::Game3D::ZoneServer
