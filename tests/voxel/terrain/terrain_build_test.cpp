/*
 * Builds terrains from hand-written columns, height maps and an exported XML grid, and checks the
 * layers that come out. BuiltColumn turns spans into a one-cell terrain and prints its layers as
 * text, so a table can compare whole columns. The other tests look at the links between
 * neighbouring cells and at how a clipped grid is turned over.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <pugixml.hpp>

#include "core/text/text_arg.h"
#include "core/threading/atomic_range_value.h"
#include "data/xml/xml_util.h"
#include "support/voxel/test_worlds.h"
#include "voxel/terrain/voxel_terrain.h"
#include "voxel/terrain/voxel_terrain_data.h"

namespace QuarnCore::Voxel::Data {
namespace {

using TestWorlds::Span;

// "bottom-floor:colour" for each layer that one column gives.
std::string BuiltColumn(const std::vector<Span>& spans, const Ref<VoxelBuildConfig>& config) {
  std::vector<Ref<VoxelNodeData>> column;
  for (const Span& span : spans) column.push_back(New<VoxelNodeData>(span.color, span.floor, span.bottom));
  VoxelTerrainData data;
  data.GridSize = 1;
  data.Grids = New<VoxelTerrainData::Columns>(1, 1);
  (*data.Grids)(0, 0) = New<VoxelTerrainData::Column>(column);
  const VoxelTerrain3D terrain(data, config);
  std::string text;
  for (const VoxelLayer& layer : terrain.Layers()) {
    text += FormatText("{0}-{1}:{2} ", layer.Downward, layer.Upward, layer.Color & 0xFF);
  }
  return text;
}

TEST(TerrainBuildTest, CleansColumns) {
  using enum VoxelCombineDirection;
  // The fields of a span are bottom, floor and colour. Layers 0-1 and 1.5-3 merge across their gap
  // of 0.5 and take the colour of the upper one with Up or of the lower one with Down, while 0-1
  // and 5-6 stay apart. A thin span is thickened downwards to 1: 2-2.25 becomes 1.25-2.25.
  const struct {
    std::vector<Span> spans;
    VoxelCombineDirection direction;
    const char* layers;
  } cases[] = {
      {{{0, 1}}, Up, ""},
      {{{0, 1}, {5, 6}}, Up, "0-1:0 5-6:0 "},
      {{{2, 2.25f, 1}}, Up, "1.25-2.25:1 "},
      {{{1.5f, 3, 2}, {0, 1, 1}}, Up, "0-3:2 "},
      {{{1.5f, 3, 2}, {0, 1, 1}}, Down, "0-3:1 "},
      {{{1.5f, 3, 2}, {0, 1, 1}, {4, 5, 2}}, UpSameColor, "0-1:1 1.5-5:2 "},
      {{{1.5f, 3, 1}, {0, 1, 1}}, NA, "0-1:1 1.5-3:1 "},
      {{{0, 1, 1}, {1.5f, 2, 2}, {2.5f, 4, 3}}, Up, "0-4:3 "},
  };
  const auto config = New<VoxelBuildConfig>();
  for (const auto& each : cases) {
    config->CombineDir = each.direction;
    EXPECT_EQ(BuiltColumn(each.spans, config), each.layers);
  }
  EXPECT_THROW(BuiltColumn({{0, 1}, {NAN, NAN}}, config), Exception);
  // A floor below the horizon is raised to it: 0-2 becomes a layer of thickness 1 that ends at 5.
  config->ClipHorizon = true;
  config->ClipHorizonAltitude = 5;
  EXPECT_EQ(BuiltColumn({{0, 2, 1}}, config), "4-5:1 ");
}

TEST(TerrainBuildTest, LinksFloorsWithinTheStep) {
  const auto links = [](float rise, float step) {
    const auto world = TestWorlds::FromHeights(2, 1, [=](int x, int) { return x ? rise : 0; }, {.step = step});
    return world->Terrain->GetVoxelLayer(0, 0, 0)->GetNextNodeCount();
  };
  EXPECT_EQ(links(1, 1), 1);
  EXPECT_EQ(links(1.01f, 1), 0);
  // With a step of zero even equal heights stay unlinked.
  EXPECT_EQ(links(0, 0), 0);
}

TEST(TerrainBuildTest, BuildsAnExportedGridFlipped) {
  const auto data = VoxelTerrainData::LoadFromXML(*Xml::XmlUtil::FromString(R"(<root><size>2</size>
    <voxels rank="2" ranges="1,3">
      <element rank="1" ranges="1"><element><color>7</color><upward>3</upward><Downward>1</Downward></element></element>
      <element rank="1" ranges="0"/>
      <element rank="1" ranges="0"/>
    </voxels></root>)"));
  Concurrent::AtomicRangeValue progress(1, 1, 1);
  const VoxelTerrain3D terrain(*data->Clip(0, 0, 1, 2), New<VoxelBuildConfig>(), &progress);
  EXPECT_EQ(progress.ToString(), "4/4");
  ASSERT_EQ(terrain.TotalLayerCount, 1);
  // The clip keeps two of the three rows, and flipping turns row 0 into row 1, so y is 1.5 * 2 =
  // 3. Flipped among all three rows it would be 5.
  EXPECT_EQ(terrain.Layers()[0].UpwardCenterPos(), Vector3(1, 3, 3));
  EXPECT_EQ(terrain.Layers()[0].Height(), 2);
  EXPECT_EQ(terrain.Layers()[0].Color, 7u);
}

}  // namespace
}  // namespace QuarnCore::Voxel::Data
