#include "zone/host/flags/zone_area.h"

#include <cmath>
#include <utility>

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
  ForEachNear<InstanceZoneObject>([](InstanceZoneObject& object) { object.updateArea(); });
}

template <class T>
void ZoneArea::ForEachNear(FunctionRef<void(T&)> action) const {
  Parent().Space().ForEach<T>(ZoneSpace::CellsOf(mAABB), [&](T& object) {
    action(object);
    return false;
  });
}

ZoneArea* ZoneArea::TouchZ(float z) {
  return std::abs(Z() - z) <= BodyHeight() ? this : nullptr;
}

bool ZoneArea::IsInside(const InstanceUnit& unit) const {
  return Enable() && unit.AreaHere() == this;
}

void ZoneArea::do_onUnitEnter(InstanceZoneObject& obj) {
  auto* unit = obj.AsKind<InstanceUnit>();
  mMustLook = mMustLook || !Enable();
  if (!unit || mMustLook || !IsInside(*unit) || mInside.Contains(Hold(*unit))) return;
  mInside.Add(Hold(*unit));
  ReportEnter(*unit);
}

void ZoneArea::do_onUnitLeave(InstanceZoneObject& obj) {
  auto* unit = obj.AsKind<InstanceUnit>();
  if (unit && mInside.Remove(Hold(*unit))) ReportLeave(*unit);
}

void ZoneArea::update() {
  if (Enable() && std::exchange(mMustLook, false)) {
    ForEachNear<InstanceUnit>([this](InstanceUnit& unit) { do_onUnitEnter(unit); });
  }
  const auto inside = ObjectPool().AllocList<Ref<InstanceUnit>>(mInside);
  for (const auto& unit : *inside) {
    if (IsInside(*unit)) continue;
    mMustLook = true;  // one that comes back before the position pass has not changed its area
    do_onUnitLeave(*unit);
  }
}

void ZoneArea::clearEvents() {
  ClearListeners();
  InstanceFlag::clearEvents();
}

void ZoneArea::ReleaseReferences() {
  mInside.Clear();
  InstanceFlag::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
