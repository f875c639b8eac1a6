#pragma once

#include "zone/host/space/view_shapes.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// A structure that nothing moves or staggers. It shoots at the first enemy it sees, for as long as that is in range.
class InstanceBuilding : public InstanceUnit, protected IViewTriggerListener {
 public:
  InstanceBuilding(InstanceZone& zone, const Host::AddUnit& add);
  void Init(const Host::AddUnit& add) override;

  bool Moveable() const override { return false; }
  bool IsNoneBlock() const override { return true; }
  InstanceUnit* TracingTarget() const { return mTracingTarget.get(); }

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceBuilding);

 protected:
  bool Select(ViewTrigger&, InstanceUnit& unit) override;
  void OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) override;
  void onUpdateAI() override;
  void OnResetAI() override;

 private:
  void ShootAt(InstanceUnit& target);
  void ForgetTarget();

  ViewTriggerSphereBody mViewTrigger;
  Ref<InstanceUnit> mTracingTarget;
};

}  // namespace QuarnCore::Game3D::Host
