#pragma once

#include <vector>

#include "engine/canvas/canvas.h"

namespace QuarnCore::Engine {

struct InputEvent;

struct PointerEvent {
  enum class Kind : int32_t { Down, Up, Click, BeginDrag, Drag, EndDrag };

  Kind What = Kind::Down;
  Vector2 Position;  // from the bottom left
  Vector2 Delta;
};

// A component that hears of the pointer. A press on an element goes, with all that follows it, to the listeners of the
// nearest object that has any, from the element's upward. A click is a release on that object without a drag.
class IPointerListener {
 public:
  virtual ~IPointerListener() = default;
  virtual void OnPointer(const PointerEvent& event) = 0;
};

// A switch that a click turns over.
class CanvasToggle final : public Component, public IPointerListener {
 public:
  Event<bool> OnChanged;

  bool IsOn() const { return on_; }
  void SetIsOn(bool on);

  void OnPointer(const PointerEvent& event) override;
  QUARN_DESCRIBED(CanvasToggle);

 private:
  void OnDestroy() override { OnChanged.Clear(); }  // a handler may hold this toggle

  bool on_ = false;
};

struct CanvasPointer {
  // The objects whose elements lie under a point of the screen, topmost first.
  static std::vector<Ref<SceneObject>> HitsAt(Vector2 point);
  // The object that took the last press, or none.
  static Ref<SceneObject> Selected();

  // ---- For the frame ----
  // True for a press on an element, and for what follows it.
  static bool Take(const InputEvent& event);
};

}  // namespace QuarnCore::Engine
