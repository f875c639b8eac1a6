/*
 * Declares message records that only carry data; nothing here sends or handles them. Each derives
 * from NumberedMessage and declares its streaming through QUARN_STREAMED. Rooms and players are
 * mostly named by text ids, while the state of a room travels as the RoomInfo of room_setup.h:
 * alone, in a list, or paired in RoomDesc with a creation request.
 */
#pragma once

#include "zone/data/room/room_setup.h"

// What a game server and a battle node tell each other of their rooms, and the listing of rooms.
namespace QuarnCore::Game3D::ZoneServer {

struct PlayerEnterRoomNotifyB2R : NumberedMessage {
  Text GameServerID;
  Text PlayerUUID;
  Text RoomID;

  // Declaring the constructor below suppresses the implicit default one, so it is asked for again;
  // an instance can then be made before its fields are known.
  PlayerEnterRoomNotifyB2R() = default;
  PlayerEnterRoomNotifyB2R(Text gameServerID, Text playerUUID, Text roomID)
      : GameServerID(std::move(gameServerID)), PlayerUUID(std::move(playerUUID)), RoomID(std::move(roomID)) {}
  QUARN_STREAMED(PlayerEnterRoomNotifyB2R);
};

struct PlayerLeaveBattleNotifyB2R : NumberedMessage {
  Text GameServerID;
  Text PlayerUUID;
  Text RoomID;

  QUARN_STREAMED(PlayerLeaveBattleNotifyB2R);
};

struct KickPlayerR2B : NumberedMessage {
  Text GameServerID;
  Text PlayerUUID;

  QUARN_STREAMED(KickPlayerR2B);
};

struct ServerInfoNotifyB2R : NumberedMessage {
  Text ClientConnectString;
  int32_t Dummy = 0;
  int32_t CurRoomCount = 0;
  int32_t MaxRoomCount = 0;
  // Starts null, unlike AllRoomDesc::Rooms: assign a list before adding to it, and allow for null
  // when walking it.
  Ref<ArrayList<Ref<RoomInfo>>> AllRooms;

  QUARN_STREAMED(ServerInfoNotifyB2R);
};

struct RoomInfoNotifyB2R : NumberedMessage {
  Ref<RoomInfo> Room;

  QUARN_STREAMED(RoomInfoNotifyB2R);
};

struct DestroyRoomNotifyB2R : NumberedMessage {
  Text GameServerID;
  Text RoomID;

  QUARN_STREAMED(DestroyRoomNotifyB2R);
};

struct RoomEventNotifyB2R : NumberedMessage {
  Text GameServerID;
  Text RoomID;
  // Typed only as the streaming interface, so a receiver must determine the concrete type before
  // it can use the data.
  Ref<IO::IExternalizable> ExtData;

  QUARN_STREAMED(RoomEventNotifyB2R);
};

struct RoomEventNotifyR2B : NumberedMessage {
  Text GameServerID;
  Text RoomID;
  Ref<IO::IExternalizable> ExtData;

  QUARN_STREAMED(RoomEventNotifyR2B);
};

struct RoomDesc : NumberedMessage {
  Ref<RoomInfo> Info;
  Ref<CreateRoomRequestR2B> Data;

  QUARN_STREAMED(RoomDesc);
};

struct QueryAllRoomDesc : NumberedMessage {
  QUARN_STREAMED(QueryAllRoomDesc);
};

struct AllRoomDesc : NumberedMessage {
  // Created with the message, so entries can be added at once and a listing without rooms is an
  // empty list, not null.
  Ref<ArrayList<Ref<RoomDesc>>> Rooms = New<ArrayList<Ref<RoomDesc>>>();

  QUARN_STREAMED(AllRoomDesc);
};

struct EchoTextCommand : NumberedMessage {
  Text Command;

  EchoTextCommand() = default;
  explicit EchoTextCommand(Text command) : Command(std::move(command)) {}
  // An unset Command prints as an empty string, so the output does not tell unset from empty.
  std::string ToString() const { return Command.value_or(""); }
  QUARN_STREAMED(EchoTextCommand);
};

}  // namespace QuarnCore::Game3D::ZoneServer
