/*
 * Passes each angle function to the math library from one place, with single-precision forms that
 * compute in double. The bodies stay out of the header so that callers make a real call.
 */
#include "core/numbers/trigonometry.h"

#include <cmath>

namespace QuarnCore {

double Sin(double radians) {
  return std::sin(radians);
}
double Cos(double radians) {
  return std::cos(radians);
}
// A cosine beyond -1 or 1, even by a rounding error, gives NaN, so callers have to cut it first.
double Acos(double cosine) {
  return std::acos(cosine);
}
// y comes first: Atan2(1, 0) is a quarter turn.
double Atan2(double y, double x) {
  return std::atan2(y, x);
}

SineAndCosine SinCos(double radians) {
  SineAndCosine both;
  ::sincos(radians, &both.sine, &both.cosine);
  return both;
}

float Sin(float radians) {
  return static_cast<float>(std::sin(static_cast<double>(radians)));
}
float Cos(float radians) {
  return static_cast<float>(std::cos(static_cast<double>(radians)));
}
float Acos(float cosine) {
  return static_cast<float>(std::acos(static_cast<double>(cosine)));
}
float Atan2(float y, float x) {
  return static_cast<float>(std::atan2(static_cast<double>(y), static_cast<double>(x)));
}

}  // namespace QuarnCore
