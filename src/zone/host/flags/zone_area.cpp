#include "zone/host/flags/zone_area.h"

#include <cmath>

#include "zone/data/scene/scene_objects.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(ZoneArea) {
  d.Class("QuarnCore.Game3D.Host.Instance.ZoneArea", Base<InstanceFlag>, Implements<IEditArea>);
}

ZoneArea::ZoneArea(InstanceZone& zone, const Ref<Editor::AreaData>& data)
    : InstanceFlag(zone, data), UnitTraffic(zone.ObjectPool()) {
  MarkKind(kKind.bit);
  mBodySize = mBodyHitSize = data->W / 2;
}

Ref<Editor::AreaData> ZoneArea::Data() const {
  return StaticCast<Editor::AreaData>(EditorData());
}

void ZoneArea::BindMapBlock() {
  const ZoneSpace& space = Parent().Space();
  const float halfW = Data()->W / 2, halfH = Data()->H / 2;
  int32_t x1, y1, x2, y2;
  space.SpaceDiv().Clamp(X() - halfW, Y() - halfH, X() + halfW, Y() + halfH, x1, y1, x2, y2);
  const auto edge = [&](int32_t cells) { return static_cast<float>(cells) * space.SpaceDiv().SpaceCellW; };
  mAABB = {{edge(x1), edge(y1), Z() - BodyHeight()}, {edge(x2 + 1), edge(y2 + 1), Z() + BodyHeight()}};
  for (int32_t x = x1; x <= x2; ++x) {
    for (int32_t y = y1; y <= y2; ++y) space.GetSpaceCellNodeByBlock(x, y)->Area = this;
  }
  const ZoneSpace::Across cells{mAABB.Min.X, mAABB.Min.Y, mAABB.Max.X, mAABB.Max.Y};
  space.ForEach<InstanceZoneObject>(cells, [](InstanceZoneObject& object) {
    object.updateArea();
    return false;
  });
}

ZoneArea* ZoneArea::TouchZ(float z) {
  return std::abs(Z() - z) <= BodyHeight() ? this : nullptr;
}

void ZoneArea::do_onUnitEnter(InstanceZoneObject& obj) {
  if (auto* unit = obj.AsKind<InstanceUnit>()) ReportEnter(*unit);
}

void ZoneArea::do_onUnitLeave(InstanceZoneObject& obj) {
  if (auto* unit = obj.AsKind<InstanceUnit>()) ReportLeave(*unit);
}

void ZoneArea::clearEvents() {
  ClearListeners();
  InstanceFlag::clearEvents();
}

}  // namespace QuarnCore::Game3D::Host
