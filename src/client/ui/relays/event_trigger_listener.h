#pragma once

#include <functional>

#include "engine/canvas/canvas_pointer.h"

namespace QuarnCore::Client {

// Hands the pointer events of a canvas object, and each frame, to whichever delegates are set.
class EventTriggerListener final : public Engine::Component, public Engine::IPointerListener {
 public:
  using EventDelegate = std::function<void(const Engine::PointerEvent& event)>;

  // The one on the transform's object, added when it has none.
  static Ref<EventTriggerListener> Get(const Ref<Engine::Transform>& transform);

  EventDelegate onEventClick, onDown, onUp, onBeginDrag, onDrag, onEndDrag;
  std::function<void()> onUpdate;

  void SetClickEvent(EventDelegate call) { onEventClick = std::move(call); }
  void SetDownEvent(EventDelegate call) { onDown = std::move(call); }
  void SetUpEvent(EventDelegate call) { onUp = std::move(call); }
  void SetBeginDragEvent(EventDelegate call) { onBeginDrag = std::move(call); }
  void SetDragEvent(EventDelegate call) { onDrag = std::move(call); }
  void SetEndDragEvent(EventDelegate call) { onEndDrag = std::move(call); }
  void SetUpdateEvent(std::function<void()> call) { onUpdate = std::move(call); }

  void OnPointer(const Engine::PointerEvent& event) override;
  QUARN_DESCRIBED(EventTriggerListener);

 private:
  void OnUpdate() override;
  // A script's function may hold the component.
  void OnDestroy() override;
};

}  // namespace QuarnCore::Client
