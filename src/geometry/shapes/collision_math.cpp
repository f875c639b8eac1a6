/*
 * Answers questions of plane geometry in closed form, keeping nothing between calls. Segment
 * crossings all go through Cross. The border moves build on it: the crossing only decides whether
 * a move is held up, and the perpendicular foot of the move's target then gives the place to slide
 * to. Results leave through reference parameters, some of which are written even when the answer
 * is false.
 */
#include "geometry/shapes/collision_math.h"

#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::Geometry::CollisionMath {
namespace {

// Where along a-b (r) and c-d (s) the segments cross, both in [0, 1].
bool Cross(Vector2 a, Vector2 b, Vector2 c, Vector2 d, double& r) {
  const double denominator = (b.X - a.X) * (d.Y - c.Y) - (b.Y - a.Y) * (d.X - c.X);
  // Zero for parallel segments and also for one without length, so a move that stays in place
  // crosses no border.
  if (denominator == 0) return false;
  const double s = ((a.Y - c.Y) * (b.X - a.X) - (a.X - c.X) * (b.Y - a.Y)) / denominator;
  if (s > 1) return false;
  // With a-b from (0, 0) to (4, 0) and c-d from (1, -1) to (1, 3), the denominator is 16 and r is
  // 4 / 16 = 0.25, so they cross at (1, 0).
  r = ((a.Y - c.Y) * (d.X - c.X) - (a.X - c.X) * (d.Y - c.Y)) / denominator;
  return r >= 0 && r <= 1 && s >= 0;
}

}  // namespace

bool LineLineIntersect(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Vector2& point) {
  point = Vector2::Zero;
  double r;
  if (!Cross(a, b, c, d, r)) return false;
  point = {static_cast<float>(a.X + r * (b.X - a.X)), static_cast<float>(a.Y + r * (b.Y - a.Y))};
  return true;
}

bool LineLineIntersect(Vector2 a, Vector2 b, Vector2 c, Vector2 d) {
  double r;
  return Cross(a, b, c, d, r);
}

bool LineLineIntersectStraight(Vector2 sp0, Vector2 sp1, Vector2 dp0, Vector2 dp1, Vector2& point) {
  const bool vertical1 = sp0.X == sp1.X;
  const bool vertical2 = dp0.X == dp1.X;
  const float k1 = vertical1 ? 0 : (sp1.Y - sp0.Y) / (sp1.X - sp0.X);
  const float k2 = vertical2 ? 0 : (dp1.Y - dp0.Y) / (dp1.X - dp0.X);
  point = Vector2::Zero;
  if (vertical1 && vertical2) return false;
  if (vertical2) {
    point = {dp0.X, sp0.Y - k1 * (sp0.X - dp0.X)};
  } else if (vertical1) {
    point = {sp0.X, dp0.Y - k2 * (dp0.X - sp0.X)};
  } else if (k1 == k2) {
    return false;
  } else {
    const float x = (k1 * sp0.X - k2 * dp0.X - sp0.Y + dp0.Y) / (k1 - k2);
    point = {x, k1 * x - k1 * sp0.X + sp0.Y};
  }
  return true;
}

void GetProjectivePoint(Vector2 lineA, Vector2 lineB, Vector2 pOut, Vector2& pProject) {
  if (lineA.X == lineB.X) {
    pProject = {lineA.X, pOut.Y};
    return;
  }
  const float k = (lineA.Y - lineB.Y) / (lineA.X - lineB.X);
  if (k == 0) {
    pProject = {pOut.X, lineA.Y};
    return;
  }
  const float x = (k * lineA.X + pOut.X / k + pOut.Y - lineA.Y) / (k + 1 / k);
  pProject = {x, -1 / k * (x - pOut.X) + pOut.Y};
}

void GetProjectivePoint(Vector2 pLine, double k, Vector2 pOut, Vector2& pProject) {
  if (k == 0) {
    pProject = {pOut.X, pLine.Y};
    return;
  }
  const float x = static_cast<float>((pLine.X * k + pOut.X / k + pOut.Y - pLine.Y) / (1 / k + k));
  pProject = {x, static_cast<float>(-1 / k * (x - pOut.X) + pOut.Y)};
}

bool MoveToLineBorder(Vector2 from, Vector2 to, Vector2 line_a, Vector2 line_b, Vector2& out_touch) {
  out_touch = Vector2::Zero;
  if (!LineLineIntersect(line_a, line_b, from, to)) return false;
  // The foot may lie past the ends of the border: for (0, 0) to (4, 0), a move from (2, 1) to (8,
  // -5) gives (8, 0).
  GetProjectivePoint(line_a, line_b, to, out_touch);
  return true;
}

bool MoveToPolyBorder(Vector2 from, Vector2 to, Polygon polygon, Vector2& out_touch) {
  // NaN stays only with fewer than two corners, as each edge test starts by setting zero.
  out_touch = Vector2::NaN;
  const size_t count = polygon.size();
  for (size_t i = 0; i + 1 < count; ++i) {
    if (MoveToLineBorder(from, to, polygon[i], polygon[i + 1], out_touch)) return true;
  }
  return count > 2 && MoveToLineBorder(from, to, polygon[count - 1], polygon[0], out_touch);
}

bool CircleLineCollide(Vector2 center, float radius, Vector2 lineStart, Vector2 lineEnd,
                       CircleLineCollisionResult& result) {
  if (!NearestOnSegment(center, lineStart, lineEnd, result.Point)) return false;
  result.Normal = center - result.Point;
  const float gapSquared = result.Normal.LengthSquared();
  result.Collision = !(gapSquared != 0 && gapSquared > radius * radius);
  if (!result.Collision) return false;
  // Measured before Normalize changes the length: radius 5 and a gap of 3 give 2.
  result.Distance = radius - result.Normal.Length();
  if (gapSquared != 0) result.Normal.Normalize();
  return true;
}

bool PointInPolygon(Vector2 center, Polygon list) {
  int winding = 0;
  for (size_t i = 0, count = list.size(); i < count; ++i) {
    const Vector2 from = list[i];
    const Vector2 to = list[i + 1 == count ? 0 : i + 1];
    // An edge includes its lower end but not its upper one, so a corner between two rising edges
    // counts once and level edges never count.
    if (from.Y <= center.Y) {
      if (to.Y > center.Y && PointOnLineLeft(from, to, center) > 0) ++winding;
    } else if (to.Y <= center.Y && PointOnLineLeft(from, to, center) < 0) {
      --winding;
    }
  }
  return winding != 0;
}

Vector2 MoveToByRadians(Vector2 p, float degree, float distance) {
  return p + VectorHelper::PolarStep(degree, distance);
}

}  // namespace QuarnCore::Geometry::CollisionMath
