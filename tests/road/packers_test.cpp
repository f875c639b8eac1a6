// The packers, as somebody uses them who makes a game of his own.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <ranges>

#include "servers/child_process.h"
#include "zone/data/loader/editor_templates.h"

namespace Road {
namespace {

namespace fs = std::filesystem;
using Support::ChildProcess;
using Files = std::map<std::string, std::string>;

const Files kData = {
    {"hero.xml",
     "<templates>\n<UnitInfo><ID>1</ID>\n<HealthPoint>130</HealthPoint><BaseSkillID><SkillID>2</SkillID></"
     "BaseSkillID>\n"
     "</UnitInfo>\n<SkillTemplate><ID>2</ID></SkillTemplate></templates>"},
    {"unit_event.xml",
     "<UnitEventTemplate><ID>4</ID><Events><element><Actions><Datas><element "
     "type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.AddUnitAction\"><UnitName>Bat</UnitName></element>"
     "</Datas></Actions></element></Events></UnitEventTemplate>"},
    {"scene.xml",
     "<SceneData><ID>3</ID><VoxelFileName>/terrain/field.voxw</VoxelFileName>\n"
     "<Units><element><Name>Guard</Name><X>1</X><Y>1</Y></element></Units><Regions><element><Name>Cave</Name></element>"
     "</Regions>\n"
     "<Events><INCLUDE>parts/event.xml</INCLUDE></Events>\n"
     "<Terrain><XCount>3</XCount><YCount>3</YCount></Terrain>\n"
     "<Points><element><Name>Post</Name><X>1</X><Y>1</Y><Z>0</Z><NextNames><element>Post</element></NextNames></"
     "element>"
     "<element><Name>Sky</Name><Z>50</Z></element></Points></SceneData>"},
    {"parts/event.xml",
     "<Events><element><Name>Raid</Name><Actions><Datas>\n"
     "<element type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.UnitAddBuffAction\"/>\n"
     "<element type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.EventTriggerActive\">\n"
     "<EventName>Raid</EventName></element>\n"
     "<element type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.CloneUnitAction\"><NewName>Twin</NewName>\n"
     "<SrcUnit type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.UnitValue+Editor\">"
     "<EditorName>Bat</EditorName></SrcUnit></element>\n"
     "<element type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.CloneUnitAction\">"
     "<SrcUnit type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.UnitValue+Editor\">"
     "<EditorName>ACTOR</EditorName></SrcUnit></element>\n"
     "<element type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.RemoveUnitAction\">"
     "<Unit type=\"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.UnitValue+Editor\">"
     "<EditorName>Twin</EditorName></Unit></element>\n"
     "</Datas></Actions></element></Events>"},
    {"parts/broken.xml", "<templates>\n<UnitInfo></templates>"},
    {"field.txt", "\xEF\xBB\xBF###\r\n#.#\r\n###\r\n"},
};
// Scripts that do next to nothing but are valid Lua, enough for a package. A test that wants a
// faulty script overwrites Game/A.lua and writes it back afterwards.
const Files kGame = {{"lua/HotUpdate/HotUpdateCtrl.lua", "x = 1\n"},
                     {"lua/Startup/StartupCtrl.lua", "x = 1\n"},
                     {"lua/Game/A.lua", "x = 1\n"}};

// A snapshot of a folder, by relative path, so that two of them compare with == in names and
// contents. The iterator does not enter linked folders, so what lies behind a link is missing from
// it.
Files Read(const std::string& folder) {
  Files files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    // Folders are left out, so an empty one that comes or goes makes no difference between two
    // snapshots.
    if (!entry.is_regular_file()) continue;
    // Binary, because the packed files and the \r\n of the terrain must be compared byte by byte.
    std::ifstream file(entry.path(), std::ios::binary);
    files[fs::relative(entry.path(), folder)] = {std::istreambuf_iterator<char>(file), {}};
  }
  return files;
}

// Each test has a temporary folder of its own and names everything relative to it. The packers run
// as real processes, and a test judges them by exit code, printed text and the files they leave.
class PackersTest : public testing::Test {
 protected:
  // mkdtemp writes the real name over the six X in place, so folder_ is right only after this
  // call. The length stays the same, hence the string's own buffer will do.
  PackersTest() : folder_(fs::temp_directory_path() / "packers-XXXXXX") { EXPECT_TRUE(mkdtemp(folder_.data())); }
  // Links that a test has made are removed as links; remove_all does not go through them.
  ~PackersTest() override { fs::remove_all(folder_); }

  std::string Path(const std::string& name) const { return folder_ + "/" + name; }
  // Adds files or overwrites them, and leaves all others in place. So a test spoils one file by
  // writing it alone, and mends it by writing the good set again.
  void Write(const std::string& folder, const Files& files) const {
    for (const auto& [name, text] : files) {
      const fs::path path = Path(folder + "/" + name);
      fs::create_directories(path.parent_path());
      // The temporary stream is closed at the end of the statement, so the text is on the disk
      // before a packer starts.
      std::ofstream(path, std::ios::binary) << text;
    }
  }
  // The exit code, and all that it has printed.
  std::string Run(std::vector<std::string> command) const {
    // Both files lie in the test's own folder, and a snapshot of the whole folder would therefore
    // contain them.
    const std::string output = Path("output"), errors = Path("errors");
    const int code = ChildProcess({std::move(command), {}, output, errors}).Wait(60);
    std::stringstream told;
    // Success without a word is "0 ", and a failure reads like "1 some text\n". The tests compare
    // with this form.
    told << code << " ";
    for (const std::string& file : {output, errors}) {
      // An empty file must be skipped: inserting a stream buffer that yields no character sets the
      // failbit of `told`, and what the packer wrote to its errors would then be lost behind an
      // empty output.
      if (fs::file_size(file) > 0) told << std::ifstream(file).rdbuf();
    }
    return told.str();
  }
  // The result goes below the target, as data/units/1.xml.bin or terrain/field.voxw.
  std::string PackData(const std::string& sources, const std::string& target) const {
    return Run({PACK_DATA, Path(sources), Path(target)});
  }
  // Makes a full package, with ab/ and ClientScript/ below the target. Its folders differ from
  // those of PackData, so both can share one target.
  std::string PackGame(const std::string& sources, const std::string& version, const std::string& target) const {
    return Run({PACK_GAME, "install", Path(sources), version, Path(target)});
  }
  // The new version is fixed at 1.1, so a base that has this version itself must be refused. The
  // tests call it only where it has to fail, and 1.1.zip must not exist afterwards.
  std::string Update(const std::string& sources, const std::string& base) const {
    return Run({PACK_GAME, "update", Path(sources), "1.1", Path(base), Path("1.1.zip"), "url", Path("list")});
  }

  // Set once by the constructor. What Path, Write and Run touch lies below it.
  std::string folder_;
};

// Takes the text of Run. The exit code must be exactly 1, so the 2 of a wrong command line does
// not pass, and output and errors together may hold a single line.
testing::AssertionResult FailsWithOneLine(const std::string& told, const std::string& words) {
  // The first line break must be the last character. Text without any break fails too, since npos
  // is not its last position.
  const bool isOne = told.find('\n') == told.size() - 1;
  if (told.starts_with("1 ") && isOne && told.find(words) != told.npos) return testing::AssertionSuccess();
  return testing::AssertionFailure() << told << "in place of " << words;
}

TEST_F(PackersTest, RefuseToReplaceTheirSourcesOrWhatTheyHaveNotMade) {
  Write("game/data", kData);
  Write("game/sources", kGame);
  // Folders with the names that the packers use for their results, data and ab, but with contents
  // that no packer wrote.
  Write("mine", {{"data/photo", "x"}, {"ab/photo", "x"}});
  fs::create_directories(Path("linked"));
  // Here the target itself looks harmless, but its data or ab leads to the sources, so replacing
  // it would hit them. A check that compares only the paths as they are written would miss this.
  fs::create_directory_symlink(Path("game/data"), Path("linked/data"));
  fs::create_directory_symlink(Path("game/sources"), Path("linked/ab"));
  // Taken before the first Run, so the files with a packer's output are not in it.
  const Files before = Read(folder_);
  // The folder around the sources, the sources themselves, a new folder inside them, and the one
  // that reaches them through a link.
  for (const char* target : {"game", "game/data", "game/data/new", "linked"}) {
    EXPECT_TRUE(FailsWithOneLine(PackData("game/data", target), "its own sources")) << target;
  }
  for (const char* target : {"game/sources", "game/sources/new", "linked"}) {
    EXPECT_TRUE(FailsWithOneLine(PackGame("game/sources", "1.0", target), "its own sources")) << target;
  }
  EXPECT_TRUE(FailsWithOneLine(PackData("game/data", "mine"), "no earlier result"));
  EXPECT_TRUE(FailsWithOneLine(PackGame("game/sources", "1.0", "mine"), "no earlier result"));
  // Run has left its two files in the folder that is compared next, and they are no damage done by
  // a packer.
  fs::remove(Path("output"));
  fs::remove(Path("errors"));
  // Nothing was changed, removed or added, neither in the sources nor in the foreign folders.
  EXPECT_EQ(Read(folder_), before);
}

TEST_F(PackersTest, PassOverWhatIsNoSource) {
  Write("data", kData);
  Write("game", kGame);
  // Both go into the same folder, and each Run tells "0 ", which makes "0 0 ". The second must
  // leave the result of the first alone.
  ASSERT_EQ(PackData("data", "pack") + PackGame("game", "1.0", "pack"), "0 0 ");
  // Names without contents. The snapshot is kept in a variable because both iterators have to
  // point into the same map; two calls of Read would give a range over two different ones.
  const auto names = [&] {
    const Files files = Read(Path("pack"));
    return std::vector<std::string>(std::views::keys(files).begin(), std::views::keys(files).end());
  };
  const auto clean = names();
  // The same four files go into both sources, so one expected text fits both packers.
  for (const char* folder : {"data", "game"}) {
    Write(folder, {{".git/config", "x"}, {"hero.xml~", "x"}, {"parts/.DS_Store", "x"}, {"README.md", "x"}});
  }
  // One of the four is named and the rest are counted, 4 - 1 = 3. The exit code stays 0, as this
  // is a remark and no error.
  const std::string told = "0 Passed over what is no source: README.md and 3 more\n";
  EXPECT_EQ(PackData("data", "pack"), told);
  EXPECT_EQ(PackGame("game", "1.0", "pack"), told);
  EXPECT_EQ(names(), clean);
}

TEST_F(PackersTest, TellEachMistakeInTheDataWithItsPlaceAndKeepTheLastPack) {
  Write("data", kData);
  ASSERT_EQ(PackData("data", "pack"), "0 ");
  // The state that must survive all failures below. The next check makes sure that it holds a unit
  // and a terrain, so that the comparison at the end is not one of two empty folders.
  const Files good = Read(Path("pack"));
  EXPECT_TRUE(good.contains("data/units/1.xml.bin") && good.contains("terrain/field.voxw"));

  const struct {
    std::string file, right, wrong, told;
  } kMistakes[] = {
      {"hero.xml", "130", "13x0", "hero.xml:3: <HealthPoint> takes a value of System.Int32, not \"13x0\""},
      {"hero.xml", "130", "1,30", "hero.xml:3: <HealthPoint> takes a value of System.Int32, not \"1,30\""},
      {"hero.xml", "130", "0,130", "hero.xml:3: <HealthPoint> takes a value of System.Int32, not \"0,130\""},
      {"hero.xml", "<BaseSkillID><SkillID>2</SkillID>", "<BaseSkillID>2", "hero.xml:3: <BaseSkillID> holds elements"},
      {"hero.xml", "<SkillID>2", "<SkillID>22", "hero.xml:3: There is no SkillTemplate with the ID 22"},
      {"hero.xml", "HealthPoint>130</HealthPoint", "HP>130</HP", "hero.xml:3: QuarnCore.GameData.Zone.UnitInfo has no"},
      {"hero.xml", "SkillTemplate><ID>2</ID></Skill", "UnitInfo><ID>1</ID></UnitInfo><Skill", "hero.xml"},
      {"hero.xml", "<HealthPoint>", "<UType>TYPE_SUMMON</UType><HealthPoint>",
       "hero.xml:2: A unit that is summoned needs"},
      {"scene.xml", "field.voxw", "filed.voxw", "scene.xml:1: There is no terrain \"/terrain/filed.voxw\""},
      {"scene.xml", "<VoxelFileName>/terrain/field.voxw</VoxelFileName>", "",
       "scene.xml:1: <SceneData> has no VoxelFileName"},
      {"scene.xml", "<Regions>", "<SpaceDiv>1</SpaceDiv><Regions>", "scene.xml:1: <SceneData> needs a SpaceDiv"},
      {"scene.xml", "<Name>Cave</Name>", "<Name>Cave</Name><X>3</X>",
       "scene.xml:2: The region \"Cave\" is not on the terrain"},
      {"scene.xml", "parts/event.xml", "parts/none.xml", "scene.xml:3: <INCLUDE> finds no \"parts/none.xml\""},
      {"scene.xml", "Cave", "Guard", "scene.xml:2: The scene has two objects with the name \"Guard\""},
      {"scene.xml", "<Name>Guard</Name>", "", "scene.xml:2: An object of a scene needs a Name"},
      {"scene.xml", "</Name>", "</Name><StartPointName>Cave</StartPointName>",
       "scene.xml:2: The scene has no PointData with the name \"Cave\""},
      {"scene.xml", "<Regions>",
       "<EnvironmentVars><element type=\"QuarnCore.GameData.Zone.ZoneEditor.ZoneVar\"><Value "
       "type=\"System.Int32\">5</Value></element>"
       "</EnvironmentVars><Regions>",
       "scene.xml:2: type=\"System.Int32\" does not fit <Value>"},
      {"parts/event.xml", "</Events>", "<element><Name>Raid</Name></element></Events>",
       "event.xml:9: The scene has two events with the name \"Raid\""},
      {"parts/event.xml", "<EventName>Raid", "<EventName>Riad", "event.xml:4: The scene has no event with the name"},
      {"unit_event.xml", "<UnitName>Bat", "<UnitName>Rat",
       "event.xml:6: The scene has no UnitData with the name \"Bat\""},
      {"parts/event.xml", "AddBuffAction", "AddBufAction", "UnitAddBufAction\" names no class"},
      {"parts/event.xml", "QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.Unit", "${zone}.Unit",
       "parts/event.xml:2: type=\"${zone}.UnitAddBuffAction\" needs a define"},
      {"parts/event.xml", "BuffAction\"/>", "BuffAction\"><BuffTemplateID>7</BuffTemplateID></element>",
       "parts/event.xml:2: There is no BuffTemplate with the ID 7"},
      {"hero.xml", "<templates>", "<templates><INCLUDE>parts/broken.xml</INCLUDE>",
       "broken.xml: Start-end tags mismatch"},
      {"hero.xml", "<templates>", "<templates><INCLUDE>parts/none.xml</INCLUDE>",
       "hero.xml:1: <INCLUDE> finds no \"parts/none.xml\""},
      {"parts/event.xml", "</Name>", "</Nme>", "event.xml: Start-end tags mismatch (line 1)"},
      {"field.txt", "#.#", "#x#", "field.txt:2: A letter draws no ground in \"#x#\""},
      {"scene.xml", "<X>1", "<X>0", "scene.xml:2: The unit \"Guard\" is on a wall"},
      {"scene.xml", "<Name>Guard</Name><X>1", "<Name>Cat</Name><Name>Guard</Name><X>0",
       "scene.xml:2: The unit \"Guard\" is on a wall"},
      {"scene.xml", "<X>1", "<X>3", "scene.xml:2: The unit \"Guard\" is not on the terrain"},
      {"scene.xml", "<element>Post", "<element>Past", "scene.xml:5: The scene has no PointData with the name \"Past\""},
      {"scene.xml", "<XCount>3", "<XCount>4",
       "scene.xml:4: <Terrain> says 4 x 3, but \"/terrain/field.voxw\" is 3 x 3"},
      {"scene.xml", "<Terrain><XCount>3</XCount><YCount>3</YCount></Terrain>", "", "scene.xml:1: <Terrain> says 100"},
      {"scene.xml", "<Terrain><XCount>3</XCount><YCount>3</YCount></Terrain>", "<Terrain/>",
       "scene.xml:4: <Terrain> needs its XCount and YCount"},
      {"scene.xml", "<Z>0", "<Z>1.5", "scene.xml:5: The way point \"Post\" is too far from the ground"},
      {"hero.xml", "</UnitInfo>", "<Skills><element/></Skills></UnitInfo>",
       "hero.xml:4: <Skills> holds an empty <element>"},
      {"hero.xml", "</UnitInfo>", "<Name>" + std::string(40000, 'x') + "</Name></UnitInfo>",
       "hero.xml:4: <Name> is too"},
      {"hero.xml", "</UnitInfo>", "<Name>\xB5\xA5</Name></UnitInfo>", "hero.xml:4: <Name> holds a text whose encoding"},
      {"hero.xml", "</UnitInfo>", "<property.IdleRecover>1</property.IdleRecover></UnitInfo>", "hero.xml:4: QuarnCore"},
  };
  for (const auto& [file, right, wrong, told] : kMistakes) {
    std::string text = kData.at(file);
    // For example, "<SkillID>2" becomes "<SkillID>22" while the template keeps the ID 2, and the
    // reference leads nowhere. A `right` that the file does not contain makes replace throw, so a
    // change of kData that breaks a row is noticed.
    text.replace(text.find(right), right.size(), wrong);
    Write("data", {{file, text}});
    EXPECT_TRUE(FailsWithOneLine(PackData("data", "pack"), told));
    // Mends the file before the next row, so that each run sees a single mistake and its one line
    // can be matched.
    Write("data", kData);
  }
  // Compared once, after the whole table: not one of the failed runs has touched the pack that was
  // there.
  EXPECT_EQ(Read(Path("pack")), good);

  // The terrain gets another name, and the scene has to follow it, or the packer would find no
  // terrain for it.
  fs::rename(Path("data/field.txt"), Path("data/meadow.txt"));
  std::string scene = kData.at("scene.xml");
  // The first "field" in the scene is the one in its VoxelFileName, and 5 is its length.
  Write("data", {{"scene.xml", scene.replace(scene.find("field"), 5, "meadow")}});
  EXPECT_EQ(PackData("data", "pack"), "0 ");
  // A run that succeeds replaces the earlier pack as a whole; the file of a terrain that is gone
  // does not stay behind.
  EXPECT_FALSE(Read(Path("pack")).contains("terrain/field.voxw"));
}

TEST_F(PackersTest, TakeDataThatEditorsAndTheClientItselfHaveWritten) {
  Write("data", kData);
  // What other programs leave in such files: processing instructions, foreign attributes, a
  // setting inside a comment, two files with a Config, and a value that is included from a text
  // file. Only parts/README has to be passed over; name.txt is no terrain, but it is not
  // complained about.
  Write(
      "data",
      {{"parts/README", "Events"},
       {"parts/name.txt", "<text>Bat</text>"},
       {"a/config.xml", "<Config/>"},
       {"b/config.xml", "<Config><!-- <SYSTEM_FPS>20</SYSTEM_FPS> --></Config>"},
       {"foreign.xml",
        "<?xml version=\"1.0\"?><?editor 1?><UnitInfo xsi:schemaLocation=\"a\"><ID>5</ID><Name xml:space=\"preserve\">"
        "<INCLUDE>parts/name.txt</INCLUDE></Name><Skills><?editor 2?></Skills></UnitInfo>"}});
  // Both units carry the same stored number 7, which the check of SerialNumber below relies on.
  const std::string skill = "<BaseSkillID><property.SerialNumber>7</property.SerialNumber></BaseSkillID>";
  Write("shared", {{"stored.xml", "<templates><UnitInfo><ID>6</ID>" + skill + "</UnitInfo><UnitInfo><ID>7</ID>" +
                                      skill + "</UnitInfo></templates>"}});
  // A relative link is resolved from the folder it lies in, so from data/ this leads to the test's
  // own "shared".
  fs::create_directory_symlink("../shared", Path("data/shared"));
  ASSERT_EQ(PackData("data", "pack"), "0 Passed over what is no source: parts/README\n");

  using QuarnCore::GameData::Zone::ZoneEditor::EditorTemplates;
  // The pack is read back with the loader, so the checks below see the loaded objects and do not
  // depend on the bytes in the files.
  EditorTemplates loader(Path("pack/data"), true);
  loader.LoadAllTemplates();
  const auto& templates = *loader.Templates();
  // The name came in through the <INCLUDE> inside <Name>.
  EXPECT_EQ(templates.GetUnit(5)->Name, "Bat");
  // A list that holds nothing but a processing instruction is there and empty.
  EXPECT_EQ(templates.GetUnit(5)->Skills->Count(), 0);
  // Were the stored 7 taken over for both, the two would be equal.
  EXPECT_NE(templates.GetUnit(6)->BaseSkillID->SerialNumber(), templates.GetUnit(7)->BaseSkillID->SerialNumber());
  // The 20 stands in a comment and must not count.
  EXPECT_EQ(templates.CFG->SYSTEM_FPS, 30);

  // From data/ this leads to the folder that contains data/, so following it would never end. The
  // packer has to name the link and stop.
  fs::create_directory_symlink("..", Path("data/back"));
  EXPECT_TRUE(FailsWithOneLine(PackData("data", "pack"), "leads back to where it is : " + Path("data/back")));
}

TEST_F(PackersTest, TellWhatIsWrongWithAGameAndKeepTheLastPackage) {
  Write("game", kGame);
  fs::create_directories(Path("empty"));
  ASSERT_EQ(PackGame("game", "1.0", "install"), "0 ");
  // Once more into the same folder: an earlier result may be replaced, unlike the foreign folders
  // of the first test.
  ASSERT_EQ(PackGame("game", "1.0", "install"), "0 ");
  const Files good = Read(Path("install"));
  EXPECT_TRUE(good.contains("ClientScript/HotUpdate/HotUpdateCtrl.lua") && good.contains("ab/version.json"));

  EXPECT_TRUE(FailsWithOneLine(PackGame("empty", "1.0", "install"), "no game sources"));
  // Version and target are swapped here, and the word in the place of the version is refused.
  EXPECT_TRUE(FailsWithOneLine(PackGame("game", "install", "1.0"), "no version"));
  EXPECT_TRUE(FailsWithOneLine(Update("game", "empty"), "no installed release in"));
  // env sets the key for this run alone. The update that follows runs without it, so it cannot
  // open the scripts of the installed release.
  ASSERT_EQ(
      Run({"/usr/bin/env", "TABRINE_SCRIPT_KEY=of its own", PACK_GAME, "install", Path("game"), "1.0", Path("keyed")}),
      "0 ");
  EXPECT_TRUE(FailsWithOneLine(Update("game", "keyed"), "TABRINE_SCRIPT_KEY does not open"));
  ASSERT_EQ(PackGame("game", "1.1", "next"), "0 ");
  // Update asks for 1.1 as well, and an update must not have the version of its base.
  EXPECT_TRUE(FailsWithOneLine(Update("game", "next"), "has the version 1.1, too"));
  fs::rename(Path("game/lua"), Path("scripts"));
  // The scripts now lie outside the sources and are reached through a link. The package must have
  // as many files as before, so the packer follows it.
  fs::create_directory_symlink("../scripts", Path("game/lua"));
  ASSERT_EQ(PackGame("game", "1.0", "linked"), "0 ");
  EXPECT_EQ(Read(Path("linked")).size(), good.size());
  // The mistake is on the second line, which the message has to name. Install and update both
  // check the scripts.
  Write("game", {{"lua/Game/A.lua", "x = 1\nx = = 2\n"}});
  EXPECT_TRUE(FailsWithOneLine(PackGame("game", "1.0", "install"), "lua/Game/A.lua:2: "));
  EXPECT_TRUE(FailsWithOneLine(Update("game", "install"), "lua/Game/A.lua:2: "));
  // Mended, so that the failures below come from the windows alone.
  Write("game", {{"lua/Game/A.lua", "x = 1\n"}});
  const std::pair<std::string, std::string> kWindows[] = {
      {"<group name='Main'>\n<label txt='a'/></group>", "shop_fui.bytes:3: <label> has no setting \"txt\""},
      {"<group name='Main'>\n<label at='3'/></group>", "shop_fui.bytes:3: \"3\" is no pair"},
      {"<group name='Main'><use component='ui://shop/Ok'/></group>", "shop_fui.bytes:2: No component or picture"},
      {"<list name='Main' item='ui://shop/Ok'/>", "shop_fui.bytes:2: No component or picture"},
      {"<group name='Main'><transition loop='yes'/></group>", "shop_fui.bytes:2: \"yes\" is no flag"},
      {"<shape name='Main'><labl/></shape>", "shop_fui.bytes:2: <shape> holds nothing"},
      {"<group name='Main'><label branch='en'/></group>", "shop_fui.bytes:2: Only what stands right in the package"},
      {"<group name='Main'><labl/></group>", "shop_fui.bytes:2: <labl> is no widget"},
      {"<group name='Main'>\n</grup>", "shop_fui.bytes: Start-end tags mismatch in line 3"},
  };
  for (const auto& [window, told] : kWindows) {
    // The same file is overwritten in each round, so no window needs mending in between.
    Write("game", {{"pavui/shop/shop_fui.bytes", "<package name='shop'>\n" + window + "</package>"}});
    EXPECT_TRUE(FailsWithOneLine(PackGame("game", "1.0", "install"), told));
  }
  // The last window is still faulty and would hide the mistakes in the language file.
  fs::remove_all(Path("game/pavui"));
  Write("game", {{"lang/en.xml", "<strings>\n<string></strings>"}});
  EXPECT_TRUE(FailsWithOneLine(PackGame("game", "1.0", "install"), "lang/en.xml: Start-end tags mismatch in line 2"));
  // The length has to be given, as the text would otherwise end at its first zero byte. It is 2
  // bytes of byte order mark and 10 letters of 2 bytes each, 22 in all.
  Write("game", {{"lang/en.xml", {"\xFF\xFE<\0s\0t\0r\0i\0n\0g\0s\0/\0>\0", 22}}});  // no client reads UTF-16
  EXPECT_TRUE(FailsWithOneLine(PackGame("game", "1.0", "install"), "lang/en.xml: "));
  // None of the failures since the snapshot has changed the installed package, nor has a failed
  // update left an archive.
  EXPECT_EQ(Read(Path("install")), good);
  EXPECT_FALSE(fs::exists(Path("1.1.zip")));
}

TEST_F(PackersTest, ExplainThemselves) {
  for (const char* packer : {PACK_DATA, PACK_GAME}) {
    EXPECT_TRUE(Run({packer, "--help"}).starts_with("0 usage: pack_"));
    // A wrong command line prints the usage as well, but with the exit code 2 in place of 0. The
    // empty arguments are passed as they are, without Path, which would make real folders of them.
    EXPECT_TRUE(Run({packer, "install", "", "1", ""}).starts_with("2 usage: pack_"));
  }
}

}  // namespace
}  // namespace Road
