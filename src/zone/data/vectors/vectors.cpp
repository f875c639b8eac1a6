/*
 * Supplies the default copies, which are plain vectors whatever the class of the source, and the
 * comma-separated text of both plain classes.
 */
#include "zone/data/vectors/vectors.h"

#include "core/text/text_arg.h"

namespace QuarnCore::Vector {

Ref<IVector2> IVector2::CloneVector() const {
  return New<Vector2>(ToGeometry2());
}

Ref<IVector2> IVector3::CloneVector() const {
  return New<Vector3>(ToGeometry3());
}

std::string Vector2::ToString() const {
  return FormatText("{0},{1}", Value.X, Value.Y);
}

std::string Vector3::ToString() const {
  return FormatText("{0},{1},{2}", Value.X, Value.Y, Value.Z);
}

}  // namespace QuarnCore::Vector
