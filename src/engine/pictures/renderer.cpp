/*
 * Describes the renderers' fields for reflection and draws them through a Pen. Renderer::Draw
 * combines the tints and passes a PlaneView to DrawOn, where shapes and texts turn their flat
 * plane into a placement in the picture. The object's plane has y up while pictures have y down,
 * and PlaneView makes the switch.
 */
#include "engine/pictures/renderer.h"

#include <algorithm>

#include "engine/assets/texture.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Renderer) {
  d.Class("QuarnCore.Engine.Renderer", Base<Component>, Mark::Abstract);
  QUARN_FIELD(SortingOrder);
  QUARN_FIELD(TintColor);
  QUARN_FIELD(Dissolve);
  QUARN_FIELD(Shader);
}

QUARN_DESCRIBE(ShapeRenderer) {
  d.Class("QuarnCore.Engine.ShapeRenderer", Base<Renderer>);
  QUARN_FIELD(Size);
  QUARN_FIELD(Pivot);
  QUARN_FIELD(Fill);
  QUARN_FIELD(Ellipse);
  QUARN_FIELD(Corner);
  QUARN_FIELD(Border);
  QUARN_FIELD(BorderColor);
  QUARN_FIELD(Picture);
}

QUARN_DESCRIBE(TextMesh) {
  d.Class("QuarnCore.Engine.TextMesh", Base<Renderer>);
  QUARN_FIELD(Content);
  QUARN_FIELD(LetterHeight);
  QUARN_FIELD(Ink);
  QUARN_FIELD(Face);
}

namespace {

// The nearest player wins, starting with the object itself; tints of players further up are not
// multiplied in.
Color AnimationTint(Ref<Transform> object) {
  for (; object; object = object->Parent()) {
    if (const auto player = object->Owner()->Get<ClipPlayer>()) return player->Tint;
  }
  return Color::White;
}

// A placement can't narrow with distance, so shapes in perspective are traced point by point.
std::vector<Vector2> TraceShape(const PlaneView& plane, Vector2 middle, Vector2 size, bool ellipse) {
  constexpr int kEllipsePoints = 64;
  std::vector<Vector2> outline;
  if (ellipse) {
    // The x axis of a turned placement is a point on the unit circle, here one every 5.625
    // degrees.
    for (int i = 0; i < kEllipsePoints; ++i) outline.push_back(Placement::Turned(i * 360.0f / kEllipsePoints).AxisX);
  } else {
    outline = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}};
  }
  // The points run from -1 to 1 around the middle, hence half the size.
  for (Vector2& point : outline) point = plane.Project(middle + point * size / 2);
  return outline;
}

}  // namespace

Vector2 PlaneView::Project(Vector2 point) const {
  const Vector3 seen = camera_.WorldToScreen(object_.PointToWorld({point, 0}), pictureSize_);
  if (HasPerspective() && seen.Z <= 0) return Vector2::NaN;  // what reaches behind the camera is not drawn
  return {seen.X, pictureSize_.Y - seen.Y};
}

// Measures one step along each axis by projecting the ends of the top and left edges. Scale is the
// number of pen units in one unit of the plane: for letters 0.5 high it is 32 / 0.5 = 64, so 32
// pen units span that height. A size of 0 would divide by 0.
Placement PlaneView::From(Vector2 topLeft, Vector2 size, float scale) const {
  const Vector2 origin = Project(topLeft);
  return {origin, (Project(topLeft + Vector2(size.X, 0)) - origin) / (size.X * scale),
          (Project(topLeft - Vector2(0, size.Y)) - origin) / (size.Y * scale)};
}

bool PlaneView::HasPerspective() const {
  return !camera_.Orthographic;
}

void Renderer::Draw(const Pen& pen, const Camera& camera, Vector2 pictureSize) const {
  // A Dissolve of 0.25 leaves an alpha of 0.75.
  const Color fade{1, 1, 1, 1 - std::clamp(Dissolve, 0.0f, 1.0f)};
  DrawOn(pen.Tinted(TintColor * AnimationTint(GetTransform()) * fade), PlaneView(camera, pictureSize, *GetTransform()));
}

void ShapeRenderer::DrawOn(const Pen& pen, const PlaneView& plane) const {
  // The middle as seen from the object's origin. With a pivot of (0, 0) and a size of (2, 4) it is
  // (1, 2), so the origin is the bottom left corner.
  const Vector2 middle = (Vector2(0.5f) - Pivot) * Size;
  const Pen placed = pen.At(plane.From(middle + Vector2(-Size.X, Size.Y) / 2, Size));
  // A picture takes the fill as its tint; the ellipse, corner and border have no effect on it.
  if (Picture) return placed.Tinted(Fill).Picture(Size, Cutout::Of(Picture));
  placed.Shape(Size, {Fill, std::nullopt, Ellipse, Corner, Border, BorderColor},
               plane.HasPerspective() ? TraceShape(plane, middle, Size, Ellipse) : std::vector<Vector2>());
}

void TextMesh::DrawOn(const Pen& pen, const PlaneView& plane) const {
  // Letters are set at this fixed size, and the placement scales them to LetterHeight. The empty
  // box with its centred alignment puts the text's middle on the object's origin.
  constexpr float kLetterSize = 32;
  pen.At(plane.From({}, Vector2(LetterHeight), kLetterSize / LetterHeight))
      .Write({}, Content, {.Size = kLetterSize, .Ink = Ink, .Align = Vector2(0.5f), .Face = Face});
}

}  // namespace QuarnCore::Engine
