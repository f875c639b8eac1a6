/*
 * Saves worlds to bytes and loads them again, and checks that nothing is lost, that the stored
 * form stays fixed and that damaged input is refused. Most tests take the bytes from Saved, change
 * them at an offset with With and hand them to Loaded. The offsets come from the lengths stored in
 * the file itself, so they hold for maps of different sizes. The last test covers the manager,
 * which keeps loaded worlds by path and is used from two threads.
 */
#include "voxel/world/voxel_world.h"

#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <future>

#include "core/numbers/random.h"
#include "io/memory_streams.h"
#include "support/voxel/test_worlds.h"
#include "voxel/bodies/voxel_object.h"
#include "voxel/finders/dummy_astar.h"
#include "voxel/world/voxel_world_manager.h"

namespace QuarnCore::Voxel::Data {
namespace {

using namespace TestWorlds;
using Bytes = std::vector<uint8_t>;

Bytes Saved(const Ref<VoxelWorld>& world) {
  Ref<IO::ByteArray> bin;
  VoxelWorld::SaveToBin(*world, bin);
  return {bin->begin(), bin->end()};
}

Ref<VoxelWorld> Loaded(const Bytes& bytes) {
  return VoxelWorld::LoadFromBin(New<IO::ByteArray>(bytes));
}

template <class T>
T ValueAt(const Bytes& bytes, size_t offset) {
  // The copy through memcpy allows offsets that are not aligned for T. at() checks just the first
  // byte, so the caller must keep offset + sizeof(T) within the vector.
  T value;
  std::memcpy(&value, &bytes.at(offset), sizeof(T));
  return value;
}

// Works on its own copy, so calls can be nested and one saved file can serve many cases.
template <class T>
Bytes With(Bytes bytes, size_t offset, T value) {
  std::memcpy(&bytes.at(offset), &value, sizeof(T));
  return bytes;
}

// Where things lie in a file named "drawn.voxw".
constexpr size_t kTerrainLength = 4 + 2 + 20 + 4;
// The ten characters of the file name take up 20 bytes in the sum above, so a name of another
// length would shift this offset and those derived from it.
constexpr size_t kSettings = kTerrainLength + 8;
size_t CellSizeOffset(const Bytes& bytes) {
  return kSettings + 4 + ValueAt<int32_t>(bytes, kSettings);
}
// The stored length counts from the start of its own field, so adding it to that position gives
// the end of the terrain block, where the finder block begins.
size_t FinderOffset(const Bytes& bytes) {
  return kTerrainLength + ValueAt<int64_t>(bytes, kTerrainLength);
}

// Cuts the settings out, marks them as absent with a size of -1 and shortens the terrain block by
// the same number of bytes; otherwise FinderOffset would point too far. CellSizeOffset must not be
// used on the result, since it would add the -1 as a length.
Bytes WithoutSettings(Bytes bytes) {
  const int32_t size = ValueAt<int32_t>(bytes, kSettings);
  bytes.erase(bytes.begin() + kSettings + 4, bytes.begin() + kSettings + 4 + size);
  return With(With(bytes, kSettings, -1), kTerrainLength, ValueAt<int64_t>(bytes, kTerrainLength) - size);
}

std::string ErrorOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const Exception& error) {
    return error.Message();
  }
  return "";
}

TEST(VoxelWorldTest, GivesTheSamePathsAfterSavingAndLoading) {
  for (const Finder finder : {Finder::Regions, Finder::Layers}) {
    const auto built = Scattered(24, 5, 0.25, {.finder = finder, .cellSize = 0.5f, .step = 0.75f});
    const Bytes bytes = Saved(built);
    const auto loaded = Loaded(bytes);
    // Saving the loaded world must give back the same bytes, which covers stored values that the
    // path checks below don't reach.
    EXPECT_EQ(Saved(loaded), bytes);
    EXPECT_EQ(loaded->Terrain->ToString(),
              "Size=24,24 : CellSize=0.5 : TotalCell=576 : TotalLayer=576 : StepIntercept=0.75");
    EXPECT_TRUE(loaded->Terrain->BuildConfig()->IsWalkableColor(kWalkable));
    EXPECT_FALSE(loaded->Terrain->BuildConfig()->IsIgnoreColor(kWalkable));

    PseudoRandom random(1);
    size_t longest = 0;
    for (int i = 0; i < 100; ++i) {
      const Vector3 from = built->Terrain->GetUpwardRandomPos(*built->Terrain->GetRandomLayer(random), random);
      const Vector3 to = built->Terrain->GetUpwardRandomPos(*built->Terrain->GetRandomLayer(random), random);
      const auto path = Positions(built->PathFinder->FindPathByPos(from, to, nullptr));
      EXPECT_EQ(Positions(loaded->PathFinder->FindPathByPos(from, to, nullptr)), path);
      longest = std::max(longest, path.size());
    }
    // Guards against a run in which just short or missing paths were compared.
    EXPECT_GT(longest, 10u);
  }
}

TEST(VoxelWorldTest, WritesTheFileForm) {
  const Bytes bytes = Saved(Draw({".1 "}, {.finder = Finder::Layers, .cellSize = 2}));
  IO::MemoryOutputStream expected;
  // The type of each argument sets its width in the file: an int takes four bytes, a bool or char
  // one. A changed literal such as 2 for 2.f would alter the expected form.
  const auto put = [&](auto... values) { (expected.PutFixed(values), ...); };
  // A layer has eight links, one for each neighbouring cell, holding the number of the layer there
  // or -1 for none.
  const auto links = [&](int linked) {
    for (int i = 0; i < 8; ++i) expected.PutS16(i == linked ? 0 : -1);
  };
  constexpr float kSky = std::numeric_limits<float>::max();
  // Cells are written from the last to the first: false stands for the hole at x = 2, then come
  // the layer with floor 1 and the one with floor 0. Their links follow after all the cells, in
  // the same order, and point at each other through the opposite places 3 and 4.
  put(2.f, 3, 1, 2, 2, false, true, 1, 1.f, -1.f, kWalkable, kSky, true, 1, 0.f, -1.f, kWalkable, kSky);
  links(3);
  links(4);
  // The block length of 46 is made up of 8 bytes for the length itself, 12 for three numbers and
  // 13 for each of the two layers.
  put('V', 'O', 'X', 'P', int64_t{46}, 2, 0, 2, true, 0, 1.f, 1, true, 1, 1.f, 1);
  const auto tail = expected.Buffer()->Bytes();
  const auto first = bytes.begin() + CellSizeOffset(bytes);
  EXPECT_EQ(Bytes(first, first + tail.size()), Bytes(tail.begin(), tail.end()));
  EXPECT_EQ(std::string(bytes.begin(), bytes.begin() + 4), "VOXW");
  EXPECT_EQ(bytes.at(FinderOffset(bytes) + 3), 'P');
}

TEST(VoxelWorldTest, CarriesAttributesAlsoWithoutAFinder) {
  // Both kinds of slash separate folders, so just "b.voxw" is kept as the name. The dummy finder
  // is not restored on loading.
  const VoxelWorld made("maps\\a/b.voxw", Flat(2, 2)->Terrain, New<PathFinder::DummyAstar>());
  made.Attributes->Add("level", 7);
  made.Attributes->Add("owner", Any());
  const auto world = Loaded(Saved(New<VoxelWorld>(made)));
  EXPECT_EQ(world->FileName, "b.voxw");
  EXPECT_FALSE(world->PathFinder);
  int32_t level = 1;
  Text text = "x";
  EXPECT_TRUE(world->TryGetAttributeAs("level", level) && level == 7);
  // A failed lookup also resets the output, so the 7 from the line before becomes 0.
  EXPECT_TRUE(!world->TryGetAttributeAs("other", level) && level == 0);
  // An attribute that is present but null counts as found and gives a null text.
  EXPECT_TRUE(made.TryGetAttributeAs("owner", text) && !text);
  EXPECT_THROW(world->TryGetAttributeAs("level", text), InvalidCastError);
}

TEST(VoxelWorldTest, PassesWhatANewerWriterAddedToABlock) {
  Bytes bytes = Saved(Flat(3, 3));
  // The new bytes go to the end of the terrain block, and its length grows by the same 5, so the
  // loader must use the length to find the next block.
  bytes.insert(bytes.begin() + FinderOffset(bytes), 5, 0xAB);
  EXPECT_TRUE(Loaded(With(bytes, kTerrainLength, ValueAt<int64_t>(bytes, kTerrainLength) + 5))->PathFinder);
}

TEST(VoxelWorldTest, GivesATerrainWithoutSettingsTheDefaultOnes) {
  VoxelObject body(Vector3(0.5f, 0.5f, 0));
  body.EnterWorld(Loaded(WithoutSettings(Saved(Draw({".1"}, {.step = 3})))));
  // The step of 3 was in the removed settings, so the default of 1 applies, which is still enough
  // for the rise of 1 in the map.
  EXPECT_EQ(body.Terrain().StepIntercept(), 1);
  EXPECT_EQ(body.TryMoveOffset({1, 0}, true), VoxelObject::MoveResult::MoveSmooth);
}

TEST(VoxelWorldTest, RefusesBadStoredValues) {
  const Bytes regions = Saved(Draw({"..."}));
  const Bytes layers = Saved(Draw({"..."}, {.finder = Finder::Layers}));
  const size_t grid = CellSizeOffset(regions);
  const size_t finder = FinderOffset(regions);
  // Head, length and region count take 4 + 8 + 4 bytes, and two regions of 32 bytes each follow.
  const size_t table = finder + 16 + 2 * 32;
  // Each case spoils one field of a good file and names a part of the message it must cause. With
  // two regions, number 2 is out of range, while 1 is a valid number and fails at the later check
  // of the region root.
  const std::pair<Bytes, std::string> cases[] = {
      {With(regions, 0, 'X'), "Bad File Head"},
      {With(regions, kTerrainLength - 1, 'X'), "Bad File Head"},
      {With(regions, kTerrainLength, int64_t{-8}), "block length"},
      {With(regions, kTerrainLength, INT64_MAX), "EOF"},
      {With(regions, kTerrainLength, ValueAt<int64_t>(regions, kTerrainLength) - 1), "block length"},
      {With(regions, grid, 0.f), "Bad voxel grid"},
      {With(regions, grid + 4, 30000), "grid size"},
      {With(regions, grid + 12, 2), "cell count"},
      {With(regions, grid + 16, INT32_MAX), "layer count"},
      {With(regions, grid + 21, 0), "layer count of a cell"},
      {With(regions, finder - 16, int16_t{0}), "link to a missing layer"},
      {With(layers, finder + 12, INT32_MAX), "area count"},
      {With(layers, finder + 25, 3), "node number"},
      {With(layers, finder + 33, 2), "area number"},
      {With(regions, finder + 12, INT32_MAX), "region count"},
      {With(regions, finder + 20, int16_t{1}), "missing layer"},
      {With(regions, finder + 22, int16_t{2}), "region size"},
      {With(regions, table + 1, 2), "region number"},
      {With(regions, table + 1, 1), "region root"},
      {With(regions, table + 15, 1000), "link count"},
  };
  for (const auto& each : cases) {
    const std::string error = ErrorOf([&] { Loaded(each.first); });
    EXPECT_NE(error.find(each.second), std::string::npos) << each.second << " / " << error;
  }
}

TEST(VoxelWorldTest, DamagedFilesLoadOrFail) {
  testing::internal::CaptureStdout();
  PseudoRandom random(9);
  int loads = 0;
  for (const Finder finder : {Finder::Regions, Finder::Layers}) {
    // Without the settings the damage falls on the terrain and finder blocks for the greater part.
    const Bytes whole = WithoutSettings(Saved(Draw({"..=.", ".# .", "...1"}, {.finder = finder})));
    for (size_t offset = 0; offset < whole.size(); ++offset) {
      // Every shortened file must be refused, down to an empty one.
      EXPECT_NE(ErrorOf([&] { Loaded(Bytes(whole.begin(), whole.begin() + offset)); }), "");
      // At every third offset all bits of the byte are inverted; elsewhere a single random bit is.
      const auto flipped = static_cast<uint8_t>(whole[offset] ^ (offset % 3 ? 1 << random.Next(8) : 0xFF));
      Ref<VoxelWorld> world;
      ErrorOf([&] { world = Loaded(With(whole, offset, flipped)); });
      if (!world) continue;
      ++loads;
      const auto layers = world->Terrain->Layers();
      // A damaged file may still load, but the world it gives must then withstand path searches
      // and random picks over its layers.
      for (const VoxelLayer& layer : layers) {
        if (world->PathFinder) world->PathFinder->FindPathByLayer(&layers.back(), &layer, nullptr);
        world->FindNearRandomMoveableNode(random, &layer, 3);
      }
    }
  }
  testing::internal::GetCapturedStdout();
  // Shows that the loop above ran on enough worlds and was not skipped by failures.
  EXPECT_GT(loads, 100);
}

TEST(VoxelWorldManagerTest, LoadsEachPathOnce) {
  // The process id keeps test runs at the same time out of each other's folder.
  const std::string folder = testing::TempDir() + "worlds" + std::to_string(getpid());
  const std::string path = folder + "/a.voxw";
  Save(Flat(3, 2), path);
  VoxelWorldManager* standard = &VoxelWorldManager::Instance();
  {
    // Takes the place of the shared instance until the end of this block, after which the earlier
    // one is back.
    InForce<VoxelWorldManager> manager;
    EXPECT_EQ(&VoxelWorldManager::Instance(), &manager);
    Ref<VoxelWorld> first, second;
    auto other = std::async(std::launch::async, [&] { return manager.TryGetOrCreateVoxelWorld(path, second); });
    const bool cached = manager.TryGetOrCreateVoxelWorld(path, first);
    // The result tells whether the world was already cached, so exactly one of the two threads
    // reports a load. get() also waits for the other thread, which makes it possible to read
    // second from here on.
    EXPECT_NE(other.get(), cached);
    EXPECT_EQ(first, second);
    EXPECT_EQ(first->Terrain->XCount, 3);

    EXPECT_THROW(manager.CacheAll({{"b", first}, {path, first}}), DuplicateKeyError);
    // CacheAll works through its entries in order, so "b" stays in the cache although the second
    // entry threw.
    EXPECT_TRUE(manager.TryGetOrCreateVoxelWorld("b", second));
    manager.Clear();
    EXPECT_FALSE(manager.TryGetOrCreateVoxelWorld(path, second));
    EXPECT_NE(first, second);
    // Differs from the saved file in case alone, and must count as another path.
    const std::string missing = folder + "/A.voxw";
    EXPECT_TRUE(ErrorOf([&] {
                  manager.TryGetOrCreateVoxelWorld(missing, second);
                }).starts_with("Error Load Voxel File : " + missing + " : "));
  }
  EXPECT_EQ(&VoxelWorldManager::Instance(), standard);
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace QuarnCore::Voxel::Data
