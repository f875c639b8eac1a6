#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "geometry/vectors/vector2.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {

using Geometry::Vector2;

// clang-format off
enum class Key : int32_t {
  None = 0, Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32,
  A = 'a', B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  LeftShift = 128, Up, Down, Left, Right,
};
// clang-format on
QUARN_DESCRIBED_ENUM(Key);

enum class PointerButton : int32_t { Left, Right, Middle };

struct InputEvent {
  enum class Kind {
    PointerDown,
    PointerUp,
    PointerMove,
    PointerDrag,  // a move while a button is held
    Wheel,
    KeyDown,
    KeyUp,
    Text,
    Axis,
    TouchDown,  // also the move of a finger that is down
    TouchUp,
    Draw,  // no input: the last pass of the immediate GUI
  };

  Kind What = Kind::Draw;
  Vector2 Position;  // of the pointer or the finger, from the bottom left
  Vector2 Delta;     // of a move or the wheel; an axis has its value in X
  PointerButton Button = PointerButton::Left;
  int32_t Clicks = 0;  // 2 for the second press of a double click
  int32_t Finger = 0;
  Key Code = Key::None;
  std::string Characters;  // typed, or the name of an axis

  // From the top left, as the immediate GUI counts.
  Vector2 GuiPosition() const;
};

struct Touch {
  int32_t Finger = 0;
  Vector2 Position;
};

// The player's hands. Any thread may queue input; all of it takes effect, in order, at the start of the next frame.
struct InputQueue {
  static void Press(Vector2 position, PointerButton button = PointerButton::Left, int32_t clicks = 1);
  static void Release(Vector2 position, PointerButton button = PointerButton::Left);
  // Both at once.
  static void Click(Vector2 position, int32_t clicks = 1);
  static void MoveTo(Vector2 position);
  static void TurnWheel(Vector2 delta);
  static void PressKey(Key key);
  static void ReleaseKey(Key key);
  static void TypeText(std::string characters);
  // For one frame.
  static void MoveAxis(std::string name, float value);
  // Fingers don't move the pointer.
  static void PutFinger(int32_t finger, Vector2 position);
  static void LiftFinger(int32_t finger);
};

// Input as it stands in this frame.
struct Input {
  static Vector2 PointerPosition();
  static bool WentDown(PointerButton button);
  static bool IsHeld(PointerButton button);
  static bool WentUp(PointerButton button);
  static bool WentDown(Key key);
  static bool IsHeld(Key key);
  static bool WentUp(Key key);
  static Vector2 Wheel();
  // 0 for one that did not move.
  static float Axis(std::string_view name);
  // In the order the fingers came down.
  static std::span<const Touch> Touches();
  static std::span<const InputEvent> Events();

  // The event of the pass of the immediate GUI that is under way; Draw outside one.
  static const InputEvent& GuiEvent();

  // Only kept.
  struct CursorState {
    bool Locked = false;
    bool Visible = true;
  };
  static CursorState& Cursor();

  // ---- For the frame ----
  static void BeginFrame();
  // One of `Events`, or null for Draw.
  static void SetGuiEvent(const InputEvent* event);
};

}  // namespace QuarnCore::Engine
