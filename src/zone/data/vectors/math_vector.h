/*
 * Offers plane geometry both on loose floats and on shared vector objects, with the arithmetic
 * mostly left to the value functions of Geometry. Overloads with float references change the
 * caller's variables. Those that change an IVector2 go through Change, which copies the
 * coordinates out, runs the arithmetic on the copy and writes both back through the setters.
 * Measures only read, and the functions under "New vectors" return a fresh value and leave their
 * arguments alone. PushApart combines moves and measures to spread a shove through a group, and
 * moveImpact gives it the gap between round bodies.
 */
#pragma once

#include "geometry/vectors/vector_helper.h"
#include "zone/data/vectors/vectors.h"

// Geometry::VectorHelper for vector objects, which it changes in place. Angles are radians, whatever their name.
namespace QuarnCore::Vector::MathVector {

namespace Plane = Geometry::VectorHelper;

// Lets `change` work on the object's coordinates as a value.
template <class F>
auto Change(IVector2& v, const F& change) {
  // The write-back sits in a destructor so that it follows the call of `change` whatever that
  // returns, void included. It is done before Change returns, so a caller of moveTo already sees
  // the new place along with the answer. Destructors are noexcept by default, so the setters must
  // not throw here.
  struct Place {
    IVector2& owner;
    Geometry::Vector2 at;
    // Both setters run even when a coordinate is unchanged. During SetX the object still has its
    // old y.
    ~Place() { owner.SetX(at.X), owner.SetY(at.Y); }
  } place{v, v.ToGeometry2()};
  return change(place.at);
}

// ---- Moves. Those toward a target answer whether they reached it. ----

inline void move(IVector2& v, float dx, float dy) {
  Change(v, [&](Geometry::Vector2& at) { at = at + Geometry::Vector2(dx, dy); });
}
inline void movePolar(float& x, float& y, float degree, float distance) {
  Plane::MovePolar(x, y, degree, distance);
}
inline void movePolar(IVector2& v, float degree, float distance) {
  Change(v, [&](Geometry::Vector2& at) { Plane::MovePolar(at, degree, distance); });
}
inline void movePolar(float& x, float& y, float degree, float speed, float interval_ms) {
  Plane::MovePolar(x, y, degree, speed, interval_ms);
}
inline void movePolar(IVector2& v, float degree, float speed, float interval_ms) {
  Change(v, [&](Geometry::Vector2& at) { Plane::MovePolar(at, degree, speed, interval_ms); });
}
inline float getDistanceSpeedTime(float speed, float interval_ms) {
  return Plane::GetDistanceSpeedTime(speed, interval_ms);
}
// Arrives when the distance exceeds the gap of each axis on its own.
inline bool moveTo(float& x, float& y, float dx, float dy, float distance) {
  return Plane::MoveTo(x, y, dx, dy, distance);
}
inline bool moveTo(IVector2& v, float dx, float dy, float distance) {
  return Change(v, [&](Geometry::Vector2& at) { return Plane::MoveTo(at, dx, dy, distance); });
}
inline bool moveTo(float& x, float& y, float dx, float dy, float distance, float angle_offset) {
  return Plane::MoveTo(x, y, dx, dy, distance, angle_offset);
}
inline bool moveTo(IVector2& v, float dx, float dy, float distance, float angle_offset) {
  return Change(v, [&](Geometry::Vector2& at) { return Plane::MoveTo(at, dx, dy, distance, angle_offset); });
}
inline bool moveToX(IVector2& v, float x, float distance) {
  return Change(v, [&](Geometry::Vector2& at) { return Plane::MoveToX(at, x, distance); });
}
inline bool moveToY(IVector2& v, float y, float distance) {
  return Change(v, [&](Geometry::Vector2& at) { return Plane::MoveToY(at, y, distance); });
}

// ---- Scale and rotation ----

inline void scale(float& x, float& y, float scale_x, float scale_y) {
  Plane::Scale(x, y, scale_x, scale_y);
}
inline void scale(IVector2& v, float scale_x, float scale_y) {
  Change(v, [&](Geometry::Vector2& at) { Plane::Scale(at, scale_x, scale_y); });
}
inline void scale(IVector2& v, float factor) {
  scale(v, factor, factor);
}
inline void rotate(IVector2& v, float degree) {
  Change(v, [&](Geometry::Vector2& at) { Plane::Rotate(at, degree); });
}
// About the point (px, py).
inline void rotate(float& x, float& y, float px, float py, float degree) {
  const float cosine = Cos(degree), sine = Sin(degree);
  // Both offsets are taken before x is overwritten, because the new y needs the old x. With a
  // quarter turn of (3, 1) about (1, 1), ex is 2 and ey is 0, which gives (1, 3).
  const float ex = x - px, ey = y - py;
  x = ex * cosine + px - ey * sine;
  y = ex * sine + ey * cosine + py;
}
inline void rotate(IVector2& v, float px, float py, float degree) {
  Change(v, [&](Geometry::Vector2& at) { rotate(at.X, at.Y, px, py, degree); });
}
// The pivot is passed on as two floats read beforehand, so `v` and `p0` may be the same object,
// which then stays where it is.
inline void rotate(IVector2& v, const IVector2& p0, float degree) {
  rotate(v, p0.X(), p0.Y(), degree);
}

// ---- Measures ----

inline float getDirection(float d) {
  return Plane::GetDirection(d);
}
inline float getDistance(float rx, float ry) {
  return Plane::GetDistance(rx, ry);
}
inline float getDistance(float x1, float y1, float x2, float y2) {
  return Plane::GetDistance(x1, y1, x2, y2);
}
inline float getDistanceSquare(float x1, float y1, float x2, float y2) {
  return Plane::GetDistanceSquare(x1, y1, x2, y2);
}
inline float getDegree(float dx, float dy) {
  return Plane::GetDegree(dx, dy);
}
inline float getDegree(float x1, float y1, float x2, float y2) {
  return Plane::GetDegree(x1, y1, x2, y2);
}
// The turn at the first point from the second to the third; not wrapped.
inline float getDegree(float x1, float y1, float x2, float y2, float x3, float y3) {
  return Plane::GetDegree(x1, y1, x2, y2, x3, y3);
}
inline float vectorDot(float x1, float y1, float x2, float y2) {
  return Plane::VectorDot(x1, y1, x2, y2);
}
// Vectors with a height are measured by x and y alone, since IVector2 shows no z.
inline float getDistance(const IVector2& a, const IVector2& b) {
  return getDistance(a.X(), a.Y(), b.X(), b.Y());
}
inline float getDistanceSquare(const IVector2& a, const IVector2& b) {
  return getDistanceSquare(a.X(), a.Y(), b.X(), b.Y());
}
// The direction leads from `a` to `b`; PushApart relies on this order to drive `b` away from `a`.
inline float getDegree(const IVector2& a, const IVector2& b) {
  return getDegree(a.X(), a.Y(), b.X(), b.Y());
}
inline float vectorDot(const IVector2& a, const IVector2& b) {
  return vectorDot(a.X(), a.Y(), b.X(), b.Y());
}
inline float getDegree(const IVector2& v) {
  return getDegree(v.X(), v.Y());
}

// ---- New vectors ----

inline Vector2 vectorAdd(const IVector2& a, const IVector2& b) {
  // The sum is a Geometry value, which the converting constructor of Vector2 turns into the
  // returned object.
  return a.ToGeometry2() + b.ToGeometry2();
}
inline Vector2 vectorSub(const IVector2& a, const IVector2& b) {
  return a.ToGeometry2() - b.ToGeometry2();
}
inline Vector2 vectorScale(const IVector2& a, float scale) {
  return a.ToGeometry2() * scale;
}
inline Vector2 vectorAdd(const IVector2& a, float degree, float distance) {
  return Plane::vectorAdd(a.ToGeometry2(), degree, distance);
}
// Moved along its own direction.
inline Vector2 vectorAdd(const IVector2& a, float distance) {
  return Plane::VectorAdd(a.ToGeometry2(), distance);
}

// ---- Impact ----

// Moves `obj`, then pushes away each other member for which `gap(distance, member, obj)` is negative, by that much. A
// pushed member pushes in turn, down to `max_depth`. `vectors` holds pointers or Refs.
template <class Members, class T, class Gap>
void PushApart(const Members& vectors, T& obj, float angle, float distance, int32_t depth, int32_t max_depth,
               const Gap& gap) {
  // The move comes first, so the gaps below are measured from the new place. A distance of 0
  // leaves `obj` standing and only makes room around it.
  movePolar(obj, angle, distance);
  // The check follows the move, so members at the last level are still shifted but push nobody.
  // With depth 0 and max_depth 1, `obj` pushes its neighbours and the chain ends there. This limit
  // bounds the recursion, as two members could otherwise go on pushing each other.
  if (depth >= max_depth) return;
  for (const auto& each : vectors) {
    T& member = *each;
    // Identity is decided by address, so an equal position does not exclude a member. `obj` itself
    // need not be in the group.
    if (&member == &obj) continue;
    // Measured afresh for each member, because a deeper call may have moved this member or `obj`
    // in the meantime.
    const float between = gap(getDistance(member, obj), member, obj);
    if (between < 0) PushApart(vectors, member, getDegree(obj, member), -between, depth + 1, max_depth, gap);
  }
}

template <class Members>
void moveImpact(const Members& vectors, IRoundObject& obj, float angle, float distance, int32_t depth,
                int32_t max_depth) {
  // `T` becomes IRoundObject here, so each member must be one. Radii 2 and 3 at a distance of 4
  // give a gap of -1, and the member is pushed by 1 until the two just touch.
  PushApart(vectors, obj, angle, distance, depth, max_depth,
            [](float apart, const IRoundObject& a, const IRoundObject& b) {
              return apart - a.RadiusSize() - b.RadiusSize();
            });
}

}  // namespace QuarnCore::Vector::MathVector
