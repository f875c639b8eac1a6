/*
 * Gives the two- and three-component vectors their hash codes and their labelled and bare texts.
 */
#include "core/numbers/numbers.h"
#include "geometry/vectors/value_text.h"
#include "geometry/vectors/vector4.h"

namespace QuarnCore::Geometry {

int32_t Vector2::GetHashCode() const {
  return FloatHash(X) + FloatHash(Y);
}
std::string Vector2::ToString() const {
  return NumbersToText("{{X:{0} Y:{1}}}", {X, Y});
}
std::string Vector2::DebugDisplayString() const {
  return NumbersToText("{0}  {1}", {X, Y});
}

int32_t Vector3::GetHashCode() const {
  // Adds in float before the conversion, unlike Vector2, which hashes each component. Order is
  // lost: (1, 2, 3) and (3, 2, 1) both give 6.
  return TruncateToInt(X + Y + Z);
}
std::string Vector3::ToString() const {
  return NumbersToText("{{X:{0} Y:{1} Z:{2}}}", {X, Y, Z});
}
std::string Vector3::DebugDisplayString() const {
  return NumbersToText("{0}  {1}  {2}", {X, Y, Z});
}

}  // namespace QuarnCore::Geometry
