/*
 * Builds the grid that owns the cells and layers, and looks them up by indices or by world
 * position. Construction runs InitGrid, then AddCell and AddLayer for one cell after another, then
 * FinishCells, which sets the pointers that the lookups follow. Position lookups turn coordinates
 * into indices, go through FindCell, which gives null outside the grid and over holes, and leave
 * the choice of layer to the cell.
 */
#include "voxel/terrain/voxel_terrain.h"

#include <algorithm>
#include <cmath>

#include "core/text/text_arg.h"
#include "geometry/shapes/bounding_box.h"

namespace QuarnCore::Voxel::Data {
namespace {

const VoxelLayer* LayerAtAltitude(const VoxelCell* cell, float z, bool ground) {
  if (!cell) return nullptr;
  const VoxelLayer* layer = cell->GetLayerByAltitude(z);
  return !layer && ground ? cell->GroundLayer() : layer;
}

}  // namespace

// ---- Assembly ----

void VoxelTerrain3D::InitGrid(float cellSize, int32_t xCount, int32_t yCount) {
  const bool fits = xCount >= 0 && yCount >= 0 && xCount <= kMostIndices && yCount <= kMostIndices;
  // The negated test makes a NaN cell size fail too. A grid without cells takes any cell size.
  if (!fits || (xCount > 0 && yCount > 0 && !(cellSize > 0 && std::isfinite(cellSize)))) {
    throw IOError(FormatText("Bad voxel grid : Size={0},{1} : CellSize={2}", xCount, yCount, cellSize));
  }
  GridCellSize = cellSize;
  GridCellRadius = cellSize / 2;
  XCount = xCount;
  YCount = yCount;
  TotalSizeX = cellSize * static_cast<float>(xCount);
  TotalSizeY = cellSize * static_cast<float>(yCount);
  mCellGrid = Array2D<const VoxelCell*>(xCount, yCount);
}

void VoxelTerrain3D::AddCell(int32_t x, int32_t y) {
  VoxelCell& cell = cells_.emplace_back();
  cell.Terrain = this;
  cell.X = static_cast<int16_t>(x);
  cell.Y = static_cast<int16_t>(y);
}

// Adds to the cell that was added last, so AddCell comes first. The reference holds only until the
// next call, which may move the array.
VoxelLayer& VoxelTerrain3D::AddLayer(float upward, float downward, uint32_t color) {
  VoxelCell& cell = cells_.back();
  // Checked before anything is added. The highest index given out is 32766, which fits in 16 bits.
  if (cell.count_ == kMostIndices) throw IOError(FormatText("Too many voxel layers at {0},{1}", cell.X, cell.Y));
  VoxelLayer& layer = layers_.emplace_back();
  layer.Upward = upward;
  layer.Downward = downward;
  layer.Color = color;
  layer.Layer = static_cast<int16_t>(cell.count_++);
  layer.x_ = cell.X;
  layer.y_ = cell.Y;
  return layer;
}

// Only now do the arrays stay in their place, so that grid, cells and layers can point at one another.
void VoxelTerrain3D::FinishCells() {
  cells_.shrink_to_fit();
  layers_.shrink_to_fit();
  TotalCellCount = static_cast<int32_t>(cells_.size());
  TotalLayerCount = static_cast<int32_t>(layers_.size());
  VoxelLayer* layer = layers_.data();
  // Layers are handed out in the order in which they were added: cells with 2 and 3 layers take
  // indices 0 to 1 and 2 to 4. Each cell needs at least one layer, lowest first, because its first
  // and last are read for the bounds.
  for (VoxelCell& cell : cells_) {
    mCellGrid(cell.X, cell.Y) = &cell;
    cell.mLayers = layer;
    for (int32_t i = 0; i < cell.count_; ++i) (layer++)->OwnerCell = &cell;
    lowest_ = std::min(lowest_, cell.GroundLayer()->Downward);
    highest_ = std::max(highest_, cell.TopLayer()->Upward);
  }
}

Geometry::BoundingBox VoxelTerrain3D::AABB() const {
  return {{0, 0, lowest_}, {TotalSizeX, TotalSizeY, highest_}};
}

std::string VoxelTerrain3D::ToString() const {
  return FormatText("Size={0},{1} : CellSize={2} : TotalCell={3} : TotalLayer={4} : {5}", XCount, YCount, GridCellSize,
                    TotalCellCount, TotalLayerCount, *mCFG);
}

// ---- By cell indices ----

const VoxelLayer* VoxelTerrain3D::FindLayer(int32_t x, int32_t y, int32_t layer) const {
  const VoxelCell* cell = FindCell(x, y);
  return cell ? cell->FindLayer(layer) : nullptr;
}

bool VoxelTerrain3D::TryGetVoxelLayer(int32_t x, int32_t y, int32_t layerIndex, const VoxelCell*& cell,
                                      const VoxelLayer*& layer) const {
  layer = FindLayer(x, y, layerIndex);
  cell = layer ? layer->OwnerCell : nullptr;
  return layer != nullptr;
}

bool VoxelTerrain3D::TryGetVoxelLayerByAltitude(int32_t x, int32_t y, float z, const VoxelCell*& cell,
                                                const VoxelLayer*& layer) const {
  cell = FindCell(x, y);
  layer = LayerAtAltitude(cell, z, true);
  return layer != nullptr;
}

bool VoxelTerrain3D::TryClampVoxelPos(int32_t& x, int32_t& y) const {
  const CellOffset before{x, y};
  // With 10 columns, -3 becomes 0 and 12 becomes 9. With no columns the result is -1, for which
  // FindCell gives null.
  x = std::min(std::max(x, 0), XCount - 1);
  y = std::min(std::max(y, 0), YCount - 1);
  return x != before.X || y != before.Y;
}

Ref<Array2D<const VoxelLayer*>> VoxelTerrain3D::GetVoxelLayersPlane(const VoxelLayer& start, int32_t w,
                                                                    int32_t h) const {
  auto result = New<Array2D<const VoxelLayer*>>(w, h);
  auto& plane = *result;
  for (int32_t j = 0; j < h; ++j) {
    for (int32_t i = 0; i < w; ++i) {
      // Column 0 follows +y links from the row before and the other columns follow +x links from
      // their left, so +y links elsewhere are not tested. The null check below keeps the next step
      // from starting at a missing layer.
      plane(i, j) = i > 0 ? plane(i - 1, j)->GetNextNode(1, 0) : j > 0 ? plane(0, j - 1)->GetNextNode(0, 1) : &start;
      if (!plane(i, j)) return nullptr;
    }
  }
  return result;
}

bool VoxelTerrain3D::IsWalkable(const VoxelLayer& layer) const {
  return layer.GetNextNodeCount() >= 1 && mCFG->IsWalkableColor(layer.Color);
}

// ---- By position ----

void VoxelTerrain3D::WorldSizeToVoxel(float radius, int32_t& size) const {
  size = TruncateToInt(std::ceil(radius / GridCellSize));
}

const VoxelCell* VoxelTerrain3D::FindCellByPos(Vector2 pos) const {
  int32_t x, y;
  WorldPosToVoxel(pos.X, pos.Y, x, y);
  return FindCell(x, y);
}

const VoxelLayer* VoxelTerrain3D::GetVoxelLayerByPos(const Vector3& pos, bool ground) const {
  return LayerAtAltitude(FindCellByPos(pos), pos.Z, ground);
}

bool VoxelTerrain3D::TryGetVoxelLayerByPos(const Vector3& pos, const VoxelCell*& cell, const VoxelLayer*& layer,
                                           bool ground) const {
  cell = FindCellByPos(pos);
  layer = LayerAtAltitude(cell, pos.Z, ground);
  return layer != nullptr;
}

const VoxelLayer* VoxelTerrain3D::GetVoxelLayerByObject(Vector3& pos) const {
  int32_t x, y;
  WorldPosToVoxel(pos.X, pos.Y, x, y);
  const bool clamped = TryClampVoxelPos(x, y);
  const VoxelCell* cell = FindCell(x, y);
  if (!cell) return nullptr;
  // Both axes move to the centre even if only one was outside: in a grid of 10 x 10 cells of size
  // 1, (12.3, 4.2) becomes (9.5, 4.5). This follows the null check so that a hole leaves the
  // position alone.
  if (clamped) pos = {cell->GetCenterPos(), pos.Z};
  return cell->GetLayerByObject(pos);
}

bool VoxelTerrain3D::TryGetVoxelLayerByObject(Vector3& pos, const VoxelCell*& cell, const VoxelLayer*& layer) const {
  layer = GetVoxelLayerByObject(pos);
  cell = layer ? layer->OwnerCell : nullptr;
  return layer != nullptr;
}

bool VoxelTerrain3D::TryUpdatePos(Vector3& pos, const VoxelLayer*& layer) const {
  // There is no ground fallback here, so a position below all layers fails whatever the step.
  layer = GetVoxelLayerByPos(pos);
  if (!layer) return false;
  if (pos.Z >= layer->Upward) return true;
  if (!(layer->Upward - pos.Z <= StepIntercept())) return false;
  pos.Z = layer->Upward;
  return true;
}

bool VoxelTerrain3D::TryIntersectMapByPos(const Vector3& pos, const VoxelLayer*& layer) const {
  layer = GetVoxelLayerByPos(pos);
  // The layer found reaches down to the bottom of its span, so a position under its floor is
  // within the span. One exactly on the floor is not.
  return layer && pos.Z < layer->Upward;
}

bool VoxelTerrain3D::TryTestInAirByPos(const Vector3& pos, const VoxelLayer*& layer) const {
  const VoxelCell* cell;
  // The cell is set even when this fails, which tells a position that no layer holds from one over
  // a hole or off the grid, where `layer` stays null.
  if (TryGetVoxelLayerByPos(pos, cell, layer)) return pos.Z > layer->Upward;
  if (cell) layer = cell->GroundLayer();
  return false;
}

}  // namespace QuarnCore::Voxel::Data
