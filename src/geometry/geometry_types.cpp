/*
 * Lists the geometry types in one module, built on the first call and shared by later ones.
 */
#include "geometry/geometry_types.h"

#include "geometry/shapes/bounding_box.h"
#include "geometry/shapes/bounding_box_2d.h"
#include "geometry/vectors/location.h"
#include "geometry/vectors/quaternion.h"
#include "geometry/vectors/vector4.h"
#include "reflection/type.h"

namespace QuarnCore {

const Module& GeometryTypes() {
  using namespace Geometry;
  // The module is allocated and never deleted, so the reference stays valid even while other
  // statics are destroyed.
  static const Module& module =
      *new Module{"QuarnCore",
                  {&TypeOf<Vector2>, &TypeOf<Vector3>, &TypeOf<Vector4>, &TypeOf<Quaternion>, &TypeOf<Location3D>,
                   &TypeOf<Size3D>, &TypeOf<BoundingBox>, &TypeOf<BoundingBox2D>}};
  return module;
}

}  // namespace QuarnCore
