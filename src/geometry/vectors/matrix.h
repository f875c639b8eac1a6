/*
 * Holds a 4x4 float matrix and a plane, and gives the bodies of the vector transforms that need
 * the complete matrix type. A point takes its linear part from TransformNormal and then adds the
 * translation row. The fourth column is not read there, so no perspective division takes place.
 */
#pragma once

#include "geometry/vectors/vector3.h"

namespace QuarnCore::Geometry {

// Row order, row vectors: a point is multiplied on the left, the translation is M41, M42, M43, and a * b applies a
// first.
struct Matrix {
  // A default matrix is all zeros, not the identity, and sends finite points to the origin.
  float M11 = 0, M12 = 0, M13 = 0, M14 = 0;
  float M21 = 0, M22 = 0, M23 = 0, M24 = 0;
  float M31 = 0, M32 = 0, M33 = 0, M34 = 0;
  float M41 = 0, M42 = 0, M43 = 0, M44 = 0;

  constexpr Matrix() = default;
  constexpr Matrix(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24, float m31,
                   float m32, float m33, float m34, float m41, float m42, float m43, float m44)
      : M11(m11),
        M12(m12),
        M13(m13),
        M14(m14),
        M21(m21),
        M22(m22),
        M23(m23),
        M24(m24),
        M31(m31),
        M32(m32),
        M33(m33),
        M34(m34),
        M41(m41),
        M42(m42),
        M43(m43),
        M44(m44) {}

  // Only declared here, since a constant of the class's own type needs the complete class.
  static const Matrix Identity;

  constexpr Vector3 Translation() const { return {M41, M42, M43}; }
  // With a position of (10, 0, 0), Vector3::Transform takes (1, 2, 3) to (11, 2, 3).
  static constexpr Matrix CreateTranslation(const Vector3& position) {
    return {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, position.X, position.Y, position.Z, 1};
  }
  friend Matrix operator*(const Matrix& matrix1, const Matrix& matrix2);
};

inline constexpr Matrix Matrix::Identity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

// The points p with Normal . p + D = 0; in front of it the sum is positive.
struct Plane {
  Vector3 Normal;
  float D = 0;

  constexpr Plane() = default;
  constexpr Plane(const Vector3& normal, float d) : Normal(normal), D(d) {}
};

// Treats the missing z as 0 and leaves out the translation, as suits a direction.
constexpr Vector2 Vector2::TransformNormal(const Vector2& normal, const Matrix& m) {
  return {normal.X * m.M11 + normal.Y * m.M21, normal.X * m.M12 + normal.Y * m.M22};
}
constexpr Vector2 Vector2::Transform(const Vector2& position, const Matrix& m) {
  return TransformNormal(position, m) + Vector2(m.M41, m.M42);
}
constexpr Vector3 Vector3::TransformNormal(const Vector3& normal, const Matrix& m) {
  return {normal.X * m.M11 + normal.Y * m.M21 + normal.Z * m.M31,
          normal.X * m.M12 + normal.Y * m.M22 + normal.Z * m.M32,
          normal.X * m.M13 + normal.Y * m.M23 + normal.Z * m.M33};
}
constexpr Vector3 Vector3::Transform(const Vector3& position, const Matrix& m) {
  return TransformNormal(position, m) + m.Translation();
}

}  // namespace QuarnCore::Geometry
