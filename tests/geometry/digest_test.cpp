/*
 * Runs seeded calls of the geometry code, folds their results into digests and compares the
 * combined digest with a constant. Five groups each get a fresh Source and Digest: every round
 * draws an Inputs and hands it to the group's function. Battle then plays a longer simulation in
 * which results feed later steps. Draws and digest calls are both sequential, so adding, dropping
 * or reordering either one changes the expected number.
 */
#include "geometry/digest.h"

#include <gtest/gtest.h>

#include "core/numbers/random.h"
#include "geometry/cmath_random.h"
#include "geometry/motion_helper.h"
#include "geometry/shapes/triangle.h"
#include "geometry/shapes/voxel_shapes.h"
#include "geometry/space/carmack_scroll.h"
#include "geometry/space/look_range_scroll.h"
#include "geometry/space/space_division.h"
#include "geometry/vectors/data_util.h"
#include "geometry/vectors/vector_helper.h"

// The simulation and its mirror compute the same battle apart and must agree to the last bit, whatever compiler and
// optimisation built them. A long seeded run of every operation is pinned by one number that all builds must give.
// A change of that number is a change of the battle rules.
namespace QuarnCore::Geometry {
namespace {

// Plain splitmix, so that the run depends on nothing that is tested elsewhere.
struct Source : IRandom {
  // Starts at zero in every new Source, so each group begins with the same stream of draws.
  uint64_t state = 0;

  uint64_t Draw() {
    uint64_t z = state += 0x9E3779B97F4A7C15ull;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
    return z ^ (z >> 31);
  }
  // n must be positive: zero would divide by zero, and a negative n would turn into a huge
  // unsigned divisor.
  int32_t Next(int32_t n) override { return static_cast<int32_t>(Draw() % static_cast<uint64_t>(n)); }
  // hi is excluded: Next(-1000, 1000) yields -1000 to 999. hi must lie above lo, and their
  // difference must fit an int32.
  int32_t Next(int32_t lo, int32_t hi) override { return lo + Next(hi - lo); }
  // The top 53 bits fit a double exactly, so nothing is rounded here and the result is at least 0
  // and below 1.
  double NextDouble() override { return static_cast<double>(Draw() >> 11) * 0x1p-53; }
  // Of a battle's size.
  float Plain() { return static_cast<float>(NextDouble() * 40 - 20); }
};

// What one round of operations takes. Some numbers are on a coarse lattice, so that shapes touch and ties happen, and
// a few are extreme.
struct Inputs {
  float f[12];
  Vector2 p[6];
  Vector3 s[6];
  int32_t i[4];

  // The order of these loops is part of the test: it decides which draw ends up in which input.
  explicit Inputs(Source& source) {
    for (float& value : f) value = Number(source);
    // Braces fix the evaluation order from left to right, so X is drawn before Y on every
    // compiler. Arguments in parentheses would give no such promise.
    for (Vector2& value : p) value = {Number(source), Number(source)};
    for (Vector3& value : s) value = {Number(source), Number(source), Number(source)};
    for (int32_t& value : i) value = source.Next(-1000, 1000);
  }

  static float Number(Source& source) {
    const float inf = std::numeric_limits<float>::infinity();
    // The list holds both zeros, which differ in the digest, a subnormal (1e-40) that a build
    // flushing subnormals to zero would change, and 2.5e9, which does not fit an int32.
    const float extremes[] = {0, -0.0f, inf, -inf, NAN, 1e30f, -1e30f, 1e-40f, CMath::PI_MUL_2, -CMath::PI_F, 2.5e9f};
    const int32_t kind = source.Next(100);
    // Of 100 kinds, 2 are extremes, 38 are lattice points from -10 to 9.5 in steps of 0.5, and 60
    // are plain. Whichever branch is taken makes one more draw, so a number costs two draws in all
    // cases.
    if (kind < 2) return extremes[source.Next(std::size(extremes))];
    if (kind < 40) return static_cast<float>(source.Next(-20, 20)) * 0.5f;
    return source.Plain();
  }
};

// Serves both Vector2 and Vector3, so an operation listed here must exist in both. The text forms
// are digested too, which pins the formatting of numbers along with the arithmetic.
template <class V>
void VectorOperations(Digest& d, const V& a, const V& b, const V& c, const V& e, float f, float g) {
  d(a + b, a - b, a * b, a / b, -a, a * f, a / f, a == b, a.Length(), a.LengthSquared(), a.IsNaN(), a.GetHashCode());
  d(V::Dot(a, b), V::Distance(a, b), V::DistanceSquared(a, b), V::Lerp(a, b, f), V::Clamp(a, b, c), V::Min(a, b));
  d(V::Max(a, b), V::Reflect(a, b), V::Normalize(a), V::Barycentric(a, b, c, f, g), V::CatmullRom(a, b, c, e, f));
  d(V::Hermite(a, b, c, e, f), V::SmoothStep(a, b, f), a.ToString(), a.DebugDisplayString());
}

void Vectors(Digest& d, const Inputs& in, Source&) {
  VectorOperations(d, in.p[0], in.p[1], in.p[2], in.p[3], in.f[0], in.f[1]);
  VectorOperations(d, in.s[0], in.s[1], in.s[2], in.s[3], in.f[0], in.f[1]);
  d(Vector3::Cross(in.s[0], in.s[1]), in.p[0].ToPoint());
  d(MathHelper::Clamp(in.f[0], in.f[1], in.f[2]), MathHelper::SmoothStep(in.f[0], in.f[1], in.f[2]));

  // q takes raw components and need not have unit length, whereas turn comes from three angles.
  // Products and matrices are thus tried on general quaternions as well as on rotations.
  const Quaternion q(in.s[0], in.f[0]), r = Quaternion::CreateFromAxisAngle(in.s[1], in.f[1]);
  const Quaternion turn = Quaternion::CreateFromYawPitchRoll(in.f[2], in.f[3], in.f[4]);
  d(q + r, q - r, -q, q * r, q / r, q * in.f[1], Quaternion::Concatenate(q, r), Quaternion::Inverse(q), turn);
  d(Quaternion::Dot(q, r), q.Length(), Quaternion::Normalize(q), Quaternion::Lerp(q, r, in.f[5]), q.GetHashCode());
  d(Quaternion::Slerp(turn, r, in.f[5]), Quaternion::Slerp(q, q, in.f[5]), Quaternion::Conjugate(q));
  const Matrix m = q.ToMatrix() * turn.ToMatrix() * Matrix::CreateTranslation(in.s[2]);
  d(m, Quaternion::CreateFromRotationMatrix(m), Quaternion::CreateFromRotationMatrix(turn.ToMatrix()));
  d(Vector3::Transform(in.s[3], m), Vector3::TransformNormal(in.s[3], m), Vector3::Transform(in.s[3], turn));
  d(Vector2::Transform(in.p[3], m), Vector2::TransformNormal(in.p[3], m), Vector2::Transform(in.p[3], turn));

  RectangleF a(in.f[0], in.f[1], in.f[2], in.f[3]);
  const RectangleF b(in.f[4], in.f[5], in.f[6], in.f[7]);
  d(a.Contains(in.p[0]), a.Contains(b), a.Intersects(b), RectangleF::Intersect(a, b), RectangleF::Union(a, b));
  // Inflate and Offset change a in place, so the checks above see the rectangle as drawn and the
  // line below sees the changed one.
  a.Inflate(in.f[8], in.f[9]);
  a.Offset(in.p[1]);
  d(a, a.Center(), a.Right(), a.Bottom(), a.IsEmpty());
}

void Scalars(Digest& d, const Inputs& in, Source& source) {
  // For a finite f[1] the divisor is at least 0.25, so it is never zero, though it can still be
  // infinite or NaN.
  const float *f = in.f, div = std::fabs(f[1]) + 0.25f;
  // The mask keeps the low six bits of negative numbers as well, so whole runs from 1 to 64: -1 &
  // 63 is 63 and gives 64.
  const int32_t *i = in.i, whole = (i[1] & 63) + 1;
  d(CMath::Min(f[0], f[1], f[2]), CMath::Max(f[0], f[1], f[2]), CMath::Min(i[0], i[1]), CMath::Clamp(f[0], f[1], f[2]));
  d(CMath::GetRate(f[0], f[1], f[2]), CMath::RateToReal(f[0], f[1], f[2]), CMath::IsIncludeEqual(f[0], f[1], f[2]));
  d(CMath::IsInclude(f[0], f[1], f[2]), CMath::IsInRange(f[0], f[1]), CMath::IsIntersect(f[0], f[1], f[2], f[3]));
  // Both factors lie within 1000 of zero, so the int product stays within a million and cannot
  // overflow. The cast for NextPOT selects 64-bit arithmetic.
  d(CMath::IsIntersectW(f[0], f[1], f[2], f[3]), CMath::Sqrt(i[0] * i[1]), CMath::NextPOT(int64_t{i[0]} * i[1]));
  d(CMath::CycNum(i[0], i[2], whole), CMath::CycDiv(i[0], whole), CMath::CycDiv(f[0], div), CMath::GetDirect(f[0]));
  // The same operation runs on int32, int64 and float arguments, so the rounding of each type is
  // pinned.
  d(CMath::RoundMod(i[0], whole), CMath::RoundMod(int64_t{i[0]}, int64_t{whole}), CMath::RoundMod(f[0], div));
  d(CMath::GetDistanceSpeedInTime(f[0], f[1]), CMath::GetSpeedDistance(i[0], f[0]), CMath::GetDistance(f[0], f[1]));
  d(CMath::GetDistance(f[0], f[1], f[2], f[3]), CMath::GetDistanceSquare(f[0], f[1], f[2], f[3]));
  d(CMath::GetDegree(f[0], f[1]), CMath::GetDegree(f[0], f[1], f[2], f[3]), CMath::AngleToRadian(f[0]));
  d(CMath::GetDegree(f[0], f[1], f[2], f[3], f[4], f[5]), CMath::GetDirection(in.s[0], in.s[1]));
  // The factors push ordinary inputs over several turns: 20 * 9 is 180 radians, more than 28
  // turns, and 20 * 99 is 1980 degrees, or 5.5 turns.
  d(CMath::RadianToAngle(f[0]), CMath::OpitimizeRadians(f[0] * 9), CMath::OpitimizeAngles(f[0] * 99));
  d(CMath::GetMinRadians(f[0], f[1]), CMath::RadiansInRange(f[0], f[1], f[2]), CMath::RadiansDistance(f[0], f[1]));
  d(CMath::GetIncludedAngle(in.s[0], in.s[1], in.s[2]), CMath::GetIncludedAngle(in.s[0], f[0], in.s[2]));
  d(CMath::GetVerticalLength(in.s[0], in.s[1], in.s[2]), CMath::RandomRadians(source));
  float x1, y1, x2, y2;
  CMath::NormalRect(f[0], f[1], f[2], f[3], x1, y1, x2, y2);
  d(x1, y1, x2, y2, CMath::MinMax(f[0], f[1], x1, x2), x1, x2);
  Vector3 inside, rim;
  // Both calls draw from source, so they stand as separate statements. As arguments of one call
  // they could run in either order and swap their draws.
  CMath::RandomPosInRound(source, in.s[0], f[0], inside);
  CMath::RandomPosInCycle(source, in.s[0], f[0], rim);
  d(inside, rim);
}

void Shapes(Digest& d, const Inputs& in, Source&) {
  using namespace CMath;
  // fabs keeps the radii from being negative, and the division by 4 holds them to about 5 for
  // ordinary inputs, so that shapes both hit and miss each other.
  const float *f = in.f, a = f[0], b = f[1], r = std::fabs(f[8]) / 4, r2 = std::fabs(f[9]) / 4;
  // Sorted, so that the rectangle calls taking two corners get the lower one first.
  const float x1 = Min(f[2], f[3]), x2 = Max(f[2], f[3]), y1 = Min(f[4], f[5]), y2 = Max(f[4], f[5]);
  // One to four of the drawn points, so a single point and a segment also occur as polygons. The
  // points come in any order, and the outline may cross itself.
  const std::span<const Vector2> polygon(in.p, static_cast<size_t>(1 + (in.i[0] & 3)));
  d(IncludeSphere(a, b, x1, x2, y1, y2, r), IntersectSphere(a, b, x1, r, x2, y1, y2, r2),
    IncludeRoundPoint(a, b, r, x1, y1));
  d(Intersects3D(in.s[0], in.s[1], r), Intersects3D(in.s[0], r, in.s[1], r2),
    IncludeRoundRect(a, b, r, x1, y1, x2, y2));
  d(IncludeRoundRound(a, b, r, x1, y1, r2), IntersectRound(a, b, r, x1, y1, r2));
  d(IntersectLineRound(x1, y1, x2, y2, a, b, r), IntersectRoundStripCapsule(a, b, r, x1, y1, x2, y2, r2));
  d(IntersectRoundStripWidth(a, b, r, x1, y1, x2, y2, r2), IntersectRoundPolygon(a, b, r, polygon));
  d(IncludeFanPoint(a, b, r * 4, x1, y1, f[6], f[7]), IntersectFanRound(a, b, r * 4, x1, y1, r2, f[6], f[7]));
  d(IncludeRectPoint(x1, y1, x2, y2, a, b), IncludeRectPointW(x1, y1, r, r2, a, b));
  d(IncludeRectRect(x1, y1, x2, y2, a, b, f[6], f[7]), IncludeRectRectW(x1, y1, r * 4, r2 * 4, a, b, r2, r));
  d(IntersectRect(x1, y1, x2, y2, a, b, f[6], f[7]), IntersectRectW(x1, y1, r, r2, a, b, r2, r));
  d(IntersectRectLine(x1, y1, x2, y2, a, b, f[6], f[7]), IntersectRectLineW(x1, y1, r, r2, a, b, f[6], f[7]));
  d(IntersectRectEllipse(x1, y1, x2, y2, a, b, r, r2), IntersectRectEllipseW(x1, y1, r2, r, a, b, r, r2));
  d(IntersectRectRound(x1, y1, x2, y2, a, b, r), IntersectRectRoundW(x1, y1, r, r2, a, b, r));
  d(IntersectRectStripWidth(x1, y1, x2, y2, a, b, f[6], f[7], r), IntersectRectPolygon(x1, y1, x2, y2, polygon));
  d(IntersectRectStripWidthW(x1, y1, r, r2, a, b, f[6], f[7], r), IncludePolygonPoint(polygon, a, b));
  d(IntersectRectTriangle(in.p[0], in.p[1], in.p[2], in.p[3], in.p[4]), IncludePolygonRect(polygon, a, b, x1, y1));
  d(IncludeEllipsePoint(a, b, r, r2, x1, y1), IncludeEllipseRect(a, b, r * 4, r2 * 4, x1, y1, x2, y2));
  d(IntersectLine(a, b, x1, y1, x2, y2, f[6], f[7]), IntersectLine(a, b, x1, y1, x2, y2, f[6], f[7], true));
  d(IntersectLinePoint(x1, y1, x2, y2, a, b), CMath::PointOnLine(x1, y1, x2, y2, a, b));
  std::array<Vector2, 4> strip;
  // Fills strip, as ToBoundingBox below fills min and max; both must run before the digest call
  // that reads them.
  ToStripWidthPolygon(strip, x1, y1, x2, y2, r);
  Vector2 min, max;
  ToBoundingBox(polygon, min, max);
  d(strip, IncludeStripWidthPoint(x1, y1, x2, y2, r, a, b), min, max);

  const VoxelCylinder body(in.s[0], r, r2 * 4), other(in.s[1], r2, r * 4);
  const VoxelFan fan(in.s[2], r * 4, r2 * 4, f[6], f[7]);
  // The four factories start from the same position but anchor the stripe in their own way.
  // Digesting LineP and LineQ beside the hit shows a shifted stripe even when the hit stays the
  // same.
  const VoxelStripe stripes[] = {VoxelStripe::InitFromCenter(in.s[3], f[6], r, r2 * 4, f[10]),
                                 VoxelStripe::InitFromWideCenter(in.s[3], f[6], r, r2 * 4, f[10]),
                                 VoxelStripe::InitFromRay(in.s[3], f[6], r, r2 * 4, f[10]),
                                 VoxelStripe::InitFromPoint(in.s[3], in.p[0], r, f[10])};
  for (const VoxelStripe& stripe : stripes) d(stripe.LineP, stripe.LineQ, body.Intersects(stripe));
  for (const auto& lane : {VoxelRectStripe::InitFromCenter(in.s[4], f[7], r * 4, r2 * 4, f[10]),
                           VoxelRectStripe::InitFromRay(in.s[4], f[7], r * 4, r2 * 4, f[10])}) {
    d(lane.Polygon, body.Intersects(lane));
  }
  d(body.Intersects(other), body.Intersects(in.s[5]), body.Intersects(fan), fan.Intersects(in.s[5]), body == other);
}

void Volumes(Digest& d, const Inputs& in, Source&) {
  const Vector3* s = in.s;
  const float r = std::fabs(in.f[0]);
  // Both boxes have ordered corners for ordinary numbers: b takes s[3] as its upper corner and a
  // lower one that is nowhere above it.
  const BoundingBox a(Vector3::Min(s[0], s[1]), Vector3::Max(s[0], s[1])), b(Vector3::Min(s[2], s[3]), s[3]);
  // ball has a radius that is not negative, while other takes the raw number and so can have a
  // negative one.
  const BoundingSphere ball(s[4], r), other(s[5], in.f[1]);
  const Plane plane(s[5], in.f[2]);
  d(a.Contains(b), a.Contains(s[4]), a.Contains(ball), a.Intersects(b), a.Intersects(ball), a.Intersects(plane));
  d(a.Intersects(Ray(s[4], s[5])), BoundingBox::CreateFromPoints(in.s), BoundingBox::CreateFromSphere(ball));
  d(BoundingBox::CreateMerged(a, b), BoundingBox::ExpandCube(a), a.GetCorners(), a.GetHashCode(), a.Size());
  d(ball.Contains(s[0]), ball.Intersects(other), Triangle{s[0], s[1], s[2]}.AABB());
  // The six planes are drawn apart from the eight corners, so the two need not describe the same
  // solid. The results only have to repeat, not to make geometric sense.
  const BoundingFrustum frustum({}, b.GetCorners(), {plane, {s[0], r}, {s[1], r}, {s[2], r}, {s[3], r}, {s[4], r}});
  d(a.Contains(frustum), a.Intersects(frustum));
  const BoundingBox2D flat(in.p[0], in.p[1]), flatter(in.p[2], in.p[3]);
  d(flat.Contains(flatter), flat.Contains(in.p[4]), flat.Intersects(flatter),
    BoundingBox2D::CreateMerged(flat, flatter));
  d(BoundingBox2D::CreateFromPoints(in.p), flat.GetCorners());

  d(RayCast::RayPlaneIntersection(s[0], s[1], s[2], s[3]),
    RayCast::RayBoundingBoxIntersection(s[4], s[5], a.Min, a.Max));
  d(RayCast::CalculateAngle(s[0], s[1]));

  const Vector2* p = in.p;
  // Outputs of the calls below. They are digested together at the end, after the calls that fill
  // them.
  Vector2 cross, straight, foot, slope, line, border;
  CollisionMath::CircleLineCollisionResult hit;
  d(CollisionMath::LineLineIntersect(p[0], p[1], p[2], p[3], cross),
    CollisionMath::CircleCircleIntersect(p[0], r, p[1], r));
  d(CollisionMath::LineLineIntersectStraight(p[0], p[1], p[2], p[3], straight),
    CollisionMath::PointOnLineLeft(p[0], p[1], p[2]));
  CollisionMath::GetProjectivePoint(p[0], p[1], p[2], foot);
  // The cast to double selects the overload that takes a number in place of a second point.
  CollisionMath::GetProjectivePoint(p[0], double{in.f[3]}, p[2], slope);
  d(CollisionMath::MoveToLineBorder(p[0], p[1], p[2], p[3], line),
    CollisionMath::MoveToByRadians(p[0], in.f[4], in.f[5]));
  // The polygon is p[2] to p[5], the last four of the six points.
  d(CollisionMath::MoveToPolyBorder(p[0], p[1], std::span(p + 2, 4), border));
  d(CollisionMath::CircleLineCollide(p[0], r, p[1], p[2], hit), CollisionMath::CircleLineCollide(p[0], r, p[1], p[2]));
  d(CollisionMath::SphereContainsPoint(s[0], r, s[1]), CollisionMath::SphereIntersectSphere(s[0], r, s[1], r));
  d(cross, straight, foot, slope, line, border, hit.Collision, hit.Point, hit.Normal, hit.Distance);
}

void Motion(Digest& d, const Inputs& in, Source& source) {
  const float* f = in.f;
  Vector2 v[8];
  // Works on copies because the calls below change their vector in place, while in.p[0] must keep
  // its drawn value as a target. Only six elements are copied; v[6] keeps its default and is the
  // start for MoveToTargetTunning.
  std::copy(in.p, in.p + 6, v);
  Vector3 body = in.s[0], flier = in.s[2];
  VectorHelper::MovePolar(body, f[0], f[1]);
  VectorHelper::MovePolar(v[0], f[0], f[1], f[2]);
  d(VectorHelper::MoveTo(v[1], f[0], f[1], f[2]), VectorHelper::MoveTo(v[2], f[0], f[1], f[2], f[3]));
  d(VectorHelper::MoveTo3D(flier, in.s[1], f[2]), VectorHelper::MoveToX(v[3], f[0], f[2]));
  // Kept apart from MoveToX because both work on v[3] and the evaluation order of arguments is not
  // fixed.
  d(VectorHelper::MoveToY(v[3], f[1], f[2]));
  VectorHelper::Rotate(v[4], f[0]);
  VectorHelper::Rotate(v[5], in.p[0], f[0]);
  VectorHelper::Scale(v[5], f[1], f[2]);
  d(body, flier, v[0], v[1], v[2], v[3], v[4], v[5], VectorHelper::VectorAdd(in.p[0], f[0]));
  d(VectorHelper::vectorAdd(in.p[0], f[0], f[1]), VectorHelper::GetDegree(in.p[0], in.p[1]));

  // From 1 to 128, never zero, even when the drawn number is negative.
  const int32_t tick = (in.i[0] & 127) + 1;
  float speed = f[0], bounded = f[0], facing = f[1];
  MotionHelper::UpdateSpeed(tick, speed, f[2], f[3]);
  MotionHelper::UpdateSpeed(tick, bounded, f[2], f[3], f[4], f[5]);
  MotionHelper::MoveToTargetTunning(v[6], facing, in.p[0], f[2], std::fabs(f[3]), tick);
  d(speed, bounded, facing, v[6], MotionHelper::DirectionChange(f[0], f[1], f[2], tick));
  d(MotionHelper::CalulateParabolicHeight(f[0], 1000, in.i[1]));
  // Drawn with Plain rather than taken from the inputs, so no NaN, infinity or huge number reaches
  // CalculateFlyTimeMS.
  const float z = source.Plain(), rise = source.Plain(), limit = source.Plain();
  d(MotionHelper::CalculateFlyTimeMS(z, rise, limit, 9.8f, tick));
}

struct Map : Space::IScrollMap<int> {
  bool IsInfinity() const override { return false; }
  bool IsSycMap() const override { return false; }
  Vector3 GridSize() const override { return {4, 4, 4}; }
  Size3D Length() const override { return {12, 12, 3}; }
  // Gives each cell a number of its own, with 12 cells to a row and 144 to a layer: cell (1, 2, 1)
  // is 1 + 24 + 144 = 169. A wrong cell therefore shows in the digest.
  int GetMetaData(int32_t x, int32_t y, int32_t z) override { return x + y * 12 + z * 144; }
};

struct Unit {
  Vector2 at;
  float facing = 0;
  std::unique_ptr<Space::SpaceUserTag<Unit>> tag;
};

// Two hundred units that hunt each other on a grid, and rays and a window that cross it.
void Battle(Digest& d, Source& source, int steps) {
  Space::SpaceDivision<Unit> grid(48, 47, 4, 4);
  grid.Init();
  Array2D<int*> cells(12, 12);
  int filled = 0;
  // About two cells in three hold a pointer and the rest are null.
  for (int*& cell : cells) cell = source.Next(3) ? &filled : nullptr;
  Map map;
  Space::LookRangeScroll<int> look(map, {9, 9, 5}, 2);
  Space::CarmackScroll<int> carmack(map, {9, 9, 5});
  for (auto* view : {static_cast<Space::IScrollView<int>*>(&look), static_cast<Space::IScrollView<int>*>(&carmack)}) {
    // Both views report entering cells to the digest, so the order in which cells come into view
    // is pinned as well as which ones do.
    view->OnEnterView.Subscribe([&](auto*, int data, const Location3D& cell) { d(data, cell); });
  }
  // Sized once and never grown: the near search hands back these same objects, compared by address
  // below, and growth would move them. Declared after grid, so the units and their tags are
  // destroyed before it.
  std::vector<Unit> units(200);
  for (Unit& unit : units) {
    // Places units between 4 and 44, inside the 48 by 48 area that 12 cells of size 4 cover.
    unit.at = {source.Plain() + 24, source.Plain() + 24};
    unit.tag = grid.CreateUserTag(unit);
  }
  // Ignores the first argument, because the cells hold pointers whose values can differ between
  // runs, and digests the rest. The comma makes the digest come before the draw. The answer is
  // true about once in eight calls, so the number of calls also shifts all later draws.
  const auto touched = [&](auto&&, const auto&... where) { return d(where...), source.Next(8) == 0; };

  for (int step = 0; step < steps; ++step) {
    // Units move one after another, so later ones already meet the new positions of earlier ones.
    // Changing this order changes the battle.
    for (Unit& unit : units) {
      Vector2 target = units[static_cast<size_t>(source.Next(200))].at;
      // The range 2 is the sum of the two radii of 1. An overlapping neighbour replaces the target
      // with the mirrored point: a unit at (10, 10) with a neighbour at (11, 10) heads for (9,
      // 10).
      grid.ForEachNearObjects(unit.at.X, unit.at.Y, 2, [&](Unit& near) {
        if (&near == &unit || !CMath::IntersectRound(unit.at.X, unit.at.Y, 1, near.at.X, near.at.Y, 1)) return false;
        target = unit.at + (unit.at - near.at);
        return true;
      });
      MotionHelper::MoveToTargetTunning(unit.at, unit.facing, target, 5, 6, 33);
      // Passes the grid the position after the move, so it must follow the movement call for later
      // searches to find the unit there.
      d(unit.at, unit.facing, grid.SwapSpace(*unit.tag, unit.at.X, unit.at.Y, true));
    }
    grid.ClearPosDirty();
    const Vector2 a = units[0].at, b = units[1].at;
    Space::GridMatrix::ForEachCellsRayStepPloar(cells, 4, a, b, touched, false);
    Space::GridMatrix::ForEachCellsRayStepPloar(cells, a.X, a.Y, units[2].facing, 30, 4, touched, true);
    // Both views follow the same unit, so two scrolling methods are driven along one path.
    look.SetViewPos(a);
    carmack.SetViewPos(a);
    int touch = 0;
    // The digest takes its arguments by reference, so touch is read after the cast has had its
    // chance to set it. The calls of touched reach the digest before this outer one does.
    d(look.TryRayCastMap(CollectionPool::Shared(), {{a, 1}, {b - a, 0.5f}, 12}, touched, touch), touch);
    // The box is 1 by 1 by 5, so with chunks of size 4 it spans more than one layer, while in X
    // and Y it crosses a border only at some positions.
    DataUtil::FoeEachChunkLocation(Size3D(4, 4, 4), {{a, 0}, {a + Vector2::One, 5}},
                                   [&](const Location3D& c) { d(c); });
  }
}

TEST(Digest, EveryBuildComputesTheSameBattle) {
  const struct {
    const char* name;
    // One signature for all groups, which is why some of them take a Source they do not use.
    void (*run)(Digest&, const Inputs&, Source&);
  } groups[] = {
      {"vectors", Vectors}, {"scalars", Scalars}, {"shapes", Shapes}, {"volumes", Volumes}, {"motion", Motion}};
  Digest total;
  std::string parts;
  // The total depends on the order of the groups. parts keeps each group's own digest, so
  // comparing the failure text of two builds shows which group differs.
  const auto finish = [&](const char* name, const Digest& digest) {
    total(digest.Value());
    parts += std::string(name) + " " + std::to_string(digest.Value()) + "\n";
  };
  for (const auto& group : groups) {
    // A fresh Source for each group keeps extra draws in one from shifting the inputs of the
    // others.
    Source source;
    Digest digest;
    for (int round = 0; round < 20000; ++round) {
      // Inputs come first; Scalars and Motion then go on drawing from the same source, which moves
      // the inputs of the following rounds.
      const Inputs in(source);
      group.run(digest, in, source);
    }
    finish(group.name, digest);
  }
  Source source;
  Digest battle;
  Battle(battle, source, 300);
  finish("battle", battle);

  EXPECT_EQ(total.Value(), 4274324127470977961u) << parts;
}

}  // namespace
}  // namespace QuarnCore::Geometry
