#pragma once

#include <vector>

#include "core/numbers/random.h"
#include "zone/data/vectors/vectors.h"

// Formations: these overwrite x and y of the members of a group.
namespace QuarnCore::Vector::VectorGroupHelper {

// Any collection of vector objects, of pointers or of Refs to them. Its order decides who goes where.
struct Members : std::vector<IVector2*> {
  template <class Collection>
  Members(Collection&& collection) {
    for (auto& each : collection) {
      if constexpr (std::is_convertible_v<decltype(each), IVector2&>) {
        push_back(&each);
      } else {
        push_back(&*each);
      }
    }
  }
};

// The middle of the rectangle around them; (0, 0) for none.
void GetCenterOf(const Members& vectors, float& cx, float& cy);
// MathVector::moveImpact among circles of the radius `spacing_size`.
void MoveImpactInner(const Members& vectors, IVector2& obj, float spacing_size, float angle, float distance,
                     int32_t depth, int32_t max_depth);

// A block, centred on its full rows.
void DistributeSpacingSizeSquare(const IVector2& center, const Members& vectors, float spacing_size);
// One in the centre, the others on rings of 6, 12, 18, 25 ... places. Without a spacing all stand in the centre.
void DistributeSpacingSizeRound(const IVector2& center, const Members& vectors, float spacing_size);
// One circle, from the +x side on.
void DistributeSpacingSizeCycle(const IVector2& center, const Members& vectors, float spacing_size);
// One in the centre, the others on hexagons.
void DistributeSpacingSizeBeehive(const IVector2& center, const Members& vectors, float spacing_size);
// Leaves them where they are, but each in turn pushes away those that are too near. One draw for each.
void DistributeSpacingSizeRandom(const IVector2& center, const Members& vectors, float spacing_size, IRandom& random);

}  // namespace QuarnCore::Vector::VectorGroupHelper
