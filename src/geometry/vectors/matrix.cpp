/*
 * Multiplies two 4x4 matrices, building each row of the product from the same row of the left
 * operand.
 */
#include "geometry/vectors/matrix.h"

namespace QuarnCore::Geometry {

Matrix operator*(const Matrix& a, const Matrix& b) {
  // Computes one row of the product: the four k values weight the four rows of b.
  const auto row = [&b](float k1, float k2, float k3, float k4, float& c1, float& c2, float& c3, float& c4) {
    c1 = k1 * b.M11 + k2 * b.M21 + k3 * b.M31 + k4 * b.M41;
    c2 = k1 * b.M12 + k2 * b.M22 + k3 * b.M32 + k4 * b.M42;
    c3 = k1 * b.M13 + k2 * b.M23 + k3 * b.M33 + k4 * b.M43;
    c4 = k1 * b.M14 + k2 * b.M24 + k3 * b.M34 + k4 * b.M44;
  };
  Matrix p;
  row(a.M11, a.M12, a.M13, a.M14, p.M11, p.M12, p.M13, p.M14);
  row(a.M21, a.M22, a.M23, a.M24, p.M21, p.M22, p.M23, p.M24);
  row(a.M31, a.M32, a.M33, a.M34, p.M31, p.M32, p.M33, p.M34);
  row(a.M41, a.M42, a.M43, a.M44, p.M41, p.M42, p.M43, p.M44);
  return p;
}

}  // namespace QuarnCore::Geometry
