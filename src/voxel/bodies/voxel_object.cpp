/*
 * Moves a body over a terrain and keeps its position, layer and vertical speed consistent. Walking
 * in a direction, toward a point or along a path comes down to TryMoveToNext3D, which takes one
 * step: inside the cell, along a link, or across to an unlinked floor. Placing and stepping change
 * the layer through SetLayer, which raises OnLayerChanged; the long straight move raises it by
 * itself. Handlers run in the middle of these calls and may move the body or take it out of its
 * world; position and layer are already set when they run.
 */
#include "voxel/bodies/voxel_object.h"

#include "geometry/cmath.h"
#include "geometry/vectors/vector_helper.h"
#include "voxel/bodies/cell_step.h"

namespace QuarnCore::Voxel::Data {

using MoveResult = VoxelObject::MoveResult;

// The goal is not copied either, so a clone made while a KeepOffLedges lives is free to step off
// ledges.
Ref<VoxelObject> VoxelObject::Clone() const {
  auto clone = New<VoxelObject>(currentPos);
  clone->world = world;
  clone->currentLayer = currentLayer;
  clone->zspeed = zspeed;
  clone->height = height;
  clone->gravity = gravity;
  return clone;
}

std::optional<float> VoxelObject::MidAir() const {
  if (!currentLayer) return std::nullopt;
  return currentPos.Z - currentLayer->Upward;
}

// ---- Placing ----

void VoxelObject::SetLayer(const VoxelLayer* layer) {
  // The new layer is in place before the event, so a handler that asks the body sees where it is
  // now.
  const VoxelLayer* before = std::exchange(currentLayer, layer);
  if (before != layer) OnLayerChanged(this, before, layer);
}

void VoxelObject::EnterWorld(Ref<VoxelWorld> entered) {
  const VoxelLayer* layer = entered->Terrain->GetVoxelLayerByObject(currentPos);
  const Ref<VoxelWorld> left = std::exchange(world, std::move(entered));  // handlers are shown one of its layers
  SetLayer(layer);
}

void VoxelObject::LeaveWorld() {
  // Holds the world until SetLayer has shown the handlers the layer that is left.
  const Ref<VoxelWorld> left = std::exchange(world, nullptr);
  SetLayer(nullptr);
}

void VoxelObject::Transport(const VoxelLayer* layer) {
  Transport(Required(layer).UpwardCenterPos(), layer);
}

void VoxelObject::Transport(const Vector3& pos, const VoxelLayer* layer) {
  currentPos = pos;
  SetLayer(layer);
}

// Without a world only the position changes. A body without a layer looks for one even if it stays
// in the same cell.
void VoxelObject::Transport(const Vector3& pos) {
  const Vector3 before = std::exchange(currentPos, pos);
  if (!world) return;
  CellOffset from, to;
  Terrain().WorldPosToVoxel(before.X, before.Y, from.X, from.Y);
  Terrain().WorldPosToVoxel(X(), Y(), to.X, to.Y);
  if (!currentLayer || from.X != to.X || from.Y != to.Y) SetLayer(Terrain().GetVoxelLayerByObject(currentPos));
}

// ---- Up and down ----

void VoxelObject::FlyTo(float dz) {
  currentPos.Z = currentLayer ? CMath::Clamp(dz, currentLayer->Upward, currentLayer->top) : dz;
}

// The height changes by the speed first and the speed by gravity afterwards. With gravity 9.8, a
// jump of 5 and 100 ms, it rises 0.5 and goes on at 4.02.
void VoxelObject::ProcessGravity(int32_t intervalMS) {
  if (!currentLayer || !(zspeed > 0 || IsMidair())) {
    // A body below its floor is lifted without an event, and any downward speed is dropped.
    if (currentLayer && Z() < currentLayer->Upward) currentPos.Z = currentLayer->Upward;
    zspeed = 0;
    return;
  }
  const float floor = currentLayer->Upward;
  const float highest = currentLayer->top - height;
  currentPos.Z += CMath::GetSpeedDistance(intervalMS, zspeed);
  if (Z() <= floor) {
    EndVerticalMove(floor, OnFallenDown);
  } else if (Z() > highest) {
    // Under a ceiling lower than the body, `highest` lies below the floor. With floor 0, top 1.5
    // and height 1.8 it is -0.3, so a jump ends at once, back on the floor at 0.
    EndVerticalMove(CMath::Max(highest, floor), OnBumpHead);
  } else {
    zspeed -= CMath::GetSpeedDistance(intervalMS, gravity);
  }
}

// A body that had no speed is only put in place, without an event. The speed is cleared after the
// handlers, so one they set does not last.
void VoxelObject::EndVerticalMove(float z, const Event<VoxelObject*, float>& event) {
  currentPos.Z = z;
  if (zspeed == 0) return;
  event(this, float{zspeed});
  zspeed = 0;
}

// ---- Over the ground ----

bool VoxelObject::IsCutOffFromGoal(const VoxelLayer& next) const {
  // Needs a current layer. A body that is already cut off from the goal is not held back.
  if (!goal_ || IsMidair() || !world || !world->PathFinder) return false;
  if (currentLayer->Upward - next.Upward <= Terrain().StepIntercept()) return false;  // it can step back
  return world->PathFinder->Connects(currentLayer, goal_) && !world->PathFinder->Connects(&next, goal_);
}

// Blocked without a layer. Links are tried first, since they allow sliding along a wall; an
// unlinked floor in the target cell is the second choice.
MoveResult VoxelObject::TryMoveToNext3D(Vector2 target, bool land) {
  if (!currentLayer) return MoveResult::Blocked;
  const VoxelTerrain3D& terrain = *currentLayer->OwnerCell->Terrain;
  const CellStep move(terrain, *currentLayer, target);
  if (move.StaysInCell()) {
    move.Move(currentPos);
    return MoveResult::MoveSmooth;
  }

  const float step = zspeed > 0 ? 0 : terrain.StepIntercept();
  const bool onGround = Z() <= currentLayer->Upward && land;
  const bool toNeighbour = !move.JumpsOverCells();
  // A target beyond the neighbours has no link to follow and goes straight to the test of its
  // cell.
  if (toNeighbour) {
    const auto [next, alongX, alongY] =
        move.FollowLink([&](const VoxelLayer& layer) { return layer.TryTouchMoveTo(currentPos, height, step); });
    if (next) {
      move.Move(currentPos, alongX, alongY);
      // Otherwise the altitude is kept, and a body that is now above its floor falls by
      // ProcessGravity.
      if (onGround) currentPos.Z = next->Upward;
      SetLayer(next);
      return !alongY ? MoveResult::MoveTouchY : !alongX ? MoveResult::MoveTouchX : MoveResult::MoveSmooth;
    }
    move.Slide(currentPos);
  }

  const VoxelCell* cell = move.TargetCell();
  const VoxelLayer* unlinked;
  // `unlinked` is set only when this succeeds, so the tests below must stay behind it.
  if (!cell || !cell->TryTouchMoveTo(currentPos, height, step, unlinked)) return MoveResult::Blocked;
  if (toNeighbour && MoveKeepInColor && onGround && unlinked->Color != currentLayer->Color) return MoveResult::Blocked;
  if (IsCutOffFromGoal(*unlinked)) return MoveResult::Blocked;
  move.Move(currentPos);
  SetLayer(unlinked);
  return MoveResult::MoveCross;
}

MoveResult VoxelObject::TryMoveLerp(float direction, float step, bool land) {
  return TryMoveOffset(Geometry::VectorHelper::PolarStep(direction, step), land);
}

// A gap of (3, 4) is 5 long: with step 2 it walks 2 in that direction, with step 5 it takes the
// exact offset. Only a smooth move counts as arrived; a slide or a crossing is reported as such.
MoveResult VoxelObject::TryMoveTo(Vector2 target, float step, bool land) {
  const Vector2 gap = target - Vector2(currentPos);
  if (!(gap.Length() <= step)) return TryMoveLerp(Geometry::VectorHelper::GetDegree(gap), step, land);
  const MoveResult result = TryMoveOffset(gap, land);
  return result == MoveResult::MoveSmooth ? MoveResult::MoveArrived : result;
}

MoveResult VoxelObject::TryMoveToPath(Ref<IVoxelWayPoint>& path, float step, bool land) {
  if (!path) return MoveResult::Blocked;
  const Vector2 start = currentPos;
  const Vector2 point = path->Position();
  MoveResult result = TryMoveTo(point, CMath::Min(step, Vector2::Distance(point, start)), land);
  if (result == MoveResult::MoveArrived) {
    const float travelled = Vector2::Distance(start, currentPos);
    // What is left of the step goes toward the next point: with step 1 and a point 0.3 away, 0.7
    // remains. If nothing is left, `path` still names the point just reached, and the next call
    // goes on from there.
    if (travelled >= step) return result;
    if (path) path = path->Next();  // a handler may have dropped it
    if (path) result = TryMoveTo(path->Position(), step - travelled, land);
  }
  if (result == MoveResult::Blocked) path = nullptr;
  return result;
}

MoveResult VoxelObject::MoveLinearTo2D(Vector2 dst, const VoxelLayer*& touched) {
  // Keeps the terrain alive for the whole ray, even if a handler takes the body out of the world.
  const Ref<VoxelWorld> walked = world;
  const VoxelTerrain3D& terrain = Terrain();
  const float step = terrain.StepIntercept();
  const VoxelLayer* start = currentLayer;
  // The last place before the newest cell, to which a barred diagonal step returns.
  const VoxelLayer* fromLayer = currentLayer;
  Vector3 from = currentPos;
  const auto blocks = [&](const VoxelCell& cell, int32_t, int32_t, float x, float y) {
    const VoxelLayer* layer;
    // A handler may have taken the body out of this world, whose layers it must not stand on then.
    if (world != walked) return true;
    // The two beside a diagonal step only have to let it pass, else it stays where it came from.
    if (Vector3 beside = currentPos; &cell != terrain.FindCellByPos({x, y})) {
      if (cell.TryTouchMoveTo(beside, height, step, layer)) return false;
      if (&cell != terrain.FindCellByPos(from)) Transport(from, fromLayer);
      return true;
    }
    fromLayer = currentLayer;
    from = currentPos;
    if (!cell.TryTouchMoveTo(currentPos, height, step, layer) || IsCutOffFromGoal(*layer)) return true;
    // Set without SetLayer, which would name the previous layer instead of the start. Coming back
    // to the start layer raises nothing.
    currentLayer = layer;
    currentPos.X = x;
    currentPos.Y = y;
    if (layer != start) OnLayerChanged(this, start, layer);
    return false;
  };
  const VoxelCell* stop = terrain.ForEachCellsRayStep(X(), Y(), dst.X, dst.Y, blocks, true);
  touched = stop && world == walked ? stop->GetLayerByAltitude(Z()) : nullptr;
  return stop ? MoveResult::Blocked : MoveResult::MoveCross;
}

}  // namespace QuarnCore::Voxel::Data
