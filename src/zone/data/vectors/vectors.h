/*
 * Defines points that are read and moved through virtual accessors, so that code can work on
 * anything with a position without knowing its class. ToGeometry2 and ToGeometry3 hand out values
 * for arithmetic, and the setters take the results back. Vector2 and Vector3 are the plain
 * implementations around a Geometry value. Polar2 is a simple pair, while Line2 holds its end
 * points by Ref and so follows them when they move.
 */
#pragma once

#include <algorithm>
#include <string>

#include "core/values.h"
#include "geometry/vectors/vector3.h"

// Positions as objects, for those that several owners share and change in place. Arithmetic is done on the values of
// Geometry, which bear the same names.
namespace QuarnCore::Vector {

class IVector2 {
 public:
  virtual ~IVector2() = default;
  virtual float X() const = 0;
  virtual void SetX(float value) = 0;
  virtual float Y() const = 0;
  virtual void SetY(float value) = 0;
  // Built from the accessors, so a class need only implement those. The result is a copy; changing
  // it does not move the object.
  virtual Geometry::Vector2 ToGeometry2() const { return {X(), Y()}; }
  // A new object at the same place; a plain vector unless the class makes one of its own kind.
  virtual Ref<IVector2> CloneVector() const;
};

// Being an IVector2 as well, it can be given to the plane helpers, which change x and y and leave
// z alone.
class IVector3 : public IVector2 {
 public:
  virtual float Z() const = 0;
  virtual void SetZ(float value) = 0;
  virtual Geometry::Vector3 ToGeometry3() const { return {X(), Y(), Z()}; }
  // The copy keeps its z, although the return type shows only the plane part.
  Ref<IVector2> CloneVector() const override;
};

// A circular body.
class IRoundObject : public IVector2 {
 public:
  virtual float RadiusSize() const = 0;
};

class Vector2 final : public IVector2 {
 public:
  Geometry::Vector2 Value;

  Vector2() = default;
  Vector2(float x, float y) : Value(x, y) {}
  // Left implicit so that functions returning a Vector2 can return a Geometry value directly, as
  // MathVector::vectorAdd does.
  Vector2(const Geometry::Vector2& pos) : Value(pos) {}
  explicit operator Geometry::Vector2() const { return Value; }

  float X() const override { return Value.X; }
  void SetX(float value) override { Value.X = value; }
  float Y() const override { return Value.Y; }
  void SetY(float value) override { Value.Y = value; }
  void FromGeometry2(const Geometry::Vector2& pos) { Value = pos; }
  Ref<Vector2> Clone() const { return New<Vector2>(*this); }
  // Exactly equal, or both none.
  static bool Equals2D(const IVector2* a, const IVector2* b) {
    return a && b ? a->ToGeometry2() == b->ToGeometry2() : a == b;
  }
  // "1.5,2".
  std::string ToString() const;
};

class Vector3 final : public IVector3 {
 public:
  Geometry::Vector3 Value;

  Vector3() = default;
  Vector3(float x, float y, float z) : Value(x, y, z) {}
  Vector3(const Geometry::Vector3& pos) : Value(pos) {}
  explicit operator Geometry::Vector3() const { return Value; }

  float X() const override { return Value.X; }
  void SetX(float value) override { Value.X = value; }
  float Y() const override { return Value.Y; }
  void SetY(float value) override { Value.Y = value; }
  float Z() const override { return Value.Z; }
  void SetZ(float value) override { Value.Z = value; }
  void FromGeometry3(const Geometry::Vector3& pos) { Value = pos; }
  Ref<Vector3> Clone() const { return New<Vector3>(*this); }
  // Coordinates are compared only when both exist. Otherwise the pointers are, so two nulls are
  // equal and a null never equals an object.
  static bool Equals3D(const IVector3* a, const IVector3* b) {
    return a && b ? a->ToGeometry3() == b->ToGeometry3() : a == b;
  }
  std::string ToString() const;
};

struct Polar2 {
  float direction = 0;
  float distance = 0;

  Polar2() = default;
  Polar2(float direction, float distance) : direction(direction), distance(distance) {}
  // Directions are compared as plain numbers, so 0 and a full turn count as different.
  bool Equals(const Polar2& v) const { return direction == v.direction && distance == v.distance; }
  Ref<Polar2> Clone() const { return New<Polar2>(*this); }
};

struct Line2 {
  // The ends may come in either order, but neither may be null, since the bounds and Clone
  // dereference both.
  Ref<Vector2> p;
  Ref<Vector2> q;

  // Delegates so that even a default line has two points of its own, both at the origin.
  Line2() : Line2(0, 0, 0, 0) {}
  Line2(float x0, float y0, float x1, float y1) : p(New<Vector2>(x0, y0)), q(New<Vector2>(x1, y1)) {}
  // Shares the points with the caller.
  Line2(Ref<Vector2> p, Ref<Vector2> q) : p(std::move(p)), q(std::move(q)) {}

  // Worked out at each call, so the bounds follow a shared point that has moved. For (3, 1) to (1,
  // 4), x runs from 1 to 3.
  float getMinX() const { return std::min(p->X(), q->X()); }
  float getMaxX() const { return std::max(p->X(), q->X()); }
  float getMinY() const { return std::min(p->Y(), q->Y()); }
  float getMaxY() const { return std::max(p->Y(), q->Y()); }
  // With points of its own.
  Ref<Line2> Clone() const { return New<Line2>(p->Clone(), q->Clone()); }
};

}  // namespace QuarnCore::Vector
