/*
 * Feeds readers bodies that no honest sender would write and checks that they stop with the
 * expected error. The bodies are made by hand, with counts that are too large or negative, deep
 * nesting, large payloads and objects of an unrelated type. Limits are set on the input of a
 * MessageWires, which then reads the same bytes again. Two tests look at the sending side and at
 * the marks on token fields.
 */
#include <gtest/gtest.h>

#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/battle_codec.h"
#include "zone/data/messages/events/client_events.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/message_bytes.h"
#include "zone/data/messages/packs.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/data/messages/system_messages.h"
#include "zone/data/room/room_notices.h"
#include "zone/data/room/room_results.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone {

namespace {

using namespace Game3D::ZoneServer;
using Output = IO::IOutputStream;

TEST(HostileMessages, CountsAreCheckedBeforeRoomIsMade) {
  for (const int32_t count : {INT32_MAX, 60000, -1}) {
    // `zeros` is the number of one-byte fields in front of the count. The inner lambda copies its
    // captures because it is used after this call has returned.
    const auto counted = [count](int zeros) {
      return [=](Output& output) {
        for (int i = 0; i < zeros; ++i) output.PutU8(0);
        output.PutVS32(count);
      };
    };
    EXPECT_THROW(ReadFrom<SyncObjectsEvent>(counted(0)), IOError);
    EXPECT_THROW(ReadFrom<PlayerSkillActiveChangedEvent>(counted(1)), IOError);
    EXPECT_THROW(ReadFrom<SyncPosEvent>(counted(2)), IOError);
    // This count is unsigned, so -1 goes out as 4294967295.
    EXPECT_THROW(ReadFrom<PackEvent>([&](Output& output) { output.PutU8(0), output.PutVU32(count); }), IOError);
    const auto results = [&](Output& output) {
      // Eleven zero bytes stand for the fields in front of the count.
      output.PutRawData(IO::ByteArray(11));
      output.PutS32(count);
    };
    EXPECT_THROW(ReadFrom<RoomFinishInfoB2R>(results), IOError);
  }
  // Here a negative count is no error but reads as an empty list.
  EXPECT_EQ(ReadFrom<PackAction>([](Output& output) { output.PutVS32(-1); })->actions->Count(), 0);
}

TEST(HostileMessages, NestingIsBoundedThroughPacksAndBlocksOfBytes) {
  Ref<Protocol::IMessage> pack = New<PackAction>();
  Ref<Protocol::IMessage> notice = New<RoomEventNotifyB2R>();
  // Twenty wraps around the innermost message make 21 levels, one more than the limit of 20 set
  // below.
  for (int i = 0; i < 20; ++i) {
    pack = Made<PackAction>([&](auto& outer) { outer.actions->Add(Cast<Action>(pack)); });
    notice = Made<RoomEventNotifyB2R>([&](auto& outer) { outer.ExtData = notice; });
  }
  for (const auto& message : {pack, notice}) {
    MessageWires wires;
    wires.output.PutObj(message);
    // The same bytes read well under the default limit, so the later failure is due to the limit
    // alone.
    EXPECT_TRUE(wires.Rewound().GetObjAny());
    wires.input.NESTING_LIMIT = 20;
    EXPECT_TRUE(IO::FailureOf([&] { wires.Rewound().GetObjAny(); }).starts_with("Nesting overflow"));
  }
}

TEST(HostileMessages, AllPayloadsInOneMessageShareOneLimit) {
  // One payload of 600 fits the limit of 1000 set below; two in one message make 1200 and don't.
  const auto ping = Made<Ping>([](auto& m) { m.input = New<IO::ByteArray>(600); });
  const auto pack = New<PackAction>();
  *pack->actions = {ping, ping};
  const auto change = New<ComponentFieldChangeAction>();
  change->Fields = New<BitSetFields>();
  change->Fields->SetField(0, Any(ping));
  change->Fields->SetField(1, Any(ping));
  MessageWires wires;
  wires.input.BYTES_LIMIT = 1000;
  for (const Ref<Object>& message : std::initializer_list<Ref<Object>>{pack, change}) {
    wires.buffer.SetLength(0);
    wires.output.PutObj(ping);
    wires.output.PutObj(ping);
    wires.output.PutObj(message.get());
    // Two separate messages also add up to 1200, but both are read, so the sum has to start again
    // with each outer message.
    EXPECT_EQ(wires.Rewound().GetObj<Ping>()->input->Length(), 600);
    EXPECT_TRUE(wires.input.GetObj<Ping>());
    const int64_t start = wires.input.Position();
    EXPECT_TRUE(IO::FailureOf([&] { wires.input.GetObjAny(); }).starts_with("Unzip overflow"));
    // The failed read has moved the position, so it is put back for the codec to meet the same
    // message.
    wires.input.SetPosition(start);
    Ref<Object> read;
    EXPECT_THROW(BattleCodec(New<TemplateManager>(), true).doDecode(wires.input, read), IOError);
  }

  EXPECT_EQ(Travelled(*Made<Pong>([](auto& m) { m.output = ""; }))->output, "");
  // An empty text and no text stay different on the wire.
  EXPECT_EQ(Travelled(Pong())->output, std::nullopt);
}

TEST(HostileMessages, AQueueOfTooManyEventsFailsBeforeItWrites) {
  ClientEventQueue queue;
  while (queue.EventQueue->Count() < 255) queue.EventQueue->Add(New<CameraResetEvent>());
  // 255 is the largest count that one byte can hold, and it still travels.
  EXPECT_EQ(Travelled(queue)->EventQueue->Count(), 255);
  queue.EventQueue->Add(New<CameraResetEvent>());
  MessageWires wires;
  EXPECT_THROW(queue.WriteExternal(wires.output), IOError);
  // Nothing may be written before the count is checked, or the stream would keep half a message.
  EXPECT_EQ(wires.Written(), "");
}

TEST(HostileMessages, ForeignObjectsAreNoneInSomePlacesAndAnErrorInOthers) {
  const auto foreign = [](Output& output) { output.PutObj(New<RoomInfo>()); };
  // The list keeps its slot and puts null there, so one foreign object doesn't cost the whole
  // message.
  EXPECT_EQ((*ReadFrom<SyncObjectsEvent>([&](Output& output) { output.PutVS32(1), foreign(output); })->Objects)[0],
            nullptr);
  EXPECT_THROW(ReadFrom<LockActorEvent>(foreign), InvalidCastError);
  EXPECT_THROW(ReadFrom<PackEvent>([&](Output& output) { output.PutU8(0), output.PutU8(1), foreign(output); }),
               InvalidCastError);
}

TEST(HostileMessages, TokensAreMarkedSecret) {
  for (const Type* type : {&TypeOf<EnterRoomRequestC2B>(), &TypeOf<PlayerWillConnectRequestR2B>(),
                           &TypeOf<PlayerWillConnectResponseB2R>()}) {
    const auto fields = type->OwnFields();
    // The search goes through the type's own fields, so a listed type has to declare Token itself.
    EXPECT_TRUE(std::ranges::find(fields, "Token", &FieldInfo::Name)->Get<Mark::SecretType>()) << type->Name();
  }
}

}  // namespace

}  // namespace QuarnCore::GameData::Zone
