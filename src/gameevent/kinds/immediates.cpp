/*
 * Holds events whose work fits into OnStart: each does its one step, stores what it found in its
 * output fields and stops itself. The descriptions give scripts the order of the arguments.
 * Outputs must be set before Stop, which gathers them.
 */
#include "gameevent/kinds/immediates.h"

#include "gameevent/managers/event_manager_factory.h"

namespace QuarnCore::GameEvent {

QUARN_DESCRIBE(ActionEvent) {
  d.Class("QuarnCore.GameEvent.Events.ActionEvent", Base<CustomEvent>, EventAttribute("延迟一帧", "Sync"));
}

// A missing action is no error; the event just succeeds.
void ActionEvent::OnStart() {
  // Taken out first: the action may stop this event, which drops the member.
  if (const Action action = std::exchange(action_, nullptr)) action();
  Stop(true);
}

QUARN_DESCRIBE(StopParentEvent) {
  d.Class("QuarnCore.GameEvent.Events.StopParentEvent", Base<CustomEvent>, EventAttribute("停止父事件", "Sync"));
  QUARN_FIELD(Success, EventArgumentAttribute("", 0));
  QUARN_FIELD(ParentOutput, EventArgumentAttribute("", 1));
  QUARN_FIELD(Reason, EventArgumentAttribute("", 2));
}

void StopParentEvent::OnStart() {
  // Stops itself first, so that the parent, which stops its running children, finds this one
  // already ended with success. Without a parent nothing more happens.
  Stop(true);
  if (const auto parent = Parent()) {
    // Set before the parent stops, so that it ends with this output.
    parent->Output = ParentOutput;
    parent->Stop(Success, Reason);
  }
}

QUARN_DESCRIBE(RandomPercentEvent) {
  d.Class("QuarnCore.GameEvent.Events.RandomPercentEvent", Base<CustomEvent>, EventAttribute("按概率随机", "Sync"));
  // Arguments and outputs are numbered separately, so both start at 0.
  QUARN_FIELD(Percent, EventArgumentAttribute("", 0));
  QUARN_FIELD(Value, EventOutputAttribute("结果", 0));
}

void RandomPercentEvent::OnStart() {
  // Next gives 0 to 99. With Percent 30 the values 0 to 29 are true, thirty of the hundred; 0 is
  // never true and 100 always.
  Value = Mgr()->Random->Next(100) < Percent;
  Stop(true);
}

QUARN_DESCRIBE(RandomIntegerEvent) {
  d.Class("QuarnCore.GameEvent.Events.RandomIntegerEvent", Base<CustomEvent>,
          EventAttribute("在2个数字之间随机", "Sync"));
  QUARN_FIELD(Min, EventArgumentAttribute("min", 0));
  QUARN_FIELD(Max, EventArgumentAttribute("max", 1));
  QUARN_FIELD(Value, EventOutputAttribute("随机值", 0));
}

void RandomIntegerEvent::OnStart() {
  // The upper bound is left out: Min 1 and Max 7 give 1 to 6, as a die does.
  Value = Mgr()->Random->Next(Min, Max);
  Stop(true);
}

QUARN_DESCRIBE(RandomSingleEvent) {
  d.Class("QuarnCore.GameEvent.Events.RandomSingleEvent", Base<CustomEvent>,
          EventAttribute("随机0-1之间的浮点数", "Sync"));
  QUARN_FIELD(Value, EventOutputAttribute("随机值", 0));
}

void RandomSingleEvent::OnStart() {
  // Narrowing to float can round a value just below 1 up to 1.
  Value = static_cast<float>(Mgr()->Random->NextDouble());
  Stop(true);
}

QUARN_DESCRIBE(GetAllEventManagerAddressEvent) {
  d.Class("QuarnCore.GameEvent.Events.GetAllEventManagerAddressEvent", Base<CustomEvent>,
          EventAttribute("所有EventManager地址", "Async"));
  QUARN_FIELD(Addresses, EventOutputAttribute("", 0));
}

void GetAllEventManagerAddressEvent::OnStart() {
  std::vector<Text> addresses;
  for (const auto& manager : EventManagerFactory::Instance()->AllEventManager())
    addresses.push_back(manager->Address());
  Addresses = New<Array<Text>>(addresses);
  Stop(true);
}

}  // namespace QuarnCore::GameEvent
