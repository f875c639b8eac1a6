#pragma once

#include <array>

#include "geometry/vectors/vector2.h"
#include "io/serializable.h"

// The footprints of zone objects on the ground. Borders count as inside.
namespace QuarnCore::GameData::Data {

struct IZoneShape : IO::IExternalizable {
  // False for none, and for the pairs that ZoneShapeCollision has no rule for.
  virtual bool Touch(const IZoneShape* other) const = 0;
  virtual bool Include(float x, float y) const = 0;
  // Where a unit at `pos` may stand when this shape blocks its step (addX, addY), `minStep` away from the border where
  // the shape keeps a distance. False when no place was found.
  virtual bool MoveToBorder(Geometry::Vector2& pos, float addX, float addY, float minStep) const = 0;
  // The same, but never on the border itself.
  bool MoveBesideBorder(Geometry::Vector2& pos, Geometry::Vector2 step, float minStep) const;

  QUARN_DESCRIBED(IZoneShape);
};

struct ShapePoint final : IZoneShape {
  float x = 0;
  float y = 0;

  bool Touch(const IZoneShape* other) const override;
  bool Include(float px, float py) const override;
  bool MoveToBorder(Geometry::Vector2& pos, float addX, float addY, float minStep) const override;
  QUARN_STREAMED(ShapePoint);
};

// From (x, y) to (x + w, y + h).
struct ShapeRect final : IZoneShape {
  float x = 0;
  float y = 0;
  float w = 0;
  float h = 0;

  bool Touch(const IZoneShape* other) const override;
  bool Include(float px, float py) const override;
  // From outside the step is made one axis after the other, and stays made also when both run into the rectangle.
  bool MoveToBorder(Geometry::Vector2& pos, float addX, float addY, float minStep) const override;
  QUARN_STREAMED(ShapeRect);
};

struct ShapeRound final : IZoneShape {
  float x = 0;
  float y = 0;
  float r = 0;

  bool Touch(const IZoneShape* other) const override;
  bool Include(float px, float py) const override;
  bool MoveToBorder(Geometry::Vector2& pos, float addX, float addY, float minStep) const override;
  QUARN_STREAMED(ShapeRound);
};

struct ShapeEllipse final : IZoneShape {
  float cx = 0;
  float cy = 0;
  float rx = 0;
  float ry = 0;

  bool Touch(const IZoneShape* other) const override;
  bool Include(float px, float py) const override;
  bool MoveToBorder(Geometry::Vector2& pos, float addX, float addY, float minStep) const override;
  QUARN_STREAMED(ShapeEllipse);
};

// From (sx, sy) to (dx, dy).
struct ShapeLine final : IZoneShape {
  float sx = 0;
  float sy = 0;
  float dx = 0;
  float dy = 0;

  bool Touch(const IZoneShape* other) const override;
  bool Include(float px, float py) const override;
  bool MoveToBorder(Geometry::Vector2& pos, float addX, float addY, float minStep) const override;
  QUARN_STREAMED(ShapeLine);
};

// A segment widened by `r_wide` to each side, with square ends. It includes only what lies in the box of the bare
// segment too: of a strip along an axis, that is its centre line.
struct ShapeStripWidth final : IZoneShape {
  using Corners = std::array<Geometry::Vector2, 4>;

  float sx = 0;
  float sy = 0;
  float dx = 0;
  float dy = 0;
  float r_wide = 0;

  Corners ToPolyList() const;
  bool Touch(const IZoneShape* other) const override;
  bool Include(float px, float py) const override;
  bool MoveToBorder(Geometry::Vector2& pos, float addX, float addY, float minStep) const override;
  QUARN_STREAMED(ShapeStripWidth);
};

}  // namespace QuarnCore::GameData::Data
