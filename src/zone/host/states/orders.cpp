/*
 * Turns orders to a unit into states: to wait, to show an action, to move to a place or to launch
 * a skill. The common base decides what may replace an order and calls its callback once when the
 * order stops, while the derived classes carry it out and tell when it is over. An order that is
 * over marks itself so first and then asks the unit to decide, since until that mark is set it
 * would refuse the next state. The functions at the end are the way to create them.
 */
#include "zone/host/states/orders.h"

#include <algorithm>
#include <optional>

#include "zone/data/messages/events/unit_events.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/movement/move_ai.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

class OrderState : public State {
 public:
  std::string_view ClassName() const final { return name_; }

  // True lets the new state in. A forced order gives way at once to death, rebirth and stun; a
  // queued one holds even against these until it is carried out or the unit is dead.
  bool onBlock(State& newState) override {
    const bool fate = newState.Is(StateKind::Dead) || newState.Is(StateKind::Rebirth) || newState.Is(StateKind::Stun);
    return (fate && Is(StateKind::Forced)) || unit.IsDead() || IsCarriedOut();
  }

 protected:
  struct Names {
    std::string_view forced, queued;
  };

  OrderState(InstanceUnit& owner, OrderKind kind, Names names, OrderDone done)
      : State(owner), done_(std::move(done)), name_(kind == OrderKind::Forced ? names.forced : names.queued) {
    if (kind == OrderKind::Forced) MarkKind(StateKind::Forced);
    // Tied to the stop of the state and not to success, so an order that is interrupted reports as
    // well. The cast holds because the handler is added to this very object.
    if (done_) AddStopOnce([](InstanceUnit&, State& order) { static_cast<OrderState&>(order).Report(); });
  }

  virtual bool IsCarriedOut() const = 0;

  void Disposing() final {
    State::Disposing();
    // Drops the callback without calling it, along with what it has captured.
    done_ = nullptr;
  }

  OrderDone done_;

 private:
  void Report() {
    // Emptied before the call, so that it can't run twice even if the callback itself stops the
    // order; the local copy keeps it alive while it runs.
    if (const OrderDone done = std::exchange(done_, nullptr)) done();
  }

  // Only a view, so the names passed in must outlive the state, as string literals do.
  const std::string_view name_;
};

class IdleOrderState : public OrderState {
 public:
  // Seconds become whole milliseconds, cut and not rounded: 1.5 gives 1500, and 0.0004 gives 0.
  IdleOrderState(InstanceUnit& owner, OrderKind kind, float timeSEC, OrderDone done,
                 Names names = {"ForceStateIdleTime", "QueueStateIdleTime"})
      : OrderState(owner, kind, names, std::move(done)), mIdleTime(TruncateToInt(timeSEC * 1000)) {}

 private:
  bool IsCarriedOut() const final { return over_; }
  void onStart() override { unit.SetActionStatus(UnitActionStatus::Idle); }

  void onUpdate() final {
    over_ = mIdleTime.Update(zone.UpdateIntervalMS());
    if (over_) unit.DoSomething();
  }

  TimeExpire mIdleTime;
  bool over_ = false;  // not the timer's own end: an order of no time would be replaced before it has started
};

class ActionOrderState final : public IdleOrderState {
 public:
  ActionOrderState(InstanceUnit& owner, OrderKind kind, float timeSEC, Text actionName, OrderDone done)
      : IdleOrderState(owner, kind, timeSEC, std::move(done), {"ForceStateActionTime", "QueueStateActionTime"}),
        ActionName(std::move(actionName)) {}

 private:
  // Replaces the base's start, so the unit's action status is left as it is; the event carries the
  // action, and the inherited timer ends the order.
  void onStart() override { unit.PostEvent(New<Zone::UnitDoActionEvent>(unit.ID(), ActionName)); }

  const Text ActionName;
};

class MoveOrderState final : public OrderState {
 public:
  MoveOrderState(InstanceUnit& owner, OrderKind kind, const Vector3& pos, OrderDone done)
      : OrderState(owner, kind, {"ForceStateMoveTo", "QueueStateMoveTo"}, std::move(done)), target(pos) {}

 private:
  bool IsCarriedOut() const override { return isEnd; }

  void onStart() override {
    unit.SetActionStatus(UnitActionStatus::Move);
    // Made at the start and not in the constructor, so the way is looked for when the order
    // begins, which for a queued one may be later.
    moveAI.emplace(unit, true).FindPath(target);
  }

  void onUpdate() override {
    // The unit may not have left this state yet, and must not walk on or decide a second time.
    if (isEnd) return;
    unit.FaceTo(target.X, target.Y);
    // Three things end the order: the step reports arrival or no way, the mover can't get nearer,
    // or the place is close enough. With a least step of 0.1 and a body of 0.5, close enough means
    // 0.5.
    const MoveBlockResult step = moveAI->Update();
    // An arrival counts at whatever height: the place may lie under the ground or above it.
    isEnd = step.HasFlag(MOVE_RESULT_NO_WAY | MOVE_RESULT_ARRIVED) || moveAI->IsAsNearAsItGets(step) ||
            IsWithin(target, std::max(zone.MinStep(), unit.BodyBlockSize()));
    if (isEnd) unit.DoSomething();
  }

  const Vector3 target;
  bool isEnd = false;
  std::optional<MoveAI> moveAI;
};

class SkillOrderState final : public OrderState {
 public:
  SkillOrderState(InstanceUnit& owner, OrderKind kind, int32_t skillID, bool random, OrderDone done)
      : OrderState(owner, kind, {"ForceStateLaunchSkill", "QueueStateLaunchSkill"}, std::move(done)),
        SkillID(skillID),
        IsRandom(random) {
    MarkKind(StateKind::SkillOrder);
  }

  // Without this exception the order would refuse the very skill that it launches.
  bool onBlock(State& newState) override { return newState.Is(StateKind::Skill) || OrderState::onBlock(newState); }
  bool IsCounterSkill() const override {
    // Lets a forced order for a counter skill break a stun, since StateStun admits counter skills.
    // A random order names no skill, and one the unit lacks gives null, so neither counts.
    const SkillState* const named = IsRandom ? nullptr : unit.Skills().GetSkillState(SkillID);
    return Is(StateKind::Forced) && named && named->Data()->IsCounter;
  }

 private:
  bool IsCarriedOut() const override { return over_; }
  void onStart() override {}

  void onUpdate() override {
    // Tried again on each update until a skill starts or none can be expected to.
    StateSkill* skill = IsRandom ? nullptr : unit.Caster().launchSkill(SkillID, {});
    if (!skill && TakesAny()) skill = unit.launchRandomSkillForAll({});
    if (skill) {
      over_ = true;
      // The callback moves on to the skill, so it is called when that stops and not when the order
      // does. Emptying done_ leaves nothing for Report to call.
      if (done_) skill->AddStopOnce([done = std::exchange(done_, nullptr)](InstanceUnit&, State&) { done(); });
    } else if (IsInVain()) {
      over_ = true;
      unit.DoSomething();
    }
  }

  // A forced order falls back on any skill when the named one does not start; a queued order waits
  // for its own.
  bool TakesAny() const { return IsRandom || Is(StateKind::Forced); }

  // It names no target, without which no charge begins. Skills come back from a buff that ends by itself.
  bool IsInVain() const {
    // Only the lack of a fitting skill ends the order, not that one isn't ready at the moment. If
    // the unit has just skill 3, which launches automatically, and the order names 7, a queued
    // order gives up, while a forced one keeps trying and may launch 3.
    const BuffState* const form = unit.Buffs().GetChangeSkillBuff();
    return (!form || form->IsEquip()) &&
           std::ranges::none_of(unit.Skills().SkillStatus(), [this](const Ref<SkillState>& skill) {
             const auto& actions = *skill->Data()->ActionQueue;
             return actions.Count() > 0 && !actions[0]->IsMoveToTarget &&
                    ((!IsRandom && skill->ID() == SkillID) || (TakesAny() && skill->LaunchSkill()->AutoLaunch));
           });
  }

  const int32_t SkillID;
  const bool IsRandom;
  bool over_ = false;
};

}  // namespace

Ref<State> NewIdleOrder(InstanceUnit& unit, OrderKind kind, float timeSEC, OrderDone done) {
  return New<IdleOrderState>(unit, kind, timeSEC, std::move(done));
}

Ref<State> NewActionOrder(InstanceUnit& unit, OrderKind kind, float timeSEC, const Text& actionName, OrderDone done) {
  return New<ActionOrderState>(unit, kind, timeSEC, actionName, std::move(done));
}

Ref<State> NewMoveOrder(InstanceUnit& unit, OrderKind kind, const Vector3& pos, OrderDone done) {
  return New<MoveOrderState>(unit, kind, pos, std::move(done));
}

// With random set, the skill ID plays no part in what is launched.
Ref<State> NewSkillOrder(InstanceUnit& unit, OrderKind kind, int32_t skillID, bool random, OrderDone done) {
  return New<SkillOrderState>(unit, kind, skillID, random, std::move(done));
}

}  // namespace QuarnCore::Game3D::Host
