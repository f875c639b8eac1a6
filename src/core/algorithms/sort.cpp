/*
 * Sorts positions, not elements, by a bottom-up merge sort: runs of kRun are sorted by insertion,
 * then neighbouring runs are merged from one buffer into the other until one run is left. A later
 * position passes an earlier one only when `before` says so, which keeps ties in order.
 */
#include "core/algorithms/sort.h"

#include <algorithm>
#include <numeric>

namespace QuarnCore {
namespace {

constexpr size_t kRun = 8;  // shorter runs are sorted by insertion

struct Sorter {
  GoesBefore before;
  const void* context;

  void Insertion(uint32_t* from, uint32_t* to) const {
    for (uint32_t* next = from + 1; next < to; ++next) {
      const uint32_t held = *next;
      uint32_t* place = next;
      for (; place > from && before(context, held, place[-1]); --place) *place = place[-1];
      *place = held;
    }
  }

  void Merge(const uint32_t* left, const uint32_t* middle, const uint32_t* end, uint32_t* out) const {
    const uint32_t* right = middle;
    // Halves already in order need no merging, and an empty right half has nothing to merge; both
    // are copied whole.
    if (middle < end && !before(context, *middle, middle[-1])) {
      std::copy(left, end, out);
      return;
    }
    while (left < middle && right < end) *out++ = before(context, *right, *left) ? *right++ : *left++;
    std::copy(right, end, std::copy(left, middle, out));
  }
};

}  // namespace

std::vector<uint32_t> SortedOrder(size_t count, GoesBefore before, const void* context) {
  const Sorter sorter{before, context};
  std::vector<uint32_t> order(count);
  std::iota(order.begin(), order.end(), 0u);
  for (size_t at = 0; at < count; at += kRun) {
    sorter.Insertion(order.data() + at, order.data() + std::min(at + kRun, count));
  }
  std::vector<uint32_t> merged(count > kRun ? count : 0);
  for (size_t run = kRun; run < count; run *= 2) {
    for (size_t at = 0; at < count; at += 2 * run) {
      const uint32_t* from = order.data() + at;
      const size_t left = count - at;
      // With 20 positions and a run of 8, the step at 16 has 4 left: both bounds stop at the end,
      // so that run is just copied.
      sorter.Merge(from, from + std::min(run, left), from + std::min(2 * run, left), merged.data() + at);
    }
    order.swap(merged);
  }
  return order;
}

}  // namespace QuarnCore
