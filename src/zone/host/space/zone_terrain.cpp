/*
 * Answers questions about a zone's ground, mostly by passing them to the shared voxel world, and
 * works out straight walks itself in small steps. Init has to come first, since the queries
 * dereference the world without a test. Random places draw from the zone's own generator, so each
 * search advances its sequence.
 */
#include "zone/host/space/zone_terrain.h"

#include "zone/host/objects/instance_zone_entity.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void ZoneTerrain::Init(Ref<VoxelWorld> world, int32_t pathStepLimit) {
  // Tested before the move, after which the parameter can no longer be relied on.
  Required(world.get());
  voxelWorld = std::move(world);
  defaultPathFinderArgs.StepLimit = pathStepLimit;
}

// A world without a path finder has no ways.

Ref<IVoxelWayPoint> ZoneTerrain::FindPathByPos(const Vector3& src, const Vector3& dst,
                                               const FindPathParams* args) const {
  const auto& finder = voxelWorld->PathFinder;
  return finder ? finder->FindPathByPos(src, dst, OrDefault(args)) : nullptr;
}

Ref<IVoxelWayPoint> ZoneTerrain::FindPathByLayer(const InstanceZoneEntity& src, const VoxelLayer* dst,
                                                 const FindPathParams* args) const {
  const auto& finder = voxelWorld->PathFinder;
  // No target layer counts as no way, and is caught before its centre is read below.
  if (!finder || !dst) return nullptr;
  return finder->FindPathByLayerPos(src.CurrentLayer(), src.Position(), dst, dst->UpwardCenterPos(), OrDefault(args));
}

Ref<IVoxelWayPoint> ZoneTerrain::FindPathSrcLayer(const InstanceZoneEntity& src, const Vector3& dst,
                                                  const FindPathParams* args) const {
  const auto& finder = voxelWorld->PathFinder;
  return finder ? finder->FindPathByLayerPos(src.CurrentLayer(), src.Position(), dst, OrDefault(args)) : nullptr;
}

bool ZoneTerrain::TouchMap(const InstanceZonePosition& o) const {
  return IntersectMapByPos(o.Position());
}

Vector3 ZoneTerrain::EndOfStraightWalk(const Vector3& from, Vector2 to, float height, float climb) const {
  // The added one keeps each step within half a cell and the count above zero, even when both
  // points coincide. A distance of 1.2 over cells of 0.5 gives 4 + 1 = 5 steps of 0.24.
  const auto steps = TruncateToInt(Vector2::Distance(from, to) / (GridCell() / 2)) + 1;
  Vector3 sure = from, at = from;
  for (int32_t step = 1; step <= steps; ++step) {
    const float part = static_cast<float>(step) / static_cast<float>(steps);
    // The last step takes the goal itself, so rounding can't leave the walk beside it.
    const Vector2 ahead = step == steps ? to : Vector2(from) + (to - Vector2(from)) * part;
    const Voxel::Data::VoxelCell* const cell = Terrain3D().FindCellByPos(ahead);
    const VoxelLayer* floor = nullptr;
    // Each step starts at the height of the floor reached before it, so `climb` limits a single
    // step and not the whole rise.
    Vector3 next(ahead, at.Z);
    if (!cell || !cell->TryTouchMoveTo(next, height, climb, floor)) return sure;
    next.Z = floor->Upward;
    // `sure` trails one step behind `at`. If the fourth step of 0.24 is stopped, `at` is at 0.72
    // but the result is 0.48. A stop in the first or second step returns `from` unchanged.
    sure = std::exchange(at, next);
  }
  return at;
}

const VoxelLayer* ZoneTerrain::FindNearRandomMoveableNode(const Vector3& pos, float radius) {
  return voxelWorld->FindNearRandomMoveableNode(zone_.RandomN(), pos, radius);
}

const VoxelLayer* ZoneTerrain::FindNearRandomMoveableNode(const VoxelLayer* src, float radius) {
  const VoxelLayer* found = voxelWorld->FindNearRandomMoveableNode(zone_.RandomN(), src, radius);
  return found ? found : src;
}

Vector3 ZoneTerrain::FindNearRandomMoveablePos(const Vector3& pos, float radius) {
  const VoxelLayer* found = FindNearRandomMoveableNode(pos, radius);
  return found ? found->UpwardCenterPos() : pos;
}

std::optional<Vector3> ZoneTerrain::FindNearRandomMoveablePos(const VoxelLayer* src, float radius) {
  if (!src) return std::nullopt;
  // The result needs no test: the layer search falls back to `src`, which is not null here.
  return FindNearRandomMoveableNode(src, radius)->UpwardCenterPos();
}

}  // namespace QuarnCore::Game3D::Host
