/*
 * Pins the exact bytes of message bodies, so that a change in field order, width or flags shows up
 * as a failed comparison. Most messages are built in a table and written through BodyOf, without
 * the type id. Sync records are also read back, to show what a reader makes of fields that were
 * left out, and the last test covers the compact forms of positions and directions.
 */
#include <gtest/gtest.h>

#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/buff_events.h"
#include "zone/data/messages/events/client_events.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/message_bytes.h"
#include "zone/data/messages/packs.h"
#include "zone/data/messages/system_messages.h"
#include "zone/data/position_codec.h"
#include "zone/data/room/room_notices.h"
#include "zone/data/room/room_results.h"

namespace QuarnCore::GameData::Zone {

namespace {

using namespace Game3D::ZoneServer;

// A variable-length 1 is 02, a real 1 is 00 00 80 3F and a real 2 is 00 00 00 40.
TEST(MessageLayout, OrdersAndWidthsThatPeersRelyOn) {
  // Absent text is FF FF and empty text 00 00. The order of bytes needn't follow the constructor:
  // the jump event takes 0, 1, 2 and writes 0, 2, 1. Actions built for unit 9 don't write the 9.
  // The mask 0x1030 takes seven bits a byte, low ones first, and gives B0 20. In the mask
  // 0x1000001 the high bit stays behind and just 01 travels.
  const std::pair<Ref<IO::IExternalizable>, const char*> cases[] = {
      {New<UnitStopMoveAction>(9), ""},
      {Made<UnitLaunchSkillRequest>([](auto& m) { m.SetMessageID(1), m.SkillID = 7; }), "02 00 07 00 00 00"},
      {New<UnitLaunchSkillRequest>(9, 7, true, 3, std::nullopt), "00 03 07 00 00 00 03 00 00 00"},
      {Made<UnitLaunchSkillResponse>([](auto& m) { m.object_id = 9, m.SetMessageID(1); }), "09 02 01"},
      {New<UnitGetStatisticRequest>(), "00 03"},
      {New<UnitFocuseTargetAction>(9, 3), "03 00 00 00"},
      {New<UnitPickObjectAction>(9, 3), "03"},
      {Made<UnitAxisAction>([](auto& m) { m.angle = 1, m.faceto = 2; }), "00 00 00 00 00 00 00 40"},
      {Made<ChatEvent>([](auto& m) { m.To = ChatMessageType::PlayerToForce, m.Force = 5, m.FromPlayerUUID = ""; }),
       "04 FF FF 00 00 05"},
      {New<ChatEvent>(ChatMessageType{6}), "06 FF FF"},
      {Made<Ping>([](auto& m) { m.DayOfMS = 1; }), "02 FF FF 00"},
      {Made<PackEvent>([](auto& m) { m.sequenceNo = 5; }), "05 00"},
      {New<ClientEnterScene>(Text(), 7, 1, 1.f, 2.f, ""), "FF FF 07 00 00 00 02 00 00 80 3F 00 00 00 40 00 00"},
      {New<CameraMoveToEvent>(2.f, 0.f, 1.f, 7), "00 00 00 40 00 00 00 00 00 00 80 3F 07 00 00 00"},
      {New<CameraFocusUnitEvent>(3), "03 00 00 00"},
      {New<SyncFlagsEvent>(), "00 00"},
      {Made<UnitFieldChangedEvent>(
           [](auto& m) { m.mask = 0x1030, m.currentSP = 7, m.currentSpeed = 1, m.currentTarget = 3; }),
       "00 B0 20 07 00 00 00 00 00 80 3F 03 00 00 00"},
      {New<UnitFieldChangedEvent>(9, 0x1000001), "09 01 00 00 00 00"},
      {New<UnitJumpEvent>(9, 0.f, 1.f, 2.f), "09 00 00 00 00 00 00 00 40 00 00 80 3F"},
      {New<UnitDeadEvent>(9, 3, true, 1), "09 01 03 02"},
      {New<UnitLaunchBuffEvent>(9, 7, 3, 100, true, 1, 4, 50), "09 07 07 00 00 00 03 02 04"},
      {New<UnitLaunchBuffEvent>(9, 7, 3, 2, false, 0, 0, 1), "09 00 07 00 00 00 03 04 02"},
      {New<UnitDamageEvent>(9, 0, 1, true, false, nullptr), "09 22 00 02"},
      {Made<PlayerCDEvent>([](auto& m) { m.mask.SetMask(7), m.decrease_timeMS = 1, m.decrease_pct = 1; }),
       "00 07 00 00 80 3F 02"},
      {Made<AddSpellEvent>([](auto& m) {
         // The flag 01 says that the launcher is the sender, so the launcher's 3 is written and no
         // sender id follows.
         m.SetIsLauncherSender(true), m.spell_id = 9, m.launch_data_sn = 8, m.launcher_unit_id = 3, m.direction = 1;
       }),
       "01 09 08 03 00 00 80 3F"},
      {Made<AddUnitEvent>([](auto& m) { m.ErrorMessage = "e"; }), "FF FF FF FF 01 00 65 00"},
      {New<LeaveRoomRequestC2B>(), ""},
      {Made<SendMessageB2R>([](auto& m) { m.SetMessageID(1); }), "FF FF"},
      {Made<EnterRoomResponseB2C>(
           [](auto& m) { m.SetMessageID(1), m.Result = 2, m.RoomData = New<CreateRoomInfoR2B>(); }),
       "01 00 00 00 02"},
      {New<CreateRoomRequestR2B>(), "00 00 00 00 FF FF FF FF 04 00 00 00 FF FF FF FF"},
      {New<RoomFinishInfoB2R>(), "00 00 00 00 00 FF FF 00 00 00 00 00 00 00 00 FF FF FF FF"},
  };
  // The type's name is added to a failure, since the cases share this one line.
  for (const auto& [message, bytes] : cases) EXPECT_EQ(BodyOf(*message), bytes) << message->RuntimeType().Name();
}

TEST(MessageLayout, SyncRecordsPutTheirMaskFirstAndLeaveEmptyNamesOut) {
  const std::string zeros = "00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00";  // the base's body
  SyncItemInfo item;
  item.Name = "";
  item.Alias = "a";
  item.ItemTotalTimeMS = 2;
  item.ItemExpireTimeMS = 1;
  // After the mask 08 and the base's body, the expiry 1 (02) comes before the total 2 (04),
  // whatever order they were set in. The alias is a two-byte length and its letter, 01 00 61.
  EXPECT_EQ(BodyOf(item), "08 " + zeros + " 00 02 04 01 00 61 00 00");
  // The empty name isn't written, so the reader can't tell it from none.
  EXPECT_EQ(Travelled(item)->Name, std::nullopt);

  SyncUnitInfo unit;
  // IsTouchMap is set through its setter, and the record's mask, 40 here, leads the body ahead of
  // the base's fields.
  unit.SetIsTouchMap(true);
  unit.CurrentBuffStatus = New<Array<ClientStruct::UnitBuffStatus>>();
  EXPECT_EQ(BodyOf(unit), "40 " + zeros + " 00 00 FF FF FF FF 03 00 00 FF FF 00 00 00 00 00 00");

  SyncSpellInfo spell;
  spell.SetHasSpeed(true);
  spell.CurSpeed = 1;
  // The speed 1 closes the body as 00 00 80 3F, with the mask 20 in front to announce it.
  EXPECT_EQ(BodyOf(spell), "20 " + zeros + " 00 00 00 80 3F");
  EXPECT_EQ(Travelled(spell)->CurSpeed, 1);
}

TEST(MessageLayout, PositionsAndTheirCompactForms) {
  MessageWires wires;
  PositionCodec::WritePosAndDirection(wires.output, {1, 2, 0}, 1);
  // Three coordinates and then the direction, each a four-byte real.
  EXPECT_EQ(wires.Written(), "00 00 80 3F 00 00 00 40 00 00 00 00 00 00 80 3F");
  // A negative angle wraps round: -0.1 is about 6.183 after adding a full turn, which is 250.9 of
  // 255 steps, and the fraction is dropped.
  EXPECT_EQ(PositionCodec::ToDirectionD8(-0.1f), 250);
  // The comparison is exact, so 2 must be a value that the 16-bit form holds without rounding.
  EXPECT_EQ(PositionCodec::ToPosF32(PositionCodec::ToPos16(2)), 2);
}

}  // namespace

}  // namespace QuarnCore::GameData::Zone
