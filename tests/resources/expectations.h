#pragma once

#include <algorithm>
#include <atomic>
#include <string>
#include <string_view>
#include <vector>

// How many of the lines hold the text.
inline size_t LinesWith(const std::vector<std::string>& lines, std::string_view text) {
  return std::count_if(lines.begin(), lines.end(), [&](const std::string& it) { return it.find(text) != it.npos; });
}

namespace Support {
// How often this program would have waited until bytes are on the disk.
extern std::atomic<int> WaitsForTheDisk;
}  // namespace Support

#define EXPECT_HOLDS(text, part) EXPECT_PRED_FORMAT2(testing::IsSubstring, part, text)
