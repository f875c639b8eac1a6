#include "core/algorithms/sort.h"

#include <algorithm>
#include <numeric>

namespace QuarnCore {
namespace {

constexpr std::size_t kRun = 8;  // shorter runs are sorted by insertion

struct Sorter {
  GoesBefore before;
  const void* context;

  void Insertion(std::uint32_t* from, std::uint32_t* to) const {
    for (std::uint32_t* next = from + 1; next < to; ++next) {
      const std::uint32_t held = *next;
      std::uint32_t* place = next;
      for (; place > from && before(context, held, place[-1]); --place) *place = place[-1];
      *place = held;
    }
  }

  void Merge(const std::uint32_t* left, const std::uint32_t* middle, const std::uint32_t* end,
             std::uint32_t* out) const {
    const std::uint32_t* right = middle;
    if (middle < end && !before(context, *middle, middle[-1])) {
      std::copy(left, end, out);
      return;
    }
    while (left < middle && right < end) *out++ = before(context, *right, *left) ? *right++ : *left++;
    std::copy(right, end, std::copy(left, middle, out));
  }
};

}  // namespace

std::vector<std::uint32_t> SortedOrder(std::size_t count, GoesBefore before, const void* context) {
  const Sorter sorter{before, context};
  std::vector<std::uint32_t> order(count);
  std::iota(order.begin(), order.end(), 0u);
  for (std::size_t at = 0; at < count; at += kRun) {
    sorter.Insertion(order.data() + at, order.data() + std::min(at + kRun, count));
  }
  std::vector<std::uint32_t> merged(count > kRun ? count : 0);
  for (std::size_t run = kRun; run < count; run *= 2) {
    for (std::size_t at = 0; at < count; at += 2 * run) {
      const std::uint32_t* from = order.data() + at;
      const std::size_t left = count - at;
      sorter.Merge(from, from + std::min(run, left), from + std::min(2 * run, left), merged.data() + at);
    }
    order.swap(merged);
  }
  return order;
}

}  // namespace QuarnCore
