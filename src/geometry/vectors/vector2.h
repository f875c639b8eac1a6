/*
 * Implements arithmetic on pairs of floats, along with length, distance, interpolation and
 * reflection. The operators hold the component formulas; the named functions and the compound
 * assignments are built on them. Clamping and the curve functions pass each component separately
 * to MathHelper. Arguments are mostly taken by value and results are returned as new vectors, so
 * only the compound assignments and the member Normalize change a vector in place.
 */
#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string>

#include "geometry/math_helper.h"
#include "geometry/vectors/vector_forms.h"

namespace QuarnCore {
class Any;
}

namespace QuarnCore::Geometry {

// Declarations are enough here, since these types appear only in signatures; a caller that
// converts from or to them needs their full definitions.
struct Point;
struct Vector3;
struct Vector4;

// The ground-plane part of a position, or any pair of floats. Equality is exact: NaN is never equal, 0 equals -0.
// No operation checks its input; NaN and infinities propagate.
// Operations that take a matrix, a quaternion or a point are defined with those types.
struct Vector2 : VectorForms<Vector2> {
  float X = 0;
  float Y = 0;

  constexpr Vector2() = default;
  constexpr Vector2(float x, float y) : X(x), Y(y) {}
  // Explicit, so that a lone float is not silently taken as a vector with two equal components.
  explicit constexpr Vector2(float value) : X(value), Y(value) {}
  constexpr Vector2(const Vector3& value);  // drops the height
  constexpr Vector2(const Vector4& value);

  static const Vector2 Zero, One, UnitX, UnitY, NaN;

  // Needs no square root, so it suits comparisons of lengths, provided the other side is squared
  // as well.
  constexpr float LengthSquared() const { return X * X + Y * Y; }
  float Length() const { return std::sqrt(LengthSquared()); }
  void Normalize() { *this = Normalize(*this); }
  // True when either component is NaN, since NaN is the one value that differs from itself.
  constexpr bool IsNaN() const { return X != X || Y != Y; }
  Point ToPoint() const;

  friend constexpr bool operator==(Vector2 a, Vector2 b) { return a.X == b.X && a.Y == b.Y; }
  constexpr bool Equals(const Vector2& other) const { return *this == other; }
  // Accepts exactly an Any; as a template it needs the complete type only when it is used.
  template <std::same_as<Any> Value>
  bool Equals(const Value& obj) const {
    Vector2 other;
    return obj.TryGet(other) && *this == other;
  }
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.Vector2");
    d.Field("X", &Vector2::X);
    d.Field("Y", &Vector2::Y);
  }
  int32_t GetHashCode() const;
  std::string ToString() const;
  std::string DebugDisplayString() const;

  // Subtracting from 0 turns a 0 component into 0, where a unary minus would give -0.
  constexpr Vector2 operator-() const { return {0 - X, 0 - Y}; }
  friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
  friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
  friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.X * b.X, a.Y * b.Y}; }
  friend constexpr Vector2 operator*(Vector2 a, float s) { return {a.X * s, a.Y * s}; }
  friend constexpr Vector2 operator*(float s, Vector2 a) { return a * s; }
  friend constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.X / b.X, a.Y / b.Y}; }
  friend constexpr Vector2 operator/(Vector2 a, float s) { return {a.X / s, a.Y / s}; }
  // The compound forms assign the result of the binary operator, so v += v works as expected.
  constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  constexpr Vector2& operator*=(float s) { return *this = *this * s; }
  constexpr Vector2& operator/=(float s) { return *this = *this / s; }

  using VectorForms::Add, VectorForms::Subtract, VectorForms::Multiply, VectorForms::Divide, VectorForms::Negate,
      VectorForms::Normalize, VectorForms::Dot, VectorForms::DistanceSquared, VectorForms::Distance, VectorForms::Min,
      VectorForms::Max, VectorForms::Clamp, VectorForms::Reflect, VectorForms::Lerp, VectorForms::SmoothStep,
      VectorForms::Barycentric, VectorForms::CatmullRom, VectorForms::Hermite, VectorForms::Transform,
      VectorForms::TransformNormal;

  // Declaring these names would hide the base class's functions of the same names, which is why
  // the using-declaration brings those in as further overloads.
  static constexpr Vector2 Add(Vector2 value1, Vector2 value2) { return value1 + value2; }
  static constexpr Vector2 Subtract(Vector2 value1, Vector2 value2) { return value1 - value2; }
  static constexpr Vector2 Multiply(Vector2 value1, Vector2 value2) { return value1 * value2; }
  static constexpr Vector2 Multiply(Vector2 value1, float scaleFactor) { return value1 * scaleFactor; }
  static constexpr Vector2 Divide(Vector2 value1, Vector2 value2) { return value1 / value2; }
  static constexpr Vector2 Divide(Vector2 value1, float divider) { return value1 / divider; }
  static constexpr Vector2 Negate(Vector2 value) { return -value; }
  static constexpr float Dot(Vector2 value1, Vector2 value2) { return value1.X * value2.X + value1.Y * value2.Y; }
  static constexpr float DistanceSquared(Vector2 value1, Vector2 value2) { return (value1 - value2).LengthSquared(); }
  static float Distance(Vector2 value1, Vector2 value2) { return (value1 - value2).Length(); }
  // Not clamped: an amount outside [0, 1] extrapolates.
  static constexpr Vector2 Lerp(Vector2 value1, Vector2 value2, float amount) {
    // At an amount of 1 rounding can miss value2: from 100000000 to 1 the difference rounds to
    // -100000000, and the result is 0.
    return value1 + (value2 - value1) * amount;
  }
  static constexpr Vector2 Clamp(Vector2 value1, Vector2 min, Vector2 max) {
    return {MathHelper::Clamp(value1.X, min.X, max.X), MathHelper::Clamp(value1.Y, min.Y, max.Y)};
  }
  // A tie or a NaN on either side gives the second value's component.
  static constexpr Vector2 Min(Vector2 value1, Vector2 value2) {
    return {value1.X < value2.X ? value1.X : value2.X, value1.Y < value2.Y ? value1.Y : value2.Y};
  }
  // Ties and NaN are settled as in Min: Max of NaN and 1 is 1, but Max of 1 and NaN is NaN.
  static constexpr Vector2 Max(Vector2 value1, Vector2 value2) {
    return {value1.X > value2.X ? value1.X : value2.X, value1.Y > value2.Y ? value1.Y : value2.Y};
  }
  // The normal must have unit length. The vector (1, -1) with the normal (0, 1) has dot product -1
  // and reflects to (1, 1).
  static constexpr Vector2 Reflect(Vector2 vector, Vector2 normal) { return vector - 2 * Dot(vector, normal) * normal; }
  // One division, then products: the three-component vector divides each component instead.
  static Vector2 Normalize(Vector2 value) {
    // A zero vector makes this infinite, and 0 times infinity gives NaN in both components.
    const float inverse = 1 / value.Length();
    return {value.X * inverse, value.Y * inverse};
  }
  // The same two amounts weight X and Y, so the result is one point relative to the three given.
  static constexpr Vector2 Barycentric(Vector2 value1, Vector2 value2, Vector2 value3, float amount1, float amount2) {
    return {MathHelper::Barycentric(value1.X, value2.X, value3.X, amount1, amount2),
            MathHelper::Barycentric(value1.Y, value2.Y, value3.Y, amount1, amount2)};
  }
  static constexpr Vector2 CatmullRom(Vector2 value1, Vector2 value2, Vector2 value3, Vector2 value4, float amount) {
    return {MathHelper::CatmullRom(value1.X, value2.X, value3.X, value4.X, amount),
            MathHelper::CatmullRom(value1.Y, value2.Y, value3.Y, value4.Y, amount)};
  }
  static constexpr Vector2 Hermite(Vector2 value1, Vector2 tangent1, Vector2 value2, Vector2 tangent2, float amount) {
    return {MathHelper::Hermite(value1.X, tangent1.X, value2.X, tangent2.X, amount),
            MathHelper::Hermite(value1.Y, tangent1.Y, value2.Y, tangent2.Y, amount)};
  }
  static constexpr Vector2 SmoothStep(Vector2 value1, Vector2 value2, float amount) {
    return {MathHelper::SmoothStep(value1.X, value2.X, amount), MathHelper::SmoothStep(value1.Y, value2.Y, amount)};
  }
  // The bodies of these three are in matrix.h and quaternion.h, so a caller must include the
  // matching header.
  static constexpr Vector2 Transform(const Vector2& position, const Matrix& matrix);
  static constexpr Vector2 TransformNormal(const Vector2& normal, const Matrix& matrix);
  static constexpr Vector2 Transform(const Vector2& value, const Quaternion& rotation);
};

// The constants are defined here because the class is complete only after its closing brace.
inline constexpr Vector2 Vector2::Zero{0, 0};
inline constexpr Vector2 Vector2::One{1, 1};
inline constexpr Vector2 Vector2::UnitX{1, 0};
inline constexpr Vector2 Vector2::UnitY{0, 1};
// The one-float constructor puts NaN in both components. Test for it with IsNaN, as comparing with
// this constant is always false.
inline constexpr Vector2 Vector2::NaN{std::numeric_limits<float>::quiet_NaN()};

}  // namespace QuarnCore::Geometry
