/*
 * Declares the data for creating a room and admitting a player, in the order of use. A room is
 * requested and answered first; then a player is announced with a token, and an entering player
 * presents a player id, a token and a room id. The creation and unit records that the first two
 * requests carry as Data are also the types that EnterRoomResponseB2C hands back.
 */
#pragma once

#include "zone/data/room/room_message.h"

// How a room is made and a player gets into it. A response carries its objects only with RESULT_OK.
namespace QuarnCore::Game3D::ZoneServer {

struct CreateRoomInfoR2B : IO::IExternalizable {
  int32_t SceneID = 0;
  int32_t AverageLevel = 0;
  Text EnvironmentVars;

  QUARN_STREAMED(CreateRoomInfoR2B);
};

struct CreateUnitInfoR2B : IO::IExternalizable {
  int32_t UnitTemplateID = 0;
  uint8_t Force = 0;
  Text StartFlag;
  // May hold any streamable object, and starts null.
  Ref<IO::IExternalizable> UnitPropData;

  QUARN_STREAMED(CreateUnitInfoR2B);
};

// A snapshot of one room, shared by the responses below that report a room. It holds copies of
// values and has no link to a live room.
struct RoomInfo : IO::IExternalizable {
  Text GameServerID;
  Text RoomID;
  Text NetDriverString;
  Text ClientConnectString;
  int32_t Dummy = 0;
  int32_t Status = 0;
  int32_t PlayerCount = 0;
  int32_t PlayerMax = 0;
  int32_t TotalTimeSEC = 0;
  float Progress = 0;

  QUARN_STREAMED(RoomInfo);
};

struct CreateRoomRequestR2B : NumberedMessage {
  Text GameServerID;
  Text RoomID;
  Ref<CreateRoomInfoR2B> Data;

  QUARN_STREAMED(CreateRoomRequestR2B);
};

struct CreateRoomResponseB2R : NumberedMessage {
  static constexpr uint8_t RESULT_OK = 1;
  static constexpr uint8_t RESULT_ROOM_NORMAL = 2;
  static constexpr uint8_t RESULT_ROOM_EXISTS = 3;
  static constexpr uint8_t RESULT_ERROR = 4;

  Text GameServerID;
  // Starts at 0, which is none of the constants. Until it is set to RESULT_OK, a Room assigned
  // below is not streamed.
  uint8_t Result = 0;
  Ref<RoomInfo> Room;

  QUARN_STREAMED(CreateRoomResponseB2R);
};

struct PlayerWillConnectRequestR2B : NumberedMessage {
  Text GameServerID;
  Text PlayerUUID;
  Text PlayerDisplayName;
  Text Token;
  int32_t TokenValidTimeSec = 0;
  Text RoomID;
  Ref<CreateUnitInfoR2B> Data;

  QUARN_STREAMED(PlayerWillConnectRequestR2B);
};

struct PlayerWillConnectResponseB2R : NumberedMessage {
  // Only the value 1 means the same in all three responses. A 2 is RESULT_ROOM_NOT_EXIST here but
  // RESULT_ROOM_NORMAL in CreateRoomResponseB2R, so compare with the constants of the message at
  // hand.
  static constexpr uint8_t RESULT_OK = 1;
  static constexpr uint8_t RESULT_ROOM_NOT_EXIST = 2;
  static constexpr uint8_t RESULT_ROOM_OVER_LOAD = 3;

  Text GameServerID;
  uint8_t Result = 0;
  Text PlayerUUID;
  Text Token;
  Ref<RoomInfo> Room;

  QUARN_STREAMED(PlayerWillConnectResponseB2R);
};

struct EnterRoomRequestC2B : NumberedMessage {
  Text PlayerUUID;
  Text Token;
  Text RoomID;
  // Holds a whole announcement message, not a text like Token, and is null unless set.
  Ref<PlayerWillConnectRequestR2B> TestToken;

  QUARN_STREAMED(EnterRoomRequestC2B);
};

struct EnterRoomResponseB2C : NumberedMessage {
  static constexpr uint8_t RESULT_OK = 1;
  static constexpr uint8_t RESULT_FAILE = 2;

  uint8_t Result = 0;
  Ref<CreateRoomInfoR2B> RoomData;
  Ref<CreateUnitInfoR2B> PlayerData;

  QUARN_STREAMED(EnterRoomResponseB2C);
};

struct LeaveRoomRequestC2B : Protocol::NetMessage {
  QUARN_STREAMED(LeaveRoomRequestC2B);
};

struct KickedByServerNotifyB2C : Protocol::NetMessage {
  Text message;

  QUARN_STREAMED(KickedByServerNotifyB2C);
};

}  // namespace QuarnCore::Game3D::ZoneServer
