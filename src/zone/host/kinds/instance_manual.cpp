/*
 * Carries out script orders on a unit. The Queue methods wrap each order and its callback in a
 * state and append it to the unit's state queue, while FocuseAttack offers its chase without
 * queueing. Waits live outside that queue, in a list that onUpdateAI counts down, so they run
 * alongside whatever state is current. Ended waits leave the list before Complete runs their
 * callbacks, since a callback may call Wait again.
 */
#include "zone/host/kinds/instance_manual.h"

#include <algorithm>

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
  // A null target, or one that isn't an InstanceUnit, is ignored.
  if (auto* const unit = dynamic_cast<InstanceUnit*>(target.get())) {
    States().orderState(New<StateFollowAndAttack>(*this, *unit, CastTarget::Enemy, false));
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
  // A new wait ends earlier ones at once and runs their callbacks first. Outside a callback
  // others_waits_ is 0, so that means the whole list. In a callback that started with two waits
  // still running it is 2, and only what this callback has begun itself is ended. The min keeps
  // the iterator valid if the list has shrunk since.
  Complete(TakeWaits(mWaitCommands.begin() + std::min(others_waits_, std::ssize(mWaitCommands))));
  mWaitCommands.emplace_back(std::move(done), TruncateToInt(timeSEC * 1000));
}

InstanceManual::Waits InstanceManual::TakeWaits(Waits::iterator first) {
  const Waits taken(first, mWaitCommands.end());
  mWaitCommands.erase(first, mWaitCommands.end());
  return taken;
}

void InstanceManual::Complete(const Waits& over) {
  for (const auto& wait : over) {
    // The old count is put back afterwards, so a Wait nested in a callback leaves the outer
    // callback's limit intact.
    const auto outer = std::exchange(others_waits_, std::ssize(mWaitCommands));
    if (wait.Tag) Parent().Guarded(wait.Tag);
    others_waits_ = outer;
  }
}

void InstanceManual::onUpdateAI() {
  for (auto& wait : mWaitCommands) wait.Update(Parent().UpdateIntervalMS());
  // Stable, so that waits ending in the same step call back in the order they began.
  const auto over = std::ranges::stable_partition(mWaitCommands, [](const auto& wait) { return !wait.IsEnd(); });
  Complete(TakeWaits(over.begin()));
}

void InstanceManual::onAction(const Ref<Zone::ObjectAction>& act) {
  if (IsDead() || !IsSound(*act)) return;
  if (As<Zone::UnitStopMoveAction>(act)) {
    DoSomething();
  } else if (const auto launch = As<Zone::UnitLaunchSkillRequest>(act)) {
    Caster().launchSkill(launch->SkillID, LaunchParamOf(*launch));
  }
}

void InstanceManual::ReleaseReferences() {
  // Waits that are still running are dropped without their callbacks.
  mWaitCommands.clear();
  InstanceUnit::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
