#pragma once

#include "zone/host/flags/instance_flag.h"

namespace QuarnCore::Game3D::Host {

// A point of the paths that units march and patrol along.
class ZoneWayPoint : public InstanceFlag, public IEditWayPoint {
 public:
  static constexpr KindOf<ZoneWayPoint> kKind{ObjectKind::WayPoint};
  ZoneWayPoint(InstanceZone& zone, const Ref<Editor::PointData>& data);

  Ref<Editor::PointData> Data() const final;

  void AddNext(ZoneWayPoint& point) { mNexts.Add(&point); }
  // The first successor, or none.
  ZoneWayPoint* GetNext() const { return mNexts.Count() > 0 ? mNexts[0] : nullptr; }
  // One of the successors, other than `prev` where there is a choice; a draw when there are several.
  ZoneWayPoint* GetRandomNext(const ZoneWayPoint* prev);
  // The end of the first successors; on a ring, the last point before one that was seen.
  ZoneWayPoint& GetTail();

  void ReleaseReferences() override;
  QUARN_DESCRIBED(ZoneWayPoint);

 private:
  ArrayList<ZoneWayPoint*> mNexts;
};

}  // namespace QuarnCore::Game3D::Host
