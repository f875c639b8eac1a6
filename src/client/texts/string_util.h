#pragma once

#include <span>
#include <string>
#include <string_view>

#include "core/text/text_arg.h"
#include "core/values.h"

namespace QuarnCore::Client {

// Texts are compared unit by unit, and positions count UTF-16 units.
struct StringUtil {
  // 1, 0 or -1, by the numbers between the points. A missing number is lower than any, so 1.2 is below 1.2.0; a missing
  // text equals every other. A FormatError when the comparison reaches a part that is no number.
  static int32_t CompareVersion(const Text& current, const Text& target);

  // Each call builds a text of its own, so an argument's text form may call them again.
  static std::string Format(std::string_view format, std::span<const TextArg> args) { return FormatText(format, args); }
  static std::string Concat(std::span<const TextArg> args);

  // For a text that is none these tell the GameLog, and give false or -1. So does the search for an empty text.
  static bool MEquals(const Text& str1, const Text& str2, bool ignoreCase = false);
  static bool MStartWith(const Text& str1, const Text& str2, bool ignoreCase = false);
  static bool MEndWith(const Text& str1, const Text& str2, bool ignoreCase = false);
  static int32_t MIndexOf(const Text& str, const Text& value, bool ignoreCase = false);
  static int32_t MLastIndexOf(const Text& str, const Text& value, bool ignoreCase = false);

  // Without each backslash that the digit zero follows, and that zero.
  static std::string TrimString(std::string_view str);
};

}  // namespace QuarnCore::Client
