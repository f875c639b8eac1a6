#pragma once

#include "gameevent/events/base_event.h"
#include "gameevent/events/declarations.h"

namespace QuarnCore::GameEvent {

class ParallelEvent;
class SelectorEvent;
class SequenceEvent;

// The base of a game's own events: override the hooks that are needed, and end with `Stop`.
class CustomEvent : public BaseEvent {
 public:
  void Do(const Ref<BaseEvent>& e) { AddChild(e); }
  // Each adds a composite of the events as a child.
  Ref<SelectorEvent> Selector(const Events& events) { return Selector(1, events); }
  Ref<SelectorEvent> Selector(int32_t count, const Events& events);
  Ref<SequenceEvent> Sequence(const Events& events);
  Ref<ParallelEvent> Parallel(const Events& events);

  QUARN_DESCRIBED(CustomEvent);

 protected:
  CustomEvent() = default;
};

}  // namespace QuarnCore::GameEvent
