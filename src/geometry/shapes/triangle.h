#pragma once

#include "core/collections/array.h"
#include "geometry/shapes/bounding_box.h"

namespace QuarnCore::Geometry {

// A segment on the ground; P to Q is not equal to Q to P.
struct Line2 {
  Vector2 P;
  Vector2 Q;

  constexpr Line2() = default;
  constexpr Line2(const Vector2& p, const Vector2& q) : P(p), Q(q) {}
  constexpr Line2(float x1, float y1, float x2, float y2) : P(x1, y1), Q(x2, y2) {}

  friend constexpr bool operator==(const Line2& a, const Line2& b) { return a.P == b.P && a.Q == b.Q; }
  constexpr bool Equals(const Line2& other) const { return *this == other; }
};

struct Triangle {
  Vector3 A;
  Vector3 B;
  Vector3 C;

  constexpr BoundingBox AABB() const {
    return {Vector3::Min(A, Vector3::Min(B, C)), Vector3::Max(A, Vector3::Max(B, C))};
  }
};

// A mesh. Its owner sets the triangles; before that, counting and walking them fails.
class Triangles {
 public:
  Ref<Array<Triangle>> Vertices;

  int32_t Count() const { return Elements().Length(); }

  // In order. The visitor may replace or shorten the array.
  template <class Visitor>
  void ForEachTrangles(Visitor&& visitor) const {
    for (int32_t i = 0; i < Count(); ++i) visitor(Triangle(Elements()[i]));
  }

 private:
  const Array<Triangle>& Elements() const {
    if (!Vertices) FailNullReference();
    return *Vertices;
  }
};

}  // namespace QuarnCore::Geometry
