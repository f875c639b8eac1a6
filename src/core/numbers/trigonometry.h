#pragma once

namespace QuarnCore {

// Every angle function of the system. The single-precision forms widen to double, compute there and round once.
// They are never inlined: a compiler that folded a constant or joined a sine and a cosine could round another way
// in another build, and two sides of one battle would drift apart.
double Sin(double radians);
double Cos(double radians);
double Acos(double cosine);
double Atan2(double y, double x);  // in [-pi, pi], from +x toward +y

// Both at once, equal to the two calls, for little more than the price of one.
struct SineAndCosine {
  double sine;
  double cosine;
};
SineAndCosine SinCos(double radians);

float Sin(float radians);
float Cos(float radians);
float Acos(float cosine);
float Atan2(float y, float x);

}  // namespace QuarnCore
