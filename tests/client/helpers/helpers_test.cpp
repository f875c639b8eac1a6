/*
 * Checks small client helpers: number and text conversion for scripts, screen captures, the word
 * filter, archive unpacking, and the loading of assets with their window masks. Each test starts
 * its own engine or shell world, which supplies a scratch folder and collects reported failures.
 * In the archive test the steps build on one another, as they unpack into the same folder.
 */
#include <gtest/gtest.h>

#include "client/helpers/asset_helpers.h"
#include "client/helpers/file_utils.h"
#include "client/helpers/game_util.h"
#include "client/helpers/illegal_word_detection.h"
#include "client/helpers/lua_helper.h"
#include "client/helpers/util.h"
#include "io/files/cfiles.h"
#include "resources/zip/zip_archive.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

TEST(ShellHelpers, NumbersAndTexts) {
  const Engine::TestEngine engine;
  EXPECT_EQ(LuaHelper::SubUInt64Str("1", " 2 "), "18446744073709551615");
  // -1 is taken as 2^64 - 1, so the remainder is 7, and a division by zero gives 0; the two texts
  // join to 70.
  EXPECT_EQ(LuaHelper::ModUInt64Str("7", "-1") + LuaHelper::DivUInt64Str("7", "0"), "70");
  EXPECT_EQ(LuaHelper::SplitUInt(LuaHelper::MergeUInt(1, 2)), (std::array<uint32_t, 2>{1, 2}));
  // 0.125 and 0.375 are exact ties in binary and go to the even second digit, 0.12 and 0.38.
  EXPECT_EQ(LuaHelper::DecimalDivUInt64Str("1", "8"), 0.12f);
  EXPECT_EQ(LuaHelper::DecimalDivUInt64Str("3", "8"), 0.38f);
  EXPECT_EQ(Util::Int(2.5) + Util::Long("40"), 42);
  EXPECT_EQ(Util::String2UTF8("a中\U0001F601"), "a%E4%B8%AD%F0%9F%98%81");
  // The hash sees a ? in place of the character outside ASCII, so texts that differ just there
  // hash alike.
  EXPECT_EQ(GameUtil::MD5StringByString("a中"), Util::md5("a?"));
  EXPECT_EQ(GameUtil::RGB_To_ARGBString(0x0A0B0C), "ff0a0b0c");

  const auto taken = New<ArrayList<int32_t>>(ArrayList<int32_t>{1, 2, 2, 9});
  // The upper bound is exclusive: of 1, 2 and 3 only 3 is free. In the next call 1 and 2 are both
  // taken, which must throw, not search on.
  EXPECT_EQ(Util::RandomId(1, 4, taken), 3);
  EXPECT_THROW(Util::RandomId(1, 3, taken), ArgumentError);
}

TEST(ShellHelpers, CapturesStayBelowThePersistentFolder) {
  const Engine::TestEngine engine;
  EXPECT_TRUE(LuaHelper::CaptureScreen("day/a.png", {0, 0, 8, 8}));
  EXPECT_TRUE(IO::CFiles::FileExists(engine.Folder + "/persistent/ScreenCapture/day/a.png"));
  EXPECT_THROW(LuaHelper::CapruerScreen("../a.png"), ArgumentError);
}

TEST(ShellHelpers, TheWordFilterMasksTheShortestWordAtEachPlace) {
  const Engine::TestEngine engine;
  // The second argument holds characters skipped inside a word, so "b-a d" matches Bad and its
  // five places are masked.
  IllegalWordDetection::Init({"Bad", "no", "none", "x", "xy", "zz", "averyverylongword", "\uFFFF!", "éclair", ""},
                             "- ");
  // The word no ends the match in none after two letters, while xy is masked whole although x is a
  // word too. After a match the search goes on behind it, so zzz keeps its last z.
  const std::pair<const char*, const char*> kCases[] = {{"so b-a d!", "so *****!"},
                                                        {"none", "**ne"},
                                                        {"x, xy", "*, **"},
                                                        {"zzz", "**z"},
                                                        {"BAD", "***"},
                                                        {"\uFFFF!", "**"},
                                                        {"Éclair", "Éclair"},
                                                        {"Éclair A", "****** A"},
                                                        {"averyverylongword.", "*****************."},
                                                        {"averyverylongwor", "averyverylongwor"},
                                                        {"", ""}};
  for (const auto& [text, filtered] : kCases) EXPECT_EQ(IllegalWordDetection::Filter(text, "*"), filtered);
}

TEST(ShellHelpers, ArchivesAreUnpackedOnceWholeAndInsideTheFolder) {
  Engine::TestEngine engine;
  const auto zipOf = [&](const Support::FileTree& entries) {
    IO::ZipWriter zip(engine.Folder + "/package.zip", 0);
    for (const auto& [name, content] : entries) zip.Add(name, content);
    zip.Finish();
    return engine.Folder + "/package.zip";
  };
  const std::string out = engine.Folder + "/out/";
  engine.Put("out/MPQ/old", "kept");
  // Just what lies below MPQ is unpacked, from MPQ on, and a file that exists is kept. The last
  // entry would end up beside out and is reported as a failure.
  FileUtils::UnpackFiles(zipOf({{"a/MPQ/old", "new"}, {"a/MPQ/s/b", "b"}, {"a/c", "c"}, {"z/MPQ/../../evil", "!"}}),
                         out);
  EXPECT_FALSE(IO::CFiles::FileExists(engine.Folder + "/evil"));
  EXPECT_EQ(engine.TakeFailures().size(), 1u);

  zipOf({{"a/MPQ/damaged", "sound content"}});
  std::string bytes = Support::ReadTree(engine.Folder)["package.zip"];
  // This finds the content in the raw bytes, so the entry must be stored uncompressed. The length
  // stays the same, so only a check of the content can notice the damage.
  bytes[bytes.find("sound")] = 'b';
  FileUtils::UnpackFiles(engine.Put("package.zip", bytes), out);
  EXPECT_EQ(Support::ReadTree(engine.Folder + "/out"), (Support::FileTree{{"MPQ/old", "kept"}, {"MPQ/s/b", "b"}}));

  FileUtils::CopyZipFiles(zipOf({{"a/MPQ/s/b", "b"}, {"a/c", "c"}}), {"s/b"}, engine.Folder + "/copy");
  int64_t copied = 0, total = 0;
  float progress = 0;
  EXPECT_TRUE(engine.StepUntil([&] { return FileUtils::GetProgress(copied, total, progress); }));
  EXPECT_EQ(Support::ReadTree(engine.Folder + "/copy"), (Support::FileTree{{"s/b", "b"}}));
  EXPECT_EQ(FileUtils::CountFiles(engine.Folder + "/package.zip"), 1);
}

TEST(ShellHelpers, LoadedCopiesNeedTheirOwnerAndWindowsTheirMasks) {
  using AssetMgr::AssetMgrEx;
  Support::ShellWorld world;
  world.Launch({{"unit.prefab", "<object name='unit' active='false'/>"}});
  const auto owner = Util::NewVorn(nullptr, "owner"), gone = Util::NewVorn(owner, "gone");
  std::string loaded;
  const auto note = [&](const AssetMgrEx::Place& copy, auto...) {
    loaded += copy->Name() + (copy->Parent() ? "+ " : " ");
  };
  AssetMgrEx::LoadHero("unit", note, gone, owner->GetTransform());
  AssetMgrEx::LoadScene("unit", note, owner, owner->GetTransform());
  AssetMgrEx::LoadItem("unit", 0, 0, 0, note, owner);
  // This owner ends before the load does, so LoadHero's callback must not run; a plus sign in the
  // text marks a copy with a parent.
  Engine::DestroyNow(gone);
  world.StepUntil([&] { return !loaded.empty(); });
  EXPECT_EQ(loaded, "unit(Clone)+ unit ");
  EXPECT_TRUE(AssetMgrEx::LoadPrefabOldPath(AssetMgr::AssetMgr::instance(), "/unit.assetbundles", 1));

  AssetMgr::PavoUIMask masks;
  for (const char* name : {"bag", "loading"}) masks.OnOpenUI(name);
  EXPECT_GE(masks.GetUIMask("bag_res"), 10);
  for (const char* name : {"bag", "loading"}) masks.OnCloseUI(name);
  EXPECT_EQ(masks.GetUIMask("bag") + masks.GetUIMask("loading"), 2);
  EXPECT_EQ(world.TakeFailures(), std::vector<std::string>{"can't find mask uiName=bag"});
}

}  // namespace
}  // namespace QuarnCore::Client
