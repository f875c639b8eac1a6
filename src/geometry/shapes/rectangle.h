#pragma once

#include "core/numbers/numbers.h"
#include "geometry/vectors/vector2.h"

namespace QuarnCore::Geometry {

struct Point {
  int32_t X = 0;
  int32_t Y = 0;

  constexpr Point() = default;
  constexpr Point(int32_t x, int32_t y) : X(x), Y(y) {}
  friend constexpr bool operator==(Point, Point) = default;
};

inline Point Vector2::ToPoint() const {
  return {TruncateToInt(X), TruncateToInt(Y)};
}

// A range of grid cells.
struct Rectangle {
  int32_t X = 0;
  int32_t Y = 0;
  int32_t Width = 0;
  int32_t Height = 0;

  constexpr Rectangle() = default;
  constexpr Rectangle(int32_t x, int32_t y, int32_t width, int32_t height) : X(x), Y(y), Width(width), Height(height) {}
  friend constexpr bool operator==(const Rectangle&, const Rectangle&) = default;
};

// (X, Y) is the corner with the smallest coordinates, called left and top. Nothing keeps the size from being negative
// or NaN; every operation applies its formula as it stands.
struct RectangleF {
  float X = 0;
  float Y = 0;
  float Width = 0;
  float Height = 0;

  constexpr RectangleF() = default;
  constexpr RectangleF(float x, float y, float width, float height) : X(x), Y(y), Width(width), Height(height) {}
  constexpr RectangleF(Point location, Point size)
      : X(static_cast<float>(location.X)),
        Y(static_cast<float>(location.Y)),
        Width(static_cast<float>(size.X)),
        Height(static_cast<float>(size.Y)) {}

  static const RectangleF Empty;

  constexpr float& x() { return X; }
  constexpr float& y() { return Y; }
  constexpr float& width() { return Width; }
  constexpr float& height() { return Height; }

  constexpr float Left() const { return X; }
  constexpr float Top() const { return Y; }
  constexpr float Right() const { return X + Width; }
  constexpr float Bottom() const { return Y + Height; }
  constexpr Vector2 Location() const { return {X, Y}; }
  constexpr void SetLocation(Vector2 value) { X = value.X, Y = value.Y; }
  constexpr Vector2 Size() const { return {Width, Height}; }
  constexpr void SetSize(Vector2 value) { Width = value.X, Height = value.Y; }
  constexpr Vector2 Center() const { return {X + Width * 0.5f, Y + Height * 0.5f}; }
  // All four fields are 0; no size at another place is not empty.
  constexpr bool IsEmpty() const { return *this == Empty; }

  // The left and top edges belong to the rectangle, the right and bottom ones do not.
  constexpr bool Contains(float x, float y) const { return X <= x && x < Right() && Y <= y && y < Bottom(); }
  constexpr bool Contains(Vector2 value) const { return Contains(value.X, value.Y); }
  // The inner rectangle may touch every edge.
  constexpr bool Contains(const RectangleF& value) const {
    return X <= value.X && value.Right() <= Right() && Y <= value.Y && value.Bottom() <= Bottom();
  }
  // Rectangles that only share an edge do not intersect.
  constexpr bool Intersects(const RectangleF& value) const {
    return value.X < Right() && X < value.Right() && value.Y < Bottom() && Y < value.Bottom();
  }
  // Empty when the two do not intersect.
  static RectangleF Intersect(const RectangleF& value1, const RectangleF& value2);
  static RectangleF Union(const RectangleF& value1, const RectangleF& value2);

  constexpr void Contains(const Vector2& value, bool& result) const { result = Contains(value); }
  constexpr void Contains(const RectangleF& value, bool& result) const { result = Contains(value); }
  constexpr void Intersects(const RectangleF& value, bool& result) const { result = Intersects(value); }
  static void Intersect(const RectangleF& value1, const RectangleF& value2, RectangleF& result) {
    result = Intersect(value1, value2);
  }
  static void Union(const RectangleF& value1, const RectangleF& value2, RectangleF& result) {
    result = Union(value1, value2);
  }

  // Grows by the amounts on every side.
  constexpr void Inflate(float horizontalAmount, float verticalAmount) {
    X -= horizontalAmount;
    Y -= verticalAmount;
    Width = horizontalAmount + horizontalAmount + Width;
    Height = verticalAmount + verticalAmount + Height;
  }
  constexpr void Offset(float offsetX, float offsetY) { X += offsetX, Y += offsetY; }
  constexpr void Offset(Point amount) { Offset(static_cast<float>(amount.X), static_cast<float>(amount.Y)); }
  constexpr void Offset(Vector2 amount) { Offset(amount.X, amount.Y); }

  friend constexpr bool operator==(const RectangleF&, const RectangleF&) = default;
  constexpr bool Equals(const RectangleF& other) const { return *this == other; }
  std::string ToString() const;
  std::string DebugDisplayString() const;

  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.RectangleF");
    d.Field("X", &RectangleF::X);
    d.Field("Y", &RectangleF::Y);
    d.Field("Width", &RectangleF::Width);
    d.Field("Height", &RectangleF::Height);
  }
};

inline constexpr RectangleF RectangleF::Empty{};

}  // namespace QuarnCore::Geometry
