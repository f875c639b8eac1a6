/*
 * Links way points into paths through plain pointers to successors, which may branch or form
 * rings, and picks the next point or the end of a path.
 */
#include "zone/host/flags/zone_way_point.h"

#include "core/numbers/random.h"
#include "zone/data/scene/scene_objects.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(ZoneWayPoint) {
  d.Class("QuarnCore.Game3D.Host.Instance.ZoneWayPoint", Base<InstanceFlag>, Implements<IEditWayPoint>);
}

ZoneWayPoint::ZoneWayPoint(InstanceZone& zone, const Ref<Editor::PointData>& data) : InstanceFlag(zone, data) {
  MarkKind(kKind.bit);
}

Ref<Editor::PointData> ZoneWayPoint::Data() const {
  return StaticCast<Editor::PointData>(EditorData());
}

ZoneWayPoint* ZoneWayPoint::GetRandomNext(const ZoneWayPoint* prev) {
  const int32_t count = mNexts.Count();
  if (count < 2) return GetNext();
  const int32_t start = RandomN().Next(count);
  // Tries each successor once from a random start: with three of them, start 2 and prev at index
  // 2, the result is index 0. The loop ends without a result only if all entries are prev.
  for (int32_t step = 0; step < count; ++step) {
    if (ZoneWayPoint* next = mNexts[(start + step) % count]; next != prev) return next;
  }
  return mNexts[start];
}

ZoneWayPoint& ZoneWayPoint::GetTail() {
  // Holds this point from the outset, so a ring ends the walk: A to B to C to A yields C.
  ArrayList<ZoneWayPoint*> seen{this};
  ZoneWayPoint* tail = this;
  for (ZoneWayPoint* next = GetNext(); next && !seen.Contains(next); next = next->GetNext()) {
    seen.Add(next);
    tail = next;
  }
  return *tail;
}

void ZoneWayPoint::ReleaseReferences() {
  mNexts.Clear();
  InstanceFlag::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
