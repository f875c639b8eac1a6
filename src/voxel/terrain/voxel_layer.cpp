/*
 * Decides whether a body fits on a layer and keeps the links by which a layer reaches its
 * neighbours. A link is a layer index in a 3 x 3 table addressed by cell offset, and GetNextNode
 * resolves it through the owner cell's terrain, so following links needs finished cells. Linking
 * and unlinking run their test first and then write the tables of both layers.
 */
#include "voxel/terrain/voxel_layer.h"

#include <algorithm>
#include <cstdlib>

#include "geometry/cmath.h"
#include "geometry/shapes/bounding_box.h"
#include "voxel/terrain/voxel_terrain.h"

namespace QuarnCore::Voxel::Data {
namespace {

Geometry::BoundingBox BoxUpTo(const VoxelLayer& layer, float altitude) {
  const float size = layer.OwnerCell->Terrain->GridCellSize;
  const Vector2 corner(static_cast<float>(layer.X()) * size, static_cast<float>(layer.Y()) * size);
  return {{corner, layer.Downward}, {corner + Vector2(size), altitude}};
}

// Climbing by exactly the step is accepted, ducking by exactly the step is not. With floor 2,
// ceiling 5 and step 1, z = 1 becomes 2, 5.5 becomes 5, and 6 fails. The negated comparisons also
// turn away a NaN.
bool TryFitBetween(float& z, float floor, float ceiling, float step) {
  if (z < floor) {
    if (!(floor <= z + step)) return false;
    z = floor;
  } else {
    if (!(ceiling > z - step)) return false;
    z = CMath::Min(z, ceiling);
  }
  return true;
}

void VisitLinked(const VoxelLayer& layer, std::span<const CellOffset> offsets,
                 FunctionRef<void(const VoxelLayer&)> action) {
  for (const auto [ox, oy] : offsets) {
    if (const VoxelLayer* next = layer.GetNextNode(ox, oy)) action(*next);
  }
}

}  // namespace

const VoxelLayer* VoxelLayer::UpLayer() const {
  return OwnerCell->FindLayer(Layer + 1);
}

const VoxelLayer* VoxelLayer::DownLayer() const {
  return OwnerCell->FindLayer(Layer - 1);
}

Vector3 VoxelLayer::UpwardCenterPos() const {
  return {OwnerCell->GetCenterPos(), Upward};
}

Geometry::BoundingBox VoxelLayer::GetBlockBoundingBox() const {
  return BoxUpTo(*this, Upward);
}

Geometry::BoundingBox VoxelLayer::GetFullBoundingBox() const {
  return BoxUpTo(*this, top);
}

bool VoxelLayer::TryTouchMoveTo(Vector3& pos, float height, float step) const {
  // The feet must stay a body's height below the top: with floor 2, top 5 and height 2 they end up
  // between 2 and 3. A body exactly as high as the gap is refused.
  return height < top - Upward && TryFitBetween(pos.Z, Upward, top - height, step);
}

bool VoxelLayer::TryTouchMoveTo(Vector3& pos, float step) const {
  return TryFitBetween(pos.Z, Upward, top, step);
}

const VoxelLayer* VoxelLayer::GetNextNode(int32_t ox, int32_t oy) const {
  const int32_t link = Link(ox, oy);
  // Bounds are not checked here, so a link that is not negative must name an existing cell and
  // layer.
  return link < 0 ? nullptr : OwnerCell->Terrain->GetVoxelLayer(x_ + ox, y_ + oy, link);
}

int32_t VoxelLayer::GetNextNodeCount() const {
  int32_t count = 0;
  for (const auto& column : mNextMoveableI) {
    for (const int16_t link : column) count += link >= 0;
  }
  return count;
}

int32_t VoxelLayer::GetMaxDistance(const VoxelLayer& next) const {
  return std::max(std::abs(next.x_ - x_), std::abs(next.y_ - y_));
}

bool VoxelLayer::ContainsNextNode(const VoxelLayer& next) const {
  // The distance is tested first because Link indexes the table without a check.
  return GetMaxDistance(next) <= 1 && Link(next.x_ - x_, next.y_ - y_) >= 0;
}

void VoxelLayer::ForEachNextNodes(FunctionRef<void(const VoxelLayer&)> action) const {
  VisitLinked(*this, NEXT_INDEX_TABLE, action);
}

void VoxelLayer::ForEachNextCrossNodes(FunctionRef<void(const VoxelLayer&)> action) const {
  VisitLinked(*this, NEXT_CROSS_INDEX_TABLE, action);
}

void VoxelLayer::ForEachNearCell(FunctionRef<void(int32_t, int32_t, const VoxelCell&)> action) const {
  for (const auto [ox, oy] : NEXT_INDEX_TABLE) {
    if (const VoxelCell* cell = OwnerCell->Terrain->FindCell(x_ + ox, y_ + oy)) action(ox, oy, *cell);
  }
}

bool VoxelLayer::TestLinkNextNode(const VoxelLayer& next) const {
  // A link to another layer of the same cell also blocks this, since the table has one entry for
  // each offset.
  return IsNeighbour(next) && !ContainsNextNode(next) && !next.ContainsNextNode(*this);
}

bool VoxelLayer::TryLinkNextNode(VoxelLayer& next) {
  if (!TestLinkNextNode(next)) return false;
  LinkToward(next) = next.Layer;
  next.LinkToward(*this) = Layer;
  return true;
}

bool VoxelLayer::TestUnlinkNextNode(const VoxelLayer& next) const {
  // One direction is enough, but it must lead to this very layer and not just into its cell.
  return IsNeighbour(next) && (LinksTo(next) || next.LinksTo(*this));
}

bool VoxelLayer::TryUnlinkNextNode(VoxelLayer& next) {
  if (!TestUnlinkNextNode(next)) return false;
  LinkToward(next) = -1;
  next.LinkToward(*this) = -1;
  return true;
}

}  // namespace QuarnCore::Voxel::Data
