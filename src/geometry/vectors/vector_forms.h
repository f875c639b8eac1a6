/*
 * Supplies a vector type V, which derives from VectorForms<V>, with functions that write their
 * result to a last argument. Each one calls the value-returning function of the same name in V and
 * assigns what it returns, so the math stays in V. V is still incomplete when this base is set up,
 * which works because the inline bodies are compiled only later. The base has no data, and V must
 * re-export these names with using declarations, since its own functions hide them. The array
 * transforms have their bodies in vector_forms.cpp.
 */
#pragma once

#include <cstdint>

#include "core/values.h"

namespace QuarnCore {
// Enough to name Ref<Array<V>> below; code that creates or indexes such an array includes
// core/collections/array.h itself.
template <class T>
class Array;
}

namespace QuarnCore::Geometry {

// Used here by reference only, so a declaration is enough and the matrix and quaternion headers
// stay out.
struct Matrix;
struct Quaternion;

// What Vector2 and Vector3 share: each static operation once more, with its result written to the last argument, and
// the transforms of whole arrays.
template <class V>
struct VectorForms {
  // The V:: prefix and the shorter argument list select the value form in V. Its result is
  // complete before the assignment, so result may also be an operand, as in Add(a, b, a).
  static void Add(const V& value1, const V& value2, V& result) { result = V::Add(value1, value2); }
  static void Subtract(const V& value1, const V& value2, V& result) { result = V::Subtract(value1, value2); }
  static void Multiply(const V& value1, const V& value2, V& result) { result = V::Multiply(value1, value2); }
  // A float argument comes here and not to the overload above, because Vector3 makes its one-float
  // constructor explicit.
  static void Multiply(const V& value1, float scaleFactor, V& result) { result = V::Multiply(value1, scaleFactor); }
  static void Divide(const V& value1, const V& value2, V& result) { result = V::Divide(value1, value2); }
  static void Divide(const V& value1, float divider, V& result) { result = V::Divide(value1, divider); }
  static void Negate(const V& value, V& result) { result = V::Negate(value); }
  static void Normalize(const V& value, V& result) { result = V::Normalize(value); }
  // The measures give one number, so the last argument must be a float variable; a double or a
  // temporary does not bind to it.
  static void Dot(const V& value1, const V& value2, float& result) { result = V::Dot(value1, value2); }
  static void DistanceSquared(const V& value1, const V& value2, float& result) {
    result = V::DistanceSquared(value1, value2);
  }
  static void Distance(const V& value1, const V& value2, float& result) { result = V::Distance(value1, value2); }
  static void Min(const V& value1, const V& value2, V& result) { result = V::Min(value1, value2); }
  static void Max(const V& value1, const V& value2, V& result) { result = V::Max(value1, value2); }
  static void Clamp(const V& value1, const V& min, const V& max, V& result) { result = V::Clamp(value1, min, max); }
  static void Reflect(const V& vector, const V& normal, V& result) { result = V::Reflect(vector, normal); }
  static void Lerp(const V& value1, const V& value2, float amount, V& result) {
    result = V::Lerp(value1, value2, amount);
  }
  static void SmoothStep(const V& value1, const V& value2, float amount, V& result) {
    result = V::SmoothStep(value1, value2, amount);
  }
  static void Barycentric(const V& value1, const V& value2, const V& value3, float amount1, float amount2, V& result) {
    result = V::Barycentric(value1, value2, value3, amount1, amount2);
  }
  static void CatmullRom(const V& value1, const V& value2, const V& value3, const V& value4, float amount, V& result) {
    result = V::CatmullRom(value1, value2, value3, value4, amount);
  }
  static void Hermite(const V& value1, const V& tangent1, const V& value2, const V& tangent2, float amount, V& result) {
    result = V::Hermite(value1, tangent1, value2, tangent2, amount);
  }
  static void Transform(const V& position, const Matrix& matrix, V& result) { result = V::Transform(position, matrix); }
  // Only the type of the second argument tells this from the matrix form.
  static void Transform(const V& value, const Quaternion& rotation, V& result) {
    result = V::Transform(value, rotation);
  }
  static void TransformNormal(const V& normal, const Matrix& matrix, V& result) {
    result = V::TransformNormal(normal, matrix);
  }

  // Element by element in rising order, so an array may be transformed into itself at the same index. A missing or too
  // short array is an ArgumentError, raised before anything is written.
  using Elements = Ref<Array<V>>;
  // The indices apply to each array separately: source index 2, destination index 0 and length 3
  // read elements 2 to 4 and write 0 to 2, so the source needs at least five elements and the
  // destination three.
  static void Transform(const Elements& sourceArray, int32_t sourceIndex, const Matrix& matrix,
                        const Elements& destinationArray, int32_t destinationIndex, int32_t length);
  static void Transform(const Elements& sourceArray, int32_t sourceIndex, const Quaternion& rotation,
                        const Elements& destinationArray, int32_t destinationIndex, int32_t length);
  static void TransformNormal(const Elements& sourceArray, int32_t sourceIndex, const Matrix& matrix,
                              const Elements& destinationArray, int32_t destinationIndex, int32_t length);
  // The length of the source sets the count. A longer destination is allowed, and its remaining
  // elements keep their values.
  static void Transform(const Elements& sourceArray, const Matrix& matrix, const Elements& destinationArray);
  static void Transform(const Elements& sourceArray, const Quaternion& rotation, const Elements& destinationArray);
  static void TransformNormal(const Elements& sourceArray, const Matrix& matrix, const Elements& destinationArray);
};

}  // namespace QuarnCore::Geometry
