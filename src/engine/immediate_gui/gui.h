#pragma once

#include <string>
#include <vector>

#include "core/function_ref.h"
#include "engine/pictures/draw_list.h"

namespace QuarnCore::Engine {

struct InputEvent;

struct GuiStyle {
  int32_t FontSize = 14;
  Color Ink = Color::White;
  int32_t Border = 0;  // only kept
};

// One control, as the last drawing pass left it.
struct GuiControl {
  enum class Kind { Label, Button, Toggle, TextArea, ScrollView, Window };

  Kind What = Kind::Label;
  RectangleF Box;   // on the screen, from its top left
  RectangleF Clip;  // what the window and scroll views around it let through
  std::string Text;
  Color Tint = Color::White;
  GuiStyle Style;
  bool On = false;

  // The middle, as `InputQueue` counts.
  Vector2 ClickPoint() const;
};

// The developers' interface: a component names its controls anew in every `OnGui`, and learns there what was clicked.
// Rectangles are pixels from the top left of the screen, or of the window or scroll view that they stand in. A click is
// a press and a release in the same control; a window shields what lies under it.
struct Gui {
  static void Label(const RectangleF& box, const std::string& text, const GuiStyle& style = {});
  // True in the pass in which it is clicked.
  static bool Button(const RectangleF& box, const std::string& text);
  // These give the new value.
  static bool Toggle(const RectangleF& box, bool on, const std::string& text);
  // Shows a part of `content`, moved by the wheel and by dragging.
  static Vector2 ScrollView(const RectangleF& box, Vector2 scroll, const RectangleF& content, FunctionRef<void()> body);
  static RectangleF Window(const RectangleF& box, const std::string& title, FunctionRef<void()> body);
  // Inside a window: a drag that begins in this part of it moves the window.
  static void DragWindowBy(const RectangleF& handle);
  // Shows a long text, broken into lines.
  static void TextArea(const RectangleF& box, const std::string& text);

  // Multiplies the colours of the controls that follow in this pass.
  static void SetTint(const Color& tint);

  // In drawing order.
  static const std::vector<GuiControl>& Controls();
  // The first with that text, or null.
  static const GuiControl* Find(std::string_view text);

  // ---- For the frame and for pictures ----
  // A pass for each input event, then one that draws.
  static void RunPasses();
  static void Draw(const Pen& pen);
};

}  // namespace QuarnCore::Engine
