/*
 * Checks how a finished terrain answers questions about positions, links, lines and random places.
 * The maps are small, drawn as text or given as spans, so the expected cells and layers can be
 * read from the picture. Where the code under test draws random numbers, ScriptedRandom feeds it a
 * fixed list, and a list that is empty at the end proves the number of draws.
 */
#include "voxel/terrain/voxel_terrain.h"

#include <gtest/gtest.h>

#include <deque>

#include "core/numbers/random.h"
#include "geometry/shapes/bounding_box.h"
#include "support/voxel/test_worlds.h"

namespace QuarnCore::Voxel::Data {
namespace {

using TestWorlds::Draw;

class ScriptedRandom : public IRandom {
 public:
  ScriptedRandom(std::initializer_list<int32_t> numbers) : left(numbers) {}
  int32_t Next(int32_t) override {
    // Limits are ignored, so a script may hand out numbers beyond the range that was asked for.
    // at() throws once the script has run out, which makes a surplus draw fail the test.
    const int32_t number = left.at(0);
    left.pop_front();
    return number;
  }
  int32_t Next(int32_t, int32_t) override { return Next(0); }
  double NextDouble() override { return Next(0) / 100.0; }

  std::deque<int32_t> left;
};

TEST(VoxelTerrainTest, FindsLayersByAltitudeAndForObjects) {
  const auto terrain =
      TestWorlds::FromSpans(2, 1, [](int x, int) {
        return x == 0 ? std::vector<TestWorlds::Span>{{5, 6}, {0, 2}} : std::vector<TestWorlds::Span>{};
      })->Terrain;
  const struct {
    float z;
    int byAltitude, byObject;
    float lifted;
    bool inside, inAir, updated;
  } cases[] = {
      {-1, -1, 0, 2, false, false, false}, {0.5f, 0, 0, 2, true, false, false}, {1.5f, 0, 0, 2, true, false, true},
      {2, 0, 0, 2, false, false, true},    {5, 0, 1, 6, false, true, true},     {7, 1, 1, 7, false, true, true},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.z);
    // An x of -0.4 still counts as cell 0 here, although rounding down would give -1.
    const Vector3 at(-0.4f, 0.5f, each.z);
    const VoxelLayer* layer;
    EXPECT_EQ(terrain->GetVoxelLayerByPos(at), terrain->FindLayer(0, 0, each.byAltitude));
    EXPECT_EQ(terrain->TryIntersectMapByPos(at, layer), each.inside);
    EXPECT_EQ(terrain->TryTestInAirByPos(at, layer), each.inAir);
    EXPECT_EQ(layer, terrain->GetVoxelLayerByPos(at, true));
    Vector3 pos = at;
    EXPECT_EQ(terrain->TryUpdatePos(pos, layer), each.updated);
    // From 1.5 the floor at 2 is near enough to step onto. From 0.5 it is 1.5 away, so
    // TryUpdatePos fails and leaves z alone, while GetVoxelLayerByObject lifts both to 2.
    EXPECT_EQ(pos.Z, each.z == 1.5f ? 2 : each.z);
    pos = at;
    EXPECT_EQ(terrain->GetVoxelLayerByObject(pos)->Layer, each.byObject);
    EXPECT_EQ(pos, Vector3(-0.4f, 0.5f, each.lifted));
  }
  // A position off the map is taken to the centre of the nearest cell. If that cell is a hole, the
  // lookup fails and the position keeps its values.
  Vector3 outside(-3, 9, 0), overHole(9, 0.2f, 0);
  EXPECT_TRUE(terrain->GetVoxelLayerByObject(outside) && outside == Vector3(0.5f, 0.5f, 2));
  EXPECT_TRUE(!terrain->GetVoxelLayerByObject(overHole) && overHole == Vector3(9, 0.2f, 0));
  // Altitude 4 is 2 away from both floors, 2 and 6, and the lower layer wins the tie.
  EXPECT_EQ(terrain->GetVoxelCell(0, 0)->FindNearAltitude(4, 2)->Layer, 0);
  EXPECT_FALSE(terrain->GetVoxelCell(0, 0)->FindNearAltitude(4, 1.9f));
  EXPECT_EQ(terrain->AABB(), Geometry::BoundingBox({0, 0, 0}, {2, 1, 6}));
}

TEST(VoxelTerrainTest, ALayerAcceptsWhatFitsWithinTheStep) {
  const auto terrain = Draw({"="})->Terrain;
  const struct {
    float z, height;
    bool accepted;
    float after;
  } cases[] = {{-1, 2, true, 0}, {-1.1f, 2, false, -1.1f}, {0, 3, false, 0}, {1.9f, 2, true, 1}, {2, 2, false, 2}};
  // A climb of a full step, from -1 to 0, is accepted. At 1.9 the body is lowered to 1, where its
  // height of 2 ends at 3; from 2 that drop would be a full step and is refused. A refused move
  // leaves the position unchanged.
  for (const auto& each : cases) {
    Vector3 pos(0, 0, each.z);
    EXPECT_EQ(terrain->GetVoxelLayer(0, 0, 0)->TryTouchMoveTo(pos, each.height, 1), each.accepted) << each.z;
    EXPECT_EQ(pos.Z, each.after);
  }
}

TEST(VoxelTerrainTest, ToolsLinkAndUnlinkBothWays) {
  const auto terrain = Draw({".=", ".."})->Terrain;
  VoxelLayer& ground = terrain->Edit(*terrain->GetVoxelLayer(0, 0, 0));
  VoxelLayer& under = terrain->Edit(*terrain->GetVoxelLayer(1, 0, 0));
  VoxelLayer& bridge = terrain->Edit(*under.UpLayer());
  EXPECT_TRUE(ground.ContainsNextNode(bridge));
  EXPECT_FALSE(under.ContainsNextNode(bridge) || terrain->IsWalkable(bridge));
  // The link from ground towards this cell goes to under, so bridge can be neither linked, as the
  // place is taken, nor unlinked, as it is not what the link holds. ContainsNextNode is true for
  // it all the same.
  EXPECT_FALSE(ground.TryLinkNextNode(bridge) || ground.TryUnlinkNextNode(bridge));
  EXPECT_TRUE(ground.TryUnlinkNextNode(under));
  // A plane needs a link into the neighbouring cell, so it fails between the unlinking and the new
  // link.
  EXPECT_FALSE(terrain->GetVoxelLayersPlane(ground, 2, 2));
  EXPECT_TRUE(ground.TryLinkNextNode(bridge));
  EXPECT_EQ(bridge.GetNextNode(-1, 0), &ground);
  EXPECT_EQ((*terrain->GetVoxelLayersPlane(ground, 2, 2))(1, 0), &bridge);
}

TEST(VoxelTerrainTest, WalksCellsInTheirOrders) {
  const auto terrain = Draw({"...", ". ."})->Terrain;
  std::string seen;
  const auto note = [&](const VoxelCell& cell, auto...) {
    seen += std::to_string(cell.X) + std::to_string(cell.Y) + " ";
    // Returning false lets the walk go on.
    return false;
  };
  terrain->ForEachCells(note);
  // The full walk runs backwards, from the highest x and y down, while the rectangle below runs
  // forwards and is cut to the map. The hole at 1,1 is passed over in both.
  EXPECT_EQ(std::exchange(seen, ""), "21 20 10 01 00 ");
  terrain->ForEachCellsRectF(1.5f, -7, 99, 1, note);
  EXPECT_EQ(std::exchange(seen, ""), "10 20 21 ");
  terrain->ForEachCellsRayStep(0.6f, 0.5f, 1.5f, 0.5f, note, true);
  EXPECT_EQ(std::exchange(seen, ""), "00 10 00 10 ");
  // A ray that starts off the map visits nothing, although a lookup by position accepts the same
  // -0.4.
  terrain->ForEachCellsRayStep(-0.4f, 0.5f, 1.5f, 0.5f, note, true);
  EXPECT_EQ(seen, "");
}

TEST(VoxelTerrainTest, ALineIsBlockedByACornerButNotByAHole) {
  for (const char side : {'#', ' '}) {
    const auto terrain = Draw({{'.', side}, ".."})->Terrain;
    // The diagonal passes the corner of cell 1,0. The result is the layer that blocks the line:
    // the wall for '#', and null for a hole, where FindLayer finds nothing either.
    EXPECT_EQ(terrain->ForEachMoveLinearTo2D(*terrain->GetVoxelLayer(0, 0, 0), *terrain->GetVoxelLayer(1, 1, 0), 1),
              terrain->FindLayer(1, 0, 0));
  }
}

TEST(VoxelTerrainTest, RandomPicksWalkDownFromTheirDraws) {
  const auto terrain = Draw({"..= ", ". . ", "... "})->Terrain;
  ScriptedRandom random{6, 5, 4, 1, 7, 1, 0, 0, 9, 9, 9, 9, 1, 1, 25, 50};
  EXPECT_EQ(terrain->GetRandomCell(random), terrain->GetVoxelCell(1, 0));
  EXPECT_EQ(terrain->GetRandomLayer(random), terrain->GetVoxelLayer(2, 0, 1));
  EXPECT_EQ(terrain->GetRandomLayer(random, -1, 1, 2), terrain->GetVoxelLayer(0, 2, 0));
  EXPECT_FALSE(terrain->GetRandomLayer(random, 0, 0, 0));
  EXPECT_FALSE(terrain->GetRandomLayerByPos(random, {0, 0, -5}, 2e9f));
  EXPECT_EQ(terrain->GetRandomLayerByPos(random, {2, 0, 4}, 2.9f), terrain->GetVoxelLayer(2, 0, 1));
  // The last two draws, 25 and 50, become 0.25 and 0.5 inside cell 2,0, and z is the floor of its
  // upper layer.
  EXPECT_EQ(terrain->GetUpwardRandomPos(*terrain->GetVoxelLayer(2, 0, 1), random), Vector3(2.25f, 0.5f, 4));
  EXPECT_TRUE(random.left.empty());

  ScriptedRandom twice{1, 2};
  EXPECT_FALSE(Draw({})->Terrain->GetRandomLayer(twice));
  // A terrain without layers still uses up two draws before it gives null.
  EXPECT_TRUE(twice.left.empty());
}

}  // namespace
}  // namespace QuarnCore::Voxel::Data
