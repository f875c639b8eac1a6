/*
 * Saves the region graph of a finder and restores it over the same terrain. After the head comes
 * one block with the region records, a table that tells for each layer which region it belongs to,
 * and the links of each region. The order matters: links name a region by its root layer, which
 * can be resolved only once the table is read. Reading and writing must stay in step field by
 * field.
 */
#include "core/collections/hash_map.h"
#include "io/input_stream.h"
#include "voxel/finders/space_astar.h"
#include "voxel/terrain/voxel_io.h"

namespace QuarnCore::Voxel::Data::PathFinder {
namespace {

// A lower bound to check a count against before memory is reserved for it, not the exact size of a
// record.
constexpr int64_t kLeastRegionBytes = 20;
// Three layer places of three 16-bit numbers each: 3 * 6 = 18.
constexpr int64_t kRegionLinkBytes = 18;

void PutLayerPlace(IO::IOutputStream& output, const VoxelLayer& layer) {
  output.PutS16(layer.OwnerCell->X);
  output.PutS16(layer.OwnerCell->Y);
  output.PutS16(layer.Layer);
}

const VoxelLayer& GetLayerPlace(IO::IInputStream& input, const VoxelTerrain3D& terrain) {
  // Read into variables first, because the order in which call arguments are evaluated is not
  // fixed.
  const int32_t x = input.GetS16();
  const int32_t y = input.GetS16();
  const VoxelLayer* layer = terrain.FindLayer(x, y, input.GetS16());
  VoxelIO::Require(layer != nullptr, "a region names a missing layer");
  return *layer;
}

}  // namespace

SpaceAstar::SpaceAstar(Ref<VoxelTerrain3D> ground, IO::IInputStream& inputP) : TerrainAstar(std::move(ground)) {
  VoxelIO::GetFileHead(inputP, FILE_HEAD);
  auto block = VoxelIO::BeginGetHeadLength(inputP);
  const int32_t count = inputP.GetS32();
  block.RequireRoom(count, kLeastRegionBytes, "region count");
  std::vector<SpaceMapNode*> records(count);
  // The graph keeps its nodes in a deque, so these pointers stay valid while further regions are
  // added.
  for (SpaceMapNode*& region : records) region = &ReadRegion(inputP);
  ReadCellTable(inputP, records);
  for (SpaceMapNode* region : records) ReadLinks(inputP, block, *region);
  block.Dispose();
  // The close areas are not computed again, since their indices came with the records.
  InitGraph(graph);
}

SpaceMapNode& SpaceAstar::ReadRegion(IO::IInputStream& input) {
  const VoxelTerrain3D& ground = Terrain3D();
  const VoxelLayer& root = GetLayerPlace(input, ground);
  const int16_t width = input.GetS16();
  const int16_t height = input.GetS16();
  // The rectangle must lie inside the terrain: with 100 columns and a root at 98, width 2 passes
  // and 3 does not.
  VoxelIO::Require(width >= 1 && height >= 1 && root.X() + width <= ground.XCount && root.Y() + height <= ground.YCount,
                   "region size");
  SpaceMapNode& region = graph.MakeNode(root, width, height, input.GetStruct<Vector3>());
  region.areaLinkValue = input.GetS32();
  region.weight = input.GetF32();
  return region;
}

void SpaceAstar::ReadCellTable(IO::IInputStream& input, const std::vector<SpaceMapNode*>& records) {
  std::vector<bool> met(records.size());
  for (const VoxelLayer& layer : Terrain3D().Layers()) {
    if (!input.GetBool()) continue;
    // Read as unsigned, so a negative number becomes a huge one and fails the range check.
    const uint32_t number = input.GetU32();
    VoxelIO::Require(number < records.size(), "region number");
    graph.Assign(layer, *records[number], !met[number]);
    met[number] = true;
  }
  // Links name a region by its root.
  for (const SpaceMapNode* region : records) VoxelIO::Require(GetMapNode(&region->Root()) == region, "region root");
}

void SpaceAstar::ReadLinks(IO::IInputStream& input, const VoxelIO::GetHeadAction& block, SpaceMapNode& region) {
  const int32_t count = input.GetS32();
  block.RequireRoom(count, kRegionLinkBytes, "link count");
  for (int32_t i = 0; i < count; ++i) {
    SpaceMapNode* next = GetMapNode(&GetLayerPlace(input, Terrain3D()));
    VoxelIO::Require(next && next != &region, "link to a missing region");
    // `nexts` and `nextLinks` run in parallel: the same index must mean the same link in both.
    region.nexts.push_back(next);
    // Braces evaluate from left to right, so this side of the link is read before the far side, as
    // Save wrote them.
    region.nextLinks.push_back({&GetLayerPlace(input, Terrain3D()), &GetLayerPlace(input, Terrain3D())});
  }
}

void SpaceAstar::Save(IO::IOutputStream& outputP) const {
  // Keeps CombineMesh from changing weights while they are written.
  const std::lock_guard lock(search_lock);
  VoxelIO::PutFileHead(outputP, FILE_HEAD);
  auto block = VoxelIO::BeginPutHeadLength(outputP);
  HashMap<const SpaceMapNode*, int32_t> numbers;
  outputP.PutS32(graph.TotalNodeCount());
  for (const SpaceMapNode* region : graph.GetMapNodes()) {
    // The count is taken before the insertion, so numbers start at 0 and match the order of the
    // records.
    numbers.Add(region, numbers.Count());
    PutLayerPlace(outputP, region->Root());
    outputP.PutS16(region->sw);
    outputP.PutS16(region->sh);
    outputP.PutStruct(region->Position());
    outputP.PutS32(region->CloseAreaIndex());
    outputP.PutF32(region->Weight());
  }
  for (const VoxelLayer& layer : Terrain3D().Layers()) {
    const SpaceMapNode* region = GetMapNode(&layer);
    outputP.PutBool(region != nullptr);
    if (region) outputP.PutS32(numbers.At(region));
  }
  for (const SpaceMapNode* region : graph.GetMapNodes()) {
    // The reader takes exactly this many links, so it must equal the number visited below.
    outputP.PutS32(static_cast<int32_t>(region->nexts.size()));
    region->ForEachNextLinks([&](IVoxelMapNode& next, const VoxelLayer& thisLink, const VoxelLayer& nextLink) {
      PutLayerPlace(outputP, static_cast<SpaceMapNode&>(next).Root());
      PutLayerPlace(outputP, thisLink);
      PutLayerPlace(outputP, nextLink);
    });
  }
  block.Dispose();
}

}  // namespace QuarnCore::Voxel::Data::PathFinder
