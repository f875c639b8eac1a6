/*
 * Picks a random point around a start and gives the layer that a body has after MoveLinearTo2D
 * toward it. The overloads for a layer or a position make a short-lived body in this world and
 * pass it on; those for a body move the caller's own, and draw no numbers when it is null.
 */
#include <numbers>

#include "core/numbers/random.h"
#include "geometry/vectors/vector_helper.h"
#include "voxel/bodies/voxel_object.h"
#include "voxel/world/voxel_world.h"

namespace QuarnCore::Voxel::Data {
namespace {

const VoxelLayer* LayerAfterMove(VoxelObject& body, Vector2 target) {
  const VoxelLayer* touched;
  // The guard lives to the end of the function, so it spans both the move and the reading of the
  // layer.
  const KeepOffLedges keeps(body, body.CurrentLayer());
  body.MoveLinearTo2D(target, touched);
  return body.CurrentLayer();
}

// A body that lives for one search.
struct Scout : VoxelObject {
  template <class Start>
  Scout(VoxelWorld& inside, const Start& start) : VoxelObject(start) {
    // The world must already be owned by a shared_ptr, or shared_from_this throws.
    EnterWorld(inside.shared_from_this());
  }
};

}  // namespace

const VoxelLayer* VoxelWorld::FindNearRandomMoveableNode(IRandom& random, VoxelObject* src, float radius) {
  if (!src) return nullptr;
  // The angle is drawn before the distance; swapping them would give other points for the same
  // random sequence.
  const auto angle = static_cast<float>(random.NextDouble() * 2 * std::numbers::pi);
  const auto distance = static_cast<float>(random.NextDouble() * radius);
  return LayerAfterMove(*src, Geometry::VectorHelper::vectorAdd(src->Position(), angle, distance));
}

const VoxelLayer* VoxelWorld::FindNearRandomMoveableNode(IRandom& random, const VoxelLayer* src, float radius) {
  Scout scout(*this, src);
  return FindNearRandomMoveableNode(random, &scout, radius);
}

const VoxelLayer* VoxelWorld::FindNearRandomMoveableNode(IRandom& random, const Vector3& src, float radius) {
  Scout scout(*this, src);
  return FindNearRandomMoveableNode(random, &scout, radius);
}

const VoxelLayer* VoxelWorld::FindNearRandomMoveableNodeRect(IRandom& random, VoxelObject* src, float width,
                                                             float height) {
  if (!src) return nullptr;
  const auto around = [&](float centre, float size) {
    // Centre 10, size 4 and a draw of 0.25 give 10 + 1 - 2 = 9.
    return static_cast<float>(centre + random.NextDouble() * size - size / 2);
  };
  // Braces evaluate left to right, so x takes the first draw and y the second; plain call
  // arguments would leave that order open.
  return LayerAfterMove(*src, {around(src->X(), width), around(src->Y(), height)});
}

const VoxelLayer* VoxelWorld::FindNearRandomMoveableNodeRect(IRandom& random, const VoxelLayer* src, float width,
                                                             float height) {
  Scout scout(*this, src);
  return FindNearRandomMoveableNodeRect(random, &scout, width, height);
}

const VoxelLayer* VoxelWorld::FindNearRandomMoveableNodeRect(IRandom& random, const Vector3& src, float width,
                                                             float height) {
  Scout scout(*this, src);
  return FindNearRandomMoveableNodeRect(random, &scout, width, height);
}

}  // namespace QuarnCore::Voxel::Data
