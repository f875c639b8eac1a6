#pragma once

#include <memory>

#include "zone/mirror/vocabulary.h"

namespace QuarnCore::Game3D::Slave {

enum class TryMoveToMapBorderResult : uint8_t { ARRIVE = 0, TOUCH = 1, BLOCK = 2 };

// Where a unit is shown: a body that stands on the terrain, falls, and is eased toward the simulation's position.
class ILayerUnitPosition {
 public:
  virtual ~ILayerUnitPosition() = default;

  virtual Vector3 Position() const = 0;
  // The floor below it; its own height where there is none.
  virtual float Upward() const = 0;
  virtual bool IsInAir() const = 0;
  virtual float Gravity() const = 0;
  virtual void SetGravity(float gravity) = 0;
  virtual float SpeedZ() const = 0;
  virtual void SetSpeedZ(float speed) = 0;

  virtual void SetPos(const Vector3& target) = 0;
  virtual void StartJump(float zspeed, float gravity, float zlimit) = 0;
  virtual void Fly(float zOffset) = 0;
  // One step of gravity.
  virtual bool Update(const Vector3& remotePos, int32_t intervalMS) = 0;
  // Both move it over the ground, and give true when it had caught up already: by a share of the way, and by what the
  // unit walks in that time.
  virtual bool FixLerp(const Vector3& remotePos, float amount) = 0;
  virtual bool FixPos(const Vector3& remotePos, int32_t intervalMS) = 0;
};

// That of the actor, which the client moves itself.
class ILayerPlayerPosition {
 public:
  virtual ~ILayerPlayerPosition() = default;
  // Slides along walls.
  virtual TryMoveToMapBorderResult TryMoveToMapBorder(float addX, float addY) = 0;
  // Through everything.
  virtual void Move(float addX, float addY) = 0;
};

// A point of a path. It keeps those behind it.
class ILayerWayPoint {
 public:
  virtual ~ILayerWayPoint() = default;
  virtual Ref<ILayerWayPoint> Next() const = 0;
  virtual Ref<ILayerWayPoint> Prev() const = 0;
  virtual Ref<ILayerWayPoint> Tail() const = 0;
  virtual Vector3 Position() const = 0;
  virtual bool PosEquals(const ILayerWayPoint& w) const = 0;
  virtual float GetTotalDistance() const = 0;
};

// What the mirror needs of the ground.
class ILayerZoneTerrain {
 public:
  virtual ~ILayerZoneTerrain() = default;

  // The highest step that a body takes.
  virtual float StepIntercept() const = 0;
  virtual float TotalWidth() const = 0;
  virtual float TotalHeight() const = 0;
  virtual float GridCellSize() const = 0;

  // Whether the point lies inside solid ground.
  virtual bool TouchMapByPos(const Vector3& pos) const = 0;
  // Whether something can stand there; the point is lifted onto its floor.
  virtual bool TryMoveTo(Vector3& pos) const = 0;
  // The bottom, floor and ceiling of the layer that holds the point; zeros and false without one.
  virtual bool TryGetVoxelUpRange(const Vector3& pos, float& downward, float& upward, float& top) const = 0;
  bool TryGetVoxelDownRange(const Vector3& pos, float& downward) const {
    float upward, top;
    return TryGetVoxelUpRange(pos, downward, upward, top);
  }
  bool TryGetVoxelUpRange(const Vector3& pos, float& upward) const {
    float downward, top;
    return TryGetVoxelUpRange(pos, downward, upward, top);
  }
  bool TryGetVoxelTopRange(const Vector3& pos, float& top) const {
    float downward, upward;
    return TryGetVoxelUpRange(pos, downward, upward, top);
  }

  // None when there is no way.
  virtual Ref<ILayerWayPoint> FindPath(const Vector3& src, const Vector3& dst) = 0;
  // The actor's is an ILayerPlayerPosition too.
  virtual std::unique_ptr<ILayerUnitPosition> CreateUnitPosition(LayerUnit& unit) = 0;
  virtual void Dispose() = 0;
};

}  // namespace QuarnCore::Game3D::Slave
