/*
 * Passes canvas pointer events and frame updates to one function slot for each kind, so setting a
 * slot replaces what was there before.
 */
#include "client/ui/relays/event_trigger_listener.h"

#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(EventTriggerListener) {
  d.Class("EventTriggerListener", Base<Engine::Component>);
}

Ref<EventTriggerListener> EventTriggerListener::Get(const Ref<Engine::Transform>& transform) {
  return transform->Owner()->GetOrAdd<EventTriggerListener>();
}

// An event of a kind that is not in the table, or whose slot is empty, is ignored.
void EventTriggerListener::OnPointer(const Engine::PointerEvent& event) {
  using enum Engine::PointerEvent::Kind;
  const std::pair<Engine::PointerEvent::Kind, const EventDelegate*> delegates[] = {
      {Click, &onEventClick},    {Down, &onDown}, {Up, &onUp},
      {BeginDrag, &onBeginDrag}, {Drag, &onDrag}, {EndDrag, &onEndDrag}};
  for (const auto& [kind, delegate] : delegates) {
    if (kind == event.What && *delegate) EventDelegate{*delegate}(event);  // a copy: it may replace itself
  }
}

void EventTriggerListener::OnUpdate() {
  // The copy keeps the function alive during the call, even if it clears or replaces `onUpdate`.
  if (const auto call = onUpdate) call();
}

// Clearing the slots breaks the ring between the component and a function that holds it.
void EventTriggerListener::OnDestroy() {
  onEventClick = onDown = onUp = onBeginDrag = onDrag = onEndDrag = nullptr;
  onUpdate = nullptr;
}

}  // namespace QuarnCore::Client
