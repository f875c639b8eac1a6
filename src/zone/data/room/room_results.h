/*
 * Declares the records for the results of a room, the events of its players, cost requests with
 * their answers, and free messages. They hold only data, and their field descriptions are in
 * room_results.cpp. Simple reports derive straight from IExternalizable, while the cost exchange
 * and the closing notice build on NumberedMessage and the rest on NetMessage.
 */
#pragma once

#include "zone/data/room/room_message.h"

// What a running room reports and asks, and what it is told.
namespace QuarnCore::Game3D::ZoneServer {

struct RoomFinishInfoB2R : IO::IExternalizable {
  struct PlayerResult : IO::IExternalizable {
    Text PlayerUUID;
    uint32_t ZoneObjectID = 0;
    bool IsWin = false;
    uint8_t Force = 0;
    int32_t TotalTakeMoney = 0;
    int32_t DeadCount = 0;
    // Damage is kept in 64 bits while the counts and money have 32, so a damage total above
    // 2147483647 still fits here but would not fit in those.
    int64_t SelfDamage = 0;
    // The arrays in this struct start null, so code that reads them must allow for null as well as
    // for an empty array.
    Ref<Array<int32_t>> ItemTemplates;
    int32_t KillUnitCount = 0;
    int32_t KillEnemyCount = 0;
    int32_t KillNeutralityCount = 0;
    int32_t KillBuildingCount = 0;
    int32_t KillPlayerCount = 0;
    Ref<Array<int32_t>> KilledEllitMonsters;
    Ref<Array<Text>> KillPlayers;
    int64_t MonsterDamage = 0;
    int64_t PlayerDamage = 0;

    QUARN_STREAMED(PlayerResult);
  };

  int32_t SceneID = 0;
  uint8_t WinnerForce = 0;
  Text Message;
  int32_t TotalTimeSEC = 0;
  // Exists from the start, so results can be added without creating the list first.
  Ref<ArrayList<Ref<PlayerResult>>> PlayerResults = New<ArrayList<Ref<PlayerResult>>>();
  Ref<Array<uint8_t>> BinLog;

  QUARN_STREAMED(RoomFinishInfoB2R);
};

struct UnitKillMonsterB2R : IO::IExternalizable {
  Text PlayerUUID;
  int32_t MonsterId = 0;

  QUARN_STREAMED(UnitKillMonsterB2R);
};

struct UnitGotItemB2R : IO::IExternalizable {
  Text PlayerUUID;
  int32_t ItemTemplateID = 0;
  int32_t Count = 0;

  QUARN_STREAMED(UnitGotItemB2R);
};

struct UnitGotMoneyB2R : IO::IExternalizable {
  Text PlayerUUID;
  int32_t Money = 0;

  QUARN_STREAMED(UnitGotMoneyB2R);
};

struct UnitUseItemB2R : IO::IExternalizable {
  Text PlayerUUID;
  int32_t ItemTemplateID = 0;

  QUARN_STREAMED(UnitUseItemB2R);
};

struct ClientCostRequestB2R : NumberedMessage {
  Text PlayerUUID;
  int32_t CostDiamond = 0;
  int32_t CostGold = 0;
  int32_t ItemTemplateID = 0;

  QUARN_STREAMED(ClientCostRequestB2R);
};

struct ClientCostResponseR2B : NumberedMessage {
  static constexpr uint8_t RESULT_OK = 1;
  static constexpr uint8_t RESULT_FAILED = 2;

  // Starts at 0, which is neither constant, so an answer that was not filled in is no success.
  // Compare with RESULT_OK instead of ruling out RESULT_FAILED.
  uint8_t Result = 0;
  // Starts as an empty string, whereas the other texts here start unset.
  Text Reason = "";

  QUARN_STREAMED(ClientCostResponseR2B);
};

struct CloseRoomNotifyR2B : NumberedMessage {
  int32_t Result = 0;
  Text Message;
  int32_t TimeDelayMS = 0;

  QUARN_STREAMED(CloseRoomNotifyR2B);
};

struct SendMessageR2B : Protocol::NetMessage {
  Text Message;

  QUARN_STREAMED(SendMessageR2B);
};

struct SendMessageB2R : Protocol::NetMessage {
  Text Message;

  QUARN_STREAMED(SendMessageB2R);
};

struct SendEventB2R : Protocol::NetMessage {
  Ref<IO::IExternalizable> evt;

  QUARN_STREAMED(SendEventB2R);
};

}  // namespace QuarnCore::Game3D::ZoneServer
