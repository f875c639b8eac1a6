/*
 * Builds a composite from a list of events and hangs it under the calling event, returning it so
 * that the caller can keep adding to it or watch it.
 */
#include "gameevent/events/custom_event.h"

#include "gameevent/kinds/composites.h"

namespace QuarnCore::GameEvent {
namespace {

template <class Composite>
Ref<Composite> AddComposite(BaseEvent& parent, Ref<Composite> composite, const BaseEvent::Events& events) {
  // Filled before it joins the parent, since that may start it at once and its first update ends
  // it if it has no children.
  composite->AddChild(events);
  parent.AddChild(composite);
  return composite;
}

}  // namespace

QUARN_DESCRIBE(CustomEvent) {
  d.Class("QuarnCore.GameEvent.Events.CustomEvent", Base<BaseEvent>, Mark::Abstract);
}

Ref<SelectorEvent> CustomEvent::Selector(int32_t count, const Events& events) {
  return AddComposite(*this, New<SelectorEvent>(count), events);
}

Ref<SequenceEvent> CustomEvent::Sequence(const Events& events) {
  return AddComposite(*this, New<SequenceEvent>(), events);
}

Ref<ParallelEvent> CustomEvent::Parallel(const Events& events) {
  return AddComposite(*this, New<ParallelEvent>(), events);
}

}  // namespace QuarnCore::GameEvent
