#pragma once

#include <span>

#include "voxel/terrain/voxel_layer.h"

namespace QuarnCore::Voxel::Data {

class VoxelTerrain3D;

// One square of the ground with its layers, of which there is at least one. Searches give null for none.
class VoxelCell {
 public:
  const VoxelTerrain3D* Terrain = nullptr;
  int16_t X = 0;
  int16_t Y = 0;

  // Lowest first.
  std::span<const VoxelLayer> Layers() const { return {mLayers, static_cast<size_t>(count_)}; }
  int32_t LayerCount() const { return count_; }
  const VoxelLayer* GroundLayer() const { return mLayers; }
  const VoxelLayer* TopLayer() const { return mLayers + count_ - 1; }
  // The index must exist.
  const VoxelLayer* GetLayer(int32_t layer) const { return mLayers + layer; }
  const VoxelLayer* FindLayer(int32_t layer) const { return layer >= 0 && layer < count_ ? mLayers + layer : nullptr; }
  bool TryGetLayer(int32_t layer, const VoxelLayer*& node) const { return (node = FindLayer(layer)) != nullptr; }
  void ForEachLayers(FunctionRef<void(const VoxelLayer&)> action) const;
  Vector2 GetCenterPos() const;

  // The lowest layer whose span or free space holds the altitude.
  const VoxelLayer* GetLayerByAltitude(float z) const;
  // The lowest layer whose floor is within the step.
  const VoxelLayer* GetLayerByStep(float z, float step) const;
  // The highest layer that holds the position, or else the ground layer. A position below its floor is lifted onto it.
  const VoxelLayer* GetLayerByObject(Vector3& pos) const;
  // The layer with the nearest floor, the lower of two, if that is within the distance.
  const VoxelLayer* FindNearAltitude(float z, float distance) const;

  // The lowest layer that accepts a body, or a point: see VoxelLayer::TryTouchMoveTo.
  bool TryTouchMoveTo(Vector3& pos, float height, float step, const VoxelLayer*& layer) const;
  bool TryTouchMoveTo(Vector3& pos, float step, const VoxelLayer*& layer) const;

 private:
  friend class VoxelTerrain3D;

  int32_t count_ = 0;
  const VoxelLayer* mLayers = nullptr;
};

}  // namespace QuarnCore::Voxel::Data
