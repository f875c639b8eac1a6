/*
 * Runs the guard's whole step first, then ends the life once its time is up or the summoner is
 * dead.
 */
#include "zone/host/kinds/guard/instance_summon.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceSummon) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceSummon", Base<InstanceGuard>);
}

void InstanceSummon::onUpdateAI() {
  InstanceGuard::onUpdateAI();
  // Without a summoner only the time counts.
  if (PassTimeMS() >= Info()->LifeTimeMS || (summoner_ && summoner_->IsDead())) Health().EndLife();
}

void InstanceSummon::ReleaseReferences() {
  summoner_ = nullptr;
  InstanceGuard::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
