/*
 * Computes the places of a formation and writes them into the members of a group in list order.
 * The square, round, cycle and beehive layouts hand their points to a Placer, which remembers who
 * is next and ignores points once everybody has one. The random layout and MoveImpactInner instead
 * start from the present places and push neighbours apart through MathVector::PushApart.
 */
#include "zone/data/vectors/vector_group_helper.h"

#include <cmath>

#include "core/numbers/numbers.h"
#include "geometry/cmath.h"
#include "zone/data/vectors/math_vector.h"

namespace QuarnCore::Vector::VectorGroupHelper {

namespace {

using Geometry::VectorHelper::PolarStep;

// Gives the members their places one after another. The centre may be one of them.
class Placer {
 public:
  // The centre is copied as a value, since placing a member that is itself the centre would
  // otherwise shift all later places. The list is only referred to and must outlive the Placer.
  Placer(const IVector2& center, const Members& members) : Center(center.ToGeometry2()), members_(members) {}

  const Geometry::Vector2 Center;

  bool Done() const { return next_ == members_.size(); }
  // Does nothing when all have a place.
  void Place(const Geometry::Vector2& at) {
    if (Done()) return;
    members_[next_]->SetX(at.X);
    members_[next_++]->SetY(at.Y);
  }
  void PlaceRing(int32_t places, float radius) {
    // For 4 places the step is a quarter turn. For 0 places, as from an empty cycle, the loop does
    // not run and the step goes unused.
    const float step = CMath::PI_MUL_2 / static_cast<float>(places);
    for (int32_t j = 0; j < places && !Done(); ++j) Place(Center + PolarStep(step * static_cast<float>(j), radius));
  }

 private:
  const Members& members_;
  size_t next_ = 0;
};

}  // namespace

void GetCenterOf(const Members& vectors, float& cx, float& cy) {
  Geometry::Vector2 low, high;
  // Starting from the first member keeps the origin out of the rectangle. Members at x 10 and 20
  // give 15; starting at 0 would give 10.
  if (!vectors.empty()) low = high = vectors.front()->ToGeometry2();
  for (const IVector2* member : vectors) {
    low = Geometry::Vector2::Min(low, member->ToGeometry2());
    high = Geometry::Vector2::Max(high, member->ToGeometry2());
  }
  cx = low.X + (high.X - low.X) * 0.5f;
  cy = low.Y + (high.Y - low.Y) * 0.5f;
}

void MoveImpactInner(const Members& vectors, IVector2& obj, float spacing_size, float angle, float distance,
                     int32_t depth, int32_t max_depth) {
  MathVector::PushApart(vectors, obj, angle, distance, depth, max_depth,
                        [&](float apart, const IVector2&, const IVector2&) { return apart - 2 * spacing_size; });
}

void DistributeSpacingSizeSquare(const IVector2& center, const Members& vectors, float spacing_size) {
  // An empty group would make `columns` 0, and the division below needs at least 1.
  if (vectors.empty()) return;
  const auto count = static_cast<int32_t>(vectors.size());
  // For 7 members the root 2.65 rounds to 3 columns, hence two full rows and a third with one
  // member. With a spacing of 2 the rows lie at -1, 1 and 3 from the centre's y.
  const int32_t columns = TruncateToInt(std::round(std::sqrt(count)));
  const auto span = [&](int32_t steps) { return static_cast<float>(steps) * spacing_size; };
  Placer placer(center, vectors);
  const float left = placer.Center.X - span(columns - 1) / 2;
  const float top = placer.Center.Y - span(count / columns - 1) / 2;
  for (int32_t n = 0; n < count; ++n) placer.Place({left + span(n % columns), top + span(n / columns)});
}

void DistributeSpacingSizeRound(const IVector2& center, const Members& vectors, float spacing_size) {
  Placer placer(center, vectors);
  placer.Place(placer.Center);
  for (float ring = 1; !placer.Done(); ++ring) {
    const float radius = ring * spacing_size;
    // The spacing cancels out, which leaves about 6.28 places per ring number, cut to a whole
    // number so that neighbours on the arc are no closer than the spacing.
    const int32_t places = TruncateToInt(radius * 2 * CMath::PI_F / spacing_size);
    if (places > 0) {
      placer.PlaceRing(places, radius);
    } else {
      // Using up one member per round lets the loop end even when no ring has room.
      placer.Place(placer.Center);
    }
  }
}

void DistributeSpacingSizeCycle(const IVector2& center, const Members& vectors, float spacing_size) {
  const auto count = static_cast<int32_t>(vectors.size());
  // The circumference is count times spacing, measured along the arc: 8 members at a spacing of 2
  // need a radius of about 2.55.
  Placer(center, vectors).PlaceRing(count, static_cast<float>(count) * spacing_size / CMath::PI_F * 0.5f);
}

void DistributeSpacingSizeBeehive(const IVector2& center, const Members& vectors, float spacing_size) {
  Placer placer(center, vectors);
  placer.Place(placer.Center);
  for (float ring = 1; !placer.Done(); ++ring) {
    for (float side = 0; side < 6; ++side) {
      const float toCorner = side * CMath::PI_F / 3;
      const Geometry::Vector2 corner = placer.Center + PolarStep(toCorner, ring * spacing_size);
      // Walks from this corner toward the next and stops one step short, as that corner belongs to
      // the next side. Ring 2 thus gets 2 places per side, 12 in all.
      for (float step = 0; step < ring; ++step)
        placer.Place(corner + PolarStep(toCorner + CMath::PI_MUL_2 / 3, step * spacing_size));
    }
  }
}

void DistributeSpacingSizeRandom(const IVector2&, const Members& vectors, float spacing_size, IRandom& random) {
  for (IVector2* member : vectors) {
    const float angle = static_cast<float>(random.NextDouble()) * CMath::PI_MUL_2;
    // With a distance of 0 the drawn angle moves nothing, yet the draw still advances the random
    // sequence.
    MoveImpactInner(vectors, *member, spacing_size, angle, 0, 0, 1);
  }
}

}  // namespace QuarnCore::Vector::VectorGroupHelper
