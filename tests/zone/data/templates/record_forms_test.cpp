/*
 * Sends records through bytes, XML and cloning and checks that their fields come back. The first
 * test walks the types registered in the persistent codec, and later ones fix exact byte layouts,
 * differences between the forms and the nesting limit. The codecs belong to the current
 * ZoneDataFactory, which changes when a test constructs its own. The final tests therefore cover
 * that switch, the building of a codec under several threads and the saving of a scene.
 */
#include <gtest/gtest.h>

#include <thread>

#include "io/io_util.h"
#include "io/memory_streams.h"
#include "support/io/random_objects.h"
#include "support/zone_data/random_records.h"
#include "zone/data/factory/simple_data_factory.h"
#include "zone/data/loader/editor_templates.h"

namespace QuarnCore::GameData::Zone {
namespace {

using ZoneEditor::DataFiles;

// The factory is looked up on each call, so inside a test that made its own factory this is that
// factory's codec.
const IO::IExternalizableFactory& Stored() {
  return ZoneDataFactory::Factory().PersistCodec();
}

// Templates, settings, scenes and their parts, by their ids. The grid's cells must fit its counts: see the scene's
// tests.
std::vector<const Type*> RecordTypes() {
  std::vector<const Type*> types;
  for (const IO::TypeCodec* codec : Stored().AllTypes()) {
    const int32_t id = codec->MessageID;
    // The first range leaves out both of its ends while the second includes them. A record type
    // numbered outside these ranges is silently not tested.
    if ((id > 0x4001 && id < 0x4600) || (id >= 0xF100 && id <= 0xF108)) types.push_back(&codec->MessageType);
  }
  return types;
}

// The reader gets no type, so it has to find it from what the writer put in front of the fields.
Ref<IO::IExternalizable> ThroughBytes(const Ref<IO::IExternalizable>& record, const IO::IExternalizableFactory& codec) {
  return IO::IOUtil::BinToObjectAny(codec, IO::IOUtil::ObjectToBin(codec, record));
}

// Gives the fields alone, without the type number that DataToBin writes first.
std::vector<uint8_t> BodyOf(const IO::IExternalizable& record) {
  IO::MemoryOutputStream output(&Stored());
  record.WriteExternal(output);
  const auto bytes = output.Buffer()->ToArray();
  return {bytes->begin(), bytes->end()};
}

TEST(RecordForms, EveryRecordKeepsItsFieldsInBytesInXmlAndInAClone) {
  RandomRecords random(1);
  // With an empty list the loop below would pass without testing anything.
  ASSERT_FALSE(RecordTypes().empty());
  for (const Type* type : RecordTypes()) {
    SCOPED_TRACE(type->FullName());
    // The generator runs on between the rounds, so the second record is filled from other draws
    // than the first.
    for (int round = 0; round < 2; ++round) {
      const auto record = random.Whole(*type).As<Ref<IO::IExternalizable>>();
      const std::string fields = AllFieldsOf(record);
      ASSERT_EQ(AllFieldsOf(ThroughBytes(record, Stored())), fields);
      ASSERT_EQ(AllFieldsOf(DataFiles::DataFromXML(*type, DataFiles::DataToXmlText(record)), true),
                AllFieldsOf(record, true));
      // Templates and event records of this namespace are still cloned below, although they live
      // beside the scene's parts.
      const bool isPartOfScene = type->Namespace().ends_with("ZoneEditor") && !As<ITemplateData>(record) &&
                                 !As<ZoneEditor::EventRecord>(record);
      if (isPartOfScene) continue;  // these are copied with their scene

      const Any clone = record->CloneObject();
      ASSERT_EQ(AllFieldsOf(clone), fields);
      // Equal fields would not reveal a shallow copy, so the addresses of the parts are compared
      // too: clone and original may share none.
      std::set<const void*> own, cloned;
      QuarnCore::Test::CollectParts(record, own);
      QuarnCore::Test::CollectParts(clone, cloned);
      ASSERT_TRUE(std::ranges::none_of(cloned, [&](const void* part) { return own.contains(part); }));
    }
  }
}

// The message codec must keep the same fields and still need fewer bytes than the persistent one.
TEST(RecordForms, AUnitTravelsInMessagesTooAndShorter) {
  const auto unit = RandomRecords(2).Make<UnitInfo>();
  const auto& messages = ZoneDataFactory::Factory().MessageCodec();
  EXPECT_EQ(AllFieldsOf(ThroughBytes(unit, messages)), AllFieldsOf(unit));
  EXPECT_LT(DataFiles::DataToBin(unit, messages)->Length(), DataFiles::DataToBin(unit, Stored())->Length());
}

// Reads the bytes one by one: type number, serial number, a false flag, then the fields. Stored
// data depends on this order, so a reordered field breaks it even when a round trip still
// succeeds.
TEST(RecordForms, ANumberedRecordIsHeadNumberTableAndFieldsInTheirWireOrder) {
  auto launch = New<LaunchSpell>();
  launch->SpellID = 9;
  launch->LaunchSpellHeight = 1;
  launch->LaunchSpellAngle = 2;
  launch->LaunchSpellRadius = 3;
  IO::MemoryStream bytes(DataFiles::DataToBin(launch, Stored()));
  IO::InputStream input(&bytes, nullptr);
  EXPECT_EQ(input.GetS32(), 0x400B);
  EXPECT_EQ(input.GetU32(), launch->SerialNumber());
  EXPECT_FALSE(input.GetBool());
  EXPECT_EQ(input.GetS32(), 9);
  input.SetPosition(input.Position() + 18);
  // Height, radius and angle follow each other here, which is neither the order of the assignments
  // above nor ascending values.
  for (const float expected : {1, 3, 2}) EXPECT_EQ(input.GetF32(), expected);
  EXPECT_EQ(input.Length() - input.Position(), 11);
}

TEST(RecordForms, SmallRecordsHaveTheseBytes) {
  using Bytes = std::vector<uint8_t>;
  EXPECT_EQ(BodyOf(Simple::SimpleUnitProperties()), Bytes{0});
  EXPECT_EQ(BodyOf(UnitEventTemplate()), (Bytes{255, 255, 0, 0, 0, 0, 0, 255, 255, 0, 0, 0, 0, 0}));
  EXPECT_EQ(BodyOf(ZoneEditor::ZoneVar()), (Bytes{0, 255, 255, 0}));
  // Six numbers and four cells of 4 bytes each make 24 + 16 = 40.
  EXPECT_EQ(BodyOf(ZoneInfo(2, 2, 1, 1)).size(), 40u);
  UnitActionData::AttackShape shape;
  shape.AShape = UnitActionData::AttackShape::Shape::Single;
  EXPECT_EQ(BodyOf(shape)[1], 255);
}

// The price flag is absent from the binary form, and a clone loses it as well. ValidateBin
// compares the XML text before and after a binary round trip, so it reports the loss, and both
// texts are handed back to show it.
TEST(RecordForms, PricesAreInXmlAlone) {
  auto item = New<ItemTemplate>(4);
  item->BuyCostMoney = true;
  EXPECT_FALSE(item->Clone()->BuyCostMoney);
  std::string before, after;
  EXPECT_FALSE(DataFiles::ValidateBin(item, Stored(), before, after));
  EXPECT_TRUE(DataFiles::DataFromXML<ItemTemplate>(before)->BuyCostMoney);
  EXPECT_FALSE(DataFiles::DataFromXML<ItemTemplate>(after)->BuyCostMoney);
  EXPECT_TRUE(DataFiles::ValidateBin(New<UnitInfo>(), Stored(), before, after));
}

TEST(RecordForms, AttacksNestOnlySoDeep) {
  auto attack = New<AttackProp>();
  for (int level = 0; level < 600; ++level) {
    // The attack so far moves inside a new one, so after the loop 600 attacks are nested below the
    // outermost.
    const auto inner = std::exchange(attack, New<AttackProp>());
    attack->HitMoveBodyAttack = inner;
  }
  std::string xml, retxml;
  EXPECT_FALSE(DataFiles::ValidateBin(attack, Stored(), xml, retxml)) << "two equal failures are no success";

  IO::MemoryOutputStream output(&Stored());
  // Raising the limit on this one stream lets the deep record be written. The reader has to refuse
  // it by its own limit, whatever the writer allowed.
  output.NESTING_LIMIT = 1000;
  output.PutExt(attack);
  EXPECT_THROW(IO::IOUtil::BinToObjectAny(Stored(), output.Buffer()->ToArray()), Exception);
}

// Hands out the same properties object on each call, so a test can see whether the reader filled
// the factory's object or put another in its place.
struct GameFactory : Simple::SimpleDataFactory {
  Ref<IUnitProperties> CreateUnitProperties() override { return made; }
  Ref<IUnitProperties> made = New<Simple::SimpleUnitProperties>();
};

TEST(ZoneDataFactory, TheLatestIsCurrentWhileItLivesAndItsPropertiesAreReadInPlace) {
  ZoneDataFactory& before = ZoneDataFactory::Factory();
  {
    // The unit is made before the new factory exists, so setting its FuncID cannot reach
    // game.made. The value found there later must have come through the bytes.
    const auto unit = New<UnitInfo>();
    unit->Properties->FuncID = New<FuncData::FuncTable>();
    GameFactory game;
    EXPECT_EQ(&ZoneDataFactory::Factory(), &game);
    EXPECT_EQ(Cast<UnitInfo>(ThroughBytes(unit, Stored()))->Properties, game.made);
    EXPECT_TRUE(game.made->FuncID);
  }
  // The end of the block destroyed the newer factory, and the earlier one is current again.
  EXPECT_EQ(&ZoneDataFactory::Factory(), &before);
}

TEST(ZoneDataFactory, EachCodecIsBuiltOnceWhicheverThreadComes) {
  GameFactory game;
  // Each thread writes its own element, so the test itself needs no lock.
  std::array<const void*, 4> seen{};
  {
    // The threads are joined when this vector leaves the inner block. Without that block the
    // addresses below could be read before they were written.
    std::vector<std::jthread> threads;
    for (const void*& codec : seen) threads.emplace_back([&] { codec = &game.MessageCodec(); });
  }
  for (const void* codec : seen) EXPECT_EQ(codec, &game.MessageCodec());
  // A type without a number is unknown to the message codec but can still be found by name in the
  // persistent one.
  const char* withoutId = "QuarnCore.GameData.Zone.ZoneEditor.EventActions";
  EXPECT_FALSE(game.MessageCodec().GetTypeByName(withoutId));
  EXPECT_TRUE(game.PersistCodec().GetTypeByName(withoutId));
}

TEST(ZoneDataFactory, ASceneThatIsSavedTakesTheOverridingSpaceDivision) {
  GameFactory game;
  const auto snapshot = game.CreateEditorTemplates("", false)->AllTemplatesExcludeScenes();
  const auto scene = New<ZoneEditor::SceneData>();
  std::vector<int32_t> seen;
  // The subscriber must see the scene with its division already replaced. A size of 1 does not
  // count as an override, so 18 is seen first, and 2 is taken over as it stands.
  game.OnEditorSavingSceneData.Subscribe(
      [&](const auto&, const auto& saved, const auto&) { seen.push_back(saved->SpaceDiv); });
  for (const int32_t size : {1, 2}) {
    snapshot->CFG->SPACE_OVERRIDE_SPACE_DIV_SIZE = size;
    game.EditorSavingSceneData(snapshot, scene, "");
  }
  EXPECT_EQ(seen, (std::vector{18, 2}));
}

}  // namespace
}  // namespace QuarnCore::GameData::Zone
