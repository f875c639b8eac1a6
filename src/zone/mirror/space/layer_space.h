#pragma once

#include <memory>

#include "geometry/space/space_division.h"
#include "zone/data/templates/skill_template.h"
#include "zone/mirror/objects/object_map.h"

namespace QuarnCore::Game3D::Slave {

class ILayerZoneTerrain;

class LayerSpaceDivision : public Space::SpaceDivision<ILayerZoneEntity> {
 public:
  struct ZoneSpaceCellNode : SpaceCellNode {
    using SpaceCellNode::SpaceCellNode;
    LayerEditorArea* Area = nullptr;
  };

  using SpaceDivision::SpaceDivision;

  std::unique_ptr<SpaceCellNode> CreateSpaceCellNode(int32_t cx, int32_t cy) override {
    return std::make_unique<ZoneSpaceCellNode>(cx, cy);
  }
  ZoneSpaceCellNode& CellAt(int32_t cx, int32_t cy) const {
    return static_cast<ZoneSpaceCellNode&>(Required(GetSpaceCell(cx, cy)));
  }
};

// What is near a place, and what a body touches. A scene may ask for a grid; without one every query visits everything.
// What a query gives is valid until the mirror applies its next message.
class LayerSpace {
 public:
  explicit LayerSpace(LayerZone& zone, const LayerObjectMap& objects) : zone_(zone), objects_(objects) {}

  // A cell is `spaceDivSize` cells of the terrain wide; below 2 there is no grid.
  void Init(const ILayerZoneTerrain& terrain, int32_t spaceDivSize);
  void Dispose() { grid_ = nullptr; }

  LayerSpaceDivision* SpaceDiv() const { return grid_.get(); }
  int32_t SpaceXCount() const { return grid_ ? grid_->SpaceXCount : 0; }
  int32_t SpaceYCount() const { return grid_ ? grid_->SpaceYCount : 0; }
  // Puts it into the cell of its position, and takes it out of all.
  void SwapSpace(ILayerZoneEntity& gu, bool dirty);
  void ClearSpace(ILayerZoneEntity& gu);
  // That of the nearest cell; null without a grid.
  LayerEditorArea* GetAreaByPos(const Vector3& pos) const;

  // ---- Candidates, which may lie outside the range: `bool(T&)` stops at one, which is then given ----

  template <class T, class Predicate>
  T* ForEachNearObjects(float x, float y, Predicate&& stop) const {
    return grid_ ? grid_->ForEachNearObjects<T>(x, y, stop) : objects_.ForEachObjects<T>(stop);
  }
  template <class T, class Predicate>
  T* ForEachNearObjects(float x, float y, float r, Predicate&& stop) const {
    return grid_ ? grid_->ForEachNearObjects<T>(x, y, r, stop) : objects_.ForEachObjects<T>(stop);
  }
  template <class T, class Predicate>
  T* ForEachNearObjectsRect(float x1, float y1, float x2, float y2, Predicate&& stop) const {
    return grid_ ? grid_->ForEachNearObjectsRect<T>(x1, y1, x2, y2, stop) : objects_.ForEachObjects<T>(stop);
  }
  ILayerZoneEntity* ForEachNearStaticBlock(float x, float y, float r, FunctionRef<bool(ILayerZoneEntity&)> stop) const;

  // ---- The nearest in space of those that `bool(T&)` selects; the first among equals ----

  template <class T, class Predicate>
  T* GetNearUnit(const Vector3& pos, float range, Predicate&& select) const {
    Nearest<T> nearest{pos};
    ForEachNearObjects<T>(pos.X, pos.Y, range, [&](T& unit) {
      if (select(unit) && Vector3::DistanceSquared(pos, unit.Position()) <= range * range) nearest.Offer(unit);
      return false;
    });
    return nearest.found;
  }
  template <class T, class Predicate>
  T* GetNearZoneFlag(const Vector3& pos, Predicate&& select) const {
    Nearest<T> nearest{pos};
    objects_.ForEachFlags<T>([&](T& flag) {
      if (select(flag)) nearest.Offer(flag);
    });
    return nearest.found;
  }
  LayerUnit* GetNearTarget(const LayerPlayer& owner, float range, Zone::SkillTemplate::CastTarget expect) const;
  LayerItem* GetNearPickableItem(const LayerPlayer& owner, float range, bool no_touch) const;
  // The bodies need not meet, whatever the last argument says.
  LayerItem* GetNearPickableItem(const LayerPlayer& owner, float range, int32_t itemTemplateID, bool no_touch) const;
  // Appends those within the skill's reach that it may be cast on.
  void GetSkillAttackableUnits(const LayerUnit& src, const Zone::SkillTemplate& skill,
                               ArrayList<LayerUnit*>& list) const;

  // ---- Touches: where the body stands, and for the Try forms where it would ----

  static bool TryTouchObject2(const ILayerZoneEntity& s, const Vector3& pos, const ILayerZoneEntity& d);
  static bool TouchObject2(const ILayerZoneEntity& s, const ILayerZoneEntity& d) {
    return TryTouchObject2(s, s.Position(), d);
  }
  bool TryTouchMap(const LayerUnit& u, const Vector3& pos) const;
  bool TouchMap(const LayerUnit& u) const;
  LayerUnit* TryTouchUnit(const LayerUnit& src, const Vector3& pos) const;
  LayerUnit* TouchUnit(const LayerUnit& src) const;
  ILayerZoneEntity* TryTouchStaticBlock(const LayerUnit& src, const Vector3& pos) const;
  ILayerZoneEntity* TouchStaticBlock(const LayerUnit& src) const;

  // Keeps the nearest of what it is offered.
  template <class T>
  struct Nearest {
    Vector3 to;
    T* found = nullptr;
    float squared = std::numeric_limits<float>::max();

    void Offer(T& object) {
      const float distance = Vector3::DistanceSquared(to, object.Position());
      if (distance < squared) {
        squared = distance;
        found = &object;
      }
    }
  };

 private:
  LayerItem* NearestItem(const LayerPlayer& owner, float range, FunctionRef<bool(LayerItem&)> select) const;

  LayerZone& zone_;
  const LayerObjectMap& objects_;
  std::unique_ptr<LayerSpaceDivision> grid_;
};

}  // namespace QuarnCore::Game3D::Slave
