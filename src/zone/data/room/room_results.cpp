/*
 * Describes the messages of room_results.h for reflection and streaming: each gets its class name,
 * its base, its fields and, except for the nested player result, a message type number. No game
 * logic runs here. Both ends of a connection must agree on these descriptions, so a changed
 * number, field or wire form has to reach both of them together.
 */
#include "zone/data/room/room_results.h"

#include "zone/data/room/room_forms.h"

namespace QuarnCore::Game3D::ZoneServer {

QUARN_DESCRIBE_STREAMED(RoomFinishInfoB2R::PlayerResult) {
  // The plus sign joins a nested class to the one around it, as in .NET reflection names. No
  // message type number is given, so this class cannot be picked out by one; it serves as the
  // element type of PlayerResults.
  d.Class("QuarnCore.Game3D.ZoneServer.RoomFinishInfoB2R+PlayerResult", Base<IO::IExternalizable>);
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(ZoneObjectID);
  QUARN_FIELD(IsWin);
  QUARN_FIELD(Force);
  QUARN_FIELD(TotalTakeMoney);
  QUARN_FIELD(DeadCount);
  QUARN_FIELD(SelfDamage);
  QUARN_FIELD(ItemTemplates);
  QUARN_FIELD(KillUnitCount);
  QUARN_FIELD(KillEnemyCount);
  QUARN_FIELD(KillNeutralityCount);
  QUARN_FIELD(KillBuildingCount);
  QUARN_FIELD(KillPlayerCount);
  QUARN_FIELD(KilledEllitMonsters);
  QUARN_FIELD(KillPlayers);
  QUARN_FIELD(MonsterDamage);
  QUARN_FIELD(PlayerDamage);
}

QUARN_DESCRIBE_STREAMED(RoomFinishInfoB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.RoomFinishInfoB2R", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0xAA02));
  QUARN_FIELD(SceneID);
  QUARN_FIELD(WinnerForce);
  QUARN_FIELD(Message);
  QUARN_FIELD(TotalTimeSEC);
  // This list overrides the default form with an S32 count and elements in the NoHead form. A peer
  // using another form would misread the list and also BinLog, which follows it.
  QUARN_FIELD(PlayerResults, WireAs::Counted<WireAs::S32, WireAs::NoHead>());
  QUARN_FIELD(BinLog);
}

QUARN_DESCRIBE_STREAMED(UnitKillMonsterB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.UnitKillMonsterB2R", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0xAA03));
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(MonsterId);
}

QUARN_DESCRIBE_STREAMED(UnitGotItemB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.UnitGotItemB2R", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0xAA04));
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(ItemTemplateID);
  QUARN_FIELD(Count);
}

QUARN_DESCRIBE_STREAMED(UnitGotMoneyB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.UnitGotMoneyB2R", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0xAA05));
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(Money);
}

// The numbers do not follow the order of the file: this is 0xAA08, while the two cost messages
// below have 0xAA06 and 0xAA07. Look through the whole file before giving a new message a number.
QUARN_DESCRIBE_STREAMED(UnitUseItemB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.UnitUseItemB2R", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0xAA08));
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(ItemTemplateID);
}

// Request and response build on NumberedMessage, while the reports above use the bare streaming
// interface. The base named here has to match the one the struct derives from in the header.
QUARN_DESCRIBE_STREAMED(ClientCostRequestB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.ClientCostRequestB2R", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAA06));
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(CostDiamond);
  QUARN_FIELD(CostGold);
  QUARN_FIELD(ItemTemplateID);
}

QUARN_DESCRIBE_STREAMED(ClientCostResponseR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.ClientCostResponseR2B", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAA07));
  QUARN_FIELD(Result);
  QUARN_FIELD(Reason);
}

QUARN_DESCRIBE_STREAMED(CloseRoomNotifyR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.CloseRoomNotifyR2B", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAA09));
  QUARN_FIELD(Result);
  QUARN_FIELD(Message);
  QUARN_FIELD(TimeDelayMS);
}

QUARN_DESCRIBE_STREAMED(SendMessageR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.SendMessageR2B", Base<Protocol::NetMessage>, IO::MessageTypeAttribute(0xAA0A));
  QUARN_FIELD(Message);
}

QUARN_DESCRIBE_STREAMED(SendMessageB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.SendMessageB2R", Base<Protocol::NetMessage>, IO::MessageTypeAttribute(0xAA0B));
  QUARN_FIELD(Message);
}

QUARN_DESCRIBE_STREAMED(SendEventB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.SendEventB2R", Base<Protocol::NetMessage>, IO::MessageTypeAttribute(0xAA0C));
  // The field is declared as an interface, so the description fixes no concrete event class.
  QUARN_FIELD(evt);
}

}  // namespace QuarnCore::Game3D::ZoneServer
