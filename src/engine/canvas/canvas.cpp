#include "engine/canvas/canvas.h"

#include <algorithm>

#include "engine/assets/texture.h"
#include "engine/scene/scene.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Canvas) {
  d.Class("QuarnCore.Engine.Canvas", Base<Component>);
  QUARN_FIELD(SortingOrder);
}

QUARN_DESCRIBE(CanvasScaler) {
  d.Class("QuarnCore.Engine.CanvasScaler", Base<Component>);
  QUARN_FIELD(ReferenceSize);
  QUARN_FIELD(MatchHeight);
}

QUARN_DESCRIBE(CanvasRect) {
  d.Class("QuarnCore.Engine.CanvasRect", Base<Component>);
  QUARN_FIELD(AnchorMin);
  QUARN_FIELD(AnchorMax);
  QUARN_FIELD(Pivot);
  QUARN_FIELD(ExtraSize);
}

QUARN_DESCRIBE(CanvasElement) {
  d.Class("QuarnCore.Engine.CanvasElement", Base<Component>, Mark::Abstract);
  QUARN_FIELD(Tint);
  QUARN_FIELD(TakesPointer);
}

QUARN_DESCRIBE(CanvasImage) {
  d.Class("QuarnCore.Engine.CanvasImage", Base<CanvasElement>);
  QUARN_FIELD(Picture);
  QUARN_FIELD(KeepsAspect);
}

QUARN_DESCRIBE(CanvasText) {
  d.Class("QuarnCore.Engine.CanvasText", Base<CanvasElement>);
  QUARN_FIELD(Content);
  QUARN_FIELD(FontSize);
  QUARN_FIELD(Face);
}

namespace {

// An object without a rectangle of its own passes its parent's on.
RectangleF CanvasAreaOf(const Ref<Transform>& object) {
  if (!object || object->Owner()->Get<Canvas>()) return {0, 0, Screen::Size().X, Screen::Size().Y};
  const RectangleF parent = CanvasAreaOf(object->Parent());
  const auto rect = object->Owner()->Get<CanvasRect>();
  if (!rect) return parent;
  const Vector2 size = (rect->AnchorMax - rect->AnchorMin) * parent.Size() + rect->ExtraSize;
  const Vector2 corner = parent.Location() + rect->AnchorMin * parent.Size() - rect->Pivot * rect->ExtraSize +
                         Vector2(object->LocalPosition());
  return {corner.X, corner.Y, size.X, size.Y};
}

void GatherCanvasElements(const SceneObject& object, Ref<Canvas> canvas,
                          std::vector<std::pair<int32_t, Ref<CanvasElement>>>& found) {
  if (!object.Active()) return;
  if (Ref<Canvas> own = object.Get<Canvas>()) canvas = std::move(own);
  if (canvas && canvas->IsRunning()) {
    for (const Ref<Component>& component : object.Components()) {
      const auto element = As<CanvasElement>(component);
      if (element && element->IsRunning()) found.emplace_back(canvas->SortingOrder, element);
    }
  }
  for (const auto& child : object.GetTransform()->Children()) GatherCanvasElements(*child->Owner(), canvas, found);
}

}  // namespace

std::vector<Ref<CanvasElement>> Canvas::AllElements() {
  std::vector<std::pair<int32_t, Ref<CanvasElement>>> found;
  for (const auto& root : Scene::Current().Roots()) GatherCanvasElements(*root, nullptr, found);
  std::ranges::stable_sort(found, {}, [](const auto& it) { return it.first; });
  std::vector<Ref<CanvasElement>> elements;
  for (auto& it : found) elements.push_back(std::move(it.second));
  return elements;
}

void Canvas::DrawAll(const Pen& pen) {
  for (const auto& element : AllElements()) {
    const RectangleF area = element->OnScreen();
    element->Draw(pen.At(Vector2(area.X, Screen::Size().Y - area.Y - area.Height)).Tinted(element->Tint), area.Size());
  }
}

void CanvasRect::FillParent() {
  AnchorMin = ExtraSize = Vector2::Zero;
  AnchorMax = Vector2::One;
  GetTransform()->SetLocalPosition({0, 0, GetTransform()->LocalPosition().Z});
}

RectangleF CanvasRect::OnScreen() const {
  return CanvasAreaOf(GetTransform());
}

RectangleF CanvasElement::OnScreen() const {
  return CanvasAreaOf(GetTransform());
}

std::vector<const Type*> CanvasElement::Requires() const {
  return {&TypeOf<CanvasRect>()};
}

void CanvasImage::Draw(const Pen& pen, Vector2 size) const {
  if (!Alive(Picture)) return pen.Shape(size, {});
  const Cutout whole = Cutout::Of(Picture);
  const Vector2 stretch = size / whole.Area.Size();
  const Vector2 shown = KeepsAspect ? whole.Area.Size() * std::min(stretch.X, stretch.Y) : size;
  pen.At((size - shown) / 2).Picture(shown, whole);
}

void CanvasText::Draw(const Pen& pen, Vector2 size) const {
  pen.Write(size, Content, {.Size = FontSize, .Align = Vector2(0.5f), .Face = Face});
}

}  // namespace QuarnCore::Engine
