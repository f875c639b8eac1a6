/*
 * Holds four floats with comparison and a field description, and supplies the bodies of the
 * conversions that Vector2 and Vector3 could only declare.
 */
#pragma once

#include "geometry/vectors/vector3.h"

namespace QuarnCore::Geometry {

// A plain carrier of four floats: colour channels, mesh vertex data.
struct Vector4 {
  float X = 0;
  float Y = 0;
  float Z = 0;
  float W = 0;

  constexpr Vector4() = default;
  constexpr Vector4(float x, float y, float z, float w) : X(x), Y(y), Z(z), W(w) {}

  static const Vector4 Zero;

  // Compares member by member as floats, so a NaN makes a vector unequal to itself.
  friend constexpr bool operator==(const Vector4&, const Vector4&) = default;
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.Vector4");
    d.Field("X", &Vector4::X);
    d.Field("Y", &Vector4::Y);
    d.Field("Z", &Vector4::Z);
    d.Field("W", &Vector4::W);
  }
};

inline constexpr Vector4 Vector4::Zero{};

constexpr Vector2::Vector2(const Vector4& value) : X(value.X), Y(value.Y) {}
// W is dropped, with no division by it.
constexpr Vector3::Vector3(const Vector4& value) : X(value.X), Y(value.Y), Z(value.Z) {}

}  // namespace QuarnCore::Geometry
