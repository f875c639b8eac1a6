/*
 * Gives a vector of three floats its arithmetic, measures and constants. The operators hold the
 * component math; most of the named static functions call them or apply one scalar helper to each
 * axis and return a new value. The base VectorForms adds a form of most of these that writes to a
 * last argument and works by calling back into the functions here. Conversions and transforms that
 * need types still incomplete here are only declared, and their bodies follow once those types are
 * known.
 */
#pragma once

#include "geometry/vectors/vector2.h"

namespace QuarnCore::Geometry {

// A position: x and y on the ground plane, z the height. Also any triple of floats, by the rules of Vector2.
struct Vector3 : VectorForms<Vector3> {
  float X = 0;
  float Y = 0;
  float Z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z) : X(x), Y(y), Z(z) {}
  // Explicit, so that a lone float never turns into a vector unasked: 2 would otherwise pass as
  // (2, 2, 2) wherever a vector is expected.
  explicit constexpr Vector3(float value) : X(value), Y(value), Z(value) {}
  constexpr Vector3(Vector2 value, float z) : X(value.X), Y(value.Y), Z(z) {}
  // Z keeps its default of 0, so a ground point becomes a position at height 0.
  constexpr Vector3(Vector2 value) : X(value.X), Y(value.Y) {}
  // The body is in vector4.h, as Vector4 must be complete there; code that uses this conversion
  // has to include that header.
  constexpr Vector3(const Vector4& value);

  // Only declared here, since a type can't hold a constexpr object of itself before it is
  // complete; the values follow the struct.
  static const Vector3 Zero, One, UnitX, UnitY, UnitZ;
  // "No position": what a search that finds none returns.
  static const Vector3 NaN;
  // A frame with y up and forward along -z, not the world's: the height is z.
  static const Vector3 Up, Down, Right, Left, Forward, Backward;

  // Needs no square root, so it is the cheaper choice for comparing lengths: (3, 4, 12) gives 169,
  // where Length gives 13.
  constexpr float LengthSquared() const { return X * X + Y * Y + Z * Z; }
  float Length() const { return std::sqrt(LengthSquared()); }
  // Hands over to the static form, which divides by the length. A zero vector therefore becomes
  // NaN in every component, as 0 / 0 is NaN, and no error is raised.
  void Normalize() { *this = Normalize(*this); }
  // NaN is the one float that differs from itself, so each comparison finds it without a library
  // call. One such component is enough. Compiler modes that assume there are no NaNs would remove
  // the test.
  constexpr bool IsNaN() const { return X != X || Y != Y || Z != Z; }

  // Exact, with no tolerance. A vector holding NaN is not equal even to itself, so a comparison
  // with Vector3::NaN is false for any operand; use IsNaN for that. 0 and -0 count as equal.
  friend constexpr bool operator==(const Vector3& a, const Vector3& b) {
    return a.X == b.X && a.Y == b.Y && a.Z == b.Z;
  }
  constexpr bool Equals(const Vector3& other) const { return *this == other; }
  // Takes Any itself and nothing that merely converts to it. A Vector2 argument therefore goes to
  // the overload above and is compared as a vector with Z = 0.
  template <std::same_as<Any> Value>
  bool Equals(const Value& obj) const {
    Vector3 other;
    // The comparison runs only when TryGet reports success, so a value of another kind gives false
    // rather than a match with the default zeros.
    return obj.TryGet(other) && *this == other;
  }
  // Passes each field as a name and a member pointer, so the describer can reach the field in any
  // instance without knowing this type.
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.Vector3");
    d.Field("X", &Vector3::X);
    d.Field("Y", &Vector3::Y);
    d.Field("Z", &Vector3::Z);
  }
  int32_t GetHashCode() const;
  std::string ToString() const;
  std::string DebugDisplayString() const;

  // Subtracting from 0 turns a zero component into +0, where a unary minus would give -0. The two
  // compare equal but can differ in printed text and in the sign of a later division.
  constexpr Vector3 operator-() const { return {0 - X, 0 - Y, 0 - Z}; }
  friend constexpr Vector3 operator+(const Vector3& a, const Vector3& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend constexpr Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  // Component by component: neither the dot nor the cross product, which have named functions
  // below.
  friend constexpr Vector3 operator*(const Vector3& a, const Vector3& b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
  friend constexpr Vector3 operator*(const Vector3& a, float s) { return {a.X * s, a.Y * s, a.Z * s}; }
  friend constexpr Vector3 operator*(float s, const Vector3& a) { return a * s; }
  // A zero divisor raises nothing at run time: by the float rules that component becomes an
  // infinity, or NaN for 0 / 0.
  friend constexpr Vector3 operator/(const Vector3& a, const Vector3& b) { return {a.X / b.X, a.Y / b.Y, a.Z / b.Z}; }
  friend constexpr Vector3 operator/(const Vector3& a, float s) { return {a.X / s, a.Y / s, a.Z / s}; }
  // The sum is complete before it is assigned, so v += v doubles v.
  constexpr Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
  constexpr Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
  constexpr Vector3& operator*=(float s) { return *this = *this * s; }
  constexpr Vector3& operator/=(float s) { return *this = *this / s; }

  using VectorForms::Add, VectorForms::Subtract, VectorForms::Multiply, VectorForms::Divide, VectorForms::Negate,
      VectorForms::Normalize, VectorForms::Dot, VectorForms::DistanceSquared, VectorForms::Distance, VectorForms::Min,
      VectorForms::Max, VectorForms::Clamp, VectorForms::Reflect, VectorForms::Lerp, VectorForms::SmoothStep,
      VectorForms::Barycentric, VectorForms::CatmullRom, VectorForms::Hermite, VectorForms::Transform,
      VectorForms::TransformNormal;

  // A name declared in this struct hides the base's functions of that name. The using list above
  // brings them back, and without it a call such as Add(a, b, result) would not compile.
  static constexpr Vector3 Add(const Vector3& value1, const Vector3& value2) { return value1 + value2; }
  static constexpr Vector3 Subtract(const Vector3& value1, const Vector3& value2) { return value1 - value2; }
  static constexpr Vector3 Multiply(const Vector3& value1, const Vector3& value2) { return value1 * value2; }
  static constexpr Vector3 Multiply(const Vector3& value1, float scaleFactor) { return value1 * scaleFactor; }
  static constexpr Vector3 Divide(const Vector3& value1, const Vector3& value2) { return value1 / value2; }
  static constexpr Vector3 Divide(const Vector3& value1, float divider) { return value1 / divider; }
  static constexpr Vector3 Negate(const Vector3& value) { return -value; }
  static constexpr float Dot(const Vector3& value1, const Vector3& value2) {
    return value1.X * value2.X + value1.Y * value2.Y + value1.Z * value2.Z;
  }
  // The order of the operands matters, and swapping them negates the result. UnitX with UnitY
  // gives (0*0 - 0*1, 0*0 - 1*0, 1*1 - 0*0) = (0, 0, 1), which is UnitZ.
  static constexpr Vector3 Cross(const Vector3& vector1, const Vector3& vector2) {
    return {vector1.Y * vector2.Z - vector1.Z * vector2.Y, vector1.Z * vector2.X - vector1.X * vector2.Z,
            vector1.X * vector2.Y - vector1.Y * vector2.X};
  }
  static constexpr float DistanceSquared(const Vector3& value1, const Vector3& value2) {
    return (value1 - value2).LengthSquared();
  }
  static float Distance(const Vector3& value1, const Vector3& value2) { return (value1 - value2).Length(); }
  // Not clamped: an amount outside [0, 1] extrapolates.
  static constexpr Vector3 Lerp(const Vector3& value1, const Vector3& value2, float amount) {
    // An amount of 1 need not land exactly on value2, because the difference is rounded first.
    // From 100000000 to 1 the difference rounds to -100000000, and the result is 0 instead of 1.
    return value1 + (value2 - value1) * amount;
  }
  static constexpr Vector3 Clamp(const Vector3& value1, const Vector3& min, const Vector3& max) {
    // The two bounds are opposite corners of a box: each axis is held to its own range, whatever
    // the other axes do.
    return {MathHelper::Clamp(value1.X, min.X, max.X), MathHelper::Clamp(value1.Y, min.Y, max.Y),
            MathHelper::Clamp(value1.Z, min.Z, max.Z)};
  }
  // A tie or a NaN on either side gives the second value's component.
  static constexpr Vector3 Min(const Vector3& value1, const Vector3& value2) {
    // The result can mix both inputs and equal neither: (1, 5, 2) and (3, 4, 2) give (1, 4, 2).
    return {value1.X < value2.X ? value1.X : value2.X, value1.Y < value2.Y ? value1.Y : value2.Y,
            value1.Z < value2.Z ? value1.Z : value2.Z};
  }
  // The order of arguments matters with NaN, as any comparison with it is false: a NaN in value1
  // gives way to value2, while a NaN in value2 is kept.
  static constexpr Vector3 Max(const Vector3& value1, const Vector3& value2) {
    return {value1.X > value2.X ? value1.X : value2.X, value1.Y > value2.Y ? value1.Y : value2.Y,
            value1.Z > value2.Z ? value1.Z : value2.Z};
  }
  // The normal must have length 1. For (1, -1, 0) and (0, 1, 0) the dot product is -1, so (0, -2,
  // 0) is subtracted and (1, 1, 0) results. With (0, 2, 0) the same formula gives (1, 7, 0).
  static constexpr Vector3 Reflect(const Vector3& vector, const Vector3& normal) {
    return vector - 2 * Dot(vector, normal) * normal;
  }
  // A true division per component, unlike the two-component vector.
  static Vector3 Normalize(const Vector3& value) { return value / value.Length(); }
  // This and the three curves below run a scalar helper once per axis with the same amounts, so no
  // axis affects another.
  static constexpr Vector3 Barycentric(const Vector3& value1, const Vector3& value2, const Vector3& value3,
                                       float amount1, float amount2) {
    return {MathHelper::Barycentric(value1.X, value2.X, value3.X, amount1, amount2),
            MathHelper::Barycentric(value1.Y, value2.Y, value3.Y, amount1, amount2),
            MathHelper::Barycentric(value1.Z, value2.Z, value3.Z, amount1, amount2)};
  }
  static constexpr Vector3 CatmullRom(const Vector3& value1, const Vector3& value2, const Vector3& value3,
                                      const Vector3& value4, float amount) {
    return {MathHelper::CatmullRom(value1.X, value2.X, value3.X, value4.X, amount),
            MathHelper::CatmullRom(value1.Y, value2.Y, value3.Y, value4.Y, amount),
            MathHelper::CatmullRom(value1.Z, value2.Z, value3.Z, value4.Z, amount)};
  }
  // Points and tangents alternate here, while CatmullRom takes four points in a row. All four
  // share one type, so the compiler can't catch a swapped pair.
  static constexpr Vector3 Hermite(const Vector3& value1, const Vector3& tangent1, const Vector3& value2,
                                   const Vector3& tangent2, float amount) {
    return {MathHelper::Hermite(value1.X, tangent1.X, value2.X, tangent2.X, amount),
            MathHelper::Hermite(value1.Y, tangent1.Y, value2.Y, tangent2.Y, amount),
            MathHelper::Hermite(value1.Z, tangent1.Z, value2.Z, tangent2.Z, amount)};
  }
  static constexpr Vector3 SmoothStep(const Vector3& value1, const Vector3& value2, float amount) {
    return {MathHelper::SmoothStep(value1.X, value2.X, amount), MathHelper::SmoothStep(value1.Y, value2.Y, amount),
            MathHelper::SmoothStep(value1.Z, value2.Z, amount)};
  }
  // Only declared: vector_forms.h merely announces Matrix and Quaternion, and the bodies need them
  // complete. A caller must also include the header that defines them.
  static constexpr Vector3 Transform(const Vector3& position, const Matrix& matrix);
  static constexpr Vector3 TransformNormal(const Vector3& normal, const Matrix& matrix);
  static constexpr Vector3 Transform(const Vector3& value, const Quaternion& rotation);
  // Stands here because VectorForms has no Cross. The product is finished before the assignment,
  // so result may be one of the operands.
  static void Cross(const Vector3& vector1, const Vector3& vector2, Vector3& result) {
    result = Cross(vector1, vector2);
  }
};

// Being inline, these can be defined in a header that many source files include and still be one
// object each.
inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::UnitX{1, 0, 0};
inline constexpr Vector3 Vector3::UnitY{0, 1, 0};
inline constexpr Vector3 Vector3::UnitZ{0, 0, 1};
// The one-float constructor puts NaN in all three components, though IsNaN would be satisfied with
// one.
inline constexpr Vector3 Vector3::NaN{std::numeric_limits<float>::quiet_NaN()};
// Up is the same vector as UnitY, so adding it to a position moves it across the ground; UnitZ
// raises the height. The frame is right-handed: Right cross Up is Backward.
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Down{0, -1, 0};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Left{-1, 0, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, -1};
inline constexpr Vector3 Vector3::Backward{0, 0, 1};

// Placed here because it needs Vector3 complete. The height is dropped.
constexpr Vector2::Vector2(const Vector3& value) : X(value.X), Y(value.Y) {}

}  // namespace QuarnCore::Geometry
