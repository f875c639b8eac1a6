/*
 * Adds the triggers that fire when another event is about to run its actions or has run them, and
 * the time triggers. One class serves both invocation triggers: its row holds the names and the
 * executor method to register with, so Listen only finds the other event and makes that call.
 */
#include "trigger/nodes/catalogue.h"
#include "trigger/nodes/time_triggers.h"

namespace QuarnCore::EventTrigger {
namespace {

struct InvocationRow : NodeTexts {
  void (EventExecutor::*listen)(const SharedArguments&, EventExecutor&);
};
constexpr InvocationRow kInvocations[] = {
    {{"EventBeginInvoke", "触发器将执行", "触发器事件", "{EventName}将执行"}, &EventExecutor::listen_EventActionBegin},
    {{"EventEndInvoke", "触发器已执行", "触发器事件", "{EventName}已执行"}, &EventExecutor::listen_EventActionEnd},
};

// Fires when another event of the group runs its actions.
struct InvocationTrigger : Family<AbstractTrigger, InvocationRow> {
  Text EventName;

  static void DescribeRow(NodeBuilder& d, const Row& row) {
    row.Node(d);
    d.Field("EventName", &InvocationTrigger::EventName, "触发事件名字", EventIDAttribute());
  }
  void Listen(EventExecutor& api, const SharedArguments& args) const override {
    // An EventName that finds no event registers nothing, without an error.
    if (const auto other = api.FindEvent(EventName)) (api.*row->listen)(args, *other);
  }
};

}  // namespace

void AddCoreTriggers(Module& module) {
  AddFamily<InvocationTrigger, kInvocations>(module);
  AddTimeTriggers<AbstractTrigger>(module);
}

}  // namespace QuarnCore::EventTrigger
