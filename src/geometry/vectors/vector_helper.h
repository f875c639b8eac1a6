#pragma once

#include "core/numbers/trigonometry.h"
#include "geometry/cmath.h"
#include "geometry/vectors/vector3.h"

// Moves, turns and measures on the ground plane. Angles are radians, speeds per second, times milliseconds. The steps
// of every formula, their precision and their order are behaviour: two sides of a battle compute them apart.
namespace QuarnCore::Geometry::VectorHelper {

// ---- Polar moves ----

// What a polar move adds: each product is made in double and rounded once.
inline Vector2 PolarStep(float degree, float distance) {
  const SineAndCosine both = SinCos(degree);
  return {static_cast<float>(both.cosine * distance), static_cast<float>(both.sine * distance)};
}
constexpr float GetDistanceSpeedTime(float speed_sec, float interval_ms) {
  return CMath::GetDistanceSpeedInTime(speed_sec, interval_ms);
}

inline void MovePolar(float& x, float& y, float degree, float distance) {
  const Vector2 step = PolarStep(degree, distance);
  x += step.X;
  y += step.Y;
}
inline void MovePolar(Vector2& v, float degree, float distance) {
  MovePolar(v.X, v.Y, degree, distance);
}
// The height stays.
inline void MovePolar(Vector3& v, float degree, float distance) {
  MovePolar(v.X, v.Y, degree, distance);
}
inline void MovePolar(float& x, float& y, float degree, float speed, float interval_ms) {
  MovePolar(x, y, degree, GetDistanceSpeedTime(speed, interval_ms));
}
inline void MovePolar(Vector2& v, float degree, float speed_sec, float interval_ms) {
  MovePolar(v.X, v.Y, degree, speed_sec, interval_ms);
}

// ---- Moves toward a target: true when it was reached ----

// Lands on the target when the distance exceeds the gap of each axis on its own, also when the straight gap is longer.
// Otherwise moves by the distance, its direction turned by the offset.
inline bool MoveTo(float& x, float& y, float dx, float dy, float distance, float angle_offset) {
  const float gx = dx - x;
  const float gy = dy - y;
  if (std::fabs(gx) < distance && std::fabs(gy) < distance) {
    x = dx;
    y = dy;
    return true;
  }
  MovePolar(x, y, CMath::GetDegree(gx, gy) + angle_offset, distance);
  return false;
}
inline bool MoveTo(Vector2& v, float dx, float dy, float distance, float angle_offset) {
  return MoveTo(v.X, v.Y, dx, dy, distance, angle_offset);
}
inline bool MoveTo(float& x, float& y, float dx, float dy, float distance) {
  return MoveTo(x, y, dx, dy, distance, 0);
}
inline bool MoveTo(Vector2& v, float dx, float dy, float distance) {
  return MoveTo(v.X, v.Y, dx, dy, distance, 0);
}

// By the straight gap in space; a gap equal to the distance is reached.
inline bool MoveTo3D(Vector3& current, const Vector3& target, float distance) {
  const Vector3 d = target - current;
  const float length = d.Length();
  if (length <= distance) {
    current = target;
    return true;
  }
  current = current + d / length * distance;
  return false;
}

// Along one axis.
inline bool MoveToAxis(float& value, float target, float distance) {
  const float gap = target - value;
  if (std::fabs(gap) < distance) {
    value = target;
    return true;
  }
  value = gap > 0 ? value + distance : value - distance;
  return false;
}
inline bool MoveToX(Vector2& v, float x, float distance) {
  return MoveToAxis(v.X, x, distance);
}
inline bool MoveToY(Vector2& v, float y, float distance) {
  return MoveToAxis(v.Y, y, distance);
}

// ---- Rotation and scale ----

// Counter-clockwise with y up.
inline void Rotate(float& x, float& y, float degree) {
  const float c = Cos(degree);
  const float s = Sin(degree);
  const float turned = x * c - y * s;
  y = x * s + y * c;
  x = turned;
}
inline void Rotate(Vector2& v, float degree) {
  Rotate(v.X, v.Y, degree);
}
// About the pivot (px, py).
inline void Rotate(float& x, float& y, float px, float py, float degree) {
  const float c = Cos(degree);
  const float s = Sin(degree);
  const float ex = x - px;
  const float ey = y - py;
  x = (ex * c + px) - ey * s;
  y = (ey * c + py) + ex * s;
}
inline void Rotate(Vector2& v, float px, float py, float degree) {
  Rotate(v.X, v.Y, px, py, degree);
}
inline void Rotate(Vector2& v, const Vector2& p0, float degree) {
  Rotate(v.X, v.Y, p0.X, p0.Y, degree);
}

constexpr void Scale(float& x, float& y, float scale_x, float scale_y) {
  x *= scale_x, y *= scale_y;
}
constexpr void Scale(Vector2& v, float scale_x, float scale_y) {
  Scale(v.X, v.Y, scale_x, scale_y);
}
constexpr void Scale(Vector2& v, float scale) {
  Scale(v.X, v.Y, scale, scale);
}

// ---- Measures and arithmetic ----

constexpr float GetDirection(float d) {
  return d > 0 ? 1 : d < 0 ? -1 : 0;
}

constexpr float GetDistanceSquare(const Vector2& v1, const Vector2& v2) {
  return Vector2::DistanceSquared(v1, v2);
}
constexpr float GetDistanceSquare(float x1, float y1, float x2, float y2) {
  return Vector2::DistanceSquared({x1, y1}, {x2, y2});
}
inline float GetDistance(const Vector2& v1, const Vector2& v2) {
  return Vector2::Distance(v1, v2);
}
inline float GetDistance(float x1, float y1, float x2, float y2) {
  return Vector2::Distance({x1, y1}, {x2, y2});
}
inline float GetDistance(float rx, float ry) {
  return Vector2(rx, ry).Length();
}

inline float GetDegree(float dx, float dy) {
  return CMath::GetDegree(dx, dy);
}
inline float GetDegree(float x1, float y1, float x2, float y2) {
  return CMath::GetDegree(x2 - x1, y2 - y1);
}
// The turn at the first point from the second to the third, not normalised.
inline float GetDegree(float x1, float y1, float x2, float y2, float x3, float y3) {
  return CMath::GetDegree(x3 - x1, y3 - y1) - CMath::GetDegree(x2 - x1, y2 - y1);
}
inline float GetDegree(const Vector2& v) {
  return CMath::GetDegree(v.X, v.Y);
}
inline float GetDegree(const Vector2& a, const Vector2& b) {
  return CMath::GetDegree(b.X - a.X, b.Y - a.Y);
}

constexpr Vector2 VectorAdd(const Vector2& a, const Vector2& b) {
  return a + b;
}
constexpr Vector2 vectorSub(const Vector2& a, const Vector2& b) {
  return a - b;
}
constexpr Vector2 VectorScale(const Vector2& a, float scale) {
  return a * scale;
}
constexpr float VectorDot(const Vector2& v1, const Vector2& v2) {
  return Vector2::Dot(v1, v2);
}
constexpr float VectorDot(float x1, float y1, float x2, float y2) {
  return x1 * x2 + y1 * y2;
}
inline Vector2 vectorAdd(const Vector2& a, float degree, float distance) {
  return a + PolarStep(degree, distance);
}
// Moved along its own direction.
inline Vector2 VectorAdd(const Vector2& a, float distance) {
  return vectorAdd(a, GetDegree(a), distance);
}

}  // namespace QuarnCore::Geometry::VectorHelper
