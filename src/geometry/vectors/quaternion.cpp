/*
 * Builds rotations from an axis, from three angles or from a matrix, blends between two of them,
 * and turns them into hashes and text. Both blends compare the signs of the inputs through Dot
 * first, because q and -q are the same rotation and the wrong sign would take the longer way
 * round.
 */
#include "geometry/vectors/quaternion.h"

#include "core/numbers/trigonometry.h"
#include "geometry/vectors/value_text.h"

namespace QuarnCore::Geometry {

int32_t Quaternion::GetHashCode() const {
  // A plain sum ignores the order of the components, so (1, 0, 0, 0) and (0, 1, 0, 0) share a
  // hash.
  return FloatHash(X) + FloatHash(Y) + FloatHash(Z) + FloatHash(W);
}

std::string Quaternion::ToString() const {
  return NumbersToText("{{X:{0} Y:{1} Z:{2} W:{3}}}", {X, Y, Z, W});
}

std::string Quaternion::DebugDisplayString() const {
  return *this == Identity ? "Identity" : NumbersToText("{0} {1} {2} {3}", {X, Y, Z, W});
}

Quaternion Quaternion::Lerp(const Quaternion& quaternion1, const Quaternion& quaternion2, float amount) {
  const Quaternion first = quaternion1 * (1 - amount);
  const Quaternion second = quaternion2 * amount;
  return Normalize(Dot(quaternion1, quaternion2) >= 0 ? first + second : first - second);
}

Quaternion Quaternion::Slerp(const Quaternion& quaternion1, const Quaternion& quaternion2, float amount) {
  float cosine = Dot(quaternion1, quaternion2);
  const bool turned = cosine < 0;
  if (turned) cosine = -cosine;
  float weight1 = 1 - amount;
  float weight2 = amount;
  // Near a cosine of 1 the sine below approaches 0 and the division would lose its meaning, so the
  // linear weights stay. The negated test sends a NaN cosine into the branch as well.
  if (!(cosine > 0.999999f)) {
    const float angle = Acos(cosine);
    const float scale = static_cast<float>(1 / Sin(static_cast<double>(angle)));
    weight1 = Sin((1 - amount) * angle) * scale;
    weight2 = Sin(amount * angle) * scale;
  }
  return quaternion1 * weight1 + quaternion2 * (turned ? -weight2 : weight2);
}

Quaternion Quaternion::CreateFromAxisAngle(const Vector3& axis, float angle) {
  const float half = angle * 0.5f;
  return {axis * Sin(half), Cos(half)};
}

Quaternion Quaternion::CreateFromYawPitchRoll(float yaw, float pitch, float roll) {
  const float sy = Sin(yaw * 0.5f), cy = Cos(yaw * 0.5f);
  const float sp = Sin(pitch * 0.5f), cp = Cos(pitch * 0.5f);
  const float sr = Sin(roll * 0.5f), cr = Cos(roll * 0.5f);
  // This is the product yaw * pitch * roll written out. With pitch and roll 0 it reduces to (0,
  // sy, 0, cy).
  return {cy * sp * cr + sy * cp * sr, sy * cp * cr - cy * sp * sr, cy * cp * sr - sy * sp * cr,
          cy * cp * cr + sy * sp * sr};
}

// The largest of the four components is taken from its own root, so that nothing is divided by a small one.
Quaternion Quaternion::CreateFromRotationMatrix(const Matrix& m) {
  // The identity has trace 3, so s is 2, h is 0.25 and the result is (0, 0, 0, 1). A half turn
  // about x has the diagonal 1, -1, -1 and trace -1; the M11 branch then gives (1, 0, 0, 0).
  const float trace = m.M11 + m.M22 + m.M33;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1);
    const float h = 0.5f / s;
    return {h * (m.M23 - m.M32), h * (m.M31 - m.M13), h * (m.M12 - m.M21), s * 0.5f};
  }
  if (m.M11 >= m.M22 && m.M11 >= m.M33) {
    const float s = std::sqrt(m.M11 + 1 - m.M22 - m.M33);
    const float h = 0.5f / s;
    return {s * 0.5f, h * (m.M12 + m.M21), h * (m.M13 + m.M31), h * (m.M23 - m.M32)};
  }
  if (m.M22 > m.M33) {
    const float s = std::sqrt(m.M22 + 1 - m.M11 - m.M33);
    const float h = 0.5f / s;
    return {h * (m.M12 + m.M21), s * 0.5f, h * (m.M32 + m.M23), h * (m.M31 - m.M13)};
  }
  const float s = std::sqrt(m.M33 + 1 - m.M11 - m.M22);
  const float h = 0.5f / s;
  return {h * (m.M13 + m.M31), h * (m.M32 + m.M23), s * 0.5f, h * (m.M12 - m.M21)};
}

}  // namespace QuarnCore::Geometry
