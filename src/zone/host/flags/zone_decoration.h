#pragma once

#include "zone/host/flags/instance_flag.h"
#include "zone/host/space/zone_space_division.h"

namespace QuarnCore::Game3D::Host {

// Scenery that the clients show while it is switched on, and that may block the way.
class ZoneDecoration : public InstanceFlag, public IEditDecoration {
 public:
  static constexpr KindOf<ZoneDecoration> kKind{ObjectKind::Decoration};
  ZoneDecoration(InstanceZone& zone, const Ref<Editor::DecorationData>& data);

  Ref<Editor::DecorationData> Data() const final;
  int32_t BlockValue() const;
  bool IsStaticBlock() const override { return StaticBlockable() && Enable(); }
  // Whether the object stands in its footprint, at its height.
  virtual bool Touch(const InstanceZonePosition& object) const;
  // Puts the unit in its place, with its facing and its footprint.
  void LendShapeTo(InstanceUnit& unit) const;

  void onAdded() override;
  QUARN_DESCRIBED(ZoneDecoration);

 protected:
  void Disposing() override;

 private:
  ZoneSpaceUserTag mCurrentSpaceTag{*this};
};

}  // namespace QuarnCore::Game3D::Host
