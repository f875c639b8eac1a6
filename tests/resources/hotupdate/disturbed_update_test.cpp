// Updates that meet a full disk or are killed. This program takes the place of the C library for the calls that change
// files, so that the trouble comes at an exact one of them.

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/statvfs.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>

#include "files/temp_directory.h"
#include "resources/hotupdate/update_world.h"
#include "resources/packing/game_packer.h"

namespace {

std::atomic<int> changesBeforeTheKill = -1;
std::atomic<int> writesBeforeTheDiskIsFull = -1;

// While it has a folder, a disk for the files below that, which holds so many bytes.
std::string smallDisk;
int64_t bytesOfTheSmallDisk = 0;

int64_t RoomOnTheDisk() {
  if (smallDisk.empty()) return int64_t{1} << 40;
  int64_t room = bytesOfTheSmallDisk;
  for (const std::string& file : QuarnCore::IO::CFiles::ListAllFiles(smallDisk))
    room -= QuarnCore::IO::CFiles::FileLength(file);
  return room;
}

bool KillIsDue() {
  return changesBeforeTheKill >= 0 && changesBeforeTheKill-- == 0;
}

}  // namespace

std::atomic<int> Support::WaitsForTheDisk = 0;

extern "C" ssize_t pwrite(int file, const void* data, size_t size, off_t offset) {
  if (writesBeforeTheDiskIsFull == 0 || std::cmp_greater(size, RoomOnTheDisk())) return errno = ENOSPC, -1;
  if (writesBeforeTheDiskIsFull > 0) --writesBeforeTheDiskIsFull;
  const bool killed = KillIsDue();
  const ssize_t written = ::syscall(SYS_pwrite64, file, data, killed ? size / 2 : size, offset);
  if (killed) ::raise(SIGKILL);
  return written;
}

extern "C" int statvfs(const char*, struct statvfs* volume) noexcept {
  *volume = {};
  volume->f_frsize = 1;
  volume->f_bavail = static_cast<fsblkcnt_t>(std::max<int64_t>(RoomOnTheDisk(), 0));
  return 0;
}

extern "C" int rename(const char* from, const char* to) noexcept {
  if (KillIsDue()) ::raise(SIGKILL);
  const int result = ::renameat(AT_FDCWD, from, AT_FDCWD, to);
  if (KillIsDue()) ::raise(SIGKILL);
  return result;
}

// A kill loses nothing that the system has been handed, so no test of this program needs to wait for the disk.
extern "C" int fsync(int) {
  ++Support::WaitsForTheDisk;
  return 0;
}

extern "C" int remove(const char* path) noexcept {
  if (KillIsDue()) ::raise(SIGKILL);
  return ::unlink(path) == 0 ? 0 : errno == EISDIR ? ::rmdir(path) : -1;
}

namespace AssetMgr::HotUpdate {
namespace {

constexpr int kShares = 12;

Engine::ApplicationSettings ClientIn(const std::string& folder) {
  Engine::ApplicationSettings settings;
  settings.StreamingFolder = folder + "/installed";
  settings.PersistentFolder = folder + "/device";
  return settings;
}

// Started with UPDATE_KILL in its environment, this program is the client that is killed, and runs no test.
struct ClientToKill : testing::Environment {
  void SetUp() override {
    const char* change = std::getenv("UPDATE_KILL");
    if (!change) return;
    Support::AssetWorld client(ClientIn(std::getenv("TMPDIR")));
    client.Start();
    changesBeforeTheKill = std::atoi(change);
    std::_Exit(client.Update(std::getenv("UPDATE_LIST")) == "complete" ? 0 : 1);
  }
};
[[maybe_unused]] const testing::Environment* const clientToKill = testing::AddGlobalTestEnvironment(new ClientToKill);

// Two packages on top of an installed release: the second deletes a bundle that the first has brought.
struct DisturbedUpdateTest : testing::TestWithParam<int> {
  void SetUp() override {
    const FileTree releases[] = {
        {{"ui/a.txt", "1"}, {"lua/main.lua", "1"}, {"lua/HotUpdate/Ctrl.lua", "update script"}},
        {{"ui/a.txt", "2"}, {"lua/main.lua", "1"}, {"event/e.txt", "2"}},
        {{"ui/a.txt", "2"}, {"lua/main.lua", "3"}},
    };
    std::vector<AssetData> packages;
    std::string base;
    for (size_t i = 0; i < std::size(releases); ++i) {
      const std::string name = std::to_string(i + 1), zip = "/www/" + name + ".zip";
      const GamePacker::Release release{dir.path + "sources" + name, name};
      Support::WriteTree(release.SourceFolder, releases[i]);
      if (i > 0) {
        const std::string entry = GamePacker::PackUpdate(release, base, dir.path + zip, server.Url(zip));
        packages.push_back(PendingPlan::ParsePackageList(entry).at(0));
      }
      base = dir.path + (i == 0 ? "installed" : "release" + name);
      GamePacker::PackInstalled(release, base);
    }
    list = PendingPlan::WritePackageList(packages);
    server.ServeFolder("/", dir.path);
    undisturbed = StartAndUpdate();
  }

  // What the update script does at every start; then the files on the device, which are taken away.
  FileTree StartAndUpdate() {
    Support::AssetWorld client(ClientIn(dir.path));
    client.Start();
    EXPECT_EQ(client.LoadText("lua/HotUpdate/Ctrl.lua"), "update script");
    EXPECT_EQ(client.Recover(), "complete");
    EXPECT_EQ(client.Update(list), "complete");
    client.Assets().ReloadAfterHotUpdate();
    EXPECT_EQ(client.LoadText("ui/a.txt") + client.LoadText("lua/main.lua"), "23");
    const FileTree files = Support::ReadTree(dir.path + "device");
    IO::CFiles::Delete(dir.path + "device");
    return files;
  }

  // False when the update ends before that change.
  bool UpdateAndKill(int change) {
    std::string folder = "TMPDIR=" + dir.path, packages = "UPDATE_LIST=" + list;
    std::string kill = "UPDATE_KILL=" + std::to_string(change), name = "client", quiet = "--gtest_brief=1";
    char* const arguments[] = {name.data(), quiet.data(), nullptr};
    char* const environment[] = {folder.data(), packages.data(), kill.data(), nullptr};
    pid_t child = 0;
    int status = 0;
    if (::posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, arguments, environment) != 0) {
      throw IOError("No child process");
    }
    ::waitpid(child, &status, 0);
    EXPECT_TRUE(status == 0 || WTERMSIG(status) == SIGKILL) << status;
    return WIFSIGNALED(status);
  }

  void TearDown() override { writesBeforeTheDiskIsFull = -1; }

  TempDirectory dir;
  Support::HttpServer server;
  std::string list;
  FileTree undisturbed;
};

TEST_P(DisturbedUpdateTest, AfterAKillTheNextStartEndsWithTheSameFiles) {
  int change = GetParam();
  for (; UpdateAndKill(change); change += kShares) {
    SCOPED_TRACE("killed at change " + std::to_string(change));
    ASSERT_EQ(StartAndUpdate(), undisturbed);
  }
  EXPECT_GT(change, 40) << "the kills reach from the plan to the clean-up";
}

TEST_P(DisturbedUpdateTest, AFullDiskIsToldAndTheRetryEndsWithTheSameFiles) {
  Support::AssetWorld client(ClientIn(dir.path));
  client.Start();
  writesBeforeTheDiskIsFull = GetParam();
  std::string outcome = client.Update(list);
  EXPECT_HOLDS(outcome, "No space left on device");
  writesBeforeTheDiskIsFull = -1;
  for (int retries = 0; outcome != "complete" && retries < 3; ++retries) {
    client.Updates().ContinueErrorDownload();
    client.Updates().ContinueErrorDecompress();
    outcome = client.AwaitOutcome();
  }
  EXPECT_EQ(Support::ReadTree(dir.path + "device"), undisturbed);
}

// The package that comes in place of a withdrawn one brings only what differs from the release before.
TEST_P(DisturbedUpdateTest, AFullDiskLeavesTheReleaseBeforeUntilTheNextIsWhole) {
  Support::AssetWorld client(ClientIn(dir.path));
  client.Start();
  const std::vector<AssetData> packages = PendingPlan::ParsePackageList(list);
  ASSERT_EQ(client.Update(PendingPlan::WritePackageList({packages[0]})), "complete");
  const FileTree before = Support::ReadTree(AssetConfig::localRootPath());
  writesBeforeTheDiskIsFull = GetParam();
  client.Update(PendingPlan::WritePackageList({packages[1]}));
  FileTree after = Support::ReadTree(AssetConfig::localRootPath());
  if (after.at("version.json") != before.at("version.json")) return;
  std::erase_if(after, [&](const auto& file) { return !before.contains(file.first); });
  EXPECT_EQ(after, before);
}

using SmallDiskTest = UpdateWorld;

TEST_F(SmallDiskTest, APackageMayReplaceMoreThanTheDiskHasRoomFor) {
  const std::string old(100'000, '1'), next(100'000, '2');
  PutInCache({{"a", old}, {"b", old}, {"c", old}, {"d", old}, {"local_list.bin", "a\nb\nc\nd\n"}});
  const AssetData package = Publish("1.zip", {{"ab/a", next}, {"ab/b", next}, {"ab/c", next}, {"ab/d", next}}, 6);
  bytesOfTheSmallDisk = 550'000;
  smallDisk = AssetConfig::localRootPath();
  EXPECT_EQ(world.Update(List({package})), "complete");
  smallDisk.clear();
  const FileTree cache = Cache();
  for (const char* name : {"a", "b", "c", "d"}) EXPECT_TRUE(cache.at(name) == next) << name;
}

INSTANTIATE_TEST_SUITE_P(Shares, DisturbedUpdateTest, testing::Range(0, kShares));

}  // namespace
}  // namespace AssetMgr::HotUpdate
