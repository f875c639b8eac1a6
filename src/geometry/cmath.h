#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>

#include "core/numbers/numbers.h"
#include "core/numbers/trigonometry.h"
#include "geometry/vectors/vector3.h"

// The scalar rules of the battle. The simulation and its mirror compute with them apart and must agree to the last bit:
// the precision and the order of every step are behaviour. Angles are radians from +x toward +y, whatever a name says.
// The shape tests of the same class are in geometry/shapes/cmath_shapes.h, the random positions in
// geometry/cmath_random.h.
namespace QuarnCore::CMath {

using Geometry::Vector2;
using Geometry::Vector3;

inline constexpr float PI_F = 3.1415927f;
inline constexpr float PI_FLOAT = PI_F;
inline constexpr float PI_DIV_180 = 0.017453292f;
inline constexpr float PI_DIV_2 = 1.5707964f;
inline constexpr float PI_MUL_2 = 6.2831855f;
inline constexpr float RADIANS_45 = 0.7853982f;
inline constexpr float RADIANS_90 = PI_DIV_2;
inline constexpr float RADIANS_180 = PI_F;
inline constexpr float RADIANS_360 = PI_MUL_2;
inline constexpr float ANGLES_45 = 45;
inline constexpr float ANGLES_90 = 90;
inline constexpr float ANGLES_180 = 180;
inline constexpr float ANGLES_360 = 360;

template <class T>
concept Number = std::same_as<T, int32_t> || std::same_as<T, float> || std::same_as<T, double>;

// ---- Minimum, maximum and spans ----

// NaN wins on either side; a tie gives b. The vectors' own Min and Max differ in both.
template <Number T>
constexpr T Min(T a, T b) {
  return a < b || a != a ? a : b;
}
template <Number T>
constexpr T Max(T a, T b) {
  return a > b || a != a ? a : b;
}
template <Number T, std::same_as<T>... More>
constexpr T Min(T a, T b, T c, More... values) {
  return Min(Min(a, b), c, values...);
}
template <Number T, std::same_as<T>... More>
constexpr T Max(T a, T b, T c, More... values) {
  return Max(Max(a, b), c, values...);
}

// Orders a and b; true when they had to be exchanged.
template <class T>
constexpr bool MinMax(T a, T b, T& min, T& max) {
  const bool exchange = a > b;
  min = exchange ? b : a;
  max = exchange ? a : b;
  return exchange;
}
template <Number T>
constexpr void NormalRect(T sx, T sy, T dx, T dy, T& x1, T& y1, T& x2, T& y2) {
  x1 = Min(sx, dx);
  x2 = Max(sx, dx);
  y1 = Min(sy, dy);
  y2 = Max(sy, dy);
}

// The minimum wins when the bounds are crossed.
constexpr float Clamp(float value, float min, float max) {
  return Max(min, Min(max, value));
}
constexpr float GetRate(float value, float min_v, float max_v) {
  return (value - min_v) / (max_v - min_v);
}
constexpr float RateToReal(float rate, float min, float max) {
  return (max - min) * rate + min;
}

template <Number T>
constexpr bool IsIncludeEqual(T value, T min, T max) {
  return min <= value && value <= max;
}
template <Number T>
constexpr bool IsInclude(T value, T min, T max) {
  return min < value && value < max;
}
template <Number T>
constexpr bool IsInRange(T value, T max) {
  return 0 <= value && value < max;
}
// Spans that only touch overlap.
template <Number T>
constexpr bool IsIntersect(T sx1, T sx2, T dx1, T dx2) {
  return !(sx2 < dx1) && sx1 <= dx2;
}
template <Number T>
constexpr bool IsIntersectW(T sx1, T sw, T dx1, T dw) {
  return !(sx1 + sw < dx1) && dx1 + dw >= sx1;
}

// ---- Integers ----

// The floor of the square root for 0 <= i < 2^22; 2047 above, 0 below.
constexpr int32_t Sqrt(int32_t i) {
  int32_t root = 0;
  for (int32_t bit = 1 << 20; bit != 0; bit >>= 2) {
    const int32_t trial = root + bit;
    root >>= 1;
    if (i >= trial) {
      i -= trial;
      root += bit;
    }
  }
  return root;
}

// The smallest power of two not below x, up to 2^32.
constexpr int64_t NextPOT(int64_t x) {
  int64_t v = x - 1;
  for (const int shift : {1, 2, 4, 8, 16}) v |= v >> shift;
  return v + 1;
}

// value + d wrapped into [0, max); max is positive.
constexpr int32_t CycNum(int32_t value, int32_t d, int32_t max) {
  int64_t v = int64_t{value} + d;
  if (v < 0) v = v % max + max;
  return static_cast<int32_t>(v % max);
}
constexpr int32_t CycNum(int32_t value, int32_t max) {
  return CycNum(value, 0, max);
}

constexpr int32_t GetDirect(int32_t value) {
  return value == 0 ? 0 : value > 0 ? 1 : -1;
}
constexpr int32_t GetDirect(int64_t value) {
  return value == 0 ? 0 : value > 0 ? 1 : -1;
}
constexpr int32_t GetDirect(float value) {
  return value == 0 ? 0 : value > 0 ? 1 : -1;
}  // -1 for NaN

// Floor division for a positive divisor: the cell of a coordinate.
constexpr int32_t CycDiv(int32_t value, int32_t div) {
  return value / div - (value < 0 && value % div != 0 ? 1 : 0);
}
inline int32_t CycDiv(float value, float div) {
  const int64_t quotient = TruncateToInt(value / div);
  return ClampToInt(quotient - (value < 0 && std::fmod(value, div) != 0 ? 1 : 0));
}

// The quotient rounded away from zero, for a positive divisor.
constexpr int32_t RoundMod(int32_t value, int32_t div) {
  return value / div + (value % div != 0 ? GetDirect(value) : 0);
}
constexpr int64_t RoundMod(int64_t value, int64_t div) {
  return value / div + (value % div != 0 ? GetDirect(value) : 0);
}
// The sign is that of the truncated value, so nothing is added for a value between -1 and 1.
inline int32_t RoundMod(float value, float div) {
  const int64_t quotient = TruncateToInt(value / div);
  return ClampToInt(quotient + (std::fmod(value, div) != 0 ? GetDirect(TruncateToInt(value)) : 0));
}

// ---- Speed and distance: speeds are per second, times in milliseconds ----

constexpr float GetDistanceSpeedInTime(float speed, float interval_ms) {
  return interval_ms / 1000 * speed;
}
constexpr float GetSpeedDistance(int32_t timeMS, float speedSEC) {
  return static_cast<float>(timeMS) * speedSEC / 1000;
}
constexpr float GetDistanceSquare(float x1, float y1, float x2, float y2) {
  return Vector2::DistanceSquared({x1, y1}, {x2, y2});
}
inline float GetDistance(float x1, float y1, float x2, float y2) {
  return Vector2::Distance({x1, y1}, {x2, y2});
}
inline float GetDistance(float dx, float dy) {
  return Vector2(dx, dy).Length();
}

// ---- Directions and angles ----

inline float GetDegree(float dx, float dy) {
  return Atan2(dy, dx);
}
// From the first point to the second.
inline float GetDegree(float x1, float y1, float x2, float y2) {
  return GetDegree(x2 - x1, y2 - y1);
}
// The turn at the first point from the second to the third, not normalised.
inline float GetDegree(float x1, float y1, float x2, float y2, float x3, float y3) {
  return GetDegree(x1, y1, x3, y3) - GetDegree(x1, y1, x2, y2);
}
inline float GetDirection(const Vector3& posPoint, const Vector3& posTarget) {
  return GetDegree(posPoint.X, posPoint.Y, posTarget.X, posTarget.Y);
}

constexpr float AngleToRadian(float angle) {
  return angle * PI_DIV_180;
}
constexpr float ToPI(float angle) {
  return AngleToRadian(angle);
}
constexpr float RadianToAngle(float degree) {
  return degree / PI_DIV_180;
}
constexpr float To360(float degree) {
  return RadianToAngle(degree);
}

// The same direction in [0, 2 pi]; both ends stay as they are. An infinity gives NaN.
float OpitimizeRadians(float radians);
// The same in degrees.
float OpitimizeAngles(float angles);
// The unsigned smaller turn between two directions, in [0, pi].
float GetMinRadians(float srcRadian, float dstRadian);
// Whether a direction lies on the arc that starts at startRadians and runs lengthRadians toward rising angles.
bool RadiansInRange(float radians, float startRadians, float lengthRadians);
// How far a direction lies past the start, toward rising angles, in [0, 2 pi].
float RadiansDistance(float radians, float startRadians);

// In degrees: the angle at posCenter between the directions to posA and posB; NaN when one of them has no length.
float GetIncludedAngle(const Vector3& posCenter, const Vector3& posA, const Vector3& posB);
// In degrees: the angle between the facing directA and the direction from posA to posB.
float GetIncludedAngle(const Vector3& posA, float directA, const Vector3& posB);
// The distance from posCenter to the line through posA and posB, on the ground.
float GetVerticalLength(const Vector3& posCenter, const Vector3& posA, const Vector3& posB);

}  // namespace QuarnCore::CMath
