#pragma once

#include <string>
#include <vector>

#include "core/event.h"
#include "engine/pictures/draw_list.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

// Screen elements that are scene objects, for the few things that are not made of widgets. Here y runs up.
namespace QuarnCore::Engine {

class CanvasElement;

// Shows the elements on the objects below it, over the whole screen and in the order of the tree.
class Canvas final : public Component {
 public:
  int32_t SortingOrder = 0;

  // The running elements of all canvases, bottom first.
  static std::vector<Ref<CanvasElement>> AllElements();
  static void DrawAll(const Pen& pen);

  QUARN_DESCRIBED(Canvas);
};

// Beside a canvas: the size that it was designed for. Only kept; a canvas counts in pixels.
class CanvasScaler final : public Component {
 public:
  Vector2 ReferenceSize{1080, 1920};
  float MatchHeight = 0;  // 0 matches the width

  QUARN_DESCRIBED(CanvasScaler);
};

// An object's rectangle within that of its parent. The anchors span a part of the parent's, in fractions from its
// bottom left; `ExtraSize` is added to that span, and the object's local position moves it.
class CanvasRect final : public Component {
 public:
  Vector2 AnchorMin{0.5f, 0.5f};
  Vector2 AnchorMax{0.5f, 0.5f};
  Vector2 Pivot{0.5f, 0.5f};
  Vector2 ExtraSize{100, 100};

  void FillParent();
  // In pixels from the bottom left of the screen.
  RectangleF OnScreen() const;

  QUARN_DESCRIBED(CanvasRect);
};

// What is seen in a rectangle.
class CanvasElement : public Component {
 public:
  Color Tint = Color::White;
  bool TakesPointer = true;

  RectangleF OnScreen() const;
  virtual void Draw(const Pen& pen, Vector2 size) const = 0;

  std::vector<const Type*> Requires() const override;
  QUARN_DESCRIBED(CanvasElement);
};

// A texture, or without one a plain rectangle.
class CanvasImage final : public CanvasElement {
 public:
  Ref<Texture> Picture;
  // The picture is as large as fits, in the middle.
  bool KeepsAspect = false;

  void Draw(const Pen& pen, Vector2 size) const override;
  QUARN_DESCRIBED(CanvasImage);
};

class CanvasText final : public CanvasElement {
 public:
  std::string Content;
  float FontSize = 24;
  Ref<Font> Face;

  void Draw(const Pen& pen, Vector2 size) const override;
  QUARN_DESCRIBED(CanvasText);
};

}  // namespace QuarnCore::Engine
