#pragma once

#include <cstdint>
#include <iterator>
#include <utility>
#include <vector>

#include "core/collections/array.h"
#include "core/numbers/random.h"
#include "core/values.h"

// Chances and picks. Each makes exactly the draws it names, so equal seeds and calls give equal results.
// A list or array here is any sequence with positions.
namespace QuarnCore::CUtils {

// One double; rounding to single precision can give 1.
float NextFloat(IRandom& random);
// One double; `percent` of 25 is true in a quarter of the calls.
bool RandomPercent(IRandom& random, float percent);
// `value` raised by between a half and one and a half of `factor`; one double, none for a factor of 0.
float RandomFactor(IRandom& random, float value, float factor);

// One draw; none, and the default value, for an empty sequence.
template <class List>
auto GetRandomInArray(IRandom& random, const List& list) {
  using T = std::remove_cvref_t<decltype(*std::begin(list))>;
  auto count = static_cast<int32_t>(std::end(list) - std::begin(list));
  return count > 0 ? T(std::begin(list)[random.Next(count)]) : T();
}

namespace Detail {
// Draws a position for each result by cumulative weights.
class WeightedDraw {
 public:
  WeightedDraw(int32_t length, const Ref<Array<int32_t>>& weight);
  int32_t Next(IRandom& random) const;

 private:
  int32_t length_;
  int32_t total_ = 0;
  std::vector<int64_t> cumulative_;  // 0 where the weight is 0
};
}  // namespace Detail

// `count` picks, each by weight and independent of the others, one draw each. Without weights for exactly these
// elements, or when they sum to less than 1, all elements are equally likely. None for no elements.
// Without a random source a new one is made for the call.
template <class T>
Ref<Array<T>> GetRandomInList(const Ref<Array<T>>& arr, int32_t count, const Ref<Array<int32_t>>& weight,
                              IRandom* random) {
  if (!arr || arr->Length() == 0) return nullptr;
  Detail::WeightedDraw draw(arr->Length(), weight);
  PseudoRandom own;
  auto picks = New<Array<T>>(count);
  for (T& pick : *picks) pick = (*arr)[draw.Next(random ? *random : own)];
  return picks;
}

template <class T>
T GetRandomInList(const Ref<Array<T>>& arr, const Ref<Array<int32_t>>& weight, IRandom* random) {
  auto picks = GetRandomInList(arr, 1, weight, random);
  return picks ? (*picks)[0] : T();
}

// Exchanges every element, from the last, with one anywhere in the list: one draw an element. Not all orders are
// equally likely, and scenes rely on the orders that their seeds give.
template <class List>
void RandomList(IRandom& random, List& list) {
  auto items = std::begin(list);
  auto count = static_cast<int32_t>(std::end(list) - items);
  for (int32_t i = count - 1; i >= 0; --i) {
    std::swap(items[i], items[random.Next(count)]);
  }
}
template <class List>
void RandomArray(IRandom& random, List& array) {
  RandomList(random, array);
}

}  // namespace QuarnCore::CUtils
