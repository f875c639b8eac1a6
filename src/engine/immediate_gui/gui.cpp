/*
 * Runs the components' GUI code once for each input event and once more to draw, with each control
 * call answering from the pass it stands in. `RunPasses` gives an event to `Follow`, which tracks
 * the pointer and the press, and then to `RunPass`, which calls the scene. A control that uses the
 * event nulls it, so later ones in that pass don't see it. The control list is filled only while
 * drawing, and then tells the next event passes where the windows are.
 */
#include "engine/immediate_gui/gui.h"

#include <algorithm>
#include <utility>

#include "core/finally.h"
#include "engine/frame/per_engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/view/screen.h"

namespace QuarnCore::Engine {
namespace {

using GuiKind = GuiControl::Kind;
using InputKind = InputEvent::Kind;

constexpr float kPixelsAWheelStep = 30;
constexpr float kGuiDragDistance = 10;

// The screen, a window or a scroll view, while controls are put into it.
struct GuiArea {
  Vector2 origin;
  RectangleF clip;
  Text window;  // its title

  RectangleF OnScreen(RectangleF box) const {
    box.Offset(origin);
    return box;
  }
};

struct GuiState {
  std::vector<GuiControl> controls;
  GuiArea area;
  Color tint = Color::White;

  // Of the pass under way. The event is null in the drawing pass, and once a control has used it.
  bool drawing = false;
  const InputEvent* event = nullptr;
  Vector2 pointer, moved, windowMoved;
  Text windowUnderPointer;

  // Of the last press.
  Vector2 pressedAt;
  bool dragged = false;

  // Wheel events pass the button test too, since they keep the default `Left`.
  bool Is(InputKind kind) const { return event && event->What == kind && event->Button == PointerButton::Left; }

  // `clip` matters for scrolled content: the part of a button that has left its view can't be
  // clicked.
  bool Reaches(const RectangleF& box, Vector2 point) const {
    if (windowUnderPointer && windowUnderPointer != area.window) return false;
    return area.clip.Contains(point) && area.OnScreen(box).Contains(point);
  }

  bool TakeClick(const RectangleF& box) {
    if (!Is(InputKind::PointerUp) || dragged || !Reaches(box, pointer) || !Reaches(box, pressedAt)) return false;
    event = nullptr;
    return true;
  }

  bool TakeDrag(const RectangleF& box) {
    // `pointer - moved` is where this move began, so a fast one that leaves the box still counts:
    // from x = 90 to 130 in a box that ends at 100, 130 - 40 = 90 lies inside.
    if (!Is(InputKind::PointerDrag) || !Reaches(box, pointer - moved)) return false;
    // Exactly 10 pixels still allow a click. Once set, the flag stays until the next press, even
    // if the pointer comes back.
    dragged |= Vector2::Distance(pointer, pressedAt) > kGuiDragDistance;
    event = nullptr;
    return true;
  }

  void Show(GuiKind kind, const RectangleF& box, const std::string& text, const GuiStyle& style = {}, bool on = false) {
    if (drawing) controls.push_back({kind, area.OnScreen(box), area.clip, text, tint, style, on});
  }

  // The area is restored also when the body fails, since other components go on in the same pass.
  void Inside(const RectangleF& box, Vector2 contentOffset, const Text& window, FunctionRef<void()> body) {
    const Finally restored{[this, outer = area]() mutable { area = std::move(outer); }};
    const RectangleF onScreen = area.OnScreen(box);
    // For a box at y = 120 on the screen and an offset of 30, the origin is y = 90, so a control
    // at y = 30 of the content appears at the top edge of the view.
    area = {onScreen.Location() - contentOffset, RectangleF::Intersect(area.clip, onScreen), window};
    body();
  }

  void Follow(const InputEvent& next) {
    const InputKind kind = next.What;
    if (kind != InputKind::PointerDown && kind != InputKind::PointerUp && kind != InputKind::PointerMove &&
        kind != InputKind::PointerDrag) {
      return;
    }
    moved = next.GuiPosition() - std::exchange(pointer, next.GuiPosition());
    if (kind == InputKind::PointerDown) pressedAt = pointer, dragged = false;
    windowUnderPointer.reset();
    // Windows shown later lie on top, so the last match wins.
    for (const GuiControl& control : controls) {
      if (control.What == GuiKind::Window && control.Box.Contains(pointer)) windowUnderPointer = control.Text;
    }
  }

  void RunPass(const InputEvent* next) {
    event = next;
    drawing = !next;
    tint = Color::White;
    area = {{}, {0, 0, Screen::Size().X, Screen::Size().Y}, std::nullopt};
    Input::SetGuiEvent(next);
    Scene::Current().Call(Phase::Gui);
    event = nullptr;
    drawing = false;
  }
};

}  // namespace

// On a screen 600 high, a middle at 110 from the top gives 490 from the bottom.
Vector2 GuiControl::ClickPoint() const {
  return {Box.Center().X, Screen::Size().Y - Box.Center().Y};
}

void Gui::Label(const RectangleF& box, const std::string& text, const GuiStyle& style) {
  PerEngine<GuiState>().Show(GuiKind::Label, box, text, style);
}

bool Gui::Button(const RectangleF& box, const std::string& text) {
  auto& gui = PerEngine<GuiState>();
  gui.Show(GuiKind::Button, box, text);
  return gui.TakeClick(box);
}

bool Gui::Toggle(const RectangleF& box, bool on, const std::string& text) {
  auto& gui = PerEngine<GuiState>();
  gui.Show(GuiKind::Toggle, box, text, {}, on);
  return on != gui.TakeClick(box);
}

void Gui::TextArea(const RectangleF& box, const std::string& text) {
  PerEngine<GuiState>().Show(GuiKind::TextArea, box, text);
}

Vector2 Gui::ScrollView(const RectangleF& box, Vector2 scroll, const RectangleF& content, FunctionRef<void()> body) {
  auto& gui = PerEngine<GuiState>();
  // The view takes its drag before the body runs. A drag that starts on a button inside it thus
  // scrolls, and past the drag distance the release is no click.
  if (gui.TakeDrag(box)) {
    scroll -= gui.moved;
  } else if (gui.Is(InputKind::Wheel) && gui.Reaches(box, gui.pointer)) {
    scroll -= std::exchange(gui.event, nullptr)->Delta * kPixelsAWheelStep;
  }
  // Content 500 high in a box of 200 scrolls from 0 to 300; content smaller than the box stays at
  // 0.
  scroll = Vector2::Clamp(scroll, {}, Vector2::Max({}, content.Size() - box.Size()));
  gui.Show(GuiKind::ScrollView, box, "");
  gui.Inside(box, content.Location() + scroll, gui.area.window, body);
  return scroll;
}

RectangleF Gui::Window(const RectangleF& box, const std::string& title, FunctionRef<void()> body) {
  auto& gui = PerEngine<GuiState>();
  gui.Show(GuiKind::Window, box, title);
  gui.Inside(box, {}, title, body);
  RectangleF moved = box;
  // `DragWindowBy` leaves its distance here while the body runs. Taking it out at once keeps it
  // from moving the next window as well.
  moved.Offset(std::exchange(gui.windowMoved, {}));
  return moved;
}

void Gui::DragWindowBy(const RectangleF& handle) {
  auto& gui = PerEngine<GuiState>();
  if (gui.area.window && gui.TakeDrag(handle)) gui.windowMoved = gui.moved;
}

void Gui::SetTint(const Color& tint) {
  PerEngine<GuiState>().tint = tint;
}

const std::vector<GuiControl>& Gui::Controls() {
  return PerEngine<GuiState>().controls;
}

const GuiControl* Gui::Find(std::string_view text) {
  const auto found = std::ranges::find(Controls(), text, &GuiControl::Text);
  return found == Controls().end() ? nullptr : &*found;
}

void Gui::RunPasses() {
  auto& gui = PerEngine<GuiState>();
  for (const InputEvent& event : Input::Events()) {
    gui.Follow(event);
    gui.RunPass(&event);
  }
  // Cleared only now, because `Follow` needs the windows of the last drawing. Drawing last also
  // shows what the clicks of this frame have changed.
  gui.controls.clear();
  gui.RunPass(nullptr);
}

}  // namespace QuarnCore::Engine
