/*
 * Checks the codec that turns battle messages into bytes and back, both against exact hexadecimal
 * bodies and by sending objects through it. The fixture's codec shares one template manager with
 * the tests, which register records or add skills there before they encode, because messages refer
 * to these by number. The later tests do without the fixture and cover position batches, time
 * lines and the client manager that hands out a codec.
 */
#include "zone/data/messages/battle_codec.h"

#include <gtest/gtest.h>

#include "core/time/time_expire.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/data/messages/dovrant_client_manager.h"
#include "zone/data/messages/events/client_events.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/message_bytes.h"
#include "zone/data/messages/packs.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone {

namespace {

class BattleCodecTest : public testing::Test {
 protected:
  template <class T>
  Ref<T> ThroughCodec(const Ref<T>& message) {
    IO::ByteSegment bytes;
    Ref<Object> read;
    // The && keeps doDecode from running on a segment that doEncode didn't fill.
    EXPECT_TRUE(codec.doEncode(message, bytes) && codec.doDecode(bytes, read));
    return Cast<T>(read);
  }

  const Ref<TemplateManager> templates = New<TemplateManager>();
  // Members are initialised in the order they are declared, so templates has to stay above the
  // codec that takes it.
  BattleCodec codec{templates, true};
};

TEST_F(BattleCodecTest, AFrameCountsIdAndBodyAndLeavesThePositionAtItsStart) {
  Ref<IO::ByteArray> bytes;
  ASSERT_TRUE(codec.doEncodeWithHead(New<CameraResetEvent>(), bytes));
  // Four bytes, low byte first, count what follows them: 4 for an id (0x8308) with no body.
  EXPECT_EQ(IO::Hex(*bytes), "04 00 00 00 08 83 00 00");

  IO::MemoryStream stream;
  stream.SetPosition(2);
  ASSERT_TRUE(codec.doEncodeWithHead(New<RemoveObjectEvent>(9), stream));
  // The count 5 covers the four id bytes and the body 09. Writing ends at 11, yet the position is
  // back at 2, where the frame starts.
  EXPECT_EQ(stream.Position(), 2);
  EXPECT_EQ(IO::Hex(stream.Bytes()), "00 00 05 00 00 00 05 80 00 00 09");
}

TEST_F(BattleCodecTest, UnknownTypesGiveFalseAndOtherObjectsFail) {
  const auto unregistered = New<PlayerEvent>();
  IO::ByteSegment segment;
  auto bytes = New<IO::ByteArray>(IO::ByteArray{1, 2, 3, 4});
  Ref<Object> read = unregistered;
  // Both sides of the || have to be false: the call reports failure and also clears `read`, which
  // held an object before.
  EXPECT_FALSE(codec.doDecode(IO::ByteSegment{bytes, 0, 4}, read) || read);
  EXPECT_FALSE(codec.doEncode(unregistered, segment));
  EXPECT_EQ(segment.array, BattleCodec::ZERO_BUFF().array);
  EXPECT_FALSE(codec.doEncodeWithHead(unregistered, bytes) || bytes);
  // A sync record is no message, so it is refused with an exception, unlike the unregistered event
  // above, which just gives false.
  EXPECT_THROW(codec.doEncode(New<SyncItemInfo>(), segment), InvalidCastError);
  EXPECT_THROW(codec.doDecode(IO::ByteSegment{New<IO::ByteArray>(IO::ByteArray{0x11, 0x90, 0, 0}), 0, 4}, read),
               InvalidCastError);
}

TEST_F(BattleCodecTest, RecordsTravelAsSerialNumbersAlsoInsideAPack) {
  const auto effect = New<LaunchEffect>();
  const auto attack = New<AttackProp>();
  const auto spell = New<LaunchSpell>();
  for (const Any& record : {Any(effect), Any(attack), Any(spell)}) templates->RegistSnData(record);
  // This event is encoded before the pack exists, so the pack holds a ready stream beside plain
  // objects, and both kinds must read back as messages.
  const auto early = New<IO::MemoryStream>();
  codec.doEncode(*early, New<UnitEffectEvent>(1, effect));
  const auto pack = New<PackEvent>();
  pack->events = {early, Made<UnitHitEvent>([&](auto& hit) {
                    hit.SetEffect(effect), hit.SetSourceAttack(attack), hit.SetIsDead(true), hit.hp = 5;
                  }),
                  New<UnitDamageEvent>(1, 2, 3, false, false, attack), Made<AddSpellEvent>([&](auto& add) {
                    add.launch_data = spell, add.launcher_unit_id = 4, add.SetIsLauncherSender(true);
                  }),
                  New<AddEffectEvent>(1, Geometry::Vector3(), 0.f, New<LaunchEffect>())};

  const auto read = ThroughCodec(pack)->events;
  EXPECT_EQ(Cast<UnitEffectEvent>(read[0].message)->effect, effect);
  const auto hit = Cast<UnitHitEvent>(read[1].message);
  EXPECT_EQ(std::tuple(hit->effect(), hit->SourceAttack(), hit->isDead(), hit->hp),
            std::tuple(effect, attack, true, 5));
  EXPECT_EQ(Cast<UnitDamageEvent>(read[2].message)->Source, attack);
  EXPECT_EQ(Cast<AddSpellEvent>(read[3].message)->LaunchData(), spell);
  // The sender was never set: with the launcher marked as sender, the reader takes 4 from the
  // launcher's id.
  EXPECT_EQ(Cast<AddSpellEvent>(read[3].message)->sender_unit_id, 4u);
  // This effect was never registered, so it has no record to be found by and arrives as null.
  EXPECT_EQ(Cast<AddEffectEvent>(read[4].message)->effect, nullptr);
}

TEST_F(BattleCodecTest, ALaunchCarriesOnlyWhatDiffersFromItsSkill) {
  const auto skill = New<SkillTemplate>();
  skill->ID = 7;
  for (const int32_t time : {10, 20})
    skill->ActionQueue->Add(Made<UnitActionData>([&](auto& action) { action.TotalTimeMS = time; }));
  templates->AddTemplateData(skill);
  for (const bool single : {false, true}) {
    skill->IsSingleAction = single;
    const auto launch = New<UnitLaunchSkillEvent>(9, *skill, 1, skill->CoolDownMS, false, std::nullopt, 1.f, 0);
    // With a single action just entry 1 counts, 20; otherwise the queue is summed, 10 + 20 = 30.
    EXPECT_EQ(launch->TotalActionTimeMS(), single ? 20 : 30);
    EXPECT_EQ(ThroughCodec(launch)->action_time_array, nullptr);
    EXPECT_EQ(ThroughCodec(launch)->action_speed, 1);
    // The last argument values match the skill, so after id 9 and skill 7 come the flags alone, or
    // for a single action flag 01 and the index 1.
    EXPECT_EQ(BodyOf(*launch), single ? "09 07 00 00 00 01 01" : "09 07 00 00 00 00");
    (*launch->action_time_array)[0] = 1;
    // A time that differs from the template makes the array travel: 1 alone, or 1 + 20 = 21.
    EXPECT_EQ(ThroughCodec(launch)->TotalActionTimeMS(), single ? 1 : 21);
  }
  UnitLaunchSkillEvent all(9, *skill, 0, -1, true, Geometry::Vector3(1, 0, 0), 2, 3);
  // The loop left IsSingleAction on, so index 0 is written too, as the 00 after F5. The speed 2
  // follows as 00 00 00 40, and -1 and 3 both come out as 03.
  EXPECT_EQ(BodyOf(all), "09 07 00 00 00 F5 00 00 00 00 40 03 03 00 00 80 3F 00 00 00 00 00 00 00 00");
}

TEST(PositionSync, ABatchOutlivesItsDeltasInMemoryAndOnTheWire) {
  UnitSyncPos fresh, turned;
  fresh.SetUnitSubState("a");
  turned.Begin(9);
  EXPECT_FALSE(turned.IsDirty());
  turned.SetDirection(1);
  SyncPosEvent batch;
  ASSERT_TRUE(batch.Init(1, 1));
  batch.SetUnitList(std::array{&turned});
  // After 00 come Init's second argument and the count, both 1 written as 02, then unit 9, its
  // mask 02 and the direction 1.
  EXPECT_EQ(BodyOf(batch), "00 02 02 09 02 00 00 80 3F");

  batch.Init(2, 1);
  batch.SetUnitList(std::array{&fresh, &turned});
  // Starting the unit afresh drops its pending changes, so the batch must have kept its own hold
  // on them.
  turned.Begin(9);
  const auto read = Travelled(batch);
  EXPECT_TRUE(batch.TryLoadFromRaw());
  EXPECT_FALSE(read->TryLoadFromRaw());
  EXPECT_EQ(BodyOf(*read), BodyOf(batch));
  for (const auto& deltas : {batch.ReadUnitPosList(), read->ReadUnitPosList()}) {
    UnitSyncPos merged;
    merged.Begin(0);
    // Deltas are merged in list order; the id 9 comes from the second, the sub state from the
    // first.
    for (const UnitSyncPos& delta : *deltas) merged.Sync(delta);
    EXPECT_EQ(std::tuple(merged.ID(), merged.Direction(), merged.UnitSubState(), merged.IsDirty()),
              std::tuple(9u, 1.f, Text("a"), false));
  }

  EXPECT_FALSE(batch.Init(0, 1));
  // An empty batch ends after two bytes: 04 replaces the leading 00 and no count follows.
  EXPECT_EQ(BodyOf(batch), "04 02");
}

TEST(TimeLineEvent, ReportsAChangeOfAStateOrOfTheNumberOfLines) {
  MultiTimeLine first, second;
  UnitSyncMultiTimeLine event;
  EXPECT_TRUE(event.Update(std::array{&first}));
  EXPECT_FALSE(event.Update(std::array{&first}));
  EXPECT_TRUE(event.Update(std::array{&first, &second}));
  second.Add(5);
  EXPECT_TRUE(event.Update(std::array{&first, &second}));
  // After 00 comes the count 2, written as 04, then one byte for each line: the first unchanged,
  // the second with its state added.
  EXPECT_EQ(BodyOf(event), "00 04 00 01");
}

TEST(DovrantClientManagerTest, ItsCodecServesTheTemplatesOfItsRoot) {
  Tabrine::Client::Core::DovrantClientManager manager;
  manager.Init("data");
  EXPECT_EQ(manager.Instance(), &manager);
  // Both must use one template manager, or serial numbers would be looked up in a different set of
  // records.
  EXPECT_EQ(manager.BattleCodec()->Templates(), manager.BattleDataRoot()->Templates());
  EXPECT_FALSE(manager.BattleCodec()->IsSingleThread());
}

}  // namespace

}  // namespace QuarnCore::GameData::Zone
