#include "engine/canvas/canvas_pointer.h"

#include <utility>

#include "engine/frame/per_engine.h"
#include "engine/input/input.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(CanvasToggle) {
  d.Class("QuarnCore.Engine.CanvasToggle", Base<Component>);
  d.Property("IsOn", &CanvasToggle::IsOn, &CanvasToggle::SetIsOn);
}

namespace {

constexpr float kCanvasDragDistance = 10;

struct CanvasPress {
  Ref<SceneObject> listener;
  Vector2 start;
  bool held = false;
  bool dragging = false;

  void Tell(PointerEvent::Kind what, const InputEvent& input) const {
    if (!Alive(listener)) return;
    for (const Ref<Component>& component : std::vector(listener->Components())) {
      const auto hearer = As<IPointerListener>(component);
      if (hearer && component->IsRunning()) Guarded([&] { hearer->OnPointer({what, input.Position, input.Delta}); });
    }
  }
};

Ref<SceneObject> ListenerAmong(const std::vector<Ref<SceneObject>>& hits) {
  for (auto at = hits.empty() ? nullptr : hits.front()->GetTransform(); at; at = at->Parent()) {
    if (at->Owner()->Get<IPointerListener>()) return at->Owner();
  }
  return nullptr;
}

}  // namespace

void CanvasToggle::SetIsOn(bool on) {
  if (std::exchange(on_, on) != on) OnChanged(on);
}

void CanvasToggle::OnPointer(const PointerEvent& event) {
  if (event.What == PointerEvent::Kind::Click) SetIsOn(!on_);
}

std::vector<Ref<SceneObject>> CanvasPointer::HitsAt(Vector2 point) {
  std::vector<Ref<SceneObject>> hits;
  for (const auto& element : Canvas::AllElements()) {
    if (element->TakesPointer && element->OnScreen().Contains(point)) hits.insert(hits.begin(), element->Owner());
  }
  return hits;
}

Ref<SceneObject> CanvasPointer::Selected() {
  const auto& listener = PerEngine<CanvasPress>().listener;
  return Alive(listener) ? listener : nullptr;
}

bool CanvasPointer::Take(const InputEvent& event) {
  using enum PointerEvent::Kind;
  auto& press = PerEngine<CanvasPress>();
  if (event.Button != PointerButton::Left) return false;
  if (event.What == InputEvent::Kind::PointerDown) {
    const auto hits = HitsAt(event.Position);
    press = {ListenerAmong(hits), event.Position, !hits.empty(), false};
    press.Tell(Down, event);
    return press.held;
  }
  if (!press.held) return false;
  if (event.What == InputEvent::Kind::PointerDrag) {
    if (!press.dragging && Vector2::Distance(event.Position, press.start) >= kCanvasDragDistance) {
      press.dragging = true;
      press.Tell(BeginDrag, event);
    }
    if (press.dragging) press.Tell(Drag, event);
    return true;
  }
  if (event.What != InputEvent::Kind::PointerUp) return false;
  press.held = false;
  press.Tell(Up, event);
  if (press.dragging) {
    press.Tell(EndDrag, event);
  } else if (ListenerAmong(HitsAt(event.Position)) == press.listener) {
    press.Tell(Click, event);
  }
  return true;
}

}  // namespace QuarnCore::Engine
