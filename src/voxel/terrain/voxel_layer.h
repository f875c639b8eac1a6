#pragma once

#include <array>
#include <cstdint>
#include <limits>

#include "core/function_ref.h"
#include "geometry/vectors/vector3.h"

namespace QuarnCore::Geometry {
struct BoundingBox;
}

namespace QuarnCore::Voxel::Data {

using Geometry::Vector2;
using Geometry::Vector3;

class VoxelCell;

struct CellOffset {
  int32_t X;
  int32_t Y;
};

// One floor of a cell: the top of a solid span, with the free space above it. It is passed by pointer, null for none,
// and lives as long as its terrain.
class VoxelLayer {
 public:
  // The order of every walk over neighbours, and of links in files.
  static constexpr std::array<CellOffset, 8> NEXT_INDEX_TABLE{
      {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}}};
  static constexpr std::array<CellOffset, 4> NEXT_CROSS_INDEX_TABLE{{{0, -1}, {-1, 0}, {1, 0}, {0, 1}}};

  const VoxelCell* OwnerCell = nullptr;
  float top = std::numeric_limits<float>::max();  // the ceiling: the bottom of the span above, if there is one
  float Upward = 0;                               // the floor
  float Downward = 0;                             // the bottom of the span
  uint32_t Color = 0;                             // ARGB
  int16_t Layer = 0;                              // its index in the cell, 0 for the lowest

  int32_t X() const { return x_; }
  int32_t Y() const { return y_; }
  float Top() const { return top; }
  float Height() const { return Upward - Downward; }
  bool IsPlane() const { return Upward == Downward; }
  const VoxelLayer* UpLayer() const;
  const VoxelLayer* DownLayer() const;
  // The centre of its cell, on the floor.
  Vector3 UpwardCenterPos() const;
  // The span alone, and with its free space.
  Geometry::BoundingBox GetBlockBoundingBox() const;
  Geometry::BoundingBox GetFullBoundingBox() const;

  // Whether a body of that height, or a point, fits in here when it may climb or duck by `step`. If so, and only then,
  // pos.Z is brought between floor and ceiling.
  bool TryTouchMoveTo(Vector3& pos, float height, float step) const;
  bool TryTouchMoveTo(Vector3& pos, float step) const;

  // ---- Links: the layer of each neighbour cell that one step reaches. They need not be mutual. ----

  // Both offsets are -1, 0 or 1.
  const VoxelLayer* GetNextNode(int32_t ox, int32_t oy) const;
  int32_t GetNextNodeCount() const;
  // In cells, along the axis on which it is larger.
  int32_t GetMaxDistance(const VoxelLayer& next) const;
  // Whether there is a link into the cell of `next`, to whichever of its layers.
  bool ContainsNextNode(const VoxelLayer& next) const;
  void ForEachNextNodes(FunctionRef<void(const VoxelLayer&)> action) const;
  void ForEachNextCrossNodes(FunctionRef<void(const VoxelLayer&)> action) const;
  // The neighbour cells that are there, linked or not.
  void ForEachNearCell(FunctionRef<void(int32_t ox, int32_t oy, const VoxelCell&)> action) const;

  // For tools, before the terrain is shared: both directions of a link at once. See VoxelTerrain3D::Edit.
  bool TestLinkNextNode(const VoxelLayer& next) const;
  bool TryLinkNextNode(VoxelLayer& next);
  bool TestUnlinkNextNode(const VoxelLayer& next) const;
  bool TryUnlinkNextNode(VoxelLayer& next);

 private:
  friend class VoxelTerrain3D;

  int16_t& Link(int32_t ox, int32_t oy) { return mNextMoveableI[ox + 1][oy + 1]; }
  int16_t Link(int32_t ox, int32_t oy) const { return mNextMoveableI[ox + 1][oy + 1]; }
  int16_t& LinkToward(const VoxelLayer& next) { return Link(next.x_ - x_, next.y_ - y_); }
  bool IsNeighbour(const VoxelLayer& next) const { return &next != this && GetMaxDistance(next) <= 1; }
  bool LinksTo(const VoxelLayer& next) const { return GetNextNode(next.x_ - x_, next.y_ - y_) == &next; }

  int16_t x_ = 0;
  int16_t y_ = 0;
  int16_t mNextMoveableI[3][3] = {{-1, -1, -1}, {-1, -1, -1}, {-1, -1, -1}};  // layer indices, negative for none
};

}  // namespace QuarnCore::Voxel::Data
