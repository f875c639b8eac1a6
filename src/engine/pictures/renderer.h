#pragma once

#include <string>

#include "engine/physics/collider.h"
#include "engine/pictures/draw_list.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {

class Camera;

// How a camera sees the x-y plane of one scene object.
class PlaneView {
 public:
  PlaneView(const Camera& camera, Vector2 pictureSize, const Transform& object)
      : camera_(camera), pictureSize_(pictureSize), object_(object) {}

  // In pixels from the picture's top left.
  Vector2 Project(Vector2 point) const;
  // For drawing from a point of the plane to the right and down, `scale` steps to a unit. In perspective it is exact at
  // the corners of a thing of `size` units that touch that point.
  Placement From(Vector2 topLeft, Vector2 size, float scale = 1) const;
  bool HasPerspective() const;

 private:
  const Camera& camera_;
  const Vector2 pictureSize_;
  const Transform& object_;
};

// Something flat that cameras see, in its object's x-y plane. It takes the colour of the nearest ClipPlayer on its
// object or above. It costs nothing until a picture is drawn.
class Renderer : public Component {
 public:
  // Lower ones are drawn first; equal ones from far to near.
  int32_t SortingOrder = 0;
  // The material: "_TintColor" multiplies every colour, and "_Dissolve" fades from 0 (whole) to 1 (gone).
  Color TintColor = Color::White;
  float Dissolve = 0;
  std::string Shader;  // only kept

  void Draw(const Pen& pen, const Camera& camera, Vector2 pictureSize) const;

  QUARN_DESCRIBED(Renderer);

 protected:
  virtual void DrawOn(const Pen& pen, const PlaneView& plane) const = 0;
};

// A rectangle, an ellipse or a texture. Lengths are the object's units.
class ShapeRenderer final : public Renderer, public IShape {
 public:
  Vector2 Size = Vector2::One;
  // Where in it the object stands: (0, 0) is the bottom left.
  Vector2 Pivot{0.5f, 0.5f};
  Color Fill = Color::White;
  bool Ellipse = false;
  float Corner = 0;
  float Border = 0;
  Color BorderColor = Color::Black;
  // Shown in place of the shape, multiplied by `Fill`.
  Ref<Texture> Picture;

  Vector3 ShapeSize() const override { return {Size, 0}; }

  QUARN_DESCRIBED(ShapeRenderer);

 private:
  void DrawOn(const Pen& pen, const PlaneView& plane) const override;
};

// A text in the scene, centred on its object.
class TextMesh final : public Renderer {
 public:
  std::string Content;
  float LetterHeight = 0.5f;
  Color Ink = Color::White;
  Ref<Font> Face;

  QUARN_DESCRIBED(TextMesh);

 private:
  void DrawOn(const Pen& pen, const PlaneView& plane) const override;
};

}  // namespace QuarnCore::Engine
