/*
 * Searches a built terrain by plain walks, along lines and at random. In the plain walks a
 * predicate that returns true ends the search, and the element it accepted is the result, or null
 * if there was none. Lines use the ray stepping of the grid, with callbacks that keep a position
 * or a floor between cells. Random picks draw a start within a block of cells and search on from
 * there, so an empty cell does not make them fail.
 */
#include <algorithm>

#include "core/numbers/random.h"
#include "geometry/space/grid_matrix.h"
#include "voxel/terrain/voxel_terrain.h"

namespace QuarnCore::Voxel::Data {
namespace {

int32_t DrawIndex(IRandom& random) {
  return random.Next(INT32_MAX);
}

// One axis of a block of cells. A pick goes through it downward from just below a drawn cell, and wraps around.
struct PickAxis {
  // In 64 bits, because the end of a block that starts near the largest int would overflow.
  int64_t first;
  int64_t length;
  int32_t draw;

  // `visit` gets the cells that lie in a grid of that count; those outside cost no time, however many they are.
  template <class Visit>
  bool AnyCell(int32_t count, Visit visit) const {
    const auto downward = [&](int64_t from, int64_t to) {
      for (int64_t i = std::min<int64_t>(from, count - 1); i >= std::max<int64_t>(to, 0); --i) {
        if (visit(static_cast<int32_t>(i))) return true;
      }
      return false;
    };
    // With first 10, length 5 and draw 7 the drawn cell is 12: the pick visits 11 and 10, then 14,
    // 13 and 12.
    const int64_t drawn = first + draw % length;
    return downward(drawn - 1, first) || downward(first + length - 1, drawn);
  }
};

const VoxelCell* PickCell(const VoxelTerrain3D& terrain, IRandom& random, CellOffset corner, CellOffset size,
                          VoxelTerrain3D::VoxelCellBreakPredicate accept) {
  const PickAxis columns{corner.X, size.X, DrawIndex(random)};
  const PickAxis rows{corner.Y, size.Y, DrawIndex(random)};
  // AnyCell takes a remainder by these sizes, so an empty block has to stop here. Both draws are
  // spent by then, whatever the size.
  if (size.X < 1 || size.Y < 1) return nullptr;
  const VoxelCell* cell = nullptr;
  const bool found = columns.AnyCell(terrain.XCount, [&](int32_t x) {
    return rows.AnyCell(terrain.YCount,
                        [&](int32_t y) { return terrain.TryGetVoxelCell(x, y, cell) && accept(*cell); });
  });
  // `cell` may still hold one that `accept` turned down.
  return found ? cell : nullptr;
}

bool EveryCell(const VoxelCell&) {
  return true;
}

const VoxelLayer* PickLayer(const VoxelCell* cell, IRandom& random) {
  return cell ? cell->GetLayer(DrawIndex(random) % cell->LayerCount()) : nullptr;
}

}  // namespace

// ---- Walks ----

const VoxelCell* VoxelTerrain3D::ForEachCells(VoxelCellBreakPredicate predicate) const {
  const auto found = std::find_if(cells_.begin(), cells_.end(), predicate);
  return found == cells_.end() ? nullptr : &*found;
}

const VoxelLayer* VoxelTerrain3D::ForEachLayers(VoxelLayerBreakPredicate predicate) const {
  const auto found = std::find_if(layers_.begin(), layers_.end(), predicate);
  return found == layers_.end() ? nullptr : &*found;
}

const VoxelCell* VoxelTerrain3D::ForEachCellsRect(int32_t x1, int32_t y1, int32_t x2, int32_t y2,
                                                  VoxelCellBreakPredicate predicate) const {
  // Both corners belong to the rectangle. If the first is beyond the second on either axis,
  // nothing is visited.
  for (int32_t x = std::max(x1, 0); x <= std::min(x2, XCount - 1); ++x) {
    for (int32_t y = std::max(y1, 0); y <= std::min(y2, YCount - 1); ++y) {
      const VoxelCell* cell = GetVoxelCell(x, y);
      if (cell && predicate(*cell)) return cell;
    }
  }
  return nullptr;
}

const VoxelCell* VoxelTerrain3D::ForEachCellsRectF(float x1, float y1, float x2, float y2,
                                                   VoxelCellBreakPredicate predicate) const {
  CellOffset from, to;
  WorldPosToVoxel(x1, y1, from.X, from.Y);
  WorldPosToVoxel(x2, y2, to.X, to.Y);
  return ForEachCellsRect(from.X, from.Y, to.X, to.Y, predicate);
}

const VoxelCell* VoxelTerrain3D::ForEachCellsRayStep(float x0, float y0, float x1, float y1, RayStepPredicate predicate,
                                                     bool breakOutBounds) const {
  return ForEachCellsRayStepPloar(x0, y0, CMath::GetDegree(x0, y0, x1, y1), CMath::GetDistance(x0, y0, x1, y1),
                                  predicate, breakOutBounds);
}

const VoxelCell* VoxelTerrain3D::ForEachCellsRayStepPloar(float x0, float y0, float dir, float len,
                                                          RayStepPredicate predicate, bool breakOutBounds) const {
  return Space::GridMatrix::ForEachCellsRayStepPloar(
      mCellGrid, x0, y0, dir, len, GridCellSize,
      [&](const VoxelCell* cell, int32_t x, int32_t y, float px, float py) { return predicate(*cell, x, y, px, py); },
      breakOutBounds);
}

const VoxelLayer* VoxelTerrain3D::ForEachMoveLinearTo2D(const VoxelLayer& src, const VoxelLayer& dst, float height,
                                                        MoveAction action) const {
  return ForEachMoveLinearTo2D(&src, src.UpwardCenterPos(), &dst, dst.UpwardCenterPos(), height, action);
}

const VoxelLayer* VoxelTerrain3D::ForEachMoveLinearTo2D(const VoxelLayer* src, const Vector3& srcP,
                                                        const VoxelLayer* /*dst*/, const Vector3& dstP, float height,
                                                        MoveAction action) const {
  const float step = StepIntercept();
  // One position is handed to every cell in turn, and its height at the end picks the layer in the
  // cell that stopped the walk.
  Vector3 pos = srcP;
  const auto blocks = [&](const VoxelCell& cell, int32_t, int32_t, float, float) {
    const VoxelLayer* layer;
    if (!cell.TryTouchMoveTo(pos, height, step, layer)) return true;
    // The layer the move starts on is not reported. `action` gets `src` each time, not the layer
    // before.
    if (layer != src) action(cell, src, *layer);
    return false;
  };
  const VoxelCell* stop = ForEachCellsRayStep(srcP.X, srcP.Y, dstP.X, dstP.Y, blocks, true);
  // Null if nothing blocked the line, but also if the blocking cell has no layer at that height.
  return stop ? stop->GetLayerByAltitude(pos.Z) : nullptr;
}

// Each cell needs a layer that one step can reach from the floor so far, not from `src`, so a line
// may climb far by small steps. At the end `dst` must be in reach of the last floor.
bool VoxelTerrain3D::IsFreeLine(const VoxelLayer& src, Vector2 srcP, const VoxelLayer& dst, Vector2 dstP) const {
  const float step = StepIntercept();
  const VoxelLayer* floor = &src;
  const auto ends = [&](const VoxelCell* cell, int32_t, int32_t, float x, float y) {
    const VoxelLayer* const next = cell ? cell->GetLayerByStep(floor->Upward, step) : nullptr;
    const bool isBeside = next && cell != FindCellByPos({x, y});  // a diagonal step, which it only has to let pass
    // Without a layer in reach the floor becomes null, which ends the walk and fails the final
    // test. A cell beside the line leaves the floor as it was.
    if (!isBeside) floor = next;
    return !next;
  };
  Space::GridMatrix::ForEachCellsRayStepPloar<true>(
      mCellGrid, srcP.X, srcP.Y, CMath::GetDegree(srcP.X, srcP.Y, dstP.X, dstP.Y),
      CMath::GetDistance(srcP.X, srcP.Y, dstP.X, dstP.Y), GridCellSize, ends, true);
  return floor && dst.OwnerCell->GetLayerByStep(floor->Upward, step) == &dst;
}

// ---- Random picks ----

const VoxelCell* VoxelTerrain3D::GetRandomCell(IRandom& random) const {
  return PickCell(*this, random, {0, 0}, {XCount, YCount}, EveryCell);
}

const VoxelLayer* VoxelTerrain3D::GetRandomLayer(IRandom& random) const {
  return PickLayer(GetRandomCell(random), random);
}

const VoxelLayer* VoxelTerrain3D::GetRandomLayer(IRandom& random, int32_t x, int32_t y, int32_t distance) const {
  // The block starts at (x, y) and extends to higher indices; a `distance` below 1 finds nothing.
  return PickLayer(PickCell(*this, random, {x, y}, {distance, distance}, EveryCell), random);
}

const VoxelLayer* VoxelTerrain3D::GetRandomLayerByPos(IRandom& random, const Vector3& pos, float radius) const {
  CellOffset corner;
  WorldPosToVoxel(pos.X, pos.Y, corner.X, corner.Y);
  // Whole cells only: a radius of 2.5 with cells of 1 gives 2, and a radius under one cell gives
  // an empty block and so null.
  const int32_t size = TruncateToInt(radius / GridCellSize);
  const VoxelLayer* layer = nullptr;
  // A hit ends the search and a miss leaves `layer` null, so it holds the result without a look at
  // the returned cell.
  PickCell(*this, random, corner, {size, size},
           [&](const VoxelCell& cell) { return (layer = cell.GetLayerByAltitude(pos.Z)) != nullptr; });
  return layer;
}

Vector3 VoxelTerrain3D::GetUpwardRandomPos(const VoxelLayer& src, IRandom& random) const {
  const auto within = [&](int32_t index) {
    // Index 3, cells of 2 and a draw of 0.25 give 0.5 + 6 = 6.5. X is drawn before Y, as a braced
    // list is evaluated in order.
    return static_cast<float>(random.NextDouble() * GridCellSize + GridCellSize * static_cast<float>(index));
  };
  return {within(src.X()), within(src.Y()), src.Upward};
}

}  // namespace QuarnCore::Voxel::Data
