#pragma once

#include "core/numbers/random.h"
#include "geometry/cmath.h"

// Random directions and places of the battle. The order of the draws is behaviour.
namespace QuarnCore::CMath {

// One draw.
inline float RandomRadians(IRandom& rand) {
  return static_cast<float>(rand.NextDouble()) * PI_MUL_2;
}

// Two draws: the direction, then the distance. Distances spread evenly, so places gather toward the centre.
inline void RandomPosInRound(IRandom& rand, float x, float y, float r, float& out_x, float& out_y) {
  const float angle = RandomRadians(rand);
  const float distance = static_cast<float>(rand.NextDouble()) * r;
  out_x = distance * Cos(angle) + x;
  out_y = distance * Sin(angle) + y;
}

// One draw: a place on the circle itself.
inline void RandomPosInCycle(IRandom& rand, float x, float y, float r, float& out_x, float& out_y) {
  const float angle = RandomRadians(rand);
  out_x = Cos(angle) * r + x;
  out_y = Sin(angle) * r + y;
}

inline void RandomPosInRound(IRandom& rand, const Vector2& v, float r, Vector2& out_v) {
  RandomPosInRound(rand, v.X, v.Y, r, out_v.X, out_v.Y);
}
inline void RandomPosInCycle(IRandom& rand, const Vector2& v, float r, Vector2& out_v) {
  RandomPosInCycle(rand, v.X, v.Y, r, out_v.X, out_v.Y);
}
// The height stays.
inline void RandomPosInRound(IRandom& rand, const Vector3& v, float r, Vector3& out_v) {
  const float z = v.Z;
  RandomPosInRound(rand, v.X, v.Y, r, out_v.X, out_v.Y);
  out_v.Z = z;
}
inline void RandomPosInCycle(IRandom& rand, const Vector3& v, float r, Vector3& out_v) {
  const float z = v.Z;
  RandomPosInCycle(rand, v.X, v.Y, r, out_v.X, out_v.Y);
  out_v.Z = z;
}

}  // namespace QuarnCore::CMath
