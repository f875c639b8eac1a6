/*
 * Runs whole updates through the hot update code: a JSON list of packages is checked, written as
 * pending-update.json, downloaded, extracted into the cache and recorded in local_list.bin.
 * Publish puts a zip on the test server and returns its list entry, PutInCache adds files to what
 * the cache already has, and world.Update waits for the outcome as text. Many tests stop an update
 * at some stage, look at what is left on the disk, and then continue it, recover it or leave it
 * for the next start. The files left behind are the state that connects these stages, so most
 * checks compare the whole cache and the requests made.
 */
#include "resources/hotupdate/hot_update_mgr.h"

#include "engine/assets/texture.h"
#include "engine/canvas/canvas.h"
#include "engine/platform/device.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"
#include "resources/hotupdate/android_base_resource_plan.h"
#include "resources/hotupdate/downloads/download_mgr.h"
#include "resources/hotupdate/ios_hot_update_platform.h"
#include "resources/hotupdate/thread_helper.h"
#include "resources/hotupdate/update_world.h"
#include "resources/packing/game_packer.h"
#include "support/engine/recording_bridge.h"
#include "support/resources/web_server.h"

namespace AssetMgr::HotUpdate {
namespace {

using HotUpdateMgrTest = UpdateWorld;

// Covers the whole path, from packing a release to loading its assets. The update is packed
// against the installed streaming folder, so the unchanged ui/a.txt must still load afterwards and
// gone/b.txt must not.
TEST_F(HotUpdateMgrTest, BringsAPackedGameToItsNextReleaseFromARealServer) {
  world.Install({{"ui/a.txt", "A"}, {"lua/main.lua", "old"}, {"gone/b.txt", "B"}});
  world.Restart();
  world.Start();
  EXPECT_EQ(world.LoadText("lua/main.lua"), "old");
  Support::WriteTree(world.Folder + "/next", {{"ui/a.txt", "A"}, {"lua/main.lua", "new"}, {"英雄/c.txt", "C"}});
  IO::CFiles::CreateDir(world.Folder + "/www");
  const Support::WebServer nginx(world.Folder + "/www", world.Folder);
  const std::string list = GamePacker::PackUpdate({world.Folder + "/next", "2"}, world.Folder + "/streaming",
                                                  world.Folder + "/www/2.zip", nginx.Url("/2.zip?ticket=1"));
  const std::string zip = Published("2.zip");
  // The partial keeps the query of the address in its name, so this is the name under which the
  // download has to find its first 100 bytes.
  PutInCache({{"2.zip?ticket=1.kumtemp", zip.substr(0, 100)}});

  ASSERT_EQ(world.Update(list), "complete");
  EXPECT_EQ(world.LastProgress, std::pair(std::ssize(zip), std::ssize(zip)));
  EXPECT_EQ(Cache().at("local_list.bin"), "ab_art.ab\nlua/_top.ab\nmanifest.bin\n英雄.ab\nversion.json\n");
  // The five listed files and the list itself: the zip, its partial and the plan are gone.
  EXPECT_EQ(Cache().size(), 6u);
  world.Assets().ReloadAfterHotUpdate();
  EXPECT_EQ(AssetUtil::GetResVersion(), "2");
  EXPECT_EQ(world.LoadText("lua/main.lua") + world.LoadText("ui/a.txt") + world.LoadText("英雄/c.txt"), "newAC");
  EXPECT_EQ(world.TakeFailures(), Lines{});
  EXPECT_FALSE(world.Assets().ContainsAsset("gone/b.txt"));
}

TEST_F(HotUpdateMgrTest, RefusesAListThatIsNotSoundAndWritesNoPlan) {
  const std::string md5(32, 'a');
  // The two addresses with different hosts end in the same file name, so their downloads would
  // collide in the cache. The two INT64_MAX sizes would overflow a plain sum, and a negative total
  // would look like enough room; the outcome has to be a full disk instead.
  const std::pair<std::string, std::string> cases[] = {
      {"[]", "complete"},
      {"[{", "error: "},
      {"{}", "error: A JSON array was expected"},
      {R"([{"url": "a.zip", "size": 1}])", "error: The update package has no path"},
      {R"([{"path": "a.zip", "size": 1}])", "error: The update package has no md5Hash"},
      {List({{"../a.zip", 1, md5, 0}}), "error: Path leaves its root"},
      {List({{"http://one/a.zip", 1, md5, 0}, {"http://two/a.zip", 1, md5, 0}}), "error: Two update packages"},
      {List({{"a.zip", INT64_MAX, md5, 0}, {"b.zip", INT64_MAX, md5, 0}}), "error: Win32 IO returned 112."},
  };
  for (const auto& [list, outcome] : cases) EXPECT_HOLDS(world.Update(list), outcome);
  // An empty cache and no requests show that a list is checked in full before the plan is written
  // or a download starts.
  EXPECT_EQ(Cache(), FileTree{});
  EXPECT_EQ(Asked(), Lines{});
}

// The refused call reports its own error, while the update that was already running goes on to its
// end.
TEST_F(HotUpdateMgrTest, AListThatIsRefusedEndsNoUpdate) {
  world.BeginUpdate(List({Publish("1.zip", {{"ab/a", "1"}})}));
  EXPECT_HOLDS(world.Update(List({{"../a.zip", 1, "", 0}})), "error: ");
  EXPECT_EQ(world.AwaitOutcome(), "complete");
}

// The need is the bytes still to load plus the size of the largest package. With 40 bytes present
// that is (size - 40) + size, so a package of 200 bytes needs 360, and 359 are refused. The
// package is listed twice but counts once.
TEST_F(HotUpdateMgrTest, NeedsRoomForTheMissingBytesAndTheLargestPackage) {
  Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
  const auto java = Engine::RecordingBridge::Install();
  const AssetData package = Publish("a.zip", {{"ab/a", "1"}});
  PutInCache({{"a.zip.kumtemp", Published("a.zip").substr(0, 40)}});
  java->Answer("android.os.StatFs.getAvailableBytes", 2 * package.size - 41);
  EXPECT_EQ(world.Update(List({package, package})), "error: Win32 IO returned 112. Insufficient disk space for update");

  java->Answer("android.os.StatFs.getAvailableBytes", 2 * package.size - 40);
  world.Updates().ContinueErrorDecompress();
  const std::string element =
      R"({"path":"a.zip","md5Hash":")" + package.md5Hash + R"(","size":)" + std::to_string(package.size) + "}";
  // Read before the world steps again, so the plan is on the disk as soon as the update continues,
  // and it keeps both entries although one download serves them.
  EXPECT_EQ(Cache().at("pending-update.json"), "[" + element + "," + element + "]");
  EXPECT_EQ(world.AwaitOutcome(), "complete");
  EXPECT_EQ(Asked(), Lines{"/a.zip bytes=40-"}) << "a package that is listed twice comes once";
}

TEST_F(HotUpdateMgrTest, WhatEarlierUpdatesHaveLeftTakesNoRoomFromTheNext) {
  Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
  const AssetData begun = Publish("a.zip", {{"ab/a", "1"}}), repaired = Publish("b.zip", {{"ab/b", "1"}});
  const std::string md5(32, 'a');
  // The old plan gives b.zip another hash and size, so its partial belongs to other content and
  // b.zip must start at byte 0. The partial of a.zip is not in that plan and is resumed at byte
  // 10.
  const std::string plan =
      List({{"http://host/download?sign=1/2", 5, md5, 0}, {"v1/old.zip", 5, md5, 0}, {"b.zip", 5, md5, 0}});
  const FileTree left = {{"a.1-99.new", "half-extracted"}, {"old.zip.kumtemp", "part"},
                         {"old.zip?sign=1", "whole"},      {"2", "whole, under the end of its address"},
                         {"v1/old.zip.kumtemp", "part"},   {"b.zip.kumtemp", "part of another content"}};
  Engine::RecordingBridge::Install()->AnswerWith("android.os.StatFs.getAvailableBytes", [begun, repaired, left](auto&) {
    int64_t taken = 0;
    for (const auto& [name, content] : left) taken += IO::CFiles::FileLength(AssetConfig::localRootPath() + "/" + name);
    // The update needs begun.size - 10 and repaired.size to load, and the size of one package on
    // top. The answer is exactly that, less what the leftovers still occupy, so it suffices only
    // if they are deleted before the room is measured.
    return Any(begun.size - 10 + 2 * repaired.size - taken);
  });
  PutInCache(left);
  PutInCache({{"pending-update.json", plan}, {"a.zip.kumtemp", Published("a.zip").substr(0, 10)}});
  EXPECT_EQ(world.Update(List({begun, repaired})), "complete");
  for (const char* request : {"/a.zip bytes=10-", "/b.zip bytes=0-"}) EXPECT_EQ(LinesWith(Asked(), request), 1u);
  EXPECT_EQ(Cache(), (FileTree{{"a", "1"}, {"b", "1"}, {"local_list.bin", "a\nb\n"}}));

  PutInCache({{"a.1-99.new", "half"}, {"pending-update.json", List({begun})}, {"a.zip", Published("a.zip")}});
  // Nothing steps the world between this call and the check, so the half-extracted file has to go
  // within the call itself.
  world.Updates().DecompressLocalZip([] {}, nullptr);
  EXPECT_FALSE(Cache().contains("a.1-99.new")) << "it goes before the extraction";
}

TEST_F(HotUpdateMgrTest, KeepsWhatIsInPlaceAndWaitsForTheScriptAfterAFailedDownload) {
  const std::string list = List({Publish("1.zip", {{"ab/a", "1"}, {"ab/b", "1"}}), Publish("2.zip", {{"ab/b", "2"}}),
                                 Publish("3.zip", {{"ab/c", "3"}})});
  // Three states of a package: 1.zip has the wrong content, 2.zip is whole, and 3.zip is whole but
  // still under its temporary name. Only the first may be requested, and from byte 0, as its
  // content cannot be resumed.
  PutInCache({{"1.zip", "s"}, {"2.zip", Published("2.zip")}, {"3.zip.kumtemp", Published("3.zip")}});
  IO::CFiles::Move(world.Folder + "/www/1.zip", world.Folder + "/later");
  EXPECT_EQ(world.Update(list), "download error: HTTP 404");
  // After a failed download nothing may be extracted until ContinueErrorDownload is called,
  // however long the world runs.
  world.Step(5);
  EXPECT_EQ(world.ExtractionsBegun, 0);

  IO::CFiles::Move(world.Folder + "/later", world.Folder + "/www/1.zip");
  world.Updates().ContinueErrorDownload();
  EXPECT_EQ(world.AwaitOutcome(), "complete");
  // Four failed attempts and one that succeeds after the file is back.
  EXPECT_EQ(Asked(), Lines(5, "/1.zip bytes=0-"));
  // Both 1.zip and 2.zip bring b; the later package in the list wins.
  EXPECT_EQ(Cache(), (FileTree{{"a", "1"}, {"b", "2"}, {"c", "3"}, {"local_list.bin", "a\nb\nc\n"}}));
}

// Starting an update replaces the one that runs. The first is replaced while it loads and the
// second during its extraction, and neither may report an outcome.
TEST_F(HotUpdateMgrTest, ARunThatIsReplacedDoesNothingMore) {
  const std::string first = List({Publish("1.zip", {{"ab/a", "1"}})});
  world.BeginUpdate(first);
  world.Step();
  world.BeginUpdate(first);
  ASSERT_TRUE(world.StepUntil([&] { return world.ExtractionsBegun > 0; }));
  // Its clean-up would take the next run's plan and downloads along.
  server.Handle("/2.zip", [](auto&) { return Reply::Status(503); });
  EXPECT_EQ(world.Update(List({Publish("2.zip", {{"ab/b", "2"}})})), "download error: HTTP 503");
  // Waits until the helper of the replaced extraction is gone, since its clean-up could still
  // delete files until then.
  ASSERT_TRUE(world.StepUntil([] { return !SceneSingleton<ThreadHelper>::instance(); }));
  EXPECT_EQ(world.ExtractionsBegun, 1);
  EXPECT_EQ(world.Outcomes, Lines{});
  // The plan belongs to the third run, which has failed and needs it to continue.
  EXPECT_TRUE(Cache().contains("pending-update.json"));
}

TEST_F(HotUpdateMgrTest, AppliesADeleteListOnceAndOnlyInsideTheCache) {
  const std::string outside = world.Put("persistent/1.2.3/dev/outside", "kept");
  const AssetData first =
      Publish("1.zip", {{"resource/x/old", "1"}, {"ab/back", "1"}, {"ab/dir/", ""}, {"ab/version.json", "{}"}});
  // The lines mix both line ends, an empty line, a file that 3.zip brings back, the version file,
  // a path outside the cache and a bare folder name. The list is applied at its place in the
  // order, so "back" is deleted before 3.zip writes it again.
  const AssetData second =
      Publish("2.zip", {{"delete_file.log", "resource/x/old\r\n\nback\nversion.json\n../outside\nresource\n"}});
  const AssetData third = Publish("3.zip", {{"ab/back", "3"}});
  ASSERT_EQ(world.Update(List({first, second, third})), "complete");
  EXPECT_EQ(Support::ReadTree(AssetConfig::localRootPath() + "/.."),
            (FileTree{{"outside", "kept"},
                      {"ab/back", "3"},
                      {"ab/local_list.bin", "back\nversion.json\n"},
                      {"ab/version.json", "{}"}}));
  // A refused line is reported and skipped; the update still completes.
  EXPECT_EQ(LinesWith(world.TakeFailures(), "delete_file.log : Path leaves its root"), 2u);
}

TEST_F(HotUpdateMgrTest, AnEntryThatLeavesTheFolderFailsItsZip) {
  // Below persistent/1.2.3/dev, the entry "ab/../../evil" climbs out to persistent/1.2.3/evil,
  // which is where the next check looks.
  EXPECT_HOLDS(world.Update(List({Publish("1.zip", {{"ab/../../evil", "x"}})})), "Path leaves its root");
  EXPECT_FALSE(IO::CFiles::FileExists(world.Folder + "/persistent/1.2.3/evil"));
  // The plan stays because the update has not been applied, and no list may claim that it was.
  EXPECT_TRUE(Cache().contains("pending-update.json") && !Cache().contains("local_list.bin"));
}

// Else the server would be asked for what comes after it, and what lies there could fill the disk for good.
TEST_F(HotUpdateMgrTest, AFailedExtractionLeavesNeitherItsVersionNorFilesThatAreNotListed) {
  PutInCache({{"listed", "old"}, {"local_list.bin", "listed\n"}});
  const AssetData package =
      Publish("1.zip", {{"ab/a", "1"}, {"ab/listed", "1"}, {"ab/version.json", "{}"}, {"ab/z", "1"}});
  IO::CFiles::CreateDir(AssetConfig::GetLocalFullPath("z"));  // which no file can replace
  EXPECT_HOLDS(world.Update(List({package})), "error: ");
  // "a" had no place in the old list and is removed again, while "listed" may keep its new content
  // because the list already names it. The zip and the plan remain so that the extraction can be
  // repeated.
  EXPECT_EQ(Cache(), (FileTree{{"listed", "1"},
                               {"local_list.bin", "listed\n"},
                               {"pending-update.json", List({package})},
                               {"1.zip", Published("1.zip")}}));
  IO::CFiles::Delete(AssetConfig::GetLocalFullPath("z"));
  world.Updates().ContinueErrorDecompress();
  EXPECT_EQ(world.AwaitOutcome(), "complete");
  // version.json comes last although it stands before "z" in the zip, so the version follows the
  // files it vouches for.
  EXPECT_EQ(Cache().at("local_list.bin"), "a\nlisted\nz\nversion.json\n");
  EXPECT_EQ(Cache().size(), 5u);
}

// The next package brings only what differs from the release before, and so would not put it right.
TEST_F(HotUpdateMgrTest, APackageThatIsDamagedAtItsEndChangesNothing) {
  const FileTree before = {{"listed", "old"}, {"local_list.bin", "listed\n"}};
  PutInCache(before);
  Publish("1.zip", {{"ab/listed", "1"}, {"ab/z", "content"}});
  std::string zip = Published("1.zip");
  // Needs the content to be stored uncompressed: if find does not see it, replace throws. The zip
  // keeps its length, but the checksum of the entry no longer matches.
  zip.replace(zip.find("content"), 1, "C");
  const std::string file = world.Put("www/1.zip", zip);
  // Size and MD5 are taken from the damaged zip, so the download accepts it and the CRC of the
  // entry is what fails.
  EXPECT_HOLDS(world.Update(List({{"1.zip", std::ssize(zip), AssetUtil::GetMD5FromFile(file), 0}})), "CRC error");
  FileTree after = Cache();
  EXPECT_EQ(after.erase("1.zip") + after.erase("pending-update.json"), 2u);
  // "listed" comes before the damaged entry and still has its old content, so no file is replaced
  // until the entries have been read without error.
  EXPECT_EQ(after, before);
}

TEST_F(HotUpdateMgrTest, GoesOnWithTheZipThatFailed) {
  const AssetData first = Publish("1.zip", {{"ab/a", "1"}}), second = Publish("2.zip", {{"ab/b", "2"}});
  PutInCache({{"version.json", "no JSON"}, {"local_list.bin", "version.json\n"}});
  EXPECT_HOLDS(world.Update(List({first, second})), "FormatError") << "an error after the extraction";

  // Repairs what caused the first error, so that the next attempt gets as far as the missing
  // second zip.
  PutInCache({{"version.json", "{}"}});
  IO::CFiles::Delete(AssetConfig::GetLocalFullPath("2.zip"));
  world.Updates().ContinueErrorDecompress();
  EXPECT_HOLDS(world.AwaitOutcome(), "error: 下载好的文件不存在");

  // This text would become "1" if the first zip were extracted again; it shows that the update
  // continues at the second.
  PutInCache({{"2.zip", Published("2.zip")}, {"a", "not extracted again"}});
  world.Updates().ContinueErrorDecompress();
  EXPECT_EQ(world.AwaitOutcome(), "complete");
  EXPECT_EQ(Cache().at("a") + Cache().at("b"), "not extracted again2");
}

TEST_F(HotUpdateMgrTest, RecoversOnlyAPlanThatIsWholeOnTheDisk) {
  const std::string plan = List({Publish("1.zip", {{"ab/a", "1"}})});
  // Nothing to recover counts as "complete", as does a plan that cannot be read or whose package
  // is damaged, and the files stay as they are. The cache is not cleared between the cases, so a
  // later set has to name the files of the one before.
  for (const FileTree& left : {FileTree{}, FileTree{{"pending-update.json", "[{"}},
                               FileTree{{"pending-update.json", plan}, {"1.zip", "damaged"}}}) {
    PutInCache(left);
    EXPECT_EQ(world.Recover(), "complete");
    EXPECT_EQ(Cache(), left);
  }
  // The plan is still there from the last case; only the damaged zip is replaced. Of the two .new
  // files, the one with numbers in its name is a leftover of an extraction, while b.new may be a
  // real file.
  PutInCache({{"1.zip", Published("1.zip")}, {"b.17-3.new", "left by a kill"}, {"b.new", "kept"}});
  EXPECT_EQ(world.Recover(), "complete");
  EXPECT_EQ(Cache(), (FileTree{{"a", "1"}, {"b.new", "kept"}, {"local_list.bin", "a\n"}}));
}

// Two runs have failed here, and one call continues. It must serve the newer list: "a" ends as 2,
// not as the 1 of the recovered package.
TEST_F(HotUpdateMgrTest, AForcedRunTakesOverFromARecoveryThatFailed) {
  const std::string old = List({Publish("1.zip", {{"ab/a", "1"}})});
  PutInCache({{"pending-update.json", old}, {"1.zip", Published("1.zip")}});
  PutInCache({{"version.json", "no JSON"}, {"local_list.bin", "version.json\n"}});
  EXPECT_HOLDS(world.Recover(), "FormatError");
  EXPECT_HOLDS(world.Update(List({Publish("2.zip", {{"ab/a", "2"}}), Publish("3.zip", {{"ab/b", "3"}})})),
               "FormatError");

  PutInCache({{"version.json", "{}"}});
  world.Updates().ContinueErrorDecompress();
  // Waits past the first outcome, so that a second run that also went on would show up as another
  // entry in Outcomes.
  ASSERT_TRUE(world.StepUntil([] { return !SceneSingleton<ThreadHelper>::instance(); }));
  EXPECT_EQ(world.Outcomes, Lines{"complete"});
  EXPECT_EQ(Cache(),
            (FileTree{{"a", "2"}, {"b", "3"}, {"local_list.bin", "a\nb\nversion.json\n"}, {"version.json", "{}"}}));
}

// A list that was lost comes to the same.
TEST_F(HotUpdateMgrTest, ACacheThatLacksItsVersionIsFinishedOrDeleted) {
  const FileTree next{
      {"a", "2"}, {"b", "2"}, {"local_list.bin", "a\nb\nversion.json\n"}, {"version.json", R"({"version":"2"})"}};
  const std::string plan =
      List({Publish("1.zip", {{"ab/a", "2"}, {"ab/b", "2"}, {"ab/version.json", next.at("version.json")}})});
  // Entries of lost overwrite the cache, and empty content removes the file. If only version.json
  // is missing, a whole package finishes the update; without the package the cache is deleted. A
  // list that is missing or cut off in "versi" also means deletion, as its files can no longer be
  // known.
  const struct {
    FileTree lost;
    bool hasPackage;
    FileTree after;
  } cases[] = {{{{"version.json", ""}}, true, next},
               {{{"version.json", ""}}, false, {}},
               {{{"local_list.bin", ""}}, true, {}},
               {{{"local_list.bin", "a\nb\nversi"}}, false, {}},
               {{{"local_list.bin", ""}, {"version.json", ""}, {"version.json.coming", "{}"}}, true, {}}};
  for (const auto& [lost, hasPackage, after] : cases) {
    FileTree cache{{"a", "1"}, {"b", "1"}, {"local_list.bin", "a\nb\nversion.json\n"}, {"version.json", "{}"}};
    cache["pending-update.json"] = plan;
    if (hasPackage) cache["1.zip"] = Published("1.zip");
    for (const auto& [name, left] : lost) cache[name] = left;
    std::erase_if(cache, [](const auto& file) { return file.second.empty(); });
    IO::CFiles::Delete(AssetConfig::localRootPath());
    PutInCache(cache);
    EXPECT_EQ(world.Recover(), "complete");
    EXPECT_EQ(Cache(), after) << testing::PrintToString(lost) << hasPackage;
    // An empty cache falls back to version 1, and the assets count as updated in both outcomes,
    // since the files have changed either way.
    EXPECT_EQ(AssetUtil::GetResVersion(), after.empty() ? "1" : "2");
    EXPECT_TRUE(world.Assets().resourcesUpdated());
  }

  // bad.zip has the right size of 6 bytes and the right hash, so it is found whole and fails only
  // when it is opened. As the version is missing too, the cache cannot be kept.
  PutInCache({{"a", "1"}, {"local_list.bin", "a\nversion.json\n"}, {"bad.zip", "no zip"}});
  const std::string md5 = AssetUtil::GetMD5FromFile(AssetConfig::GetLocalFullPath("bad.zip"));
  PutInCache({{"pending-update.json", List({{"bad.zip", 6, md5, 0}})}});
  EXPECT_NE(world.Recover(), "complete");
  EXPECT_EQ(Cache(), FileTree{});
}

// A plan stays if something is still to be loaded or if it was listed in this session. A plan
// whose packages are all there would be installed at the next start without being asked for, so it
// is deleted with its files.
TEST_F(HotUpdateMgrTest, TheGameLeavesAnUpdateToTheNextStartUnlessThatWouldInstallWhatNobodyHasAskedFor) {
  const AssetData first = Publish("1.zip", {{"ab/a", "1"}}), second = Publish("2.zip", {{"ab/b", "2"}});
  const FileTree whole = {{"1.zip", Published("1.zip")}}, half = {{"1.zip.kumtemp", "half"}};
  const struct {
    std::vector<AssetData> plan;
    FileTree files;
    bool isListedNow, stays;
  } cases[] = {{{first}, half, false, true},
               {{first, second}, whole, false, true},
               {{first}, whole, false, false},
               {{first}, whole, true, true}};
  for (const auto& [plan, files, isListedNow, stays] : cases) {
    SCOPED_TRACE(testing::PrintToString(files) + std::to_string(plan.size()) + std::to_string(isListedNow));
    IO::CFiles::Delete(AssetConfig::localRootPath());
    // A new start for each case, so that a list given in one case does not count as asked for in
    // the next.
    world.Restart();
    world.Start();
    FileTree left = files;
    left["pending-update.json"] = List(plan);
    PutInCache(left);
    PutInCache({{"a.1-99.new", "of a killed process"}});
    if (isListedNow) {
      Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
      const auto java = Engine::RecordingBridge::Install();
      // With no room the update fails before it installs anything, so the plan is known to this
      // session and yet still pending.
      java->Answer("android.os.StatFs.getAvailableBytes", int64_t{0});
      EXPECT_HOLDS(world.Update(List(plan)), "Insufficient disk space");
      java->Answer("android.os.StatFs.getAvailableBytes", int64_t{1} << 20);
    }
    PendingPlan::LeaveForNextStart();
    // The stray .new file is not in left, so it has to go in every case.
    EXPECT_EQ(Cache(), stays ? left : FileTree());
  }
}

// Else nobody can save a preference, and the start of a new player fails for good.
TEST_F(HotUpdateMgrTest, OnAFullDiskWhatIsLoadedMakesRoomForTheGame) {
  constexpr int64_t kNeeded = 64 * 1024, kHalf = 1000;
  const AssetData first = Publish("1.zip", {{"ab/a", "1"}}), second = Publish("2.zip", {{"ab/b", "2"}});
  const FileTree plan = {{"pending-update.json", List({first, second})}};
  FileTree whole = plan, all = plan;
  all["1.zip"] = whole["1.zip"] = Published("1.zip");
  all["2.zip.kumtemp"] = std::string(kHalf, 'x');
  // The partial frees 1000 bytes. At 65536 nothing has to go; at 65535 the partial does; at 64536
  // its deletion gives exactly 65536, so the whole zip stays; at 64535 the result is one byte
  // short and the zip and the plan go too.
  const std::pair<int64_t, FileTree> cases[] = {
      {kNeeded, all}, {kNeeded - 1, whole}, {kNeeded - kHalf, whole}, {kNeeded - kHalf - 1, {}}};
  Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
  const auto java = Engine::RecordingBridge::Install();
  for (const auto& [free, stays] : cases) {
    SCOPED_TRACE(free);
    PutInCache(all);
    java->AnswerWith("android.os.StatFs.getAvailableBytes", [&](auto&) {
      return Any(free + (IO::CFiles::FileExists(AssetConfig::GetLocalFullPath("2.zip.kumtemp")) ? 0 : kHalf));
    });
    PendingPlan::LeaveForNextStart();
    EXPECT_EQ(Cache(), stays);
  }

  // What still loads would fill it again. What a script loads for itself goes on.
  java->Answer("android.os.StatFs.getAvailableBytes", int64_t{1} << 20);
  // Two downloads share one manager: 1.zip belongs to the update and must be stopped before it is
  // requested, while 2.zip was started directly and must finish.
  world.BeginUpdate(List({first}));
  DownloadMgr::instance()->DownLoad(New<DownloadLoaderData>(second, true));
  java->Answer("android.os.StatFs.getAvailableBytes", int64_t{0});
  PendingPlan::LeaveForNextStart();
  EXPECT_TRUE(world.StepUntil([] { return !DownloadMgr::instance()->IsLoading(); }));
  EXPECT_EQ(Asked(), Lines{"/2.zip bytes=0-"});
}

// Whether it has found no room to be loaded, or to be put in place, and then had to make room for the game.
TEST_F(HotUpdateMgrTest, WhoAsksInTheGameForAnUpdateThatHasFailedIsToldThatItWaits) {
  Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
  const auto java = Engine::RecordingBridge::Install();
  const std::string list = List({Publish("1.zip", {{"ab/film", std::string(100'000, 'x')}}, 9)});
  // With 0 bytes free the zip cannot be loaded; with 50,000 it can, but the 100,000 bytes of the
  // film cannot be put in place. Both are below the 65,536 that the game needs, so leaving deletes
  // the plan and the zip.
  for (const int64_t free : {0, 50'000}) {
    SCOPED_TRACE(free);
    java->Answer("android.os.StatFs.getAvailableBytes", free);
    EXPECT_HOLDS(world.Update(list), "Insufficient disk space");
    PendingPlan::LeaveForNextStart();
    java->Answer("android.os.StatFs.getAvailableBytes", int64_t{1} << 20);
    // Asked twice, because the first answer must not use up the state that the second depends on.
    for (int asked = 0; asked < 2; ++asked) {
      world.Updates().ContinueErrorDecompress();
      EXPECT_EQ(world.AwaitOutcome(), "error: The next start goes on with the update");
    }
    EXPECT_EQ(Cache(), FileTree());
  }
  EXPECT_EQ(world.Update(list), "complete") << "a list that is given in the game";
}

// The zip has 25 files, "a" to "y", so a wait for each of them would show at once in the count.
TEST_F(HotUpdateMgrTest, WaitsForTheDiskOnceAndNotForEachFile) {
  FileTree files;
  for (char name = 'a'; name < 'z'; ++name) files[std::string("ab/") + name] = "1";
  const AssetData package = Publish("1.zip", files);
  const int before = Support::WaitsForTheDisk;
  EXPECT_EQ(world.Update(List({package})), "complete");
  EXPECT_EQ(Support::WaitsForTheDisk - before, 3) << "for the plan, the files and their list";
}

// Backslashes count as separators: the first entry is a folder and does not appear in the list,
// and the second becomes x/a.
TEST_F(HotUpdateMgrTest, ExtractsAZipWhoseNamesHaveBackslashes) {
  EXPECT_EQ(world.Update(List({Publish("1.zip", {{"ab\\x\\", ""}, {"ab\\x\\a", "1"}})})), "complete");
  EXPECT_EQ(Cache(), (FileTree{{"x/a", "1"}, {"local_list.bin", "x/a\n"}}));
}

// The owner is destroyed while a download runs; its callbacks must then neither report an outcome
// nor fail on the destroyed object.
TEST_F(HotUpdateMgrTest, GoesQuietlyInTheMiddleOfADownload) {
  world.BeginUpdate(List({Publish("1.zip", {{"ab/a", "1"}})}));
  world.Step();
  Engine::DestroyNow(world.Updates().Owner());
  world.Step(2);
  EXPECT_EQ(world.TakeFailures(), Lines{});
  EXPECT_EQ(world.Outcomes, Lines{});
}

TEST_F(HotUpdateMgrTest, DeletesTheCachesOfOtherVersionsAndTheSplash) {
  // The start deletes 1.2.2 and build-1.0.0 but keeps the current 1.2.3. The names "logs", "1.2"
  // and "1..2.x" do not have three numbers joined by dots, so they are not taken for caches of a
  // version.
  for (const char* folder : {"1.2.3", "1.2.2", "build-1.0.0", "logs", "1.2", "1..2.x"}) {
    world.Put(std::string("persistent/") + folder + "/file", "");
  }
  world.Restart();
  world.Start();
  EXPECT_EQ(Support::ReadTree(world.Folder + "/persistent"),
            (FileTree{{"1.2.3/file", ""}, {"logs/file", ""}, {"1.2/file", ""}, {"1..2.x/file", ""}}));

  const auto splash = world.Updates()._splashRoot = Engine::SceneObject::Create("Splash");
  world.Updates()._splashImage = splash->Add<Engine::CanvasImage>();
  const auto picture = world.Updates()._splashImage->Picture = New<Engine::Texture>(1, 1);
  world.Updates().DestroySplash();
  world.Step();
  // The picture has to be destroyed as well as the object that shows it.
  EXPECT_FALSE(Engine::Alive(splash) || Engine::Alive(picture));
}

TEST_F(HotUpdateMgrTest, AnAndroidBasePartIsPendingUntilItsMarkerIsExtracted) {
  const AssetData package = Publish("base.zip", {{"ab/.base/one", ""}});
  const auto part = [&](const std::string& url, const std::string& marker) {
    return R"({"path":")" + url + R"(","md5Hash":")" + package.md5Hash + R"(","size":)" + std::to_string(package.size) +
           R"(,"marker":")" + marker + R"("})";
  };
  const auto plan = [](const std::string& parts) { return R"({"schema": 1, "parts": [)" + parts + "]}"; };
  const std::string sound = part(server.Url("/base.zip"), ".base/one");
  world.Put("data/Resources/AndroidBaseResources.json", plan(sound));
  // The plan file exists, but outside Android nothing is pending.
  EXPECT_EQ(world.Updates().GetAndroidBasePlan(), "[]");
  Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
  // The marker file alone proves nothing, as an interrupted extraction can leave it; the part
  // stays pending until local_list.bin names it.
  PutInCache({{".base/one", "there, but not listed"}});
  ASSERT_EQ(world.Updates().GetAndroidBasePlan(), "[" + sound + "]");
  EXPECT_EQ(world.Update("[" + sound + "]"), "complete");
  EXPECT_EQ(world.Updates().GetAndroidBasePlan(), "[]");

  // Refused are a plan without parts, a part that is null, an address that is not HTTP, a marker
  // that climbs out of its folder, and a document that is null.
  for (const std::string& bad : {plan(""), plan("null"), plan(part("ftp://host/a", ".base/a")),
                                 plan(part("http://host/a", ".base/../x")), std::string("null")}) {
    EXPECT_THROW(AndroidBaseResourcePlan::Pending(bad, world.Folder), InvalidDataError) << bad;
  }
}

TEST_F(HotUpdateMgrTest, IosTakesOnlyItsOwnPackagesAndCaches) {
  const auto validate = [&](const FileTree& entries) {
    IosHotUpdatePlatform::ValidateZip(world.Folder + "/www/" + Publish("a.zip", entries).subPath);
  };
  const std::string ios = R"({"platform": "ios"})", android = R"({"platform": "android"})";
  validate({{"resource/version.json", ios}});
  // One version file for another platform is enough to refuse the zip, even beside one for iOS.
  EXPECT_THROW(validate({{"ab/version.json", android}, {"resource/version.json", ios}}), InvalidDataError);
  // The JSON is valid for iOS, but the spaces bring the entry above 1 MiB, so the size alone
  // refuses it.
  EXPECT_THROW(validate({{"ab/version.json", ios + std::string(1 << 20, ' ')}}), InvalidDataError);

  // The order matters, as files add up: the broken version.json replaces the good one and empties
  // the cache, so that the last case has a manifest without any version.
  const std::pair<FileTree, bool> caches[] = {{{{"other", ""}}, false},
                                              {{{"version.json", ios}}, false},
                                              {{{"version.json", "{"}}, true},
                                              {{{"manifest.bin", ""}}, true}};
  for (const auto& [files, rejected] : caches) {
    PutInCache(files);
    EXPECT_EQ(IosHotUpdatePlatform::QuarantineIncompatibleCache(AssetConfig::localRootPath()), rejected);
    EXPECT_EQ(Cache().empty(), rejected);
  }
}

}  // namespace
}  // namespace AssetMgr::HotUpdate
