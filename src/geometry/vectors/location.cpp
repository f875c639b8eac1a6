/*
 * Fills a cell coordinate from the first three elements of an integer array and prints one as "[1
 * 2 3]".
 */
#include "geometry/vectors/location.h"

#include "core/collections/array.h"
#include "core/text/text_arg.h"

namespace QuarnCore::Geometry {

Location3D::Location3D(const Ref<Array<int32_t>>& array) {
  if (!array) FailNullReference();
  X = (*array)[0];
  Y = (*array)[1];
  Z = (*array)[2];
}

std::string Location3D::ToString() const {
  return FormatText("[{0} {1} {2}]", X, Y, Z);
}

}  // namespace QuarnCore::Geometry
