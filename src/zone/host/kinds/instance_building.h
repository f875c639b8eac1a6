#pragma once

#include "zone/host/space/view_shapes.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// A structure that nothing moves or staggers. It shoots at the first enemy it sees, and sees only whom it can hurt:
// those within its guard range whom one of its skills reaches. While those skills cool down, or cost too much, it turns
// to whom another reaches.
class InstanceBuilding : public InstanceUnit, protected IViewTriggerListener {
 public:
  InstanceBuilding(InstanceZone& zone, const Host::AddUnit& add);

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
  bool CanHurt(const InstanceUnit& unit, AttackReason reason) const;
  bool IsInRange(const InstanceUnit& unit) const;
  void ShootAt(InstanceUnit& target);
  InstanceUnit* FindWhomItCanHurtNow() const;
  // It watches while it stands, is armed and has no target.
  void UpdateWatch();

  ViewTriggerSphereBody mViewTrigger;
  Ref<InstanceUnit> mTracingTarget;
};

}  // namespace QuarnCore::Game3D::Host
