#pragma once

#include "core/text/text_utils.h"

namespace QuarnCore::CUtils {

// A way to compare texts, as a value that can be passed on.
struct StringComparison {
  bool (*Equals)(std::string_view a, std::string_view b);
  bool (*StartsWith)(std::string_view a, std::string_view b);
};

// How file names and extensions are compared: unit by unit, ignoring case, without the rules of any culture.
inline constexpr StringComparison StringComparisonIgnoreCase{StringEqualsIgnoreCase, StringStartWithIgnoreCase};

}  // namespace QuarnCore::CUtils
