/*
 * Represents rotations as four floats, with the algebra to combine, invert and apply them. The
 * named static functions forward to the operators, and the forms with a result argument forward to
 * those that return a value. Division rests on Inverse, which rests on Conjugate and
 * LengthSquared. The end of the header supplies the matrix conversion and the vector transforms by
 * a quaternion, which assume unit length and do not check it.
 */
#pragma once

#include "geometry/vectors/matrix.h"

namespace QuarnCore::Geometry {

// A rotation: by the angle t about the unit axis a it is (a sin(t/2), cos(t/2)). q1 * q2 applies q2 first.
// Nothing normalises its input; only Normalize and Lerp give normalised results.
struct Quaternion {
  float X = 0;
  float Y = 0;
  float Z = 0;
  // A default quaternion is all zeros, which is not the identity. It has no inverse, and
  // normalising it gives NaN.
  float W = 0;

  constexpr Quaternion() = default;
  constexpr Quaternion(float x, float y, float z, float w) : X(x), Y(y), Z(z), W(w) {}
  constexpr Quaternion(const Vector3& vectorPart, float scalarPart)
      : X(vectorPart.X), Y(vectorPart.Y), Z(vectorPart.Z), W(scalarPart) {}

  static const Quaternion Identity;

  constexpr Vector3 Xyz() const { return {X, Y, Z}; }
  // Leaves W alone, so the length generally changes.
  constexpr void SetXyz(const Vector3& value) { X = value.X, Y = value.Y, Z = value.Z; }

  constexpr float LengthSquared() const { return X * X + Y * Y + Z * Z + W * W; }
  float Length() const { return std::sqrt(LengthSquared()); }
  void Normalize() { *this = Normalize(*this); }
  constexpr void Conjugate() { *this = Conjugate(*this); }

  // The transpose of the matrix that would rotate row vectors as Vector3::Transform(value, rotation) does.
  constexpr Matrix ToMatrix() const;
  // The matrix is returned as a complete value and then assigned, so the old contents of the
  // argument play no part.
  constexpr void ToMatrix(Matrix& matrix) const { matrix = ToMatrix(); }
  static constexpr void ToMatrix(const Quaternion& quaternion, Matrix& matrix) { matrix = quaternion.ToMatrix(); }

  // Compares components, not rotations: q and -q rotate alike but are unequal. A NaN component
  // makes a quaternion unequal even to itself.
  friend constexpr bool operator==(const Quaternion& a, const Quaternion& b) {
    return a.X == b.X && a.Y == b.Y && a.Z == b.Z && a.W == b.W;
  }
  constexpr bool Equals(const Quaternion& other) const { return *this == other; }
  // Takes an Any itself and no type that merely converts to it; false when TryGet fails.
  template <std::same_as<Any> Value>
  bool Equals(const Value& obj) const {
    Quaternion other;
    return obj.TryGet(other) && *this == other;
  }
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.Quaternion");
    d.Field("X", &Quaternion::X);
    d.Field("Y", &Quaternion::Y);
    d.Field("Z", &Quaternion::Z);
    d.Field("W", &Quaternion::W);
  }
  int32_t GetHashCode() const;
  std::string ToString() const;
  std::string DebugDisplayString() const;

  // Negates W too, so the rotation stays the same; Conjugate keeps W and reverses the rotation.
  constexpr Quaternion operator-() const { return {-X, -Y, -Z, -W}; }
  friend constexpr Quaternion operator+(const Quaternion& a, const Quaternion& b) {
    return {a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W};
  }
  friend constexpr Quaternion operator-(const Quaternion& a, const Quaternion& b) {
    return {a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W};
  }
  friend constexpr Quaternion operator*(const Quaternion& a, float s) { return {a.X * s, a.Y * s, a.Z * s, a.W * s}; }
  // The vector part is a.W * b + b.W * a plus the cross product a x b, and the scalar part is the
  // product of the W values less the dot product. The cross product changes sign when the operands
  // are swapped, so the order matters: x times y gives z, while y times x gives -z.
  friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.X * b.W + b.X * a.W + (a.Y * b.Z - a.Z * b.Y), a.Y * b.W + b.Y * a.W + (a.Z * b.X - a.X * b.Z),
            a.Z * b.W + b.Z * a.W + (a.X * b.Y - a.Y * b.X), a.W * b.W - (a.X * b.X + a.Y * b.Y + a.Z * b.Z)};
  }
  // Applies the inverse of b first and then a, so (a / b) * b gives a back, up to rounding.
  friend constexpr Quaternion operator/(const Quaternion& a, const Quaternion& b) { return a * Inverse(b); }

  static constexpr Quaternion Add(const Quaternion& quaternion1, const Quaternion& quaternion2) {
    return quaternion1 + quaternion2;
  }
  static constexpr Quaternion Subtract(const Quaternion& quaternion1, const Quaternion& quaternion2) {
    return quaternion1 - quaternion2;
  }
  static constexpr Quaternion Negate(const Quaternion& quaternion) { return -quaternion; }
  static constexpr Quaternion Multiply(const Quaternion& quaternion1, float scaleFactor) {
    return quaternion1 * scaleFactor;
  }
  static constexpr Quaternion Multiply(const Quaternion& quaternion1, const Quaternion& quaternion2) {
    return quaternion1 * quaternion2;
  }
  static constexpr Quaternion Divide(const Quaternion& quaternion1, const Quaternion& quaternion2) {
    return quaternion1 / quaternion2;
  }
  // value1 followed by value2.
  static constexpr Quaternion Concatenate(const Quaternion& value1, const Quaternion& value2) {
    return value2 * value1;
  }
  // For a unit quaternion this is already the inverse, without a division.
  static constexpr Quaternion Conjugate(const Quaternion& value) { return {-value.X, -value.Y, -value.Z, value.W}; }
  // Dividing by the squared length makes this right for lengths other than 1: (0, 0, 0, 2) is
  // scaled by 0.25 and gives W = 0.5, and 2 * 0.5 is 1. A zero quaternion gives NaN.
  static constexpr Quaternion Inverse(const Quaternion& quaternion) {
    return Conjugate(quaternion * (1 / quaternion.LengthSquared()));
  }
  // For unit quaternions this is the cosine of half the angle between the rotations; a negative
  // value means that negating one of them gives the shorter arc.
  static constexpr float Dot(const Quaternion& a, const Quaternion& b) {
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
  }
  // A zero quaternion has length 0, and 0 times infinity makes each component NaN.
  static Quaternion Normalize(const Quaternion& quaternion) { return quaternion * (1 / quaternion.Length()); }
  // Along the shorter arc, normalised.
  static Quaternion Lerp(const Quaternion& quaternion1, const Quaternion& quaternion2, float amount);
  // Along the shorter arc at constant speed, not normalised.
  static Quaternion Slerp(const Quaternion& quaternion1, const Quaternion& quaternion2, float amount);
  // The axis must have unit length for the result to be a unit quaternion.
  static Quaternion CreateFromAxisAngle(const Vector3& axis, float angle);
  // Roll about z first, then pitch about x, then yaw about y.
  static Quaternion CreateFromYawPitchRoll(float yaw, float pitch, float roll);
  // Expects a pure rotation laid out for row vectors. ToMatrix gives the transposed layout, so
  // passing its result here yields the conjugate of the unit quaternion it came from, up to sign.
  static Quaternion CreateFromRotationMatrix(const Matrix& matrix);

  // The same with the result written to the last argument.
  static void Add(const Quaternion& a, const Quaternion& b, Quaternion& result) { result = a + b; }
  // The right-hand side is finished before the assignment, so the result may be the same object as
  // an input; this holds for the other forms here too.
  static void Subtract(const Quaternion& a, const Quaternion& b, Quaternion& result) { result = a - b; }
  static void Negate(const Quaternion& quaternion, Quaternion& result) { result = -quaternion; }
  static void Multiply(const Quaternion& a, float scaleFactor, Quaternion& result) { result = a * scaleFactor; }
  static void Multiply(const Quaternion& a, const Quaternion& b, Quaternion& result) { result = a * b; }
  static void Divide(const Quaternion& a, const Quaternion& b, Quaternion& result) { result = a / b; }
  static void Concatenate(const Quaternion& a, const Quaternion& b, Quaternion& result) { result = b * a; }
  static void Conjugate(const Quaternion& value, Quaternion& result) { result = Conjugate(value); }
  static void Inverse(const Quaternion& quaternion, Quaternion& result) { result = Inverse(quaternion); }
  static void Dot(const Quaternion& a, const Quaternion& b, float& result) { result = Dot(a, b); }
  static void Normalize(const Quaternion& quaternion, Quaternion& result) { result = Normalize(quaternion); }
  static void Lerp(const Quaternion& a, const Quaternion& b, float amount, Quaternion& result) {
    result = Lerp(a, b, amount);
  }
  static void Slerp(const Quaternion& a, const Quaternion& b, float amount, Quaternion& result) {
    result = Slerp(a, b, amount);
  }
  static void CreateFromAxisAngle(const Vector3& axis, float angle, Quaternion& result) {
    result = CreateFromAxisAngle(axis, angle);
  }
  static void CreateFromYawPitchRoll(float yaw, float pitch, float roll, Quaternion& result) {
    result = CreateFromYawPitchRoll(yaw, pitch, roll);
  }
  static void CreateFromRotationMatrix(const Matrix& matrix, Quaternion& result) {
    result = CreateFromRotationMatrix(matrix);
  }
};

// Leaves every rotation unchanged in a product, on either side.
inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

// A quarter turn about z has Z * Z = W * Z = 0.5, so M12 is -1 and M21 is 1. Multiplying the row
// vector (1, 0, 0) by this matrix gives (0, -1, 0), while Vector3::Transform with the quaternion
// gives (0, 1, 0).
constexpr Matrix Quaternion::ToMatrix() const {
  return {1 - (Y * Y + Z * Z) * 2,
          (X * Y - W * Z) * 2,
          (X * Z + W * Y) * 2,
          0,  //
          (X * Y + W * Z) * 2,
          1 - (X * X + Z * Z) * 2,
          (Y * Z - W * X) * 2,
          0,  //
          (X * Z - W * Y) * 2,
          (Y * Z + W * X) * 2,
          1 - (X * X + Y * Y) * 2,
          0,  //
          0,
          0,
          0,
          1};
}

// Expands q * v * conjugate(q) for a unit q into nine coefficients; doubling the components first
// lets the products be shared. An all-zero quaternion makes the products 0 and returns v
// unchanged.
constexpr Vector3 Vector3::Transform(const Vector3& v, const Quaternion& q) {
  const float x2 = q.X + q.X, y2 = q.Y + q.Y, z2 = q.Z + q.Z;
  const float xx = q.X * x2, yy = q.Y * y2, zz = q.Z * z2;
  const float xy = q.X * y2, xz = q.X * z2, yz = q.Y * z2;
  const float wx = q.W * x2, wy = q.W * y2, wz = q.W * z2;
  return {v.X * (1 - yy - zz) + v.Y * (xy - wz) + v.Z * (xz + wy),
          v.X * (xy + wz) + v.Y * (1 - xx - zz) + v.Z * (yz - wx),
          v.X * (xz - wy) + v.Y * (yz + wx) + v.Z * (1 - xx - yy)};
}

// The three-component rotation with v.Z taken as 0 and the resulting z dropped, so a rotation that
// tilts out of the plane shortens the vector.
constexpr Vector2 Vector2::Transform(const Vector2& v, const Quaternion& q) {
  const float x2 = q.X + q.X, y2 = q.Y + q.Y, z2 = q.Z + q.Z;
  const float xx = q.X * x2, yy = q.Y * y2, zz = q.Z * z2;
  const float xy = q.X * y2, wz = q.W * z2;
  return {v.X * (1 - yy - zz) + v.Y * (xy - wz), v.X * (xy + wz) + v.Y * (1 - xx - zz)};
}

}  // namespace QuarnCore::Geometry
