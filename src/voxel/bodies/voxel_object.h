#pragma once

#include <optional>

#include "core/event.h"
#include "voxel/world/voxel_world.h"

namespace QuarnCore::Voxel::Data {

// The body of something that stands on a terrain: it walks from layer to layer, slides along walls, jumps, falls and
// flies. Z is the altitude of its feet. It belongs to one thread; its events run inside the move that raises them.
//
// Over a hole, and outside a world, it has no layer: it then neither falls nor steps.
class VoxelObject {
 public:
  enum class MoveResult : uint8_t {
    MoveSmooth = 0,   // moved as asked
    MoveTouchX = 1,   // blocked in x, slid along y
    MoveTouchY = 2,   // blocked in y, slid along x
    MoveCross = 3,    // reached a layer without a link, or finished a straight move
    MoveArrived = 4,  // reached the target
    Blocked = 5,      // stays on its layer, though it may have slid within the cell
  };

  VoxelObject() = default;
  explicit VoxelObject(const Vector3& pos) : currentPos(pos) {}
  // At the centre of its floor.
  explicit VoxelObject(const VoxelLayer* layer) : currentLayer(layer), currentPos(Required(layer).UpwardCenterPos()) {}
  virtual ~VoxelObject() = default;
  // Without the subscriptions, and with the default MoveKeepInColor.
  Ref<VoxelObject> Clone() const;

  // Whether it refuses, on the ground, to cross without a link onto a floor of another colour.
  bool MoveKeepInColor = true;
  // (body, from, to)
  Event<VoxelObject*, const VoxelLayer*, const VoxelLayer*> OnLayerChanged;
  // (body, the vertical speed that ended)
  Event<VoxelObject*, float> OnBumpHead;
  Event<VoxelObject*, float> OnFallenDown;

  const Ref<VoxelWorld>& World() const { return world; }
  const VoxelTerrain3D& Terrain() const { return *world->Terrain; }
  const VoxelLayer* CurrentLayer() const { return currentLayer; }
  const Vector3& Position() const { return currentPos; }
  float X() const { return currentPos.X; }
  float Y() const { return currentPos.Y; }
  float Z() const { return currentPos.Z; }
  // How far it is above its floor.
  std::optional<float> MidAir() const;
  bool IsMidair() const { return currentLayer && currentPos.Z > currentLayer->Upward; }

  // Per second, and per second squared.
  float SpeedZ() const { return zspeed; }
  void SetSpeedZ(float value) { zspeed = value; }
  float Gravity() const { return gravity; }
  void SetGravity(float value) { gravity = value; }
  float Height() const { return height; }
  void SetHeight(float value) { height = value; }

  // ---- Placing ----

  // Both find the layer by VoxelTerrain3D::GetVoxelLayerByObject, which may move the body. Within one cell Transport
  // keeps the layer, whatever the altitude.
  void EnterWorld(Ref<VoxelWorld> entered);
  void Transport(const Vector3& pos);
  void LeaveWorld();
  void Transport(const VoxelLayer* layer);
  void Transport(const Vector3& pos, const VoxelLayer* layer);
  void MoveNoTouch(Vector2 offset) { Transport(Vector3(Vector2(currentPos) + offset, currentPos.Z)); }

  // ---- Up and down ----

  void Jump(float speed) { zspeed = speed; }
  void Fly(float zoffset) { FlyTo(Z() + zoffset); }
  // Keeps the feet between floor and ceiling.
  void FlyTo(float dz);
  virtual void Update(int32_t intervalMS) { ProcessGravity(intervalMS); }
  virtual void ProcessGravity(int32_t intervalMS);

  // ---- Over the ground. With `land`, a body on the floor stays on the floor when it steps down. ----

  // One step, meant for a point in this cell or a neighbour. A rising body can't step up.
  MoveResult TryMoveToNext3D(Vector2 target, bool land);
  MoveResult TryMoveOffset(Vector2 offset, bool land) { return TryMoveToNext3D(Vector2(currentPos) + offset, land); }
  MoveResult TryMoveLerp(float direction, float step, bool land);
  MoveResult TryMoveTo(Vector2 target, float step, bool land);
  // `path` is the first point still ahead. It advances by one point at most, and is dropped when the way is blocked.
  MoveResult TryMoveToPath(Ref<IVoxelWayPoint>& path, float step, bool land);
  // A straight move of any length, inside a world. It ends where it entered its last cell, not at `dst`. `touched` is
  // the layer that blocked it, if one did. OnLayerChanged names the layer of the start each time.
  MoveResult MoveLinearTo2D(Vector2 dst, const VoxelLayer*& touched);

 private:
  friend class KeepOffLedges;

  void SetLayer(const VoxelLayer* layer);
  bool IsCutOffFromGoal(const VoxelLayer& next) const;
  void EndVerticalMove(float z, const Event<VoxelObject*, float>& event);

  Ref<VoxelWorld> world;
  const VoxelLayer* currentLayer = nullptr;
  Vector3 currentPos;
  float zspeed = 0;
  float height = 1.8f;
  float gravity = 9.8f;
  const VoxelLayer* goal_ = nullptr;
};

// While it lives, a body on the ground takes a ledge for a wall when a way leads to the goal from there, but not from
// below. The goal is where it wants to get, or to stay; none leaves it free. Of several the first one counts.
class KeepOffLedges {
 public:
  KeepOffLedges(VoxelObject& body, const VoxelLayer* goal) : body_(body), before_(body.goal_) {
    if (!before_) body_.goal_ = goal;
  }
  ~KeepOffLedges() { body_.goal_ = before_; }
  KeepOffLedges(const KeepOffLedges&) = delete;
  KeepOffLedges& operator=(const KeepOffLedges&) = delete;

 private:
  VoxelObject& body_;
  const VoxelLayer* const before_;
};

}  // namespace QuarnCore::Voxel::Data
