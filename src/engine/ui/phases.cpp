/*
 * Runs the toolkit's share of a frame. DeliverInput offers each event to the canvases first and
 * passes the rest to WidgetInput, which turns presses, drags and releases into clicks, scrolling
 * and text focus. A press sets up the state that the following drags and the release rely on, so
 * the events have to come in order. Advance moves timers, then transitions, and then makes the
 * widgets that wait.
 */
#include "engine/ui/phases.h"

#include "engine/canvas/canvas_pointer.h"
#include "engine/frame/per_engine.h"
#include "engine/input/input.h"
#include "engine/log/engine_log.h"
#include "engine/ui/packages/factory.h"
#include "engine/ui/root.h"
#include "engine/ui/timer.h"
#include "engine/ui/transition.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/list.h"

namespace QuarnCore::Engine::Ui {
namespace {

constexpr float kScrollDragDistance = 10;
constexpr float kUnitsAWheelStep = 60;

// The widget itself counts if it is a list. Callers that want the next one outwards therefore pass
// the parent.
Ref<List> ListAround(Ref<Widget> widget) {
  while (widget && !As<List>(widget)) widget = widget->Parent();
  return As<List>(widget);
}

bool CanScroll(const Ref<List>& innermost) {
  for (auto list = innermost; list; list = ListAround(list->Parent())) {
    if (list->ScrollRoom() != Vector2()) return true;
  }
  return false;
}

// The innermost list that can scroll in a direction does; those around it get what is left.
void ScrollBy(Vector2 way, const Ref<List>& innermost) {
  for (auto list = innermost; list; list = ListAround(list->Parent())) {
    const Vector2 room = list->ScrollRoom();
    // A list with room in a direction takes all of it. For a way of (5, 8), an inner list with
    // room only in Y takes (0, 8) and leaves (5, 0) to those around it.
    const Vector2 taken(room.X > 0 ? way.X : 0, room.Y > 0 ? way.Y : 0);
    list->SetScroll(list->Scroll() + taken);
    way -= taken;
  }
}

class WidgetInput {
 public:
  void Take(Root& root, const InputEvent& event) {
    using enum InputEvent::Kind;
    if (event.Button != PointerButton::Left) return;
    if (event.What == PointerDown) Press(root, event.Position);
    if (event.What == PointerDrag) Drag(root, event);
    if (event.What == PointerUp) Release(root.WidgetAt(event.Position));
    if (event.What == Wheel) {
      // A wheel delta of 1 lowers the scroll by 60 units.
      ScrollBy(-event.Delta * kUnitsAWheelStep, ListAround(root.WidgetAt(Input::PointerPosition())));
    }
    const Ref<TextBox> box = focus_.lock();
    if (!box || !box->IsOnScreen()) return;
    if (event.What == Text) box->ReplaceSelection(event.Characters);
    if (event.What == KeyDown && event.Code == Key::Backspace) box->EraseBackward();
  }

 private:
  void Press(Root& root, Vector2 point) {
    // Replaces all that is remembered of the last press. A press on anything but a text box ends
    // the focus.
    const Ref<Widget> hit = root.WidgetAt(point);
    pressed_ = hit;
    dragged_ = ListAround(hit);
    pressedAt_ = point;
    scrolling_ = false;
    focus_ = As<TextBox>(hit);
    root.ClosePopups(hit);
  }

  void Drag(const Root& root, const InputEvent& event) {
    const Ref<List> list = dragged_.lock();
    // Where nothing can scroll the drag is ignored, so its release still counts as a click.
    if (!CanScroll(list)) return;
    // Once past the distance it stays scrolling until the next press, even if the pointer comes
    // back.
    scrolling_ |= Vector2::Distance(event.Position, pressedAt_) > kScrollDragDistance;
    // Events are in pixels and scrolling is in units: at 2 pixels a unit, a drag of 20 to the
    // right lowers the scroll by 10.
    if (scrolling_) ScrollBy(Vector2(-event.Delta.X, event.Delta.Y) / root.PixelsAUnit(), list);
  }

  // The click is the innermost widget's that holds both the press and the release.
  void Release(const Ref<Widget>& released) {
    // Pressed on a button's icon and released on its label, the target climbs from the icon to the
    // button.
    Ref<Widget> target = std::exchange(pressed_, {}).lock();
    if (scrolling_ || !released) return;
    while (target && !released->IsWithin(*target)) target = target->Parent();
    std::vector<Ref<Widget>> hearers;  // as they stand now: a handler may close its window
    for (Ref<Widget> at = target; at; at = at->Parent()) hearers.push_back(at);
    for (const Ref<Widget>& widget : hearers) Guarded([&] { widget->OnClick(target); });
  }

  // Weak, so a widget that goes away between two events is not kept alive and is simply passed
  // over.
  WeakRef<Widget> pressed_;
  WeakRef<List> dragged_;  // that around the press; the rows may be made anew under the finger
  WeakRef<TextBox> focus_;
  Vector2 pressedAt_;
  bool scrolling_ = false;
};

}  // namespace

void DeliverInput() {
  for (const InputEvent& event : Input::Events()) {
    if (CanvasPointer::Take(event)) continue;
    // Asks for a root without making one, so input alone never brings it about.
    if (const auto root = Root::IfMade()) Guarded([&] { PerEngine<WidgetInput>().Take(*root, event); });
  }
}

void Advance() {
  Timer::AdvanceAll();
  Transition::AdvanceAll();
  Factory::MakeWaiting();
}

}  // namespace QuarnCore::Engine::Ui
