/*
 * Paints a draw list with Cairo and copies the result into a texture. Paint walks the list from
 * the bottom up and gives each item its own ItemPainter, whose constructor sets the clip, the
 * outline and the placement before one of the Paint methods runs. The typesetter is shared by the
 * whole list. Surfaces and contexts are released by their owning pointers, also when something
 * throws.
 */
#include "engine/pictures/painter.h"

#include <cairo/cairo.h>

#include <algorithm>
#include <cstring>
#include <numbers>

#include "core/errors.h"
#include "engine/assets/texture.h"
#include "engine/pictures/typesetter.h"

namespace QuarnCore::Engine {
namespace {

using PaintSurface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;
using PaintContext = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;

constexpr double kQuarterTurn = std::numbers::pi / 2;
constexpr float kBoldWidening = 0.035f;  // of the letters' size

PaintSurface NewSurface(cairo_format_t format, int32_t width, int32_t height) {
  PaintSurface surface(cairo_image_surface_create(format, width, height), cairo_surface_destroy);
  // Cairo reports a failure through the status of the surface it returns, not through a null
  // pointer.
  const cairo_status_t status = cairo_surface_status(surface.get());
  if (status != CAIRO_STATUS_SUCCESS) throw InvalidOperationError(cairo_status_to_string(status));
  return surface;
}

uint8_t* SurfacePixel(const PaintSurface& surface, int32_t x, int32_t y) {
  return cairo_image_surface_get_data(surface.get()) + y * cairo_image_surface_get_stride(surface.get()) + x * 4;
}

// The pixels times the tint, with the colours multiplied by alpha, as surfaces keep them. None for an empty area.
PaintSurface TintedCopy(const Cutout& picture, const Color& tint) {
  // Cutting to the texture keeps the reads below within its pixels. A source that is not alive has
  // an empty area, so the result is none.
  const RectangleF area = RectangleF::Intersect(picture.Area, Cutout::Of(picture.Source).Area);
  const int32_t left = TruncateToInt(area.X), top = TruncateToInt(area.Y);
  const int32_t width = TruncateToInt(area.Width), height = TruncateToInt(area.Height);
  if (width <= 0 || height <= 0) return {nullptr, cairo_surface_destroy};
  PaintSurface surface = NewSurface(CAIRO_FORMAT_ARGB32, width, height);
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) {
      const Color color = picture.Source->Pixel(left + x, top + y) * tint;
      // A NaN fails the comparison and becomes 0.
      const auto unit = [](float value) { return value > 0 ? std::min(value, 1.0f) : 0; };
      // Half a colour at half alpha gives 0.5 * 0.5 * 255 + 0.5 = 64.25, stored as 64. For the
      // value 1 the result is the alpha itself, here 128.
      const auto channel = [&](float value) { return static_cast<uint32_t>(unit(value) * unit(color.A) * 255 + 0.5f); };
      const uint32_t packed = channel(1) << 24 | channel(color.R) << 16 | channel(color.G) << 8 | channel(color.B);
      std::memcpy(SurfacePixel(surface, x, y), &packed, sizeof packed);
    }
  }
  // Cairo must be told when pixels were written past it, or it may go on with what it had cached.
  cairo_surface_mark_dirty(surface.get());
  return surface;
}

// Paints one item. A context that meets a size it can't work with stops for good, so each item has its own.
class ItemPainter {
 public:
  ItemPainter(const PaintSurface& target, const DrawItem& item)
      : context_(cairo_create(target.get()), cairo_destroy), cr(context_.get()), item_(item) {
    // The clip and the outline are in the picture's pixels, so they have to come before the item's
    // transform. Cairo converts path points as they are added, and the later transform doesn't
    // move them.
    if (const auto& clip = item.Clip) {
      cairo_rectangle(cr, clip->X, clip->Y, clip->Width, clip->Height);
      cairo_clip(cr);
    }
    for (const Vector2 point : item.Outline) cairo_line_to(cr, point.X, point.Y);
    const auto& [origin, x, y] = item.Place;
    const cairo_matrix_t matrix{x.X, x.Y, y.X, y.Y, origin.X, origin.Y};
    cairo_transform(cr, &matrix);
  }

  void PaintShape() {
    const ShapeLook& look = item_.Shape;
    if (item_.Outline.empty()) AddShapePath();
    // Joins the last point of a traced outline or of the rounded corners to the first, so that the
    // border runs all the way round.
    cairo_close_path(cr);
    if (look.FillBelow) {
      UseFade(look.Fill, *look.FillBelow);
    } else {
      Use(look.Fill);
    }
    cairo_fill_preserve(cr);
    if (!(look.Border > 0)) return;
    Use(look.BorderColor);
    // A border that leaves nothing inside is no line: Cairo fails to draw one that is wider than its shape.
    if (look.Border >= std::min(item_.Size.X, item_.Size.Y) / 2) return cairo_fill(cr);
    // A line lies half on each side of the path. The clip cuts off the outer half, so a border of
    // 3 is drawn 6 wide and 3 of it remain, inside the edge.
    cairo_clip_preserve(cr);
    cairo_set_line_width(cr, look.Border * 2);
    cairo_stroke(cr);
  }

  void PaintPicture(const Cutout& picture, Vector2 at, Vector2 size, const Color& tint) {
    const PaintSurface pixels = TintedCopy(picture, tint);
    if (!pixels) return;
    const double width = cairo_image_surface_get_width(pixels.get());
    const double height = cairo_image_surface_get_height(pixels.get());
    cairo_save(cr);
    cairo_translate(cr, at.X, at.Y);
    // From here one unit is one pixel of the copy, stretched to the wanted size.
    cairo_scale(cr, size.X / width, size.Y / height);
    cairo_set_source_surface(cr, pixels.get(), 0, 0);
    cairo_pattern_set_extend(cairo_get_source(cr), CAIRO_EXTEND_PAD);  // or the edges fade when it is enlarged
    cairo_rectangle(cr, 0, 0, width, height);
    cairo_fill(cr);
    cairo_restore(cr);
  }

  void PaintText(Typesetter& typesetter) {
    // Set leaves the letters as the current path, which is filled below, and returns the pictures
    // among them with their places.
    const auto pictures = typesetter.Set(item_, cr);
    Use(item_.Paint);
    cairo_fill_preserve(cr);
    if (item_.Letters.Bold) {
      // At size 32 the line is 1.12 wide, so each edge of a letter moves outward by 0.56.
      cairo_set_line_width(cr, item_.Letters.Size * kBoldWidening);
      cairo_set_line_join(cr, CAIRO_LINE_JOIN_ROUND);
      cairo_stroke(cr);
    }
    // Without this the letters would still be in the path and would be filled again with the first
    // picture.
    cairo_new_path(cr);
    // The pictures take over the ink's alpha but not its colour.
    for (const auto& [picture, at] : pictures) PaintPicture(picture, at, picture.Area.Size(), {1, 1, 1, item_.Paint.A});
  }

 private:
  void AddShapePath() {
    const double width = item_.Size.X, height = item_.Size.Y;
    if (item_.Shape.Ellipse) {
      // The path stays when the scale is undone, and the border is then drawn with an even width
      // instead of a stretched one.
      cairo_save(cr);
      cairo_scale(cr, width / 2, height / 2);
      cairo_arc(cr, 1, 1, 1, 0, 4 * kQuarterTurn);
      return cairo_restore(cr);
    }
    // A box of 40 by 20 with a corner of 15 gets 10, as larger arcs would overlap.
    const double radius = std::min({double{item_.Shape.Corner}, width / 2, height / 2});
    if (!(radius > 0)) return cairo_rectangle(cr, 0, 0, width, height);
    // Clockwise from the top right, as y runs down. Cairo adds the straight edges between the arcs
    // by itself.
    cairo_arc(cr, width - radius, radius, radius, -kQuarterTurn, 0);
    cairo_arc(cr, width - radius, height - radius, radius, 0, kQuarterTurn);
    cairo_arc(cr, radius, height - radius, radius, kQuarterTurn, 2 * kQuarterTurn);
    cairo_arc(cr, radius, radius, radius, 2 * kQuarterTurn, 3 * kQuarterTurn);
  }

  void Use(const Color& color) { cairo_set_source_rgba(cr, color.R, color.G, color.B, color.A); }

  void UseFade(const Color& top, const Color& bottom) {
    // Runs along the item's own height, so the fade turns and scales with it.
    cairo_pattern_t* fade = cairo_pattern_create_linear(0, 0, 0, item_.Size.Y);
    cairo_pattern_add_color_stop_rgba(fade, 0, top.R, top.G, top.B, top.A);
    cairo_pattern_add_color_stop_rgba(fade, 1, bottom.R, bottom.G, bottom.B, bottom.A);
    cairo_set_source(cr, fade);
    // The context holds its own reference by now.
    cairo_pattern_destroy(fade);
  }

  // Must stay declared before cr, which is initialised from it.
  const PaintContext context_;
  cairo_t* const cr;
  const DrawItem& item_;
};

// Paths are kept in 24 bits before the point.
bool IsPaintable(const RectangleF& box) {
  // Signed numbers of 24 bits end near 8.4 million; the lower limit leaves room for lines that
  // reach past the box.
  constexpr float kFarthest = 4e6f;
  return RectangleF(-kFarthest, -kFarthest, 2 * kFarthest, 2 * kFarthest).Contains(box);
}

void CopyPixels(const PaintSurface& surface, Texture& texture) {
  cairo_surface_flush(surface.get());
  uint8_t* out = texture.Pixels().data();
  for (int32_t y = 0; y < texture.Height(); ++y) {
    // Found anew for each row, since a surface's rows may be longer than its pixels need.
    const uint8_t* in = SurfacePixel(surface, 0, y);
    for (int32_t x = 0, width = texture.Width(); x < width; ++x, in += 4, out += 4) {
      uint32_t packed = 0;
      std::memcpy(&packed, in, sizeof packed);
      out[0] = static_cast<uint8_t>(packed >> 16);
      out[1] = static_cast<uint8_t>(packed >> 8);
      out[2] = static_cast<uint8_t>(packed);
      // The top byte of this format is unused, so the alpha can't be taken from it.
      out[3] = 255;
    }
  }
}

}  // namespace

Ref<Texture> Paint(const DrawList& list, const Geometry::Rectangle& area) {
  // Made before the surface, so that an impossible size fails with the texture's error rather than
  // with Cairo's.
  Ref<Texture> texture = New<Texture>(area.Width, area.Height, false);
  const PaintSurface surface = NewSurface(CAIRO_FORMAT_RGB24, area.Width, area.Height);
  // With an area at X = 10, what the list places at 10 lands in column 0.
  cairo_surface_set_device_offset(surface.get(), -double{1} * area.X, -double{1} * area.Y);
  Typesetter typesetter;
  for (const DrawItem& item : list) {
    if (!IsPaintable(item.Box)) continue;
    ItemPainter painter(surface, item);
    if (item.Kind == DrawKind::Text) {
      painter.PaintText(typesetter);
    } else if (item.Kind == DrawKind::Picture) {
      painter.PaintPicture(item.Picture, {}, item.Size, item.Paint);
    } else {
      painter.PaintShape();
    }
  }
  CopyPixels(surface, *texture);
  return texture;
}

}  // namespace QuarnCore::Engine
