#pragma once

#include <cstdlib>

#include "voxel/terrain/voxel_terrain.h"

namespace QuarnCore::Voxel::Data {

// A step from a layer toward a point: the rules that bodies and spells share.
class CellStep {
 public:
  // Where a link leads: the layer, and the axes along which the mover gets to its target.
  struct Linked {
    const VoxelLayer* layer = nullptr;
    bool alongX = false;
    bool alongY = false;
  };

  CellStep(const VoxelTerrain3D& terrain, const VoxelLayer& from, Vector2 target)
      : terrain_(terrain), from_(from), target_(target) {
    terrain.WorldPosToVoxel(target.X, target.Y, tx_, ty_);
  }

  bool StaysInCell() const { return tx_ == from_.X() && ty_ == from_.Y(); }
  bool JumpsOverCells() const {
    return std::abs(int64_t{tx_} - from_.X()) > 1 || std::abs(int64_t{ty_} - from_.Y()) > 1;
  }
  const VoxelCell* TargetCell() const { return terrain_.FindCell(tx_, ty_); }

  // For a step into a neighbour cell: the link to it or, on a diagonal, the one along x or else along y, whichever
  // first leads to a layer that `accepts` the mover.
  template <class Accepts>
  Linked FollowLink(Accepts accepts) const {
    const int32_t ox = tx_ - from_.X();
    const int32_t oy = ty_ - from_.Y();
    const auto accepting = [&](int32_t x, int32_t y) {
      const VoxelLayer* next = from_.GetNextNode(x, y);
      return next && accepts(*next) ? next : nullptr;
    };
    if (const VoxelLayer* next = accepting(ox, oy)) return {next, true, true};
    if (ox == 0 || oy == 0) return {};
    if (const VoxelLayer* next = accepting(ox, 0)) return {next, true, false};
    if (const VoxelLayer* next = accepting(0, oy)) return {next, false, true};
    return {};
  }

  void Move(Vector3& pos, bool alongX = true, bool alongY = true) const {
    if (alongX) pos.X = target_.X;
    if (alongY) pos.Y = target_.Y;
  }
  // Along the axes on which the target lies in the mover's own cell.
  void Slide(Vector3& pos) const { Move(pos, tx_ == from_.X(), ty_ == from_.Y()); }

 private:
  const VoxelTerrain3D& terrain_;
  const VoxelLayer& from_;
  const Vector2 target_;
  int32_t tx_;
  int32_t ty_;
};

}  // namespace QuarnCore::Voxel::Data
