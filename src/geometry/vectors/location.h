/*
 * Defines two integer triples, one for a cell's position and one for the extent of a block, which
 * convert implicitly to each other. The size type hands its array reading, float conversion,
 * hashing and text to the location type, so a size and a location with equal components give the
 * same hash and text. Equality and field description are written separately for each.
 */
#pragma once

#include "geometry/cmath.h"

namespace QuarnCore::Geometry {

struct Size3D;

// The integer coordinates of a grid cell.
struct Location3D {
  int32_t X = 0;
  int32_t Y = 0;
  int32_t Z = 0;

  constexpr Location3D() = default;
  constexpr Location3D(int32_t x, int32_t y, int32_t z) : X(x), Y(y), Z(z) {}
  // Defined below Size3D, because reading the members of a size needs the complete type.
  constexpr Location3D(const Size3D& size);
  // The first three elements; fails for a missing or shorter array.
  Location3D(const Ref<Array<int32_t>>& array);

  constexpr operator Vector3() const { return {static_cast<float>(X), static_cast<float>(Y), static_cast<float>(Z)}; }

  friend constexpr bool operator==(const Location3D&, const Location3D&) = default;
  constexpr bool Equals(const Location3D& other) const { return *this == other; }
  // Constrained to exactly Any, so no other argument is converted to Any to get here. The result
  // is false when TryGet fails.
  template <std::same_as<Any> Value>
  bool Equals(const Value& obj) const {
    Location3D other;
    return obj.TryGet(other) && *this == other;
  }
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.Location3D");
    d.Field("X", &Location3D::X);
    d.Field("Y", &Location3D::Y);
    d.Field("Z", &Location3D::Z);
  }
  // Unequal cells can share a hash: (3, 0, 0) and (0, 7, 0) both give 21.
  constexpr int32_t GetHashCode() const { return X * 7 + Y * 3 + Z * 13; }
  // The unsigned cast stops a negative hash from being sign-extended: (-1, 0, 0) hashes to -7 and
  // becomes 4294967289.
  constexpr size_t Hash() const { return static_cast<uint32_t>(GetHashCode()); }  // as a key of a HashMap
  std::string ToString() const;
};

// The size of a block of cells; Z is the height.
struct Size3D {
  int32_t X = 0;
  int32_t Y = 0;
  int32_t Z = 0;

  constexpr Size3D() = default;
  constexpr Size3D(int32_t x, int32_t y, int32_t z) : X(x), Y(y), Z(z) {}
  constexpr Size3D(const Location3D& location) : X(location.X), Y(location.Y), Z(location.Z) {}
  Size3D(const Ref<Array<int32_t>>& array) : Size3D(Location3D(array)) {}

  constexpr int32_t Width() const { return X; }
  constexpr int32_t Length() const { return Y; }
  constexpr int32_t Height() const { return Z; }

  // The cube as long as the longest side.
  static constexpr Size3D Maximums(const Size3D& size) {
    // A size of (4, 9, 2) gives (9, 9, 9).
    const int32_t most = CMath::Max(size.X, size.Y, size.Z);
    return {most, most, most};
  }

  constexpr operator Vector3() const { return Location3D(*this); }

  friend constexpr bool operator==(const Size3D&, const Size3D&) = default;
  constexpr bool Equals(const Size3D& other) const { return *this == other; }
  template <std::same_as<Any> Value>
  bool Equals(const Value& obj) const {
    Size3D other;
    return obj.TryGet(other) && *this == other;
  }
  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Geometry.Size3D");
    d.Field("X", &Size3D::X);
    d.Field("Y", &Size3D::Y);
    d.Field("Z", &Size3D::Z);
  }
  constexpr int32_t GetHashCode() const { return Location3D(*this).GetHashCode(); }
  constexpr size_t Hash() const { return Location3D(*this).Hash(); }
  std::string ToString() const { return Location3D(*this).ToString(); }
};

constexpr Location3D::Location3D(const Size3D& size) : X(size.X), Y(size.Y), Z(size.Z) {}

}  // namespace QuarnCore::Geometry
