/*
 * Trigger nodes that fire an event by time: once after a delay, at an interval, or at an interval
 * with a delay and a count of its own. Listen turns the operands into plain numbers and hands them
 * with the arguments to the executor, which makes the timer and later fires the event.
 * AddTimeTriggers registers both forms for the base that its caller names.
 */
#pragma once

#include "trigger/nodes/operands.h"
#include "trigger/runtime/event_executor.h"

// The six time triggers, which the core and the zone both have under their own base Trigger. `Real` is float for
// seconds that are typed in, or a node for the "Valued" forms, which is evaluated once, when the trigger listens.
namespace QuarnCore::EventTrigger {

template <class Real>
void DescribeTimeTrigger(NodeBuilder& d, std::string_view name, std::string_view menu, std::string_view sentence) {
  // The prefix keeps the stored names of the two forms apart: TimeElapsed for float,
  // ValuedTimeElapsed for a node.
  d.Named(d.Join({kIsRef<Real> ? "Valued" : "", name}));
  d.Node(d.Join({kIsRef<Real> ? "（变量）" : "", menu}), "时间", sentence);
}

template <class Trigger, class Real>
struct TimeElapsed final : Trigger {
  Real TimeSEC = InitialOperand<Real>(5.0f);

  QUARN_NODE(TimeElapsed) {
    DescribeTimeTrigger<Real>(d, "TimeElapsed", "时间逝去", "当{TimeSEC}秒之后");
    QUARN_FIELD(TimeSEC, "时间(秒)");
  }
  using Trigger::Listen;
  void Listen(EventExecutor& api, const SharedArguments& args) const override {
    api.listen_TimeDelaySEC(args, Evaluate(TimeSEC, api, *args));
  }
};

template <class Trigger, class Real>
struct TimePeriodic final : Trigger {
  Real EveryTimeSEC = InitialOperand<Real>(5.0f);

  QUARN_NODE(TimePeriodic) {
    DescribeTimeTrigger<Real>(d, "TimePeriodic", "时间间隔", "每隔{EveryTimeSEC}秒");
    QUARN_FIELD(EveryTimeSEC, "时间(秒)");
  }
  using Trigger::Listen;
  void Listen(EventExecutor& api, const SharedArguments& args) const override {
    api.listen_TimePeriodicSEC(args, Evaluate(EveryTimeSEC, api, *args));
  }
};

template <class Trigger, class Real, class Integer>
struct TimeTask final : Trigger {
  // The typed form starts without a delay, the node form with five seconds.
  Real DelayTimeSEC = InitialOperand<Real>(kIsRef<Real> ? 5.0f : 0.0f);
  Real EveryTimeSEC = InitialOperand<Real>(5.0f);
  Integer RepeatCount = InitialOperand<Integer>(0);

  QUARN_NODE(TimeTask) {
    DescribeTimeTrigger<Real>(d, "TimeTask", "时间间隔按次数",
                              "延时{DelayTimeSEC}秒，每隔{EveryTimeSEC}秒，执行{RepeatCount}次");
    QUARN_FIELD(DelayTimeSEC, "延时时间(秒)");
    QUARN_FIELD(EveryTimeSEC, "间隔时间(秒)");
    QUARN_FIELD(RepeatCount, "重复次数");
  }
  using Trigger::Listen;
  void Listen(EventExecutor& api, const SharedArguments& args) const override {
    // Separate statements fix the order as interval, delay, count. C++ leaves the order of call
    // arguments open, and a node is given the executor, which it could change.
    const float every = Evaluate(EveryTimeSEC, api, *args);
    const float delay = Evaluate(DelayTimeSEC, api, *args);
    api.listen_TimeTaskSEC(args, every, delay, Evaluate(RepeatCount, api, *args));
  }
};

template <class Trigger>
void AddTimeTriggers(Module& module) {
  using Valued = Ref<RealValue>;
  AddNodes<TimeElapsed<Trigger, float>, TimePeriodic<Trigger, float>, TimeTask<Trigger, float, int32_t>,
           TimeElapsed<Trigger, Valued>, TimePeriodic<Trigger, Valued>, TimeTask<Trigger, Valued, Ref<IntegerValue>>>(
      module);
}

}  // namespace QuarnCore::EventTrigger
