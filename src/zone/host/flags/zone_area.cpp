/*
 * Claims a rectangle of grid cells and turns the space's calls about changed areas into enter and
 * leave reports for units. The visitor list holds the units whose area this is, each with a flag
 * for what was last told, and a report goes out when that flag and IsInside disagree. Calls before
 * the first update only record visitors. From then on update also catches what no call announces,
 * such as the area or a unit being switched off.
 */
#include "zone/host/flags/zone_area.h"

#include <algorithm>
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
  // The box is widened to whole cells, hence the + 1 on the far edge: with cells 2 wide, x1 = 1
  // and x2 = 3 give 2 to 8.
  mAABB = {{edge(x1), edge(y1), Z() - BodyHeight()}, {edge(x2 + 1), edge(y2 + 1), Z() + BodyHeight()}};
  for (int32_t x = x1; x <= x2; ++x) {
    for (int32_t y = y1; y <= y2; ++y) space.GetSpaceCellNodeByBlock(x, y)->Area = this;
  }
  // Comes after the cells are claimed, so that objects already standing there look again with the
  // new owner in place.
  space.ForEach<InstanceZoneObject>(ZoneSpace::CellsOf(mAABB), [](InstanceZoneObject& object) {
    object.updateArea();
    return false;
  });
}

ZoneArea* ZoneArea::TouchZ(float z) {
  return std::abs(Z() - z) <= BodyHeight() ? this : nullptr;
}

bool ZoneArea::IsInside(const InstanceUnit& unit) const {
  return Enable() && unit.AreaHere() == this;
}

ZoneArea::Visitor* ZoneArea::Find(const InstanceUnit& unit) {
  const auto found = std::ranges::find(mVisitors, &unit, [](const Visitor& visitor) { return visitor.unit.get(); });
  return found == mVisitors.end() ? nullptr : &*found;
}

void ZoneArea::TellChange(InstanceUnit& unit) {
  Visitor* const visitor = Find(unit);
  if (!visitor || visitor->told == IsInside(unit)) return;
  // Flipped before the report, so a handler that leads back here finds the state settled and
  // nothing is told twice.
  visitor->told = !visitor->told;
  visitor->told ? ReportEnter(unit) : ReportLeave(unit);
}

void ZoneArea::do_onUnitEnter(InstanceZoneObject& obj) {
  auto* unit = obj.AsKind<InstanceUnit>();
  if (!unit) return;
  if (!Find(*unit)) mVisitors.Add({Hold(*unit)});
  if (mStarted) TellChange(*unit);
}

void ZoneArea::do_onUnitLeave(InstanceZoneObject& obj) {
  auto* unit = obj.AsKind<InstanceUnit>();
  const Visitor* const visitor = unit ? Find(*unit) : nullptr;
  if (!visitor) return;
  // Copied because RemoveAt invalidates the pointer. The entry goes before the report, and a unit
  // that was never told to enter leaves silently.
  const bool told = visitor->told;
  mVisitors.RemoveAt(static_cast<int32_t>(visitor - mVisitors.begin()));
  if (told) ReportLeave(*unit);
}

void ZoneArea::update() {
  mStarted = true;
  // Collected first and handled afterwards, since reports and removals may change mVisitors during
  // the walk.
  const auto changed = ObjectPool().AllocList<Ref<InstanceUnit>>();
  for (const auto& [unit, told] : mVisitors) {
    if (!unit->Enable() || told != IsInside(*unit)) changed->Add(unit);
  }
  for (const auto& unit : *changed) unit->Enable() ? TellChange(*unit) : do_onUnitLeave(*unit);
}

void ZoneArea::clearEvents() {
  ClearListeners();
  InstanceFlag::clearEvents();
}

void ZoneArea::ReleaseReferences() {
  mVisitors.Clear();
  InstanceFlag::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
