/*
 * Times single geometry calls on a fixed table of random places. MEASURE wraps an expression in a
 * lambda, and Measure calls it with the next place in each iteration, going round the table. Fixed
 * shapes stand near the origin while the place moves the other one, so hits and misses mix and
 * branches are hard to predict.
 */
#include <array>
#include <random>

#include "allocations.h"
#include "geometry/shapes/voxel_shapes.h"
#include "geometry/vectors/vector_helper.h"

// One shape test or move at a time, over a thousand random places of which about half meet.
namespace QuarnCore {
namespace {

using namespace Geometry;

struct Place {
  float x, y, angle, r;
};

// Filled at the first call and then shared. draw scales a number below 100,000 to its range:
// 25,000 with a range of 12 gives 3, and x becomes -3. So x and y lie from -6 up to 6, the angle
// within one full turn, and r from 0 up to 3.
const std::array<Place, 1024>& Places() {
  static const auto places = [] {
    std::mt19937 random(1);
    const auto draw = [&](float range) { return static_cast<float>(random() % 100000) * range / 100000; };
    std::array<Place, 1024> list;
    for (Place& place : list) place = {draw(12) - 6, draw(12) - 6, draw(CMath::PI_MUL_2), draw(3)};
    return list;
  }();
  return places;
}

template <class Operation>
void Measure(benchmark::State& state, Operation operation) {
  // Fetched before the counter and the loop, so that filling the table is not measured.
  const auto& places = Places();
  size_t next = 0;
  const CountAllocations allocations(state);
  // The mask wraps the index only because the table has 1024 entries, a power of two: 1024 & 1023
  // is 0. Another size needs another way to wrap.
  for (auto _ : state) benchmark::DoNotOptimize(operation(places[next++ & 1023]));
}

// Convex, with its corners listed counterclockwise when y points up.
const std::array<Vector2, 5> kPentagon{{{-3, -3}, {3, -3}, {5, 1}, {0, 4}, {-5, 1}}};
const VoxelFan kFan({0, 0, 0}, 5, 2, 5.5f, 1);
const VoxelStripe kStripe = VoxelStripe::InitFromRay({0, 0, 0}, 1, 3, 8, 2);
const VoxelRectStripe kLane = VoxelRectStripe::InitFromRay({0, 0, 0}, 1, 3, 8, 2);
const BoundingBox kBox({-3, -3, 0}, {3, 3, 2});

// Takes the expression as variable arguments because its commas, also those inside braces, would
// otherwise split it. The lambda captures nothing, so the shapes it uses must be at namespace
// scope.
#define MEASURE(name, ...) BENCHMARK_CAPTURE(Measure, name, [](const Place& p) { return __VA_ARGS__; })

MEASURE(RoundRound, CMath::IntersectRound(0, 0, 3, p.x, p.y, p.r));
MEASURE(RectRound, CMath::IntersectRectRound(-3, -2, 3, 2, p.x, p.y, p.r));
// Besides x and y, the line takes y and r as its other end, so it varies in position, length and
// direction.
MEASURE(RectLine, CMath::IntersectRectLine(-3, -2, 3, 2, p.x, p.y, p.y, p.r));
MEASURE(LineRound, CMath::IntersectLineRound(-4, -2, 4, 2, p.x, p.y, p.r));
MEASURE(FanPoint, CMath::IncludeFanPoint(0, 0, 5, p.x, p.y, 5.5f, 1));
MEASURE(FanRound, CMath::IntersectFanRound(0, 0, 5, p.x, p.y, p.r, 5.5f, 1));
MEASURE(PolygonPoint, CMath::IncludePolygonPoint(kPentagon, p.x, p.y));
MEASURE(RoundPolygon, CMath::IntersectRoundPolygon(p.x, p.y, p.r, kPentagon));
MEASURE(RoundStripWidth, CMath::IntersectRoundStripWidth(p.x, p.y, p.r, -4, -2, 4, 2, 1));
MEASURE(RectStripWidth, CMath::IntersectRectStripWidth(-3, -2, 3, 2, p.x, p.y, p.y, p.x, p.r));
MEASURE(CylinderCylinder, VoxelCylinder({0, 0, 0}, 3, 2).Intersects(VoxelCylinder({p.x, p.y, 1}, p.r, 2)));
MEASURE(CylinderFan, VoxelCylinder({p.x, p.y, 1}, p.r, 2).Intersects(kFan));
MEASURE(CylinderStripe, VoxelCylinder({p.x, p.y, 1}, p.r, 2).Intersects(kStripe));
MEASURE(CylinderRectStripe, VoxelCylinder({p.x, p.y, 1}, p.r, 2).Intersects(kLane));
// The centre at height 1 lies midway between the box's 0 and 2, so x, y and r decide the result.
MEASURE(BoxSphere, kBox.Intersects(BoundingSphere({p.x, p.y, 1}, p.r)));
MEASURE(RayBox, Ray({p.x, p.y, 1}, {p.y, p.x, 0.1f}).Intersects(kBox));
MEASURE(MovePolar, VectorHelper::vectorAdd({p.x, p.y}, p.angle, p.r).X);
// Fed with x instead of the angle, so negative input occurs as well.
MEASURE(OpitimizeRadians, CMath::OpitimizeRadians(p.x));

}  // namespace
}  // namespace QuarnCore
