/*
 * Splits a text into its outermost elements, one for each call, and drops the braces around them:
 * "{1,{a}},{2,{b}}" gives "1,{a}", then "2,{b}".
 */
#include <algorithm>

#include "reflection/text/base_parser_adapter.h"

namespace QuarnCore {

bool BaseParserAdapter::TextRegionIterator::GetRegion(size_t start, size_t end) {
  constexpr size_t kNone = std::string_view::npos;
  // A separator at the very end adds no empty element: "a," gives just "a".
  if (start >= end) {
    current = {};
    i = text.size();
    return false;
  }
  int depth = 0;
  size_t left = kNone;
  size_t right = kNone;
  size_t separator = kNone;
  for (size_t at = start; at < end; ++at) {
    char c = text[at];
    if (c == REGION_L) {
      left = std::min(left, at);
      ++depth;
    } else if (c == REGION_R) {
      right = at;
      if (--depth < 1) {
        break;
      }
    } else if (c == SEPARATOR) {
      // Noted at any depth, for braces that never close: "{a,b" falls back to "{a", then "b".
      separator = std::min(separator, at);
      if (depth < 1) {
        break;
      }
    }
  }
  if (left != kNone && right != kNone && right > left && depth == 0) {
    current = text.substr(left + 1, right - left - 1);
    // Anything between the closing brace and the next separator is skipped.
    size_t next = text.find(SEPARATOR, right);
    i = (next == kNone ? right : next) + 1;
  } else {
    size_t stop = std::min(separator, end);
    current = text.substr(start, stop - start);
    i = stop + 1;
  }
  return true;
}

}  // namespace QuarnCore
