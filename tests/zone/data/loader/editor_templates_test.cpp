/*
 * Loads a folder of game data that each test fills for itself, and checks which source wins, what
 * may be absent and what stops the load. A record can lie in an XML file and in a binary twin
 * beside it, named with ".bin" at the end. Tests write or damage these files through folder, load
 * them and look at the templates, at the log for errors that were passed over, or at LoadFailure
 * for those that were not.
 */
#include "zone/data/loader/editor_templates.h"

#include <gtest/gtest.h>

#include "io/memory_streams.h"
#include "support/core/log_recorder.h"
#include "support/zone_data/game_data_folder.h"
#include "support/zone_data/random_records.h"
#include "zone/data/factory/simple_data_factory.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {
namespace {

class GameDataTest : public testing::Test {
 protected:
  // The switch is static and some tests turn it off. Resetting it here also works when a test
  // stops early.
  ~GameDataTest() override { EditorTemplates::DEFAULT_LOAD_FROM_BIN = true; }

  template <class T>
  static Ref<T> Named(int32_t id, const char* name) {
    auto made = New<T>();
    made->ID = id;
    made->Name = name;
    return made;
  }
  std::string LoadFailure() const {
    try {
      folder.Load();
      return "loaded";
    } catch (const Exception& error) {
      return error.Message();
    }
  }

  // Declared before folder, so it exists already while the folder is set up and still while it is
  // torn down.
  LogRecorder log;
  GameDataFolder folder;
};

TEST_F(GameDataTest, TwinsMadeFromXmlLoadToTheSameFields) {
  RandomRecords random(4);
  std::vector<std::string> files;
  // The kinds must stand in the order in which AllTemplates returns them, because the loop below
  // writes the twin of fromXml[i] under the name files[i].
  for (const Type* kind :
       {&TypeOf<UnitInfo>(), &TypeOf<SkillTemplate>(), &TypeOf<SpellTemplate>(), &TypeOf<BuffTemplate>(),
        &TypeOf<AuraTemplate>(), &TypeOf<ItemTemplate>(), &TypeOf<UnitEventTemplate>(), &TypeOf<SceneData>()}) {
    files.push_back(folder.Add(random.Whole(*kind).As<Ref<ITemplateData>>()));
  }
  // Each call makes a new loader, so the second result can't come from the memory of the first.
  // Scenes have to be cached explicitly to be part of the list.
  const auto loadAll = [&] {
    const auto loader = folder.Load();
    return EditorTemplatesData(*loader->Templates(), loader->CacheAllScenes()).AllTemplates(true);
  };
  const auto fromXml = loadAll();
  ASSERT_EQ(fromXml.Count(), 8);
  for (int32_t i = 0; i < 8; ++i) {
    DataFiles::SaveDataToBin(folder.Root() + "/" + files[i] + ".bin", fromXml[i],
                             ZoneDataFactory::Factory().PersistCodec());
    // With the XML gone, the second load has nothing but the twins to read.
    folder.Remove(files[i]);
  }
  const auto fromTwins = loadAll();
  for (int32_t i = 0; i < 8; ++i) EXPECT_EQ(AllFieldsOf(fromTwins[i]), AllFieldsOf(fromXml[i]));
  EXPECT_EQ(log.Text(), "");
}

TEST_F(GameDataTest, SettingsKeepTheirDefaultsButTheVersionIsNeeded) {
  // The value of a define replaces ${fps}, and settings that the file leaves out, such as the
  // gravity, keep their defaults.
  folder.Write("config.xml", R"(<cfg><define name="fps" value="20"/><SYSTEM_FPS>${fps}</SYSTEM_FPS></cfg>)");
  // Just the first line counts, with the spaces around it removed.
  folder.Write("ver.md5", " abc \r\nrest");
  folder.Remove("terrain_definition.xml");
  const auto templates = folder.Load()->Templates();
  EXPECT_EQ(templates->CFG->SYSTEM_FPS, 20);
  EXPECT_EQ(templates->CFG->GLOBAL_GRAVITY, 9.8f);
  EXPECT_EQ(templates->ResourceVersion, "abc");
  EXPECT_TRUE(templates->ExtConfigAs<Simple::SimpleCFG>());
  EXPECT_EQ(templates->TerrainDefinition->Brushes->Count(), 3);
  // A missing terrain definition is replaced by a default and logged, whereas a missing version
  // file stops the load.
  EXPECT_TRUE(log.Contains("LoadXml Error : " + folder.Root() + "/terrain_definition.xml"));
  folder.Remove("ver.md5");
  EXPECT_NE(LoadFailure().find("ver.md5"), std::string::npos);
}

TEST_F(GameDataTest, AListMayNameASubFolderButNothingOutsideTheRoot) {
  folder.WriteXml("units/bosses/big.xml", Named<UnitInfo>(1, "big"));
  // The name is the last field of a line and is trimmed. The header and the empty line give no
  // templates, and an entry without a file is logged while the rest still loads.
  folder.Write("units/dir.list", "header\n\nmd5;12; bosses/big \r\n;missing");
  EXPECT_EQ(folder.Load()->Templates()->GetUnit(1)->Name, "big");
  EXPECT_TRUE(log.Contains("LoadTemplate Error : " + folder.Root() + "/units/missing.xml"));
  // A name that leads out of the root is not passed over like a missing file but ends the load.
  folder.Write("units/dir.list", ";../../elsewhere");
  EXPECT_TRUE(LoadFailure().starts_with("Path leaves its root"));
}

TEST_F(GameDataTest, OnlyTheFullModeReadsUnitEvents) {
  folder.Remove("unit_events/dir.list");
  // With true the unit events are left out and the missing list goes unnoticed; with false the
  // list is read and its absence is an error.
  EXPECT_NO_THROW(folder.Load(true));
  EXPECT_THROW(folder.Load(false), IOError);
}

TEST_F(GameDataTest, ATemplatesTwinHasTheLastWord) {
  const std::string file = folder.Add(Named<UnitInfo>(1, "xml"));
  folder.WriteTwin(file, Named<UnitInfo>(1, "twin"));
  EXPECT_EQ(folder.Load()->Templates()->GetUnit(1)->Name, "twin");
  // A twin that holds no record still hides the good XML file, so the unit is missing and the load
  // succeeds.
  folder.Write(file + ".bin", std::string(4, '\0'));
  EXPECT_FALSE(folder.Load()->Templates()->GetUnit(1));
  // A twin with a record of another type makes the load fail, and the loader doesn't turn to the
  // XML file instead.
  folder.WriteTwin(file, New<SkillTemplate>());
  EXPECT_TRUE(LoadFailure().starts_with("LoadTemplate : " + folder.Root() + "/" + file + "\nLoadData Error : "));
  // The bad twin is still there, but with the switch off it is not read.
  EditorTemplates::DEFAULT_LOAD_FROM_BIN = false;
  EXPECT_EQ(folder.Load()->Templates()->GetUnit(1)->Name, "xml");
}

TEST_F(GameDataTest, PluginsComeBeforeTheSerialNumbersAndASingleTemplateLoadsOnce) {
  const auto unit = Named<UnitInfo>(1, "listed");
  folder.Add(unit);
  folder.WriteXml("skills/5.xml", Named<SkillTemplate>(5, "unlisted"));
  const auto effect = New<LaunchEffect>();
  // Runs during the load and puts in an effect that is in none of the files. Finding it by its
  // serial number below shows that the numbers are collected after the plugins have run.
  const auto plugin = ZoneDataFactory::Factory().OnInitPluginsData.Listen(
      [&](EditorTemplates* loader) { loader->Templates()->GetUnit(1)->DeadEffect = effect; });
  const auto loader = folder.Load();
  EXPECT_EQ(loader->Templates()->GetSnData<LaunchEffect>(effect->SerialNumber()), effect);
  EXPECT_TRUE(loader->Templates()->GetSnData<LaunchSkill>(unit->BaseSkillID->SerialNumber()));

  // This skill is in no list, so the full load passed it over. The second call returns the same
  // object, and asking for its id as a scene gives null.
  const auto skill = loader->TryLoadTemplate(5, TypeOf<SkillTemplate>());
  EXPECT_EQ(skill->TemplateName(), "unlisted");
  EXPECT_EQ(loader->TryLoadTemplate(5, TypeOf<SkillTemplate>()), skill);
  EXPECT_FALSE(loader->TryLoadTemplate(5, TypeOf<SceneData>()));
  EXPECT_THROW(loader->LoadAllTemplates(), Exception);
}

TEST_F(GameDataTest, ARecordOfAnXmlFileGetsANumberThatNoTwinHas) {
  folder.Add(Named<UnitInfo>(1, "xml"));
  // Replaces the file that Add wrote, leaving a record without a serial number. The loader has to
  // number it while reading.
  folder.Write("units/1.xml", "<UnitInfo><ID>1</ID></UnitInfo>");
  const auto unit = Named<UnitInfo>(2, "twin");
  for (int i = 0; i < 100; ++i) unit->Skills->Add(New<LaunchSkill>());
  const std::string file = folder.Add(unit);
  // As the process that packed it has numbered them, which are the numbers that this one gives next.
  uint32_t number = New<LaunchSkill>()->SerialNumber();
  for (const auto& skill : *unit->Skills) {
    IO::MemoryOutputStream output;
    // BeforeRead takes the number of a record from a stream, so each number is written to memory
    // and read back that way.
    output.PutU32(++number);
    output.SetPosition(0);
    IO::MemoryInputStream input(output.Buffer(), nullptr);
    skill->BeforeRead(input);
  }
  folder.WriteTwin(file, unit);
  // Unit 1 gets its numbers from the same range that the twin of unit 2 already uses, and the load
  // must get past that clash.
  EXPECT_EQ(LoadFailure(), "loaded");
}

TEST_F(GameDataTest, ScenesAreCachedInTheirFullFormUnderTheirOwnId) {
  const auto scene = Named<SceneData>(7, "seven");
  const auto gate = New<SceneTransportAbilityData>();
  gate->TransportEffect = New<LaunchEffect>();
  scene->Regions->Add(New<RegionData>());
  (*scene->Regions)[0]->Abilities->Add(gate);
  const std::string file = folder.AddWithTwin(scene);
  // The file is named 8 but holds scene 9, is in no list and gets a twin of the wrong type.
  folder.WriteXml("scenes/8.xml", Named<SceneData>(9, "nine"));
  folder.WriteTwin("scenes/8.xml", New<UnitInfo>());
  const auto loader = folder.Load();
  EXPECT_EQ(loader->ListScenes(), ArrayList<int32_t>{7});

  // The reduced form of a scene has no terrain matrix and is not cached, yet its effects can be
  // found by serial number afterwards.
  EXPECT_FALSE(loader->LoadScene(7, true, true, true)->ZoneData()->TerrainMatrix());
  EXPECT_FALSE(loader->ExistSceneInCache(7));
  EXPECT_TRUE(loader->Templates()->GetSnData<LaunchEffect>(gate->TransportEffect->SerialNumber()));

  const auto cached = loader->LoadScene(7, true, false, false);
  folder.Write(file + ".bin", "damaged from now on");
  // The twin is damaged by now, so getting the same object shows that the cache answered without
  // reading it.
  EXPECT_EQ(loader->LoadScene(7, true, false, false), cached);
  EXPECT_NE(loader->LoadScene(7, true, false, true), cached);
  // The last argument makes the loader read the XML file and ignore cache and twin, so the wrong
  // twin does no harm. The scene is then cached under its own id 9, not under 8.
  EXPECT_EQ(loader->LoadScene(8, true, false, true)->Name, "nine");
  EXPECT_TRUE(loader->ExistSceneInCache(9));
  // Without the cache, scene 9 is looked for in 9.xml, which doesn't exist, so the result is null
  // and an error is logged.
  EXPECT_FALSE(loader->LoadScene(9, false, false, false));
  EXPECT_TRUE(log.Contains("LoadScene Error : " + folder.Root() + "/scenes/9.xml"));
}

TEST_F(GameDataTest, DamagedFilesLoadOrFail) {
  RandomRecords records(5);
  const auto scene = records.Make<SceneData>();
  const std::string sceneFile = folder.AddWithTwin(scene);
  const std::string skillFile = folder.AddWithTwin(records.Make<SkillTemplate>());
  PseudoRandom random(6);
  int failures = 0;
  for (const std::string& file : {sceneFile + ".bin", skillFile + ".bin", sceneFile, skillFile}) {
    // Directs the load to the form that is being damaged, since a twin would otherwise hide the
    // XML file.
    EditorTemplates::DEFAULT_LOAD_FROM_BIN = file.ends_with(".bin");
    const std::string whole = folder.Read(file);
    const auto place = [&] { return static_cast<size_t>(random.Next(static_cast<int32_t>(whole.size()))); };
    for (int round = 0; round < (file.ends_with(".bin") ? 60 : 12); ++round) {
      std::string damaged = whole;
      damaged[place()] = static_cast<char>(random.Next(256));
      // These four bytes are the largest int32 in little-endian order, which turns a stored count
      // or length into a huge one. They are written in rounds 1, 4, 7 and so on, and the cut below
      // comes in rounds 2, 8, 14, so the two don't meet.
      if (round % 3 == 1) damaged.replace(place(), 4, "\xFF\xFF\xFF\x7F");
      if (round % 6 == 2) damaged.resize(place());
      folder.Write(file, damaged);
      try {
        folder.Load()->LoadScene(scene->ID, true, false, true);
      } catch (const Exception&) {
        // Just an Exception counts as an orderly refusal; anything else that is thrown fails the
        // test.
        ++failures;
      }
    }
    // Restores the file so that the next pass has a single damaged one.
    folder.Write(file, whole);
  }
  // More than 20 of the 144 rounds must fail, which shows that the damage reaches data the loader
  // reads.
  EXPECT_GT(failures, 20);
}

}  // namespace
}  // namespace QuarnCore::GameData::Zone::ZoneEditor
