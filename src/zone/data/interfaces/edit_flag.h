#pragma once

#include <functional>

#include "zone/data/interfaces/zone_object.h"

namespace QuarnCore::GameData::Instance {

// A named place of the scene: exactly one of region, area, way point and decoration.
class IEditFlag : public virtual IZonePositionObject {
 public:
  virtual const Text& EditName() const = 0;
  virtual const Ref<Data::IZoneShape>& ZoneShape() const = 0;
  virtual void SetZoneShape(Ref<Data::IZoneShape> shape) = 0;
  virtual bool Enable() const = 0;
  virtual void SetEnable(bool enable) = 0;
  virtual const Text& Tag() const = 0;
  virtual void SetTag(const Text& tag) = 0;
  // A region draws a reachable point inside itself; the others give their position.
  virtual Vector3 GetRandomMovablePos() = 0;

  QUARN_DESCRIBED(IEditFlag);
};

class IEditRegion : public virtual IEditFlag {
 public:
  using UnitHandler = std::function<void(const Ref<IEditRegion>&, const Ref<IZoneUnit>&)>;

  virtual Ref<Zone::ZoneEditor::RegionData> Data() const = 0;

  virtual bool IsInRegion(const Vector3& pos) const = 0;
  // Whether its body touches the region.
  virtual bool IsInRegion(const IZoneObject& object) const = 0;
  // Counts units and ground items.
  virtual int32_t InRegionUnitCount() const = 0;
  // Both give the object at which the visitor stopped.
  virtual Ref<IZoneObject> ForEachObjectsInRegion(Visitor<IZoneObject> visitor) = 0;
  virtual Ref<IZoneObject> ForEachSpawnedObjectsInRegion(Visitor<IZoneObject> visitor) = 0;
  template <class T>
  Ref<T> ForEachObjectsInRegion(Visitor<std::type_identity_t<T>> visitor) {
    return As<T>(ForEachObjectsInRegion(OfKind(visitor)));
  }
  template <class T>
  Ref<T> ForEachSpawnedObjectsInRegion(Visitor<std::type_identity_t<T>> visitor) {
    return As<T>(ForEachSpawnedObjectsInRegion(OfKind(visitor)));
  }

  // Over all spawners of the region. The first stays true once it was.
  virtual bool IsSpawnOver() = 0;
  virtual bool IsSpawnNoneAlive() = 0;
  virtual int32_t SpawnAliveCount() const = 0;
  virtual int32_t TotalSpawnCount() const = 0;
  virtual int32_t SpawnOnceCount() const = 0;
  virtual int32_t SpawnLimitedCount() const = 0;
  virtual int32_t SpawnAliveLimitedCount() const = 0;

  virtual void ListenUnitEnterOnce(const Ref<IZoneUnit>& unit, UnitHandler handler) = 0;
  virtual void ListenUnitLeaveOnce(const Ref<IZoneUnit>& unit, UnitHandler handler) = 0;

  QUARN_DESCRIBED(IEditRegion);
};

class IEditArea : public virtual IEditFlag {
 public:
  using UnitHandler = std::function<void(const Ref<IEditArea>&, const Ref<IZoneUnit>&)>;

  virtual Ref<Zone::ZoneEditor::AreaData> Data() const = 0;
  virtual const Geometry::BoundingBox& AABB() const = 0;
  virtual void ListenUnitEnterOnce(const Ref<IZoneUnit>& unit, UnitHandler handler) = 0;
  virtual void ListenUnitLeaveOnce(const Ref<IZoneUnit>& unit, UnitHandler handler) = 0;

  QUARN_DESCRIBED(IEditArea);
};

class IEditWayPoint : public virtual IEditFlag {
 public:
  virtual Ref<Zone::ZoneEditor::PointData> Data() const = 0;

  QUARN_DESCRIBED(IEditWayPoint);
};

class IEditDecoration : public virtual IEditFlag {
 public:
  virtual Ref<Zone::ZoneEditor::DecorationData> Data() const = 0;

  QUARN_DESCRIBED(IEditDecoration);
};

}  // namespace QuarnCore::GameData::Instance
