/*
 * Tests axis-aligned boxes against rays, spheres, planes and frustums, and merges, lists and
 * prints boxes in three and two dimensions. The ray test narrows one interval axis by axis in
 * Slabs. The frustum tests work through box corners and through the box's side of each plane.
 * Templates serve both kinds of box, so their merging, corner output and text follow the same
 * rules.
 */
#include "geometry/shapes/bounding_box.h"

#include <algorithm>

#include "core/collections/array.h"
#include "geometry/cmath.h"
#include "geometry/shapes/bounding_box_2d.h"

namespace QuarnCore::Geometry {

// Six floats, three for each corner, fill the 24 bytes. A further member or padding would break
// the reading of stored boxes.
static_assert(sizeof(BoundingBox) == 24 && std::is_trivially_copyable_v<BoundingBox>, "files hold it as it lies");

namespace {

// A ray narrowed to the part that lies between the two faces of each axis taken so far.
struct Slabs {
  // Both bounds are multiples of the ray's direction, not lengths, and stay empty until an axis
  // with a usable direction sets them together.
  std::optional<float> enter;
  std::optional<float> leave;

  // False when nothing is left.
  bool Narrow(float position, float direction, float min, float max) {
    // A ray nearly parallel to the faces would divide by almost zero. It either lies between them
    // and leaves the interval alone, or misses.
    if (std::fabs(direction) < 1e-6f) return !(position < min || position > max);
    const float t1 = (min - position) / direction;
    const float t2 = (max - position) / direction;
    const float low = t1 > t2 ? t2 : t1;
    const float high = t1 > t2 ? t1 : t2;
    // The new span must meet the interval so far: after 2 to 5, a span of 6 to 8 misses because 6
    // > 5. Spans that only touch still count.
    if ((enter && *enter > high) || (leave && low > *leave)) return false;
    if (!enter || low > *enter) enter = low;
    if (!leave || high < *leave) leave = high;
    return true;
  }
};

template <class V>
void WriteCorners(const std::array<V, 8>& from, const Ref<Array<V>>& corners) {
  // Both checks come before the copy, so a refused array is left untouched. In a longer one, the
  // elements after the eighth keep their values.
  if (!corners) throw ArgumentNullError("corners");
  if (corners->Length() < 8) throw ArgumentOutOfRangeError("Not Enought Corners: corners");
  std::copy(from.begin(), from.end(), corners->begin());
}

template <class V>
V SmallestOf(const V& a, const V& b) {
  V result = a;
  // CMath::Min is used for its NaN rule: a NaN on either side ends up in the merged box.
  result.X = CMath::Min(a.X, b.X);
  result.Y = CMath::Min(a.Y, b.Y);
  if constexpr (requires { a.Z; }) result.Z = CMath::Min(a.Z, b.Z);
  return result;
}
template <class V>
V LargestOf(const V& a, const V& b) {
  V result = a;
  result.X = CMath::Max(a.X, b.X);
  result.Y = CMath::Max(a.Y, b.Y);
  if constexpr (requires { a.Z; }) result.Z = CMath::Max(a.Z, b.Z);
  return result;
}

template <class Box>
std::string BoxText(const Box& box) {
  // Plain concatenation, so the doubled braces appear in the text as they stand here.
  return "{{Min:" + box.Min.ToString() + " Max:" + box.Max.ToString() + "}}";
}
template <class Box>
std::string BoxDebugText(const Box& box) {
  return "Min( " + box.Min.DebugDisplayString() + " )  \r\nMax( " + box.Max.DebugDisplayString() + " )";
}

}  // namespace

std::optional<float> Ray::Intersects(const BoundingBox& box) const {
  Slabs slabs;
  // A ray whose direction is near zero on all axes never sets enter and hits nothing, even from
  // inside the box.
  if (!slabs.Narrow(Position.X, Direction.X, box.Min.X, box.Max.X) ||
      !slabs.Narrow(Position.Y, Direction.Y, box.Min.Y, box.Max.Y) ||
      !slabs.Narrow(Position.Z, Direction.Z, box.Min.Z, box.Max.Z) || !slabs.enter) {
    return std::nullopt;
  }
  // A negative enter means that the ray starts past the near faces: inside the box the answer is
  // 0, and with the box behind there is no hit.
  if (*slabs.enter < 0) return *slabs.leave > 0 ? std::optional<float>(0) : std::nullopt;
  return slabs.enter;
}

ContainmentType BoundingBox::Contains(const BoundingSphere& sphere) const {
  const Vector3& c = sphere.Center;
  const float r = sphere.Radius;
  // The sphere is inside when its centre keeps at least the radius from all six faces.
  if (c.X - Min.X >= r && c.Y - Min.Y >= r && c.Z - Min.Z >= r && Max.X - c.X >= r && Max.Y - c.Y >= r &&
      Max.Z - c.Z >= r) {
    return ContainmentType::Contains;
  }
  // Sums the squared gaps between the centre and the box, and gives up as soon as one axis alone
  // exceeds the radius. Gaps of 3 and 4 pass singly with radius 4, but 25 > 16 makes the sphere
  // disjoint; radius 5 just touches and intersects.
  double distanceSquared = 0;
  const auto reaches = [&](float center, float min, float max) {
    double gap = center - min;
    if (gap < 0) {
      if (gap < -r) return false;
    } else {
      gap = center - max;
      if (!(gap > 0)) return true;
      if (gap > r) return false;
    }
    distanceSquared += gap * gap;
    return true;
  };
  if (!reaches(c.X, Min.X, Max.X) || !reaches(c.Y, Min.Y, Max.Y) || !reaches(c.Z, Min.Z, Max.Z)) {
    return ContainmentType::Disjoint;
  }
  return distanceSquared <= r * r ? ContainmentType::Intersects : ContainmentType::Disjoint;
}

ContainmentType BoundingBox::Contains(const BoundingFrustum& frustum) const {
  // Both shapes are convex, so the frustum lies within the box once its corners do.
  for (const Vector3& corner : frustum.GetCorners()) {
    if (Contains(corner) == ContainmentType::Disjoint) return ContainmentType::Intersects;
  }
  return ContainmentType::Contains;
}

bool BoundingBox::Intersects(const BoundingSphere& sphere) const {
  double distanceSquared = 0;
  const auto add = [&](float center, float min, float max) {
    // An axis on which the centre lies between the faces adds nothing, so a centre inside the box
    // gives 0 and intersects.
    if (center < min) distanceSquared += (center - min) * (center - min);
    if (center > max) distanceSquared += (center - max) * (center - max);
  };
  add(sphere.Center.X, Min.X, Max.X);
  add(sphere.Center.Y, Min.Y, Max.Y);
  add(sphere.Center.Z, Min.Z, Max.Z);
  return distanceSquared <= sphere.Radius * sphere.Radius;
}

PlaneIntersectionType BoundingBox::Intersects(const Plane& plane) const {
  const Vector3& n = plane.Normal;
  // front is the corner farthest along the normal and back the one least far, so two corners
  // decide for the whole box. With normal (0, 0, 1) and D -5, heights 6 to 8 give 1 for back and
  // lie in front; heights 3 to 8 give -2 and 3 and intersect.
  const Vector3 front(n.X >= 0 ? Max.X : Min.X, n.Y >= 0 ? Max.Y : Min.Y, n.Z >= 0 ? Max.Z : Min.Z);
  const Vector3 back(n.X >= 0 ? Min.X : Max.X, n.Y >= 0 ? Min.Y : Max.Y, n.Z >= 0 ? Min.Z : Max.Z);
  if (Vector3::Dot(n, back) + plane.D > 0) return PlaneIntersectionType::Front;
  return Vector3::Dot(n, front) + plane.D < 0 ? PlaneIntersectionType::Back : PlaneIntersectionType::Intersecting;
}

bool BoundingBox::Intersects(const BoundingFrustum& frustum) const {
  ContainmentType result;
  frustum.Contains(*this, result);
  return result != ContainmentType::Disjoint;
}

BoundingBox BoundingBox::CreateMerged(const BoundingBox& original, const BoundingBox& additional) {
  return {SmallestOf(original.Min, additional.Min), LargestOf(original.Max, additional.Max)};
}

BoundingBox BoundingBox::ExpandCube(const BoundingBox& box) {
  const Vector3 &a = box.Min, &b = box.Max;
  // The smallest and the largest coordinate apply to all axes: (1, 2, 3) to (4, 9, 6) becomes (1,
  // 1, 1) to (9, 9, 9).
  return {Vector3::Min(Vector3(a.X), Vector3::Min(Vector3(a.Y), Vector3(a.Z))),
          Vector3::Max(Vector3(b.X), Vector3::Max(Vector3(b.Y), Vector3(b.Z)))};
}

std::array<Vector3, 8> BoundingBox::GetCorners() const {
  // The four corners at Max.Z come first, then the same four at Min.Z, so index i and i + 4 differ
  // only in height.
  return {{{Min.X, Max.Y, Max.Z},
           {Max.X, Max.Y, Max.Z},
           {Max.X, Min.Y, Max.Z},
           {Min.X, Min.Y, Max.Z},
           {Min.X, Max.Y, Min.Z},
           {Max.X, Max.Y, Min.Z},
           {Max.X, Min.Y, Min.Z},
           {Min.X, Min.Y, Min.Z}}};
}
void BoundingBox::GetCorners(const Ref<Array<Vector3>>& corners) const {
  WriteCorners(GetCorners(), corners);
}

std::string BoundingBox::ToString() const {
  return BoxText(*this);
}
std::string BoundingBox::DebugDisplayString() const {
  return BoxDebugText(*this);
}

BoundingBox2D BoundingBox2D::CreateMerged(const BoundingBox2D& original, const BoundingBox2D& additional) {
  return {SmallestOf(original.Min, additional.Min), LargestOf(original.Max, additional.Max)};
}

std::array<Vector2, 8> BoundingBox2D::GetCorners() const {
  const Vector2 a(Min.X, Max.Y), b(Max.X, Max.Y), c(Max.X, Min.Y), d(Min.X, Min.Y);
  // The four corners are repeated, so each index has the same X and Y as in the three-dimensional
  // box.
  return {a, b, c, d, a, b, c, d};
}
void BoundingBox2D::GetCorners(const Ref<Array<Vector2>>& corners) const {
  WriteCorners(GetCorners(), corners);
}

std::string BoundingBox2D::ToString() const {
  return BoxText(*this);
}
std::string BoundingBox2D::DebugDisplayString() const {
  return BoxDebugText(*this);
}

void BoundingFrustum::Contains(const BoundingBox& box, ContainmentType& result) const {
  result = ContainmentType::Contains;
  // The planes face outward, so a box wholly in front of one is outside, whatever the others say.
  // An intersecting plane does not settle it, because a later one may still exclude the box.
  // Planes are judged singly: a box beyond an edge, but wholly in front of neither plane, counts
  // as intersecting.
  for (const Plane& plane : planes_) {
    const PlaneIntersectionType side = box.Intersects(plane);
    if (side == PlaneIntersectionType::Front) {
      result = ContainmentType::Disjoint;
      return;
    }
    if (side == PlaneIntersectionType::Intersecting) result = ContainmentType::Intersects;
  }
}

}  // namespace QuarnCore::Geometry
