/*
 * Finds what lies near a place in the mirrored zone and tells what a body touches there. A query
 * walks candidates, taken from the grid when Init has made one and from the object map otherwise,
 * and a callback that returns true ends the walk with that object. Candidates are only roughly
 * near, so the callbacks make the finer tests of attackability, reach or contact. With a grid, an
 * entity that moves has to be passed to SwapSpace, since the grid finds it by its cell.
 */
#include "zone/mirror/space/layer_space.h"

#include "geometry/shapes/collision_math.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/objects/layer_item.h"

namespace QuarnCore::Game3D::Slave {

// With terrain cells 0.5 wide and a spaceDivSize of 8, a grid cell is 4 wide. The early return
// makes no grid, which SpaceXCount and SpaceYCount then report as 0.
void LayerSpace::Init(const ILayerZoneTerrain& terrain, int32_t spaceDivSize) {
  if (spaceDivSize < 2) return;
  const float side = terrain.GridCellSize() * static_cast<float>(spaceDivSize);
  grid_ = std::make_unique<LayerSpaceDivision>(terrain.TotalWidth(), terrain.TotalHeight(), side, side);
  grid_->Init();
}

// The cell depends on X and Y alone, so entities at different heights over one spot share it.
void LayerSpace::SwapSpace(ILayerZoneEntity& gu, bool dirty) {
  const Vector3 pos = gu.Position();
  if (grid_) grid_->SwapSpace(gu.CurrentCellNode(), pos.X, pos.Y, dirty);
}

void LayerSpace::ClearSpace(ILayerZoneEntity& gu) {
  if (grid_) grid_->ClearSpace(gu.CurrentCellNode());
}

// The counts are 0 without a grid, so this test also guards the use of grid_ below.
LayerEditorArea* LayerSpace::GetAreaByPos(const Vector3& pos) const {
  if (SpaceXCount() < 1 || SpaceYCount() < 1) return nullptr;
  int32_t cx, cy;
  grid_->Clamp(pos.X, pos.Y, cx, cy);
  // Holds the index within the cells that exist: with 10 columns, 10 becomes 9 and -1 becomes 0.
  return grid_->CellAt(std::clamp(cx, 0, SpaceXCount() - 1), std::clamp(cy, 0, SpaceYCount() - 1)).Area;
}

// The wrapper tests IsStaticBlock first, so `stop` sees blocking entities only. Without a grid,
// units are tried before decorations, and the first one accepted is the result.
ILayerZoneEntity* LayerSpace::ForEachNearStaticBlock(float x, float y, float r,
                                                     FunctionRef<bool(ILayerZoneEntity&)> stop) const {
  const auto blocks = [&](ILayerZoneEntity& entity) { return entity.IsStaticBlock() && stop(entity); };
  if (grid_) return grid_->ForEachNearObjects(x, y, r, blocks);
  if (LayerUnit* unit = objects_.ForEachUnits(blocks)) return unit;
  return objects_.FindFlag<LayerEditorDecoration>(blocks);
}

LayerUnit* LayerSpace::GetNearTarget(const LayerPlayer& owner, float range,
                                     Zone::SkillTemplate::CastTarget expect) const {
  return GetNearUnit<LayerUnit>(owner.Position(), range,
                                [&](LayerUnit& unit) { return zone_.IsAttackable(owner, unit, expect); });
}

// The callback returns false for every item, so the walk goes on to the end and the nearest is
// found, not merely the first that `select` takes.
LayerItem* LayerSpace::NearestItem(const LayerPlayer& owner, float range, FunctionRef<bool(LayerItem&)> select) const {
  Nearest<LayerItem> nearest{owner.Position()};
  ForEachNearObjects<LayerItem>(owner.X(), owner.Y(), range, [&](LayerItem& item) {
    if (select(item)) nearest.Offer(item);
    return false;
  });
  return nearest.found;
}

LayerItem* LayerSpace::GetNearPickableItem(const LayerPlayer& owner, float range, bool no_touch) const {
  return NearestItem(owner, range, [&](LayerItem& item) { return zone_.IsPickableItem(owner, item, no_touch); });
}

LayerItem* LayerSpace::GetNearPickableItem(const LayerPlayer& owner, float range, int32_t itemTemplateID, bool) const {
  return NearestItem(owner, range, [&](LayerItem& item) {
    return item.TemplateID() == itemTemplateID && zone_.IsPickableItem(owner, item, true);
  });
}

// The list is not cleared first. The unit's hit size extends the reach: at range 10, a unit whose
// centre is 11 away and whose hit size is 2 still counts.
void LayerSpace::GetSkillAttackableUnits(const LayerUnit& src, const Zone::SkillTemplate& skill,
                                         ArrayList<LayerUnit*>& list) const {
  const float range = src.GetSkillAttackRange(skill);
  ForEachNearObjects<LayerUnit>(src.X(), src.Y(), range, [&](LayerUnit& unit) {
    if (zone_.IsAttackable(src, unit, skill.ExpectTarget) &&
        Geometry::CollisionMath::SphereIntersectSphere(src.Position(), range, unit.Position(), unit.BodyHitSize())) {
      list.Add(&unit);
    }
    return false;
  });
}

// Without a zone shape, the whole cylinder of `s` is tested against the other body. With one, only
// the point `pos` has to lie in its outline, so the radius of `s` plays no part.
bool LayerSpace::TryTouchObject2(const ILayerZoneEntity& s, const Vector3& pos, const ILayerZoneEntity& d) {
  if (&s == &d) return false;
  const IZoneShape* shape = d.ZoneShape();
  if (!shape) return Geometry::VoxelCylinder(pos, s.RadiusSize(), s.BodyHeight()).Intersects(d.VoxelBody());
  return CMath::IsIntersectW(s.Position().Z, s.BodyHeight(), d.Position().Z, d.BodyHeight()) &&
         shape->Include(pos.X, pos.Y);
}

// Tests the single point; the unit's width and height do not count.
bool LayerSpace::TryTouchMap(const LayerUnit&, const Vector3& pos) const {
  return zone_.Terrain3D()->TouchMapByPos(pos);
}
bool LayerSpace::TouchMap(const LayerUnit& u) const {
  return TryTouchMap(u, u.Position());
}

// Gives the first unit met that touches, which need not be the nearest. Units whose TouchObj is
// false are passed through.
LayerUnit* LayerSpace::TryTouchUnit(const LayerUnit& src, const Vector3& pos) const {
  return ForEachNearObjects<LayerUnit>(pos.X, pos.Y, src.BodyBlockSize(), [&](LayerUnit& unit) {
    return unit.TouchObj() && TryTouchObject2(src, pos, unit);
  });
}
LayerUnit* LayerSpace::TouchUnit(const LayerUnit& src) const {
  return TryTouchUnit(src, src.Position());
}

// A disabled decoration, and a unit that is down or passable, is no static block to begin with.
ILayerZoneEntity* LayerSpace::TryTouchStaticBlock(const LayerUnit& src, const Vector3& pos) const {
  return ForEachNearStaticBlock(pos.X, pos.Y, src.BodyBlockSize(),
                                [&](ILayerZoneEntity& block) { return TryTouchObject2(src, pos, block); });
}
ILayerZoneEntity* LayerSpace::TouchStaticBlock(const LayerUnit& src) const {
  return TryTouchStaticBlock(src, src.Position());
}

}  // namespace QuarnCore::Game3D::Slave
