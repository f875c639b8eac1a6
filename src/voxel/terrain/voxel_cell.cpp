/*
 * Searches the stacked layers of one grid cell by altitude. Searches for the lowest match share
 * LowestLayer, which scans upward and returns at the first hit, while GetLayerByObject scans down
 * from the top. Results point into the terrain's own layer array, so the terrain must have
 * finished its cells first.
 */
#include "voxel/terrain/voxel_cell.h"

#include <cmath>

#include "voxel/terrain/voxel_terrain.h"

namespace QuarnCore::Voxel::Data {
namespace {

template <class Test>
const VoxelLayer* LowestLayer(const VoxelCell& cell, Test test) {
  for (const VoxelLayer& layer : cell.Layers()) {
    if (test(layer)) return &layer;
  }
  return nullptr;
}

bool HoldsAltitude(const VoxelLayer& layer, float z) {
  return layer.Downward <= z && z <= layer.top;
}

}  // namespace

void VoxelCell::ForEachLayers(FunctionRef<void(const VoxelLayer&)> action) const {
  for (const VoxelLayer& layer : Layers()) action(layer);
}

Vector2 VoxelCell::GetCenterPos() const {
  return Vector2(X, Y) * Terrain->GridCellSize + Vector2(Terrain->GridCellRadius);
}

const VoxelLayer* VoxelCell::GetLayerByAltitude(float z) const {
  return LowestLayer(*this, [z](const VoxelLayer& layer) { return HoldsAltitude(layer, z); });
}

const VoxelLayer* VoxelCell::GetLayerByStep(float z, float step) const {
  return LowestLayer(*this,
                     [=](const VoxelLayer& layer) { return layer.Upward - step <= z && z <= layer.Upward + step; });
}

const VoxelLayer* VoxelCell::GetLayerByObject(Vector3& pos) const {
  // Starting at the top lets the upper layer win on a shared boundary. With spans 0 to 2 and 5 to
  // 6, z = 5 gives the upper layer and is lifted to 6, while GetLayerByAltitude gives the lower
  // one.
  const VoxelLayer* layer = TopLayer();
  while (layer != GroundLayer() && !HoldsAltitude(*layer, pos.Z)) --layer;
  if (pos.Z < layer->Upward) pos.Z = layer->Upward;
  return layer;
}

const VoxelLayer* VoxelCell::FindNearAltitude(float z, float distance) const {
  const VoxelLayer* nearest = GroundLayer();
  for (const VoxelLayer& layer : Layers()) {
    // The strict comparison keeps the lower of two equally near floors: with floors 2 and 6, z = 4
    // picks 2.
    if (std::fabs(layer.Upward - z) < std::fabs(nearest->Upward - z)) nearest = &layer;
  }
  return std::fabs(nearest->Upward - z) <= distance ? nearest : nullptr;
}

bool VoxelCell::TryTouchMoveTo(Vector3& pos, float height, float step, const VoxelLayer*& layer) const {
  // Only an accepting layer changes pos, and the scan ends there, so no layer tests an altered
  // position.
  layer = LowestLayer(*this, [&](const VoxelLayer& each) { return each.TryTouchMoveTo(pos, height, step); });
  return layer != nullptr;
}

bool VoxelCell::TryTouchMoveTo(Vector3& pos, float step, const VoxelLayer*& layer) const {
  layer = LowestLayer(*this, [&](const VoxelLayer& each) { return each.TryTouchMoveTo(pos, step); });
  return layer != nullptr;
}

}  // namespace QuarnCore::Voxel::Data
