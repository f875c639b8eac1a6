#pragma once

#include <string_view>

#include "engine/ui/widgets/widget.h"

namespace QuarnCore::Engine::Ui {

// A rectangle or an ellipse.
class Shape final : public Widget {
 public:
  ShapeLook Look;

  QUARN_DESCRIBED(Shape);

 private:
  void DrawContent(const Pen& pen) const override { pen.Shape(Size(), Look); }
};

// A picture of a package, stretched to the widget's size.
class Image final : public Widget {
 public:
  Color Tint = Color::White;

  // The picture's URL. It shows nothing, and reads as empty, for one that no loaded package has.
  std::string Source() const { return picture_.Url(); }
  void SetSource(std::string_view url);

  QUARN_DESCRIBED(Image);

 private:
  void DrawContent(const Pen& pen) const override { pen.Tinted(Tint).Picture(Size(), picture_.Picture()); }
  std::optional<Vector2> NaturalSize() const override { return picture_.Picture().Area.Size(); }
  void Disposing() override { picture_.Set(nullptr); }

  ItemUse picture_;
};

}  // namespace QuarnCore::Engine::Ui
