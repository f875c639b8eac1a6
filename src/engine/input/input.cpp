/*
 * Turns queued input into the events and held state of one frame. `InputQueue` calls only append
 * to `queued`; `BeginFrame` drains it, and `Hands::Take` completes each event in order while it
 * updates pointer, buttons, keys and fingers. Questions about a change search the frame's event
 * list, while questions about what is held read the state after the last event. A press and
 * release within one frame therefore give true for both `WentDown` and `WentUp`, but false for
 * `IsHeld`.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <vector>

#include "core/threading/message_queue.h"
#include "engine/frame/per_engine.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE_ENUM(Key) {
  d.Enum("QuarnCore.Engine.Key");
  QUARN_VALUE(None);
  QUARN_VALUE(Backspace);
  QUARN_VALUE(Tab);
  QUARN_VALUE(Return);
  QUARN_VALUE(Escape);
  QUARN_VALUE(Space);
  constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
  // Names are capitals but values are lower case codes, as in the enum: "C" is 'a' + 2 = 99.
  for (size_t i = 0; i < kLetters.size(); ++i) d.Value(kLetters.substr(i, 1), static_cast<Key>('a' + i));
  QUARN_VALUE(LeftShift);
  QUARN_VALUE(Up);
  QUARN_VALUE(Down);
  QUARN_VALUE(Left);
  QUARN_VALUE(Right);
}

namespace {

using InputKind = InputEvent::Kind;

template <class T>
void SetHeld(std::vector<T>& held, T what, bool down) {
  // Erasing first keeps one entry per button or key when a press is repeated, so a single release
  // is enough to end it.
  std::erase(held, what);
  if (down) held.push_back(what);
}

struct Hands {
  // Completes an event with what is known only in its turn.
  void Take(InputEvent& event) {
    switch (event.What) {
      case InputKind::PointerDown:
      case InputKind::PointerUp:
        pointer = event.Position;
        SetHeld(buttons, event.Button, event.What == InputKind::PointerDown);
        return;
      case InputKind::PointerMove:
        event.Delta = event.Position - std::exchange(pointer, event.Position);
        // The button is the one held longest: with Left and then Right down, moves are Left drags
        // until Left is released, and Right drags after that.
        if (!buttons.empty()) event.What = InputKind::PointerDrag, event.Button = buttons.front();
        return;
      case InputKind::TouchDown:
      case InputKind::TouchUp:
        return TakeFinger(event);
      case InputKind::KeyDown:
      case InputKind::KeyUp:
        SetHeld(keys, event.Code, event.What == InputKind::KeyDown);
        break;
      default:
        break;
    }
    // Keys, wheel, text and axes are queued without a position and get the pointer's place at
    // their turn, not the one at the end of the frame.
    event.Position = pointer;
  }

  void TakeFinger(InputEvent& event) {
    const auto touch = std::ranges::find(touches, event.Finger, &Touch::Finger);
    if (touch == touches.end()) {
      // Fingers are added at the end and moved in place, which keeps them in the order they came
      // down. Lifting an unknown finger changes no state.
      if (event.What == InputKind::TouchDown) touches.push_back({event.Finger, event.Position});
    } else if (event.What == InputKind::TouchDown) {
      event.Delta = event.Position - std::exchange(touch->Position, event.Position);
    } else {
      // `LiftFinger` gives no position, so the event takes the last one known, read before the
      // touch is erased.
      event.Position = touch->Position;
      touches.erase(touch);
    }
  }

  MessageQueue<InputEvent> queued;
  std::vector<InputEvent> events;
  Vector2 pointer;
  std::vector<PointerButton> buttons;
  std::vector<Key> keys;
  std::vector<Touch> touches;
  InputEvent draw;
  // Points into `events` during an event pass, so it must not outlive the list that `BeginFrame`
  // clears.
  const InputEvent* guiEvent = nullptr;
  Input::CursorState cursor;
};

Hands& TheHands() {
  return PerEngine<Hands>();
}

template <class Fill>
void QueueInput(InputKind what, Fill fill) {
  InputEvent event;
  event.What = what;
  // `fill` runs before this call returns, so the callers' lambdas may capture their arguments by
  // reference.
  fill(event);
  TheHands().queued.Enqueue(std::move(event));
}

template <class T>
bool Happened(InputKind what, T InputEvent::*member, T value) {
  return std::ranges::any_of(Input::Events(),
                             [&](const InputEvent& e) { return e.What == what && e.*member == value; });
}

// Several events in one frame add up: axis values of 0.5 and 0.25 under the same name give 0.75.
// Wheel events are queued without a name, so they are asked for without one.
Vector2 SumOf(InputKind what, std::string_view name) {
  Vector2 sum;
  for (const InputEvent& event : Input::Events()) {
    if (event.What == what && event.Characters == name) sum += event.Delta;
  }
  return sum;
}

}  // namespace

Vector2 InputEvent::GuiPosition() const {
  // Only Y is turned over: 590 from the bottom of a screen 600 high is 10 from its top.
  return {Position.X, Screen::Size().Y - Position.Y};
}

void InputQueue::Press(Vector2 position, PointerButton button, int32_t clicks) {
  QueueInput(InputKind::PointerDown,
             [&](InputEvent& e) { e.Position = position, e.Button = button, e.Clicks = clicks; });
}

void InputQueue::Release(Vector2 position, PointerButton button) {
  QueueInput(InputKind::PointerUp, [&](InputEvent& e) { e.Position = position, e.Button = button; });
}

void InputQueue::Click(Vector2 position, int32_t clicks) {
  Press(position, PointerButton::Left, clicks);
  Release(position);
}

void InputQueue::MoveTo(Vector2 position) {
  QueueInput(InputKind::PointerMove, [&](InputEvent& e) { e.Position = position; });
}

void InputQueue::TurnWheel(Vector2 delta) {
  QueueInput(InputKind::Wheel, [&](InputEvent& e) { e.Delta = delta; });
}

void InputQueue::PressKey(Key key) {
  QueueInput(InputKind::KeyDown, [&](InputEvent& e) { e.Code = key; });
}

void InputQueue::ReleaseKey(Key key) {
  QueueInput(InputKind::KeyUp, [&](InputEvent& e) { e.Code = key; });
}

// Text touches no key state; a caller that wants `IsHeld` or `WentDown` to see a key must queue
// `PressKey` as well.
void InputQueue::TypeText(std::string characters) {
  QueueInput(InputKind::Text, [&](InputEvent& e) { e.Characters = std::move(characters); });
}

void InputQueue::MoveAxis(std::string name, float value) {
  QueueInput(InputKind::Axis, [&](InputEvent& e) { e.Characters = std::move(name), e.Delta.X = value; });
}

void InputQueue::PutFinger(int32_t finger, Vector2 position) {
  QueueInput(InputKind::TouchDown, [&](InputEvent& e) { e.Finger = finger, e.Position = position; });
}

void InputQueue::LiftFinger(int32_t finger) {
  QueueInput(InputKind::TouchUp, [&](InputEvent& e) { e.Finger = finger; });
}

void Input::BeginFrame() {
  Hands& hands = TheHands();
  hands.events.clear();
  hands.queued.ProcessMessages([&](InputEvent& event) {
    // Completed before it is stored, so readers of `Events` see drags, deltas and positions
    // already filled in.
    hands.Take(event);
    hands.events.push_back(std::move(event));
  });
  hands.draw.Position = hands.pointer;
}

Vector2 Input::PointerPosition() {
  return TheHands().pointer;
}

bool Input::WentDown(PointerButton button) {
  return Happened(InputKind::PointerDown, &InputEvent::Button, button);
}

bool Input::IsHeld(PointerButton button) {
  return std::ranges::count(TheHands().buttons, button) > 0;
}

bool Input::WentUp(PointerButton button) {
  return Happened(InputKind::PointerUp, &InputEvent::Button, button);
}

bool Input::WentDown(Key key) {
  return Happened(InputKind::KeyDown, &InputEvent::Code, key);
}

bool Input::IsHeld(Key key) {
  return std::ranges::count(TheHands().keys, key) > 0;
}

bool Input::WentUp(Key key) {
  return Happened(InputKind::KeyUp, &InputEvent::Code, key);
}

Vector2 Input::Wheel() {
  return SumOf(InputKind::Wheel, {});
}

float Input::Axis(std::string_view name) {
  return SumOf(InputKind::Axis, name).X;
}

// The span looks into the live list, so it holds only until the next `BeginFrame`; copy what must
// last longer.
std::span<const Touch> Input::Touches() {
  return TheHands().touches;
}

std::span<const InputEvent> Input::Events() {
  return TheHands().events;
}

// Still gives the event of the pass after a control has used it, since the GUI nulls only its own
// pointer.
const InputEvent& Input::GuiEvent() {
  const Hands& hands = TheHands();
  return hands.guiEvent ? *hands.guiEvent : hands.draw;
}

void Input::SetGuiEvent(const InputEvent* event) {
  TheHands().guiEvent = event;
}

Input::CursorState& Input::Cursor() {
  return TheHands().cursor;
}

}  // namespace QuarnCore::Engine
