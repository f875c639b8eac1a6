/*
 * Turns the region of a decoration into a zone shape and into the points at which its tiles are
 * placed. The shape uses scene coordinates, while the points are offsets from the centre of the
 * decoration.
 */
#include <vector>

#include "geometry/vectors/vector_helper.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/data/shapes/zone_shapes.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {
namespace {

constexpr size_t kMostTilesInLine = 4096;

// 0, step, -step, 2 step ... as far as they lie inside a length around 0.
std::vector<float> TileOffsets(float length, float step) {
  std::vector<float> offsets{0};
  // Length 10 and step 2 give 0, 2, -2, 4, -4, as 6 is not below 5. The bound is strict: length 8
  // stops before 4. A step of 0 or less leaves just the 0.
  for (float k = 1; step > 0 && k * step < length / 2; ++k) {
    // Tested before each new pair, so a line may reach 4097 offsets and only a further pair
    // throws.
    if (offsets.size() > kMostTilesInLine) throw OverflowError("A decoration has too many tiles");
    offsets.insert(offsets.end(), {k * step, -k * step});
  }
  return offsets;
}

}  // namespace

Ref<Data::IZoneShape> DecorationData::ToZoneShape() const {
  switch (RegionType) {
    case Shape::STRIP: {
      auto strip = New<Data::ShapeStripWidth>();
      strip->sx = strip->dx = X;
      strip->sy = strip->dy = Y;
      // Both ends start at the centre and are moved in place by half of H, backward and forward,
      // so H is the length of the strip and W its width.
      Geometry::VectorHelper::MovePolar(strip->sx, strip->sy, StripDirection, -H / 2);
      Geometry::VectorHelper::MovePolar(strip->dx, strip->dy, StripDirection, H / 2);
      strip->r_wide = W / 2;
      return strip;
    }
    case Shape::ROUND: {
      auto round = New<Data::ShapeRound>();
      round->x = X;
      round->y = Y;
      round->r = R;
      return round;
    }
    case Shape::RECTANGLE: {
      auto rect = New<Data::ShapeRect>();
      // The shape wants a corner, not the centre: X = 10 with W = 4 gives 8, and the rectangle
      // spans 8 to 12.
      rect->x = X - W / 2;
      rect->y = Y - H / 2;
      rect->w = W;
      rect->h = H;
      return rect;
    }
  }
  // Other region types have no shape, so callers must handle null.
  return nullptr;
}

void DecorationData::GetResourcePoints(ArrayList<Geometry::Vector2>& list) const {
  // A round region is tiled over its enclosing square and then cut by distance. With steps of 3,
  // the point (3, 3) has 18 as its squared distance: R = 5 keeps it, as 18 <= 25, and R = 4 drops
  // it, as 18 > 16.
  const std::vector<float> across = TileOffsets(IsRound() ? 2 * R : W, GridSizeW);
  const std::vector<float> along = TileOffsets(IsRound() ? 2 * R : H, GridSizeH);
  for (const float a : across) {
    for (const float b : along) {
      if (RegionType == Shape::STRIP) {
        // The offset along the length comes first, as a strip has its length on the first axis
        // here. StripDirection is not applied to these points.
        list.Add({b, a});
      } else if (RegionType == Shape::RECTANGLE || (IsRound() && a * a + b * b <= R * R)) {
        list.Add({a, b});
      }
    }
  }
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
