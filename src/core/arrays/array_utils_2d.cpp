/*
 * Converts between a flat row-major index and one coordinate per dimension; with lengths {2, 3,
 * 4}, index 23 and coordinates {1, 2, 3} correspond.
 */
#include "core/arrays/array_utils_2d.h"

#include <string>

#include "core/errors.h"

namespace QuarnCore::CUtils {

Array<int32_t> GetArrayRankIndex(std::span<const int32_t> ranks, int32_t total_index) {
  int64_t count = 1;
  bool valid = !ranks.empty();
  // The first length is skipped because it divides nothing; a zero among the others would be a
  // divisor below.
  for (const int32_t length : ranks.subspan(valid ? 1 : 0)) valid &= length > 0;
  if (valid && ranks.size() >= 5) {
    // The cap keeps the product within 64 bits however many lengths follow, and still exceeds any
    // int32_t index.
    for (const int32_t length : ranks) count = std::min<int64_t>(count * length, INT32_MAX + 1ll);
    valid = total_index >= 0 && total_index < count;
  }
  if (!valid) throw ArgumentOutOfRangeError(" Array Out of index " + std::to_string(total_index));

  Array<int32_t> indices(static_cast<int32_t>(ranks.size()));
  for (int32_t i = indices.Length() - 1; i > 0; --i) {
    indices[i] = total_index % ranks[i];
    total_index /= ranks[i];
  }
  indices[0] = total_index;
  return indices;
}

int32_t GetArrayTotalIndex(std::span<const int32_t> ranks, std::span<const int32_t> indices) {
  if (ranks.size() != indices.size()) throw ArgumentError("An index for each dimension is expected.");
  int32_t index = 0;
  // For the lengths {2, 3, 4} and indices {1, 2, 3} the value goes 1, 5, 23.
  for (size_t i = 0; i < ranks.size(); ++i) index = index * ranks[i] + indices[i];
  return index;
}

}  // namespace QuarnCore::CUtils
