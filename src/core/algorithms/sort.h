#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

namespace QuarnCore {

// The positions 0 to count - 1 in sorted order. `before` tells whether the element at its first position goes before
// the one at its second.
using GoesBefore = bool (*)(const void* context, uint32_t first, uint32_t second);
std::vector<uint32_t> SortedOrder(size_t count, GoesBefore before, const void* context);

// Sorts a list, an array or a vector. Equal elements keep their order. `compare(a, b)` gives a number that is negative
// when a goes before b, or a bool that says so.
//
// Any comparison is safe here, also by subtraction, over NaN or without a consistent order: the elements then come in
// some order, which std::sort does not promise. When a comparison fails, the elements stay as they were.
template <class Items, class Compare>
void StableSort(Items& items, const Compare& compare) {
  const auto first = items.begin();
  const size_t count = static_cast<size_t>(items.end() - first);
  struct Context {
    decltype(first)& items;
    const Compare& compare;
  };
  const Context context{first, compare};
  const GoesBefore before = [](const void* untyped, uint32_t a, uint32_t b) -> bool {
    const Context& it = *static_cast<const Context*>(untyped);
    const auto result = it.compare(std::as_const(it.items[a]), std::as_const(it.items[b]));
    if constexpr (std::is_same_v<decltype(result), const bool>) {
      return result;
    } else {
      return result < 0;
    }
  };
  std::vector<uint32_t> order = SortedOrder(count, before, &context);
  // Each round moves one cycle of the order, through one element held aside.
  for (size_t start = 0; start < count; ++start) {
    if (order[start] == start) continue;
    auto held = std::move(first[start]);
    size_t to = start;
    while (order[to] != start) {
      const size_t from = std::exchange(order[to], static_cast<uint32_t>(to));
      first[to] = std::move(first[from]);
      to = from;
    }
    order[to] = static_cast<uint32_t>(to);
    first[to] = std::move(held);
  }
}

}  // namespace QuarnCore
