#pragma once

#include "trigger/model/node_bases.h"

// What a new event holds until the designer changes it.
namespace QuarnCore::EventTrigger {

struct DoNoting final : AbstractAction {
  void DoAction(EventExecutor&, const SharedArguments&) const override {}
  QUARN_DESCRIBED(DoNoting);
};

struct AlwaysTrue final : AbstractCondition {
  bool Test(EventExecutor&, const IEventArguments&) const override { return true; }
  QUARN_DESCRIBED(AlwaysTrue);
};

Ref<AbstractAction> Nothing();

}  // namespace QuarnCore::EventTrigger
