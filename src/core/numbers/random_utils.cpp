/*
 * Turns draws from a random source into chances, factors and weighted positions. The weighted draw
 * adds the weights up once in its constructor, and each Next then looks up one drawn number in
 * those sums.
 */
#include "core/numbers/random_utils.h"

#include <algorithm>
#include <limits>

namespace QuarnCore::CUtils {

float NextFloat(IRandom& random) {
  return static_cast<float>(random.NextDouble());
}

bool RandomPercent(IRandom& random, float percent) {
  // Draws even when the outcome is certain: 0 or less is never true, 100 or more always.
  return random.NextDouble() * 100 < static_cast<double>(percent);
}

float RandomFactor(IRandom& random, float value, float factor) {
  if (factor == 0) {
    return value;
  }
  float half = factor * 0.5f;
  // A factor of 0.2 gives a raise from 0.1 to 0.3, so 10 becomes 11 to 13.
  float raise = static_cast<float>(random.NextDouble() * static_cast<double>(factor) + static_cast<double>(half));
  return raise * value + value;
}

Detail::WeightedDraw::WeightedDraw(int32_t length, const Ref<Array<int32_t>>& weight) : length_(length) {
  if (!weight || weight->Length() != length) {
    // Leaves total_ at 0, which makes Next pick evenly.
    return;
  }
  int64_t sum = 0;
  cumulative_.reserve(static_cast<size_t>(length));
  for (int32_t each : *weight) {
    sum += each;
    cumulative_.push_back(each == 0 ? 0 : sum);
  }
  total_ = static_cast<int32_t>(std::clamp<int64_t>(sum, 0, std::numeric_limits<int32_t>::max()));
}

int32_t Detail::WeightedDraw::Next(IRandom& random) const {
  if (total_ < 1) {
    return random.Next(length_);
  }
  int32_t drawn = random.Next(total_);
  // Weights 2, 0, 3 are kept as 2, 0, 5: a drawn 0 or 1 picks position 0, and 2 to 4 pick position
  // 2. The zeros break the ascending order, so a binary search wouldn't do.
  auto chosen = std::find_if(cumulative_.begin(), cumulative_.end(), [drawn](int64_t sum) { return sum > drawn; });
  return static_cast<int32_t>(chosen - cumulative_.begin());
}

}  // namespace QuarnCore::CUtils
