#include "zone/host/kinds/instance_manual.h"

#include "zone/data/messages/actions/move_actions.h"
#include "zone/host/kinds/client_input.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/states/orders.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceManual) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceManual", Base<InstanceUnit>, Implements<IZoneManualUnit>);
}

void InstanceManual::FocuseAttack(const Ref<IZoneUnit>& target) {
  if (auto* const unit = dynamic_cast<InstanceUnit*>(target.get())) {
    changeState(New<StateFollowAndAttack>(*this, *unit, CastTarget::Enemy, false));
  }
}

void InstanceManual::QueueIdle(float timeSEC, OrderDone done) {
  States().queueState(NewIdleOrder(*this, OrderKind::Queued, timeSEC, std::move(done)));
}

void InstanceManual::QueueDoAction(float timeSEC, const Text& actionName, OrderDone done) {
  States().queueState(NewActionOrder(*this, OrderKind::Queued, timeSEC, actionName, std::move(done)));
}

void InstanceManual::QueueMoveTo(const Vector3& pos, OrderDone done) {
  States().queueState(NewMoveOrder(*this, OrderKind::Queued, pos, std::move(done)));
}

void InstanceManual::QueueLaunchSkill(int32_t skillID, bool random, OrderDone done) {
  States().queueState(NewSkillOrder(*this, OrderKind::Queued, skillID, random, std::move(done)));
}

void InstanceManual::Wait(float timeSEC, OrderDone done) {
  if (mWaitCommand) EndWait();
  mWaitCommand.emplace(std::move(done), TruncateToInt(timeSEC * 1000));
}

// It is forgotten before the callback runs, which may begin the next wait.
void InstanceManual::EndWait() {
  const OrderDone done = std::move(mWaitCommand->Tag);
  mWaitCommand.reset();
  if (done) done();
}

void InstanceManual::onUpdateAI() {
  if (mWaitCommand && mWaitCommand->Update(Parent().UpdateIntervalMS())) EndWait();
}

void InstanceManual::onAction(const Ref<Zone::ObjectAction>& act) {
  if (IsDead() || !HasSoundNumbers(*act)) return;
  if (As<Zone::UnitStopMoveAction>(act)) {
    DoSomething();
  } else if (const auto launch = As<Zone::UnitLaunchSkillRequest>(act)) {
    Caster().launchSkill(launch->SkillID, LaunchParamOf(*launch));
  }
}

void InstanceManual::ReleaseReferences() {
  mWaitCommand.reset();
  InstanceUnit::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
