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
  // Somebody whose area it is, by the space's last look, and whether he was told to have entered.
  struct Visitor {
    Ref<InstanceUnit> unit;
    bool told = false;
  };

  Visitor* Find(const InstanceUnit& unit);
  bool IsInside(const InstanceUnit& unit) const;
  void TellChange(InstanceUnit& unit);

  BoundingBox mAABB;
  ArrayList<Visitor> mVisitors;
  bool mStarted = false;
};

}  // namespace QuarnCore::Game3D::Host
