/*
 * Delivers trigger values to an event's handlers, either at once or later. RaiseOrQueue raises
 * directly when UpdatingMgr gives a manager and otherwise queues the value under mutex_;
 * InternalTrigger then empties the queue in order. Both ways end in InvokeTrigger.
 */
#include "data/union_value/union_value_containers.h"
#include "gameevent/events/base_event.h"
#include "gameevent/managers/event_manager.h"

// The values that an event raises while it runs.
namespace QuarnCore::GameEvent {

UnionValue BaseEvent::TriggerValue(std::initializer_list<UnionValue> args) {
  // No argument gives a null value and a single one is passed as it is; two or more become an
  // array in the same order.
  if (args.size() < 2) return args.size() == 0 ? UnionValue() : *args.begin();
  const auto array = New<UnionValueArray>();
  for (const UnionValue& arg : args) array->Add(arg);
  return array;
}

void BaseEvent::RaiseOrQueue(const UnionValue& value) {
  if (UpdatingMgr()) {
    RaiseLocked(value);
  } else {
    QueueTrigger(value);
  }
}

void BaseEvent::QueueTrigger(const UnionValue& value) {
  const Lock lock(mutex_);
  nextTriggers_.push_back(value);
}

bool BaseEvent::IsNextInvokeTrigger() const {
  const Lock lock(mutex_);
  return !nextTriggers_.empty();
}

UnionValue BaseEvent::RaiseLocked(const UnionValue& value) {
  const auto manager = Mgr();
  const auto updating = manager->LockUpdating();
  return InvokeTrigger(value);
}

UnionValue BaseEvent::InvokeTrigger(const UnionValue& value) {
  UnionValue result;
  Guarded([&] {
    // Set before the handlers run, so that one which stops the event leaves this value as its
    // output.
    Output = value;
    const std::optional<UnionValue> answer = OnTrigger(*this, value);
    OnTriggered(value);
    if (answer) result = *answer;
  });
  return result;
}

void BaseEvent::InternalTrigger() {
  std::vector<UnionValue> values;
  {
    const Lock lock(mutex_);
    // Handlers run without the lock and may queue more; such values wait for the next call.
    values.swap(nextTriggers_);
  }
  for (const UnionValue& value : values) {
    if (IsStoped()) break;  // by a handler: its `Output` is final
    InvokeTrigger(value);
  }
}

void BaseEvent::BindTrigger(BaseEvent& trigger, TriggerHandler handler) {
  RequireArgument(handler, "handler");
  if (trigger.IsStoped()) return;
  if (bindings_.contains(trigger.ID())) throw DuplicateKeyError("The event is bound to " + trigger.ToString());
  // Either event may outlive thousands of the other kind.
  bindings_[trigger.ID()] = {trigger.OnTrigger.Listen(std::move(handler)),
                             trigger.OnEventStop.Listen([this](BaseEvent& stopped) { RemoveBindTrigger(stopped); })};
}

}  // namespace QuarnCore::GameEvent
