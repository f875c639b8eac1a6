#pragma once

#include <vector>

#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// A unit that scripts drive: it carries out their orders one after another, and idles between them. Orders that it gets
// before it is awake, or as a corpse, wait until it can. The callbacks of those that are still queued when its AI is
// reset never run.
class InstanceManual : public InstanceUnit, public virtual IZoneManualUnit {
 public:
  InstanceManual(InstanceZone& zone, const Host::AddUnit& add) : InstanceUnit(zone, add) {}

  // It may stand in for a player.
  using InstanceUnit::SetPlayerUUID;

  // Not queued: the chase is offered at once.
  void FocuseAttack(const Ref<IZoneUnit>& target) override;
  void QueueIdle(float timeSEC, OrderDone done) override;
  void QueueDoAction(float timeSEC, const Text& actionName, OrderDone done) override;
  void QueueMoveTo(const Vector3& pos, OrderDone done) override;
  void QueueLaunchSkill(int32_t skillID, bool random, OrderDone done) override;
  void Wait(float timeSEC, OrderDone done) override;

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceManual);

 protected:
  void onUpdateAI() override;
  void onAction(const Ref<Zone::ObjectAction>& act) override;

 private:
  using Waits = std::vector<TimeExpireOf<OrderDone>>;
  // Takes those from `first` on out of the list, because their callbacks may begin others.
  Waits TakeWaits(Waits::iterator first);
  void Complete(const Waits& over);

  Waits mWaitCommands;  // more than one when the end of a wait has begun another
  // Those in front that a callback leaves alone: rows of waits would end one another over and over.
  std::ptrdiff_t others_waits_ = 0;
};

}  // namespace QuarnCore::Game3D::Host
