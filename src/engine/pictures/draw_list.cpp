/*
 * Records what is to be shown as a list of items, without painting. A Pen is a small value: At,
 * Tinted and Clipped return changed copies that write to the same list, which must outlive them.
 * The drawing methods fill an item through Begin and hand it to Add, which drops what can't be
 * seen.
 */
#include "engine/pictures/draw_list.h"

#include <algorithm>

#include "engine/assets/texture.h"

namespace QuarnCore::Engine {

Cutout Cutout::Of(const Ref<Texture>& texture) {
  if (!Alive(texture)) return {};
  return {texture, {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())}};
}

Pen Pen::At(const Placement& inner) const {
  Pen pen = *this;
  pen.place_ = place_ * inner;
  return pen;
}

Pen Pen::Tinted(const Color& tint) const {
  Pen pen = *this;
  pen.tint_ = tint_ * tint;
  return pen;
}

Pen Pen::Clipped(Vector2 size) const {
  Pen pen = *this;
  // The clip is an upright box in the picture's pixels, so under a turned pen it is larger than
  // the rectangle itself. Nested clips can only shrink it.
  pen.clip_ = clip_ ? RectangleF::Intersect(*clip_, place_.BoxOf(size)) : place_.BoxOf(size);
  return pen;
}

void Pen::Shape(Vector2 size, const ShapeLook& look, std::vector<Vector2> outline) const {
  if (size.X <= 0 || size.Y <= 0) return;
  DrawItem item = Begin(look.Ellipse ? DrawKind::Ellipse : DrawKind::Rectangle, size, look.Fill);
  item.Shape = look;
  item.Shape.Fill = item.Paint;
  item.Shape.BorderColor = look.BorderColor * tint_;
  if (look.FillBelow) item.Shape.FillBelow = *look.FillBelow * tint_;
  // The outline is already in the picture's pixels, and Add must judge the item by where it really
  // lies.
  if (!outline.empty()) item.Box = BoxAround(outline);
  item.Outline = std::move(outline);
  Add(std::move(item));
}

void Pen::Picture(Vector2 size, const Cutout& picture) const {
  if (size.X <= 0 || size.Y <= 0 || !Alive(picture.Source)) return;
  DrawItem item = Begin(DrawKind::Picture, size, Color::White);
  item.Picture = picture;
  Add(std::move(item));
}

void Pen::Write(Vector2 size, std::vector<TextRun> runs, const TextLook& look) const {
  std::erase_if(runs, [](const TextRun& run) { return run.Letters.empty() && !Alive(run.Picture.Source); });
  if (runs.empty()) return;
  // Unlike shapes and pictures, a text may have an empty box; TextMesh writes into one.
  DrawItem item = Begin(DrawKind::Text, size, look.Ink);
  for (const TextRun& run : runs) item.Text += run.Letters;
  item.Letters = look;
  item.Runs = std::move(runs);
  Add(std::move(item));
}

void Pen::Write(Vector2 size, const std::string& text, const TextLook& look) const {
  Write(size, std::vector<TextRun>{{text}}, look);
}

DrawItem Pen::Begin(DrawKind kind, Vector2 size, const Color& paint) const {
  DrawItem item;
  item.Kind = kind;
  item.Box = place_.BoxOf(size);
  item.Paint = paint * tint_;
  item.Place = place_;
  item.Size = size;
  item.Clip = clip_;
  return item;
}

void Pen::Add(DrawItem item) const {
  // Inward has no answer when the axes span no area, so nothing of the item could be seen.
  const bool squeezedFlat = !place_.Inward({});
  if (tint_.A <= 0 || squeezedFlat || (clip_ && !clip_->Intersects(item.Box))) return;
  list_->push_back(std::move(item));
}

}  // namespace QuarnCore::Engine
