/*
 * Folds a sequence of values into a 64-bit state. The call operator takes its arguments from left
 * to right, the Add overloads break composite types down to scalars, and Mix stirs each scalar
 * into the state left by the one before, so the order of values counts as well as their content.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <optional>
#include <string>

#include "geometry/shapes/bounding_box_2d.h"
#include "geometry/shapes/rectangle.h"
#include "geometry/vectors/location.h"
#include "geometry/vectors/quaternion.h"

namespace QuarnCore::Geometry {

// One number for a long run of results, to the last bit. All NaNs count as one value.
class Digest {
 public:
  template <class... T>
  void operator()(const T&... results) {
    (Add(results), ...);
  }
  uint64_t Value() const { return state_; }

 private:
  template <class T>
  requires(std::integral<T> || std::is_enum_v<T>) void Add(T value) { Mix(static_cast<uint64_t>(value)); }
  // Only NaN differs from itself. Other values go in as raw bits, so 0.0 and -0.0 count as
  // different.
  void Add(float value) { Mix(value != value ? 0x7FC00000u : std::bit_cast<uint32_t>(value)); }
  void Add(double value) { Mix(value != value ? 0x7FF8ull << 48 : std::bit_cast<uint64_t>(value)); }
  void Add(const Vector2& v) { (*this)(v.X, v.Y); }
  void Add(const Vector3& v) { (*this)(v.X, v.Y, v.Z); }
  void Add(const Quaternion& q) { (*this)(q.X, q.Y, q.Z, q.W); }
  void Add(const Matrix& m) {
    (*this)(m.M11, m.M12, m.M13, m.M14, m.M21, m.M22, m.M23, m.M24);
    (*this)(m.M31, m.M32, m.M33, m.M34, m.M41, m.M42, m.M43, m.M44);
  }
  void Add(const Point& p) { (*this)(p.X, p.Y); }
  void Add(const RectangleF& r) { (*this)(r.X, r.Y, r.Width, r.Height); }
  void Add(const BoundingBox& b) { (*this)(b.Min, b.Max); }
  void Add(const BoundingBox2D& b) { (*this)(b.Min, b.Max); }
  void Add(const Location3D& l) { (*this)(l.X, l.Y, l.Z); }
  void Add(const std::string& text) {
    for (const char letter : text) Add(letter);
  }
  template <class T>
  void Add(const std::optional<T>& value) {
    Add(value.has_value());
    if (value) Add(*value);
  }
  template <class T, size_t N>
  void Add(const std::array<T, N>& values) {
    for (const T& value : values) Add(value);
  }

  void Mix(uint64_t value) {
    state_ = (state_ ^ value) * 0x9E3779B97F4A7C15ull;
    // Multiplication carries a difference only towards higher bits; the shift brings the upper
    // half back down, so the low bits depend on it too.
    state_ ^= state_ >> 32;
  }

  uint64_t state_ = 0;
};

}  // namespace QuarnCore::Geometry
