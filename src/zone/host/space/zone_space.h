#pragma once

#include <memory>
#include <type_traits>

#include "zone/host/space/zone_space_division.h"

namespace QuarnCore::Game3D::Host {

// Who is where in a zone. The grid holds units, ground items and blocking decorations, never spells; an object that
// moves changes its cell in the step's position pass.
//
// The order of every query is behaviour: around a point its own cell first, then the neighbours from the last to the
// first; within a cell the oldest entry first. Only objects that are a T are offered.
class ZoneSpace {
 public:
  explicit ZoneSpace(InstanceZone& zone);
  ~ZoneSpace();
  void Init();
  // Ends the step of the grid.
  void ClearPosDirty();
  void Dispose();

  ZoneSpaceDivision& SpaceDiv() const { return *mSpaceDiv; }
  int32_t SpaceXCount() const { return mSpaceDiv->SpaceXCount; }
  int32_t SpaceYCount() const { return mSpaceDiv->SpaceYCount; }
  // Null off the grid.
  ZoneSpaceCellNode* GetSpaceCellNode(float x, float y) const {
    return static_cast<ZoneSpaceCellNode*>(mSpaceDiv->GetSpaceCellNode(x, y));
  }
  ZoneSpaceCellNode* GetSpaceCellNodeByBlock(int32_t bx, int32_t by) const {
    return static_cast<ZoneSpaceCellNode*>(mSpaceDiv->GetSpaceCell(bx, by));
  }
  // Of the nearest cell.
  ZoneArea* GetAreaByPos(const Vector3& pos) const;
  ZoneArea* GetArea(const VoxelLayer& layer) const;

  // True when the object changed its cell.
  bool swapSpace(ZoneSpaceUserTag& tag);
  void clearSpace(ZoneSpaceUserTag& tag) { mSpaceDiv->ClearSpace(tag); }
  void swapArea(InstanceZoneObject& obj, ZoneArea* old, ZoneArea* now);

  // Whether anything entered or left a cell near the place in this step.
  bool IsNearChanged(float x, float y) const { return mSpaceDiv->IsNearPosDirty(x, y); }
  bool IsNearChanged(float x, float y, float r) const { return mSpaceDiv->IsNearPosDirty(x, y, r); }
  bool IsNearChanged(float x1, float y1, float x2, float y2) const { return mSpaceDiv->IsNearPosDirty(x1, y1, x2, y2); }

  // ---- Places: the cells that a query visits, which are more than the place itself ----

  struct Around {  // a cell and its neighbours; more for a radius of a cell or larger
    float x, y, r = 0;
  };
  struct Across {  // a rectangle grown by `wide`, and by one cell
    float x1, y1, x2, y2, wide = 0;
  };
  static Around CellsOf(const BoundingSphere& s) { return {s.Center.X, s.Center.Y, s.Radius}; }
  static Around CellsOf(const VoxelCylinder& s) { return {s.Center.X, s.Center.Y, s.Radius}; }
  static Around CellsOf(const VoxelFan& s) { return {s.Center.X, s.Center.Y, s.Radius}; }
  static Across CellsOf(const BoundingBox& s) { return {s.Min.X, s.Min.Y, s.Max.X, s.Max.Y}; }
  static Across CellsOf(const VoxelStripe& s) { return {s.LineP.X, s.LineP.Y, s.LineQ.X, s.LineQ.Y, s.LineRaidus}; }
  static Across CellsOf(const VoxelRectStripe& s) { return {s.LineP.X, s.LineP.Y, s.LineQ.X, s.LineQ.Y, s.LineRaidus}; }

  // ---- Queries whose tests only look: they must not move, add or remove anything ----

  // The first for which `test(T&)` holds.
  template <class T, class Place, class Test>
  T* Find(const Place& place, Test&& test) const {
    T* found = nullptr;
    Walk(place, [&](InstanceZonePosition& object) {
      T* candidate = object.AsKind<T>();
      if (candidate && test(*candidate)) found = candidate;
      return found != nullptr;
    });
    return found;
  }
  // Appends those for which `test(T&)` holds, and gives their number.
  template <class T, class Place, class Test>
  int32_t Collect(const Place& place, Test&& test, ArrayList<T*>& list) const {
    const int32_t before = list.Count();
    Find<T>(place, [&](T& object) {
      if (test(object)) list.Add(&object);
      return false;
    });
    return list.Count() - before;
  }
  // For a box, cylinder, sphere, fan, stripe or rectangular stripe; `touch(T&, shape)` is mostly one of Collider.
  template <class T, class Shape, class Touch>
  int32_t GetObjectsIn(Touch&& touch, const Shape& shape, ArrayList<T*>& list) const {
    return Collect<T>(
        CellsOf(shape), [&](T& object) { return touch(object, shape); }, list);
  }
  template <class T, class Shape, class Touch>
  int32_t GetObjectsCountIn(Touch&& touch, const Shape& shape) const {
    int32_t count = 0;
    Find<T>(CellsOf(shape), [&](T& object) {
      if (touch(object, shape)) ++count;
      return false;
    });
    return count;
  }
  // The first present obstacle for which the predicate holds.
  template <class Predicate>
  InstanceZonePosition* ForEachNearStaticBlock(float x, float y, float r, Predicate&& predicate) const {
    InstanceZonePosition* found = nullptr;
    mSpaceDiv->ForEachNearSpaceCellNodes(x, y, r, [&](ZoneSpaceDivision::SpaceCellNode& cell) {
      return (found = static_cast<ZoneSpaceCellNode&>(cell).ForEachStaticBlockable(predicate)) != nullptr;
    });
    return found;
  }

  // ---- Walks whose actions may do anything, over a list made beforehand ----
  // `action(T&)` answers true to stop; the result is the object at which it did.

  template <class T, class Place, class Action>
  T* ForEach(const Place& place, Action&& action) const {
    const auto near = pool_.AllocList<T*>();
    Collect<T>(
        place, [](T&) { return true; }, *near);
    for (T* object : *near) {
      if (action(*object)) return object;
    }
    return nullptr;
  }
  template <class T, class Action>
  T* ForEachNearObjects(float x, float y, Action&& action) const {
    return ForEach<T>(Around{x, y}, action);
  }
  template <class T, class Action>
  T* ForEachNearObjects(float x, float y, float r, Action&& action) const {
    return ForEach<T>(Around{x, y, r}, action);
  }

  // ---- Touch. Nothing touches itself. ----

  // By the footprint of `d` when it has one, else by both bodies.
  static bool Touches(const VoxelCylinder& body, const InstanceZonePosition& d) {
    return d.ZoneShape() ? TouchFootprint(body, d) : body.Intersects(d.VoxelBody());
  }
  static bool TouchObject2(const InstanceZonePosition& s, const InstanceZonePosition& d) {
    return &s != &d && Touches(s.VoxelBody(), d);
  }
  // For what is not in the grid: whether the positions are within both radii.
  static bool TouchPositions(const InstanceZonePosition& s, const InstanceZonePosition& d);
  // The first unit around `a` that collides with objects and that `a` touches.
  InstanceUnit* IntersectNearUnit(const InstanceZonePosition& a, bool ignoreStatic) const;
  // The first obstacle that `a` touches: a unit of its own group, or a decoration that it didn't touch at `from`.
  InstanceZonePosition* IntersectNearStaticBlockable(const InstanceZoneEntity& a, const Vector3& from) const;
  // The first of these decorations.
  InstanceZonePosition* EnteredDecoration(const InstanceZoneEntity& a, const Vector3& from) const;

 private:
  static bool TouchFootprint(const VoxelCylinder& body, const InstanceZonePosition& d);
  static bool IsEntered(const InstanceZonePosition& decoration, const InstanceZoneEntity& a, const Vector3& from);

  template <class Visit>
  void Walk(const Around& place, Visit&& visit) const {
    mSpaceDiv->ForEachNearObjects(place.x, place.y, place.r, visit);
  }
  template <class Visit>
  void Walk(const Across& place, Visit&& visit) const {
    mSpaceDiv->ForEachNearObjectsRectWide(place.x1, place.y1, place.x2, place.y2, place.wide, visit);
  }

  InstanceZone& zone_;
  AbstractCollectionPool& pool_;
  std::unique_ptr<ZoneSpaceDivision> mSpaceDiv;
};

}  // namespace QuarnCore::Game3D::Host
