/*
 * Sorts a reversed list and expects the written order back. Underscore sorts before digits and
 * digits before letters; case decides only between otherwise equal names, so aB precedes Ab, yet
 * both precede aba.
 */
#include "core/text/compare.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

namespace QuarnCore {
namespace {

TEST(CompareText, NamesInOrder) {
  const std::vector<std::string> ordered = {"",   "_a", "_B", "10", "2",   "a",       "A", "a_b",  "a.b",   "a1",
                                            "ab", "aB", "Ab", "AB", "aba", "Ability", "b", "Zone", "zone1", "中文"};
  std::vector<std::string> sorted = ordered;
  std::reverse(sorted.begin(), sorted.end());
  std::sort(sorted.begin(), sorted.end(), TextLess());
  EXPECT_EQ(sorted, ordered);
  EXPECT_EQ(CompareText("same", "same"), 0);
  EXPECT_NE(CompareText("a\x01", "a"), 0);
}

}  // namespace
}  // namespace QuarnCore
