/*
 * Transforms arrays of vectors by a matrix or a rotation. The public functions wrap the
 * single-vector transform of V in a lambda and pass it to a shared helper. The helpers check that
 * both arrays exist, then that they are long enough, and then run one loop. The whole-array forms
 * end in the same loop as the ranged ones, with both indices at 0.
 */
#include "geometry/vectors/vector_forms.h"

#include <type_traits>

#include "core/collections/array.h"
#include "core/errors.h"
#include "geometry/vectors/matrix.h"
#include "geometry/vectors/quaternion.h"

namespace QuarnCore::Geometry {
namespace {

template <class V>
void CheckPresent(const Ref<Array<V>>& source, const Ref<Array<V>>& destination) {
  if (!source) throw ArgumentNullError("sourceArray");
  if (!destination) throw ArgumentNullError("destinationArray");
}

template <class V, class Operation>
void ForRange(const Ref<Array<V>>& source, int32_t from, const Ref<Array<V>>& destination, int32_t to, int32_t length,
              Operation operation) {
  CheckPresent(source, destination);
  // Widened to 64 bits before adding: an index and a length of 2000000000 each would overflow a
  // 32-bit sum, while here they give 4000000000 and fail the check.
  if (source->Length() < int64_t{from} + length) {
    throw ArgumentError("Source array length is lesser than sourceIndex + length");
  }
  if (destination->Length() < int64_t{to} + length) {
    throw ArgumentError("Destination array length is lesser than destinationIndex + length");
  }
  // Each result is written before the next element is read. Within one array, moving from index 0
  // to index 1 with length 2 makes element 2 the transform of the already transformed element 0.
  for (int32_t i = 0; i < length; ++i) (*destination)[to + i] = operation((*source)[from + i]);
}

template <class V, class Operation>
void ForWhole(const Ref<Array<V>>& source, const Ref<Array<V>>& destination, Operation operation) {
  // Must come first, as the next line already reads both lengths.
  CheckPresent(source, destination);
  if (destination->Length() < source->Length()) {
    throw ArgumentError("Destination array length is lesser than source array length");
  }
  ForRange(source, 0, destination, 0, source->Length(), operation);
}

// The two-component transform has always reported a short destination as its ranged form does.
template <class V, class Change>
void TransformWhole(const Ref<Array<V>>& source, const Change& change, const Ref<Array<V>>& destination) {
  // The type of change selects the matrix or the rotation overload of V::Transform, so one helper
  // serves both.
  const auto operation = [&](const V& value) { return V::Transform(value, change); };
  if constexpr (std::is_same_v<V, Vector2>) {
    // ForRange checks this too, but source->Length() is evaluated as its argument before its body
    // runs.
    CheckPresent(source, destination);
    ForRange(source, 0, destination, 0, source->Length(), operation);
  } else {
    // Differs from the other branch only in the error text: five elements into room for three are
    // reported here as shorter than the source array, there as shorter than destinationIndex +
    // length.
    ForWhole(source, destination, operation);
  }
}

}  // namespace

template <class V>
void VectorForms<V>::Transform(const Elements& source, int32_t from, const Matrix& matrix, const Elements& destination,
                               int32_t to, int32_t length) {
  ForRange(source, from, destination, to, length, [&](const V& value) { return V::Transform(value, matrix); });
}

template <class V>
void VectorForms<V>::Transform(const Elements& source, int32_t from, const Quaternion& rotation,
                               const Elements& destination, int32_t to, int32_t length) {
  ForRange(source, from, destination, to, length, [&](const V& value) { return V::Transform(value, rotation); });
}

template <class V>
void VectorForms<V>::TransformNormal(const Elements& source, int32_t from, const Matrix& matrix,
                                     const Elements& destination, int32_t to, int32_t length) {
  ForRange(source, from, destination, to, length, [&](const V& value) { return V::TransformNormal(value, matrix); });
}

template <class V>
void VectorForms<V>::Transform(const Elements& source, const Matrix& matrix, const Elements& destination) {
  TransformWhole(source, matrix, destination);
}

template <class V>
void VectorForms<V>::Transform(const Elements& source, const Quaternion& rotation, const Elements& destination) {
  TransformWhole(source, rotation, destination);
}

template <class V>
void VectorForms<V>::TransformNormal(const Elements& source, const Matrix& matrix, const Elements& destination) {
  // Goes to ForWhole for both vector types, so Vector2 gets the whole-array error text here,
  // unlike in Transform.
  ForWhole(source, destination, [&](const V& value) { return V::TransformNormal(value, matrix); });
}

// The bodies above are visible only in this source file, so other files link to these two
// instantiations. A further vector type needs its own line here and must offer every static
// function that VectorForms calls.
template struct VectorForms<Vector2>;
template struct VectorForms<Vector3>;

}  // namespace QuarnCore::Geometry
