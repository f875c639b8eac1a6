/*
 * Keeps the grid of a zone up to date and answers which obstacles an object touches. Init has to
 * come first, since the queries go straight to the grid. A move goes through swapSpace, which
 * changes the cell, then tells the object and then the zone; swapArea does the like for areas. The
 * obstacle queries take candidates from nearby cells and leave the decision to an exact test.
 */
#include "zone/host/space/zone_space.h"

#include <algorithm>

#include "zone/data/shapes/zone_shapes.h"
#include "zone/host/combat/collider.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

ZoneSpace::ZoneSpace(InstanceZone& zone) : zone_(zone), pool_(zone.ObjectPool()) {}
ZoneSpace::~ZoneSpace() = default;

void ZoneSpace::Init() {
  auto grid = ZoneHostFactory::Factory().CreateSpaceDivision(zone_);
  Required(grid.get()).Init();
  // Stored only after its own Init has returned. If that throws, mSpaceDiv stays null and Dispose
  // has nothing to do.
  mSpaceDiv = std::move(grid);
}

void ZoneSpace::ClearPosDirty() {
  if (mSpaceDiv->IsNearPosDirty()) mSpaceDiv->ClearPosDirty();
}

void ZoneSpace::Dispose() {
  if (!mSpaceDiv) return;
  // The cells only point to their areas, so the pointers are cleared here and no area is deleted.
  mSpaceDiv->ForEachSpaceCellNodes([](auto& cell) { static_cast<ZoneSpaceCellNode&>(cell).Area = nullptr; });
  mSpaceDiv->Dispose();
}

ZoneArea* ZoneSpace::GetAreaByPos(const Vector3& pos) const {
  int32_t bx = 0, by = 0;
  mSpaceDiv->Clamp(pos.X, pos.Y, bx, by);
  // A place off the grid is given the cell at the edge. With 10 columns, block 10 becomes 9 and
  // block -1 becomes 0.
  const ZoneSpaceCellNode* cell = GetSpaceCellNodeByBlock(std::max(0, std::min(bx, SpaceXCount() - 1)),
                                                          std::max(0, std::min(by, SpaceYCount() - 1)));
  return cell ? cell->Area : nullptr;
}

ZoneArea* ZoneSpace::GetArea(const VoxelLayer& layer) const {
  return GetAreaByPos(layer.UpwardCenterPos());
}

bool ZoneSpace::swapSpace(ZoneSpaceUserTag& tag) {
  InstanceZonePosition& obj = tag.UserTag();
  // Read before the swap, which changes the cell that the tag gives.
  ZoneSpaceCellNode* const old = tag.Cell();
  // False means the cell is the same, and then neither the object nor the zone is told.
  if (!mSpaceDiv->SwapSpace(tag, obj.X(), obj.Y(), true)) return false;
  if (auto* object = obj.AsKind<InstanceZoneObject>()) object->onSwapSpace(tag.Cell());
  zone_.OnObjectSpaceChanged(zone_, obj, old, tag.Cell());
  return true;
}

void ZoneSpace::swapArea(InstanceZoneObject& obj, ZoneArea* old, ZoneArea* now) {
  // Either area may be null, for an object that comes from none or goes to none. The two are not
  // compared, so passing the same area twice would report a leave and an enter.
  if (old) old->do_onUnitLeave(obj);
  if (now) now->do_onUnitEnter(obj);
  zone_.OnObjectAreaChanged(zone_, obj, old, now);
}

bool ZoneSpace::TouchFootprint(const VoxelCylinder& body, const InstanceZonePosition& d) {
  // Heights must overlap and the centre of the body must lie in the footprint; its radius doesn't
  // count. A body of radius 1 whose centre is 0.5 outside doesn't touch.
  return body.Overlaps(d.Z(), d.BodyHeight()) && d.ZoneShape()->Include(body.Center.X, body.Center.Y);
}

bool ZoneSpace::TouchPositions(const InstanceZonePosition& s, const InstanceZonePosition& d) {
  return &s != &d && Collider::Intersects(s.Position(), s.BodySize(), d.Position(), d.BodySize());
}

// Here and below the touch comes first, since nearly all neighbours fail it.
InstanceUnit* ZoneSpace::IntersectNearUnit(const InstanceZonePosition& a, bool ignoreStatic) const {
  // No radius is given, so the search covers the object's own cell and the neighbouring ones.
  return Find<InstanceUnit>(Around{a.X(), a.Y()}, [&](const InstanceUnit& other) {
    return TouchObject2(a, other) && other.IntersectObj() && !(ignoreStatic && other.IsStaticBlock());
  });
}

InstanceZonePosition* ZoneSpace::IntersectNearStaticBlockable(const InstanceZoneEntity& a, const Vector3& from) const {
  return ForEachNearStaticBlock(a.X(), a.Y(), a.BodyBlockSize(), [&](const InstanceZonePosition& obstacle) {
    const auto* unit = obstacle.AsKind<InstanceUnit>();
    // A unit of the same group blocks for as long as it is touched, wherever the move began. A
    // decoration blocks only a move that newly enters it.
    return unit ? TouchObject2(a, *unit) && unit->Group() == a.Group() : IsEntered(obstacle, a, from);
  });
}

InstanceZonePosition* ZoneSpace::EnteredDecoration(const InstanceZoneEntity& a, const Vector3& from) const {
  return ForEachNearStaticBlock(a.X(), a.Y(), a.BodyBlockSize(), [&](const InstanceZonePosition& obstacle) {
    // Units are refused by kind before the touch test, so they never end the search.
    return !obstacle.Is(ObjectKind::Unit) && IsEntered(obstacle, a, from);
  });
}

// One that has closed on somebody lets him out.
bool ZoneSpace::IsEntered(const InstanceZonePosition& decoration, const InstanceZoneEntity& a, const Vector3& from) {
  // The same body is tested now and at `from`. For two bodies of radius 1 at equal height, moving
  // from distance 3 to 1.5 enters, while moving from 1.5 to 1.2 doesn't, as they touched already.
  return TouchObject2(a, decoration) && !Touches({from, a.BodyBlockSize(), a.BodyHeight()}, decoration);
}

}  // namespace QuarnCore::Game3D::Host
