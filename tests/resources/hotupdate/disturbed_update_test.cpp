// Updates that are killed, lose their power or meet a full disk. This program takes the place of the C library for the
// calls that change files, so that the trouble comes at an exact one of them.

#include <fcntl.h>
#include <linux/magic.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <sys/syscall.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <mutex>
#include <random>
#include <set>

#include "core/text/text_utils.h"
#include "engine/frame_loop.h"
#include "files/temp_directory.h"
#include "resources/assets/local_file_list.h"
#include "resources/hotupdate/update_world.h"
#include "resources/hotupdate/zip_extraction.h"
#include "resources/packing/game_packer.h"

namespace {

constexpr int kNever = -1;

// The disk that holds the files of a client. Its trouble comes at a change of one of them, by its number.
struct Disk {
  std::string folder;  // none while it is out of use
  int64_t size = 0;
  int killedAt = kNever;  // the files as they are then are kept in `afterTheKill`
  int filledAt = kNever;  // by others, for good
  std::string afterTheKill;
  bool killsByPowerCut = false;
  std::set<ino_t> underWay = {};  // the files whose bytes nobody has waited for
  int changes = 0;                // so far
};
Disk disk;
std::mutex lockOfTheDisk;
std::atomic<bool> isBelowFuse = false;
std::atomic<bool> isWorkerHeld = false;  // before its next change
std::atomic<bool> doesWorkerWait = false;

int64_t BytesOnTheDisk() {
  int64_t bytes = 0;
  for (const std::string& file : QuarnCore::IO::CFiles::ListAllFiles(disk.folder))
    bytes += QuarnCore::IO::CFiles::FileLength(file);
  return bytes;
}

int64_t RoomOnTheDisk() {
  if (disk.folder.empty()) return int64_t{1} << 40;
  const std::lock_guard guard(lockOfTheDisk);
  return disk.size - BytesOnTheDisk();
}

// A power cut leaves only the names of the files whose bytes are still under way, and what is so short that it lies
// beside them.
void KeepWhatAKillLeaves() {
  namespace fs = std::filesystem;
  fs::copy(disk.folder, disk.afterTheKill, fs::copy_options::recursive);
  if (!disk.killsByPowerCut) return;
  for (const std::string& file : QuarnCore::IO::CFiles::ListAllFiles(disk.folder)) {
    struct stat status {};
    ::stat(file.c_str(), &status);
    if (!disk.underWay.contains(status.st_ino) || status.st_size < 100) continue;
    fs::resize_file(disk.afterTheKill + QuarnCore::IO::CFiles::GetSuffixPath(disk.folder, file), 0);
  }
}

void CountChange() {
  for (; isWorkerHeld && !QuarnCore::Engine::FrameLoop::IsMainThread(); usleep(100)) doesWorkerWait = true;
  if (disk.folder.empty()) return;
  const std::lock_guard guard(lockOfTheDisk);
  if (disk.changes == disk.filledAt) disk.size = BytesOnTheDisk();
  if (disk.changes == disk.killedAt) KeepWhatAKillLeaves();
  ++disk.changes;
}

void SetUnderWay(int file, bool isUnderWay) {
  struct stat status {};
  ::fstat(file, &status);
  const std::lock_guard guard(lockOfTheDisk);
  isUnderWay ? void(disk.underWay.insert(status.st_ino)) : void(disk.underWay.erase(status.st_ino));
}

}  // namespace

std::atomic<int> Support::WaitsForTheDisk = 0;

extern "C" ssize_t pwrite(int file, const void* data, size_t size, off_t offset) {
  if (std::cmp_greater(size, RoomOnTheDisk())) return errno = ENOSPC, -1;
  SetUnderWay(file, true);
  const ssize_t half = ::syscall(SYS_pwrite64, file, data, size / 2, offset);
  CountChange();
  return half + ::syscall(SYS_pwrite64, file, static_cast<const char*>(data) + half, size - half, offset + half);
}

extern "C" int statvfs(const char*, struct statvfs* volume) noexcept {
  *volume = {};
  volume->f_frsize = 1;
  volume->f_bavail = static_cast<fsblkcnt_t>(std::max<int64_t>(RoomOnTheDisk(), 0));
  return 0;
}

extern "C" int statfs(const char*, struct statfs* volume) noexcept {
  *volume = {};
  if (isBelowFuse) volume->f_type = FUSE_SUPER_MAGIC;
  return 0;
}

extern "C" int rename(const char* from, const char* to) noexcept {
  CountChange();
  return ::renameat(AT_FDCWD, from, AT_FDCWD, to);
}

extern "C" int remove(const char* path) noexcept {
  CountChange();
  return ::unlink(path) == 0 ? 0 : errno == EISDIR ? ::rmdir(path) : -1;
}

extern "C" int unlinkat(int folder, const char* path, int flags) noexcept {
  CountChange();
  return static_cast<int>(::syscall(SYS_unlinkat, folder, path, flags));
}

// No test of this program needs to wait for the real disk.
extern "C" int fsync(int file) {
  ++Support::WaitsForTheDisk;
  SetUnderWay(file, false);
  return 0;
}

extern "C" int syncfs(int) noexcept {
  ++Support::WaitsForTheDisk;
  const std::lock_guard guard(lockOfTheDisk);
  if (!isBelowFuse) disk.underWay.clear();
  return 0;
}

namespace AssetMgr::HotUpdate {
namespace {

// Both hold each release but the film, and what the game saves. One has no room for the new files beside the old ones.
constexpr int64_t kTight = 185'000, kRoomy = 2'000'000;

// A module's text: whose it is, and what hardly shrinks.
std::string Text(const std::string& release) {
  std::mt19937 random(static_cast<uint32_t>(std::hash<std::string>()(release)));
  std::string text = release + " ";
  while (text.size() < 20'000) text += static_cast<char>(33 + random() % 90);
  return text;
}

// Release 1 is installed. A release's packages bring what differs from the one before.
struct DisturbedUpdateTest : testing::Test {
  DisturbedUpdateTest() {
    server.ServeFolder("/", dir.path + "www");
    const std::string film(2'500'000, 'x');  // small in its package
    Pack("1", {{"a/t", Text("1")}, {"b/t", Text("1")}, {"c/t", Text("1")}, {"d/t", Text("1")}});
    Pack("2", {{"a/t", Text("2")}, {"b/t", Text("2")}, {"c/t", Text("1")}, {"d/t", Text("2")}});
    Pack("good", {{"a/t", Text("3")}, {"b/t", Text("2")}, {"c/t", Text("3")}, {"e/t", Text("3")}});
    Pack("damaged", releases.at("good"));
    Pack("film", {{"a/t", Text("3")}, {"b/t", Text("2")}, {"c/t", Text("3")}, {"film/t", film}});
    Pack("4", {{"a/t", Text("2")}, {"b/t", Text("4")}, {"c/t", Text("1")}, {"d/t", Text("1")}, {"f/t", Text("4")}});
    IO::CFiles::DirectoryCopy(dir.path + "1", dir.path + "installed");
  }
  ~DisturbedUpdateTest() override { disk = {}, isBelowFuse = false; }

  void Pack(const std::string& version, const FileTree& modules) {
    releases[version] = modules;
    Support::WriteTree(dir.path + "sources-" + version, modules);
    GamePacker::PackInstalled({dir.path + "sources-" + version, version}, dir.path + version);
  }
  const std::string& Package(const std::string& from, const std::string& to) {
    std::string& list = packages[from + "-" + to];
    if (!list.empty()) return list;
    const std::string name = "/" + from + "-" + to + ".zip", zip = dir.path + "www" + name;
    list = GamePacker::PackUpdate({dir.path + "sources-" + to, to}, dir.path + from, zip, server.Url(name));
    if (to != "damaged") return list;
    std::string bytes(Engine::AsText(*IO::CFiles::ReadAllBytes(zip)));
    bytes[bytes.size() / 2] ^= 0x55;
    IO::CFiles::WriteAllText(zip, bytes);
    return list = PendingPlan::WritePackageList(
               {{server.Url(name), std::ssize(bytes), AssetUtil::GetMD5FromFile(zip), 0}});
  }

  struct Client : Support::AssetWorld {
    explicit Client(const DisturbedUpdateTest& test) : AssetWorld(SettingsOf(test)) {
      Start();
      Recover();
    }
    static Engine::ApplicationSettings SettingsOf(const DisturbedUpdateTest& test) {
      Engine::ApplicationSettings settings;
      settings.StreamingFolder = test.dir.path + "installed";
      settings.PersistentFolder = test.home;
      return settings;
    }
  };

  // A start of the client, which does what update scripts do, and lets its player in whatever comes of the update. The
  // version that plays.
  std::string Start() {
    Client client(*this);
    client.Update(lists.at(AssetUtil::GetResVersion()));
    return Play(client);
  }
  std::string Play(const Client& client) const {
    PendingPlan::LeaveForNextStart();
    client.Assets().ReloadAfterHotUpdate();
    const std::string version = AssetUtil::GetResVersion();
    FileTree loaded;
    for (const char* module : {"a/t", "b/t", "c/t", "d/t", "e/t", "f/t", "film/t"}) {
      if (client.Assets().ContainsAsset(module)) loaded[module] = client.LoadText(module);
    }
    EXPECT_TRUE(loaded == releases.at(version)) << "files of two releases play as " << version;
    return version;
  }

  // The same with trouble. False when the start ends before that.
  bool StartDisturbed(int64_t size, int killedAt, int filledAt) {
    const std::string killed = dir.path + "killed";
    disk = {home, size, killedAt, filledAt, killed, killsByPowerCut};
    Start();
    const bool came = disk.changes > std::max(killedAt, filledAt);
    disk.killedAt = disk.filledAt = kNever;
    if (IO::CFiles::DirectoryExists(killed)) {
      IO::CFiles::Delete(home);
      IO::CFiles::Move(killed, home);
      // What the killed process was writing is not this one's.
      const std::string own = "." + std::to_string(::getpid()) + "-";
      for (const std::string& file : IO::CFiles::ListAllFiles(home)) {
        if (file.find(own) != file.npos) IO::CFiles::Move(file, CUtils::ReplaceAll(file, own, ".1-"));
      }
    }
    return came;
  }

  void ExpectOnlyListedFiles() const {
    FileTree files = Support::ReadTree(home + "/1.2.3/dev");
    for (const std::string& name : LocalFileList::LinesOf(files["ab/local_list.bin"])) {
      EXPECT_EQ(files.erase("ab/" + name), 1u) << name;
    }
    files.erase("ab/local_list.bin");
    // What is half-loaded when it is withdrawn stays with its plan until the next list.
    if (files.erase("ab/pending-update.json") > 0) {
      std::erase_if(files, [](const auto& file) { return file.first.ends_with(AssetConfig::TEMP_FILE_SUFFIX); });
    }
    for (const auto& [name, content] : files) ADD_FAILURE() << "left behind: " << name;
  }

  TempDirectory dir;
  const std::string home = dir.path + "home";
  Support::HttpServer server;
  std::map<std::string, FileTree> releases;
  std::map<std::string, std::string> packages;
  std::map<std::string, std::string> lists;  // what the server answers to each version
  bool killsByPowerCut = false;
};

// From the plan to the clean-up. The second package deletes a bundle that the first has brought.
TEST_F(DisturbedUpdateTest, AfterAKillOrAPowerCutTheNextStartEndsWithTheSameFiles) {
  std::vector<AssetData> both = PendingPlan::ParsePackageList(Package("1", "film"));
  both.push_back(PendingPlan::ParsePackageList(Package("film", "4")).at(0));
  lists = {{"1", PendingPlan::WritePackageList(both)}, {"film", Package("film", "4")}, {"4", "[]"}};
  ASSERT_EQ(Start(), "4");
  const FileTree undisturbed = Support::ReadTree(home);
  for (const auto& [isPowerCut, isFuse] : {std::pair(false, false), std::pair(true, false), std::pair(true, true)}) {
    killsByPowerCut = isPowerCut;
    isBelowFuse = isFuse;
    int change = 0;
    for (IO::CFiles::Delete(home); StartDisturbed(5 << 20, change, kNever); change += 4, IO::CFiles::Delete(home)) {
      SCOPED_TRACE((isPowerCut ? "without power from change " : "killed at change ") + std::to_string(change));
      ASSERT_EQ(Start(), "4");
      ASSERT_TRUE(Support::ReadTree(home) == undisturbed);
    }
    EXPECT_GT(change, 40);
  }
}

// He may have no network then, so the package has to be there to finish what was begun.
TEST_F(DisturbedUpdateTest, APowerCutOnATightDiskCostsNobodyHisRelease) {
  lists = {{"1", Package("1", "2")}, {"2", "[]"}};
  ASSERT_EQ(Start(), "2");
  const FileTree second = Support::ReadTree(home);
  killsByPowerCut = true;
  int change = 0;
  for (bool came = true; came; change += 2) {
    SCOPED_TRACE("without power from change " + std::to_string(change));
    IO::CFiles::Delete(home);
    Support::WriteTree(home, second);
    lists = {{"2", Package("2", "good")}, {"good", "[]"}};
    came = StartDisturbed(kTight, change, kNever);
    lists = {{"1", "[]"}, {"2", "[]"}, {"good", "[]"}};
    EXPECT_NE(Start(), "1");
  }
  EXPECT_GT(change, 20);
}

// The first package must not come over what the second has replaced.
TEST_F(DisturbedUpdateTest, WhoIsTwoReleasesBehindNeverPlaysFilesOfBoth) {
  std::vector<AssetData> both = PendingPlan::ParsePackageList(Package("1", "2"));
  both.push_back(PendingPlan::ParsePackageList(Package("2", "good")).at(0));
  lists = {{"1", PendingPlan::WritePackageList(both)}, {"2", Package("2", "good")}, {"good", "[]"}};
  int starts = 0;
  for (int killed = 0; StartDisturbed(kRoomy, killed, kNever); killed += 4, disk = {}, IO::CFiles::Delete(home)) {
    const FileTree left = Support::ReadTree(home);
    if (!left.contains("1.2.3/dev/ab/2-good.zip")) continue;  // nothing is put in place before
    bool came = true;
    for (int filled = 0; came; filled += 3, ++starts) {
      SCOPED_TRACE("killed at change " + std::to_string(killed) + ", then filled at " + std::to_string(filled));
      disk = {};
      IO::CFiles::Delete(home);
      Support::WriteTree(home, left);
      came = StartDisturbed(kRoomy, kNever, filled);
      if (HasFailure()) return;
    }
  }
  EXPECT_GT(starts, 20);
}

TEST_F(DisturbedUpdateTest, AListThatComesDuringAnExtractionIsForTheReleaseBefore) {
  lists = {{"1", Package("1", "2")}, {"2", "[]"}};
  for (const auto& [next, outcome] :
       {std::pair("good", "complete"), std::pair("4", "error: The update is for resources 2, not for good")}) {
    IO::CFiles::Delete(home);
    ASSERT_EQ(Start(), "2");
    Client client(*this);
    ASSERT_EQ(AssetUtil::GetResVersion(), "2");
    const std::string first = Package("2", "good"), second = Package("2", next);
    doesWorkerWait = false;
    isWorkerHeld = true;
    client.BeginUpdate(first);
    EXPECT_TRUE(client.StepUntil([] { return doesWorkerWait.load(); }));
    client.BeginUpdate(second);
    isWorkerHeld = false;
    EXPECT_EQ(client.AwaitOutcome(), outcome);
    EXPECT_EQ(Play(client), "good");
  }
}

TEST_F(DisturbedUpdateTest, WhatStillLoadsWhenTheGameStartsIsPutInPlaceByTheNextStart) {
  lists = {{"1", Package("1", "2")}, {"2", Package("2", "good")}, {"good", "[]"}};
  ASSERT_EQ(Start(), "2");
  {
    Client client(*this);
    client.BeginUpdate(lists["2"]);
    EXPECT_EQ(Play(client), "2");
    const std::string package = AssetConfig::GetLocalFullPath("2-good.zip");
    EXPECT_TRUE(client.StepUntil([&] { return IO::CFiles::FileExists(package); }));
    EXPECT_TRUE(client.StepUntil([] { return !AssetUtil::IsExtracting(); }));
    client.Step(5);
    const std::string refusal = "error: The next start goes on with the update";
    for (int asked = 0; asked < 2; ++asked) {
      client.Updates().ContinueErrorDecompress();
      EXPECT_EQ(client.Outcomes, Lines{}) << "before somebody asks, and inside his call";
      EXPECT_EQ(client.AwaitOutcome(), refusal);
    }
    EXPECT_EQ(client.Recover(), refusal);
    client.Assets().UnLoad(1);
    client.Step();
    EXPECT_TRUE(client.LoadText("a/t") == Text("2"));
  }
  EXPECT_EQ(Start(), "good");
}

// The script gives up, or takes another list or the same one again.
TEST_F(DisturbedUpdateTest, WhateverFollowsAFailureInTheSameRunOneReleasePlays) {
  lists = {{"1", Package("1", "2")}, {"2", "[]"}};
  ASSERT_EQ(Start(), "2");
  const FileTree second = Support::ReadTree(home);
  const auto playAfter = [&](const std::string& update, int filledAt, const std::string& then = "") {
    IO::CFiles::Delete(home);
    Support::WriteTree(home, second);
    disk = {home, kTight, kNever, filledAt, ""};
    Client client(*this);
    const std::string outcome = client.Update(Package("2", update));
    const bool came = disk.changes > filledAt;
    disk = {};
    if (outcome != "complete" && !then.empty()) {
      const std::string list = then == update ? Package("2", then) : Package(AssetUtil::GetResVersion(), then);
      EXPECT_EQ(client.Update(list), "complete");
      EXPECT_EQ(AssetUtil::GetResVersion(), then);
    }
    return std::tuple(outcome == "complete", came, Play(client));
  };
  EXPECT_EQ(playAfter("film", kNever), std::tuple(false, true, "2")) << "what doesn't fit changes nothing";
  int change = 0;
  for (bool came = true; came && !HasFailure(); change += 5) {
    SCOPED_TRACE("filled at change " + std::to_string(change));
    came = std::get<1>(playAfter("good", change));
    for (const char* then : {"good", "4"}) playAfter("good", change, then);
  }
  EXPECT_GT(change, 20);
}

TEST_F(DisturbedUpdateTest, ADiskWithoutRoomForAllFilesGetsThemOneByOne) {
  for (const char* version : {"old", "new"}) {
    FileTree modules;
    for (const char* name : {"a/t", "b/t", "c/t", "d/t", "e/t", "f/t"}) modules[name] = std::string(50'000, *version);
    Pack(version, modules);
  }
  lists = {{"1", Package("1", "old")}, {"old", "[]"}, {"new", "[]"}};
  ASSERT_EQ(Start(), "old");
  lists["old"] = Package("old", "new");
  disk = {home, 400'000, kNever, kNever, ""};
  EXPECT_EQ(Start(), "new");
}

TEST_F(DisturbedUpdateTest, AKillLeavesNothingOfACacheThatIsBeingDeleted) {
  lists = {{"1", Package("1", "2")}, {"2", "[]"}};
  ASSERT_EQ(Start(), "2");
  FileTree mixture = Support::ReadTree(home);
  ASSERT_EQ(mixture.erase("1.2.3/dev/ab/version.json"), 1u);
  for (char name = 'a'; name < 'm'; ++name) mixture[std::string("1.2.3/dev/ab/") + name];  // some go after the list
  lists["1"] = "[]";
  int change = -1;
  do {
    IO::CFiles::Delete(home);
    Support::WriteTree(home, mixture);
    const bool came = StartDisturbed(kRoomy, ++change, kNever);
    SCOPED_TRACE("killed at change " + std::to_string(change));
    EXPECT_EQ(Start(), "1");
    ExpectOnlyListedFiles();
    if (!came) break;
  } while (!HasFailure());
  EXPECT_GT(change, 5);
}

// Release 2 plays, and the update to this one is disturbed.
struct DisturbedReleaseTest : DisturbedUpdateTest, testing::WithParamInterface<const char*> {
  void Play(int64_t size, const std::string& trouble, const std::string& then, int change) {
    const std::string third = GetParam();
    lists = {{"1", Package("1", "2")}, {"2", Package("2", third)}, {third, "[]"}, {"4", "[]"}};
    comes = StartDisturbed(size, trouble == "filled" ? kNever : change, trouble == "killed" ? kNever : change);
    if (then == "withdrawn") lists["2"] = "[]";
    if (then == "another") {
      for (const std::string& version : {std::string("1"), std::string("2"), third})
        lists[version] = Package(version, "4");
    }
    Start();

    disk = {};  // all is well from now on
    if (then == "same" && third != "good") lists["2"] = "[]";
    std::string version;
    for (int starts = 0; starts < 3 && (version.empty() || lists.at(version) != "[]"); ++starts) version = Start();
    EXPECT_EQ(lists[version], "[]") << version;
    ExpectOnlyListedFiles();
  }

  bool comes = true;  // the trouble, before the end of the update
};

TEST_P(DisturbedReleaseTest, TheFilesAreThoseOfTheVersionAndInTheEndTheNewest) {
  constexpr int kEvery = 47;  // of the changes; each case begins at another one
  lists = {{"1", Package("1", "2")}, {"2", "[]"}};
  ASSERT_EQ(Start(), "2");
  const FileTree second = Support::ReadTree(home);
  int first = 0;
  for (const int64_t size : {kTight, kRoomy}) {
    for (const char* trouble : {"killed", "filled", "both"}) {
      for (const char* then : {"same", "withdrawn", "another"}) {
        first += 7;
        comes = true;
        for (int change = first % kEvery; comes; change += kEvery) {
          SCOPED_TRACE(std::to_string(size) + " " + trouble + " " + then + " " + std::to_string(change));
          IO::CFiles::Delete(home);
          Support::WriteTree(home, second);
          Play(size, trouble, then, change);
          if (HasFailure()) return;
        }
      }
    }
  }
}
INSTANTIATE_TEST_SUITE_P(Releases, DisturbedReleaseTest, testing::Values("good", "film", "damaged"));

}  // namespace
}  // namespace AssetMgr::HotUpdate
