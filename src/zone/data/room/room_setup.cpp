/*
 * Describes the messages of room_setup.h and fixes how they are streamed. Most need only their
 * field list. The three responses instead pair a plain description with a body of their own,
 * because the objects at their end are present only when Result is RESULT_OK. Such a body has to
 * visit Result before the fields that depend on it, and a new field must be added to both the
 * description and the body.
 */
#include "zone/data/room/room_setup.h"

#include "reflection/desc_attributes.h"
#include "zone/data/room/room_forms.h"

namespace QuarnCore::Game3D::ZoneServer {

QUARN_DESCRIBE_STREAMED(CreateRoomInfoR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.CreateRoomInfoR2B", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0xAA00));
  QUARN_FIELD(SceneID);
  QUARN_FIELD(AverageLevel);
  QUARN_FIELD(EnvironmentVars);
}

QUARN_DESCRIBE_STREAMED(CreateUnitInfoR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.CreateUnitInfoR2B", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0xAA01));
  QUARN_FIELD(UnitTemplateID);
  QUARN_FIELD(Force);
  QUARN_FIELD(StartFlag);
  QUARN_FIELD(UnitPropData);
}

QUARN_DESCRIBE_STREAMED(RoomInfo) {
  d.Class("QuarnCore.Game3D.ZoneServer.RoomInfo", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0xAC10));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(RoomID);
  QUARN_FIELD(NetDriverString);
  QUARN_FIELD(ClientConnectString);
  QUARN_FIELD(Dummy);
  QUARN_FIELD(Status);
  QUARN_FIELD(PlayerCount);
  QUARN_FIELD(PlayerMax);
  QUARN_FIELD(TotalTimeSEC);
  QUARN_FIELD(Progress);
}

QUARN_DESCRIBE_STREAMED(CreateRoomRequestR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.CreateRoomRequestR2B", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAC00),
          DescAttribute("创建房间"));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(RoomID);
  // Uses the Boxed form instead of the default one, as does Data of PlayerWillConnectRequestR2B;
  // writer and reader have to agree on it.
  QUARN_FIELD(Data, WireAs::Boxed());
}

QUARN_DESCRIBE(CreateRoomResponseB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.CreateRoomResponseB2R", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAC01));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(Result);
  QUARN_FIELD(Room);
}

// The description above does not stream by itself, so a field left out of this body would be known
// to reflection but missing from the stream.
QUARN_DEFINE_BODY(CreateRoomResponseB2R) {
  body.Inherited(Base<NumberedMessage>);
  body(self.GameServerID);
  body(self.Result);
  // A reader knows Result only once it has been visited, so this test must stay below it. With 1
  // the room follows; with RESULT_ROOM_EXISTS, which is 3, the message ends here and Room is left
  // untouched.
  if (self.Result == self.RESULT_OK) body(self.Room);
}

QUARN_DESCRIBE_STREAMED(PlayerWillConnectRequestR2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.PlayerWillConnectRequestR2B", Base<NumberedMessage>,
          IO::MessageTypeAttribute(0xAC02));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(PlayerDisplayName);
  // Secret is a mark on the described field and does not take it out of the stream: the body of
  // PlayerWillConnectResponseB2R visits its marked Token like the fields around it.
  QUARN_FIELD(Token, Mark::Secret);
  QUARN_FIELD(TokenValidTimeSec);
  QUARN_FIELD(RoomID);
  QUARN_FIELD(Data, WireAs::Boxed());
}

QUARN_DESCRIBE(PlayerWillConnectResponseB2R) {
  d.Class("QuarnCore.Game3D.ZoneServer.PlayerWillConnectResponseB2R", Base<NumberedMessage>,
          IO::MessageTypeAttribute(0xAC03));
  QUARN_FIELD(GameServerID);
  QUARN_FIELD(Result);
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(Token, Mark::Secret);
  QUARN_FIELD(Room);
}

QUARN_DEFINE_BODY(PlayerWillConnectResponseB2R) {
  body.Inherited(Base<NumberedMessage>);
  body(self.GameServerID);
  body(self.Result);
  // Player and token come before the test, so a refusal carries them too. With
  // RESULT_ROOM_OVER_LOAD, which is 3, the reader still gets both and only Room is missing.
  body(self.PlayerUUID);
  body(self.Token);
  if (self.Result == self.RESULT_OK) body(self.Room);
}

QUARN_DESCRIBE_STREAMED(EnterRoomRequestC2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.EnterRoomRequestC2B", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAB00));
  QUARN_FIELD(PlayerUUID);
  QUARN_FIELD(Token, Mark::Secret);
  QUARN_FIELD(RoomID);
  QUARN_FIELD(TestToken);
}

QUARN_DESCRIBE(EnterRoomResponseB2C) {
  d.Class("QuarnCore.Game3D.ZoneServer.EnterRoomResponseB2C", Base<NumberedMessage>, IO::MessageTypeAttribute(0xAB01));
  QUARN_FIELD(Result);
  QUARN_FIELD(RoomData);
  QUARN_FIELD(PlayerData);
}

QUARN_DEFINE_BODY(EnterRoomResponseB2C) {
  body.Inherited(Base<NumberedMessage>);
  body(self.Result);
  // A refusal ends right after Result. Both objects then keep what they held before, which is null
  // in a new message.
  if (self.Result != self.RESULT_OK) return;
  body(self.RoomData);
  body(self.PlayerData);
}

// Adds no fields of its own, so nothing beyond the base is described.
QUARN_DESCRIBE_STREAMED(LeaveRoomRequestC2B) {
  d.Class("QuarnCore.Game3D.ZoneServer.LeaveRoomRequestC2B", Base<Protocol::NetMessage>,
          IO::MessageTypeAttribute(0xAB02));
}

QUARN_DESCRIBE_STREAMED(KickedByServerNotifyB2C) {
  d.Class("QuarnCore.Game3D.ZoneServer.KickedByServerNotifyB2C", Base<Protocol::NetMessage>,
          IO::MessageTypeAttribute(0xAB03));
  QUARN_FIELD(message);
}

}  // namespace QuarnCore::Game3D::ZoneServer
