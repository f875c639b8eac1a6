/*
 * Loads and saves a terrain: a head, then a block with settings, counts, cells and the links of
 * the layers. Cells run from the highest x and y downward, with a flag for every grid position.
 * Links come last because one can only be checked once the neighbour's layers exist. Reader and
 * writer must match value by value.
 */
#include "io/input_stream.h"
#include "reflection/access/reflection_util.h"
#include "voxel/terrain/voxel_io.h"
#include "voxel/terrain/voxel_terrain.h"
#include "voxel/voxel_types.h"

namespace QuarnCore::Voxel::Data {
namespace {

constexpr int64_t kStoredCellBytes = 5;    // its flag and its count of layers
// Sixteen bytes for two heights, a colour and `top`, and sixteen for eight links of 2 bytes.
constexpr int64_t kStoredLayerBytes = 32;  // with its links

}  // namespace

VoxelTerrain3D::VoxelTerrain3D(IO::IInputStream& inputT) {
  Reflection::ReflectionUtil::RegistAssembly(VoxelTypes());
  VoxelIO::GetFileHead(inputT, FILE_HEAD);
  auto block = VoxelIO::BeginGetHeadLength(inputT);
  mCFG = inputT.GetXmlObject<VoxelBuildConfig>();
  if (!mCFG) mCFG = New<VoxelBuildConfig>();

  const float cellSize = inputT.GetF32();
  const int32_t xCount = inputT.GetS32();
  const int32_t yCount = inputT.GetS32();
  const int32_t cellCount = inputT.GetS32();
  const int32_t layerCount = inputT.GetS32();
  // The counts are checked before the grid is made or room is reserved. Each grid position takes
  // at least its flag byte, and the product is made in 64 bits because two large counts would
  // overflow 32.
  block.RequireRoom(int64_t{xCount} * yCount, 1, "grid size");
  block.RequireRoom(cellCount, kStoredCellBytes, "cell count");
  block.RequireRoom(layerCount, kStoredLayerBytes, "layer count");
  InitGrid(cellSize, xCount, yCount);
  cells_.reserve(cellCount);
  layers_.reserve(layerCount);

  ReadCells(inputT);
  VoxelIO::Require(TotalCellCount == cellCount, "cell count");
  VoxelIO::Require(TotalLayerCount == layerCount, "layer count");
  ReadLinks(inputT);
  block.Dispose();
}

void VoxelTerrain3D::ReadCells(IO::IInputStream& input) {
  for (int32_t x = XCount - 1; x >= 0; --x) {
    for (int32_t y = YCount - 1; y >= 0; --y) {
      if (!input.GetBool()) continue;
      const int32_t count = input.GetS32();
      // A cell without layers is not valid: random picks take a remainder by this count.
      VoxelIO::Require(count >= 1 && count <= kMostIndices, "layer count of a cell");
      AddCell(x, y);
      for (int32_t i = 0; i < count; ++i) {
        // Read into variables one by one, since C++ leaves the order in which arguments are
        // evaluated open.
        const float upward = input.GetF32();
        const float downward = input.GetF32();
        VoxelLayer& layer = AddLayer(upward, downward, input.GetU32());
        layer.top = input.GetF32();
      }
    }
  }
  FinishCells();
}

void VoxelTerrain3D::ReadLinks(IO::IInputStream& input) {
  for (VoxelLayer& layer : layers_) {
    for (const auto [ox, oy] : VoxelLayer::NEXT_INDEX_TABLE) {
      const int16_t link = input.GetS16();
      // Any negative number stands for no link.
      VoxelIO::Require(link < 0 || FindLayer(layer.X() + ox, layer.Y() + oy, link), "link to a missing layer");
      layer.Link(ox, oy) = link;
    }
  }
}

void VoxelTerrain3D::Save(IO::IOutputStream& outputT) const {
  Reflection::ReflectionUtil::RegistAssembly(VoxelTypes());
  VoxelIO::PutFileHead(outputT, FILE_HEAD);
  auto block = VoxelIO::BeginPutHeadLength(outputT);
  outputT.PutXmlObject(mCFG);
  outputT.PutF32(GridCellSize);
  for (const int32_t count : {XCount, YCount, TotalCellCount, TotalLayerCount}) outputT.PutS32(count);
  for (int32_t x = XCount - 1; x >= 0; --x) {
    for (int32_t y = YCount - 1; y >= 0; --y) {
      const VoxelCell* cell = GetVoxelCell(x, y);
      outputT.PutBool(cell != nullptr);
      if (!cell) continue;
      outputT.PutS32(cell->LayerCount());
      for (const VoxelLayer& layer : cell->Layers()) {
        outputT.PutF32(layer.Upward);
        outputT.PutF32(layer.Downward);
        outputT.PutU32(layer.Color);
        outputT.PutF32(layer.top);
      }
    }
  }
  // In the order of `layers_`, which the walk over the cells above has to match, as the reader
  // refills it from that walk.
  for (const VoxelLayer& layer : layers_) {
    for (const auto [ox, oy] : VoxelLayer::NEXT_INDEX_TABLE) outputT.PutS16(layer.Link(ox, oy));
  }
  block.Dispose();
}

}  // namespace QuarnCore::Voxel::Data
