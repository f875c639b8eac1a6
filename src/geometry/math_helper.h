/*
 * Blends scalars with weights and cubic curves, usable in constant expressions. SmoothStep builds
 * on Clamp and Hermite; the other functions stand alone.
 */
#pragma once

// Scalar interpolation in single precision. Steps taken in double are marked by the widened values.
namespace QuarnCore::Geometry::MathHelper {

inline constexpr float E = 2.7182817f;
inline constexpr float Log10E = 0.4342945f;
inline constexpr float Log2E = 1.442695f;
inline constexpr float Pi = 3.1415927f;
inline constexpr float PiOver2 = 1.5707964f;
inline constexpr float PiOver4 = 0.7853982f;
inline constexpr float TwoPi = 6.2831855f;

constexpr float Barycentric(float value1, float value2, float value3, float amount1, float amount2) {
  // Amounts 0 and 0 give value1, 1 and 0 value2, 0 and 1 value3. Values 10, 20, 30 with amounts
  // 0.5 and 0.25 give 10 + 5 + 5 = 20.
  return value1 + (value2 - value1) * amount1 + (value3 - value1) * amount2;
}

// The minimum wins when the bounds are crossed; NaN stays NaN.
constexpr float Clamp(float value, float min, float max) {
  value = value > max ? max : value;
  return value < min ? min : value;
}

constexpr float CatmullRom(float value1, float value2, float value3, float value4, float amount) {
  const double v1 = value1, v2 = value2, v3 = value3, v4 = value4;
  // This product is rounded to float before it is widened, and so is linear; cubed is multiplied
  // in double. The curve runs from value2 at 0 to value3 at 1: 0, 10, 20, 30 at 0.5 give 15.
  const double squared = amount * amount;
  const double cubed = squared * amount;
  const double linear = (value3 - value1) * amount;
  return static_cast<float>(0.5 * (2.0 * v2 + linear + (2.0 * v1 - 5.0 * v2 + 4.0 * v3 - v4) * squared +
                                   (3.0 * v2 - v1 - 3.0 * v3 + v4) * cubed));
}

// Both ends are exact, whatever the tangents.
constexpr float Hermite(float value1, float tangent1, float value2, float tangent2, float amount) {
  if (amount == 0) return value1;
  if (amount == 1) return value2;
  // Unlike in CatmullRom, the powers are formed in double from the start.
  const double v1 = value1, v2 = value2, t1 = tangent1, t2 = tangent2, a = amount;
  const double squared = a * a;
  const double cubed = squared * a;
  return static_cast<float>((2.0 * v1 - 2.0 * v2 + t2 + t1) * cubed + (3.0 * v2 - 3.0 * v1 - 2.0 * t1 - t2) * squared +
                            t1 * a + v1);
}

constexpr float SmoothStep(float value1, float value2, float amount) {
  // Zero tangents flatten both ends, and amounts outside 0 to 1 give the nearer end. From 0 to 10,
  // an amount of 0.25 gives 1.5625.
  return Hermite(value1, 0, value2, 0, Clamp(amount, 0, 1));
}

}  // namespace QuarnCore::Geometry::MathHelper
