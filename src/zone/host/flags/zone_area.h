#pragma once

#include "zone/host/flags/instance_flag.h"
#include "zone/host/flags/once_listeners.h"

namespace QuarnCore::Game3D::Host {

// A box of whole cells of the grid; every object knows the area that it is in. It tells of units only, from the first
// step on; while it is off, nobody is in it.
class ZoneArea : public InstanceFlag, public UnitTraffic<ZoneArea, IEditArea> {
 public:
  static constexpr KindOf<ZoneArea> kKind{ObjectKind::Area};
  ZoneArea(InstanceZone& zone, const Ref<Editor::AreaData>& data);

  Ref<Editor::AreaData> Data() const final;
  const BoundingBox& AABB() const final { return mAABB; }
  // Takes its cells, also from areas that were bound before, and with them the objects that are there.
  void BindMapBlock();
  // Itself when the altitude is within its height of its own, else none.
  ZoneArea* TouchZ(float z);

  // For the space, whenever an object's area changes.
  void do_onUnitEnter(InstanceZoneObject& obj);
  void do_onUnitLeave(InstanceZoneObject& obj);

  void update() override;
  void ReleaseReferences() override;
  QUARN_DESCRIBED(ZoneArea);

 protected:
  void clearEvents() override;

 private:
  template <class T>
  void ForEachNear(FunctionRef<void(T&)> action) const;
  bool IsInside(const InstanceUnit& unit) const;

  BoundingBox mAABB;
  ArrayList<Ref<InstanceUnit>> mInside;  // those who were told to have entered
  bool mMustLook = true;                 // for those who have come in unseen
};

}  // namespace QuarnCore::Game3D::Host
