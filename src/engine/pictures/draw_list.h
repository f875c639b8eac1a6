#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/values.h"
#include "engine/assets/color.h"
#include "engine/pictures/placement.h"

// Drawing has two steps. The scene, the widgets and the rest say what they show, through a Pen, in a list that tests
// can read; the painter then turns the list into pixels.
namespace QuarnCore::Engine {

class Font;
class Texture;

// A rectangle or an ellipse in one colour, or fading to another one at the bottom.
struct ShapeLook {
  Color Fill = Color::White;
  std::optional<Color> FillBelow = std::nullopt;
  bool Ellipse = false;
  float Corner = 0;  // the radius
  float Border = 0;  // its width, inside the edge
  Color BorderColor = Color::Black;
};

// A part of a texture, in pixels from its top left.
struct Cutout {
  Ref<Texture> Source;
  RectangleF Area;

  // All of it. It shows nothing for one that is not alive.
  static Cutout Of(const Ref<Texture>& texture);
};

struct TextLook {
  float Size = 24;
  Color Ink = Color::White;
  // Where the lines stand in their box: (0, 0) is the top left, (1, 1) the bottom right.
  Vector2 Align = {};
  bool Wrap = false;
  bool Bold = false;
  Ref<Font> Face = nullptr;  // what it lacks comes from the built-in font
};

// A piece of a text: letters, or a picture among them.
struct TextRun {
  std::string Letters;
  Cutout Picture = {};
};

enum class DrawKind { Rectangle, Ellipse, Picture, Text };

struct DrawItem {
  DrawKind Kind = DrawKind::Rectangle;
  RectangleF Box;  // in pixels from the picture's top left
  Color Paint;     // the fill, the ink, or what a picture is multiplied by
  std::string Text;

  // What the painter needs beyond that. The item is `Size` large at `Place`.
  Placement Place;
  Vector2 Size;
  std::optional<RectangleF> Clip;
  std::vector<Vector2> Outline;  // of a shape in perspective, in the picture's pixels
  ShapeLook Shape;
  Cutout Picture;
  TextLook Letters;
  std::vector<TextRun> Runs;
};

// Bottom first.
using DrawList = std::vector<DrawItem>;

// Adds items at its own origin. What would not be seen is left out.
class Pen {
 public:
  explicit Pen(DrawList& list) : list_(&list) {}

  Pen At(const Placement& inner) const;
  Pen At(Vector2 offset) const { return At(Placement::Moved(offset)); }
  Pen Tinted(const Color& tint) const;
  // Draws only inside a rectangle of that size at the origin.
  Pen Clipped(Vector2 size) const;

  void Shape(Vector2 size, const ShapeLook& look, std::vector<Vector2> outline = {}) const;
  void Picture(Vector2 size, const Cutout& picture) const;
  void Write(Vector2 size, std::vector<TextRun> runs, const TextLook& look) const;
  void Write(Vector2 size, const std::string& text, const TextLook& look) const;

 private:
  DrawItem Begin(DrawKind kind, Vector2 size, const Color& paint) const;
  void Add(DrawItem item) const;

  DrawList* list_;
  Placement place_;
  std::optional<RectangleF> clip_;
  Color tint_ = Color::White;
};

}  // namespace QuarnCore::Engine
