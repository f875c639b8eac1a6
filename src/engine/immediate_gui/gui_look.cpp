/*
 * Paints the controls that the last drawing pass recorded, in their order, so that a window lies
 * under its own contents and over what came before it. `Draw` sets clip, place and tint for each
 * control, and `DrawGuiControl` then works from the control's own top left corner.
 */
#include "engine/immediate_gui/gui.h"

namespace QuarnCore::Engine {
namespace {

constexpr Color kGuiFrame{0.55f, 0.58f, 0.64f, 1};
constexpr float kGuiPadding = 4;
constexpr float kGuiTitleHeight = 22;

ShapeLook GuiPlate(float grey, float alpha) {
  // Blue is raised by 15 percent: a grey of 0.26 gets about 0.3.
  return {.Fill = {grey, grey, grey * 1.15f, alpha}, .Corner = 4, .Border = 1, .BorderColor = kGuiFrame};
}

void DrawGuiControl(const Pen& pen, const GuiControl& control) {
  const Vector2 size = control.Box.Size();
  TextLook look{.Size = static_cast<float>(control.Style.FontSize), .Ink = control.Style.Ink};
  switch (control.What) {
    case GuiControl::Kind::Label:
      return pen.Write(size, control.Text, look);
    case GuiControl::Kind::Button:
      pen.Shape(size, GuiPlate(0.26f, 1));
      look.Align = Vector2(0.5f);
      return pen.Clipped(size).Write(size, control.Text, look);
    case GuiControl::Kind::Toggle:
      // The square is as high as the font and centred: 14 in a box of 20 starts 3 below its top.
      pen.At(Vector2(0, (size.Y - look.Size) / 2)).Shape(Vector2(look.Size), GuiPlate(control.On ? 0.85f : 0.1f, 1));
      look.Align = {0, 0.5f};
      return pen.At(Vector2(look.Size + kGuiPadding, 0)).Write(size, control.Text, look);
    case GuiControl::Kind::TextArea:
      pen.Shape(size, GuiPlate(0.06f, 1));
      look.Wrap = true;
      return pen.Clipped(size).At(Vector2(kGuiPadding)).Write(size - Vector2(2 * kGuiPadding), control.Text, look);
    // It has no look of its own; its effect is in the `Clip` of the controls inside it.
    case GuiControl::Kind::ScrollView:
      return;
    case GuiControl::Kind::Window:
      pen.Shape(size, GuiPlate(0.12f, 0.92f));
      look.Align = Vector2(0.5f);
      return pen.Write({size.X, kGuiTitleHeight}, control.Text, look);
  }
}

}  // namespace

void Gui::Draw(const Pen& pen) {
  for (const GuiControl& control : Controls()) {
    const Pen clipped = pen.At(control.Clip.Location()).Clipped(control.Clip.Size());
    // The pen already stands at the clip's corner, so only the difference is added. It is negative
    // for scrolled content: a box at y = 80 under a clip at 100 starts at -20.
    DrawGuiControl(clipped.At(control.Box.Location() - control.Clip.Location()).Tinted(control.Tint), control);
  }
}

}  // namespace QuarnCore::Engine
