/*
 * Compares and searches texts that may be missing. A missing text leads to a log entry and false
 * or -1, except in `CompareVersion`, which answers 0 without one. Prefixes, suffixes and positions
 * are worked out on UTF-16 units, so an index counts units and not bytes of the UTF-8 text.
 */
#include "client/texts/string_util.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "client/adapter/log/game_log.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"

namespace QuarnCore::Client {
namespace {

constexpr std::string_view kCannotCompare = "cannot compare string which is null";

std::vector<std::string_view> VersionParts(std::string_view version) {
  std::vector<std::string_view> parts = CUtils::Split(version, '.');
  // Empty parts are dropped, so "1..2" equals "1.2". The parts are views and hold only as long as
  // the text behind `version`.
  std::erase(parts, "");
  return parts;
}

std::u16string UnitsToCompare(const std::string& text, bool ignoreCase) {
  std::u16string units = Utf16::ToUnits(text);
  // Maps unit by unit, so the length stays the same and a position found here also fits the
  // original text. The price is that "ß" does not match "SS".
  if (ignoreCase) std::ranges::transform(units, units.begin(), u_toupper);
  return units;
}

bool CanCompare(const Text& a, const Text& b) {
  if (!a || !b) GameLog::Error(kCannotCompare);
  return a && b;
}

int32_t Search(const Text& text, const Text& value, bool ignoreCase, bool last) {
  // An empty `value` is treated like a missing one. An empty `text` is not: it is searched, and
  // gives -1 without a log entry.
  if (!text || !value || value->empty()) {
    GameLog::Error("cannot find index which is null");
    return -1;
  }
  const std::u16string units = UnitsToCompare(*text, ignoreCase), wanted = UnitsToCompare(*value, ignoreCase);
  const size_t at = last ? units.rfind(wanted) : units.find(wanted);
  return at == std::u16string::npos ? -1 : static_cast<int32_t>(at);
}

}  // namespace

int32_t StringUtil::CompareVersion(const Text& current, const Text& target) {
  // The answer is the same as for equal versions, so 0 does not prove that both were given.
  if (!current || !target || current->empty() || target->empty()) return 0;
  const auto own = VersionParts(*current), other = VersionParts(*target);
  for (size_t i = 0; i < std::max(own.size(), other.size()); ++i) {
    // A part that is not there counts as -1, below an explicit 0: "1.2.0" against "1.2" compares 0
    // with -1 and gives 1. `StringTools::isNeedUpdata` takes the same two as equal.
    const int32_t a = i < own.size() ? ParseNumber<int32_t>(own[i]) : -1;
    const int32_t b = i < other.size() ? ParseNumber<int32_t>(other[i]) : -1;
    if (a != b) return a > b ? 1 : -1;
  }
  return 0;
}

std::string StringUtil::Concat(std::span<const TextArg> args) {
  std::string text;
  for (const TextArg& arg : args) arg.AppendTo(text);
  return text;
}

bool StringUtil::MEquals(const Text& str1, const Text& str2, bool ignoreCase) {
  // Two missing texts do not count as equal either.
  if (!str1 || !str2) {
    GameLog::Warning(kCannotCompare);
    return false;
  }
  return ignoreCase ? CUtils::StringEqualsIgnoreCase(str1, str2) : str1 == str2;
}

bool StringUtil::MStartWith(const Text& str1, const Text& str2, bool ignoreCase) {
  // `CanCompare` has to stand first, as the texts may be dereferenced only when both are there. An
  // empty `str2` fits any text.
  return CanCompare(str1, str2) && UnitsToCompare(*str1, ignoreCase).starts_with(UnitsToCompare(*str2, ignoreCase));
}

bool StringUtil::MEndWith(const Text& str1, const Text& str2, bool ignoreCase) {
  return CanCompare(str1, str2) && UnitsToCompare(*str1, ignoreCase).ends_with(UnitsToCompare(*str2, ignoreCase));
}

int32_t StringUtil::MIndexOf(const Text& str, const Text& value, bool ignoreCase) {
  return Search(str, value, ignoreCase, false);
}

int32_t StringUtil::MLastIndexOf(const Text& str, const Text& value, bool ignoreCase) {
  return Search(str, value, ignoreCase, true);
}

std::string StringUtil::TrimString(std::string_view str) {
  std::string trimmed;
  // Looks for a backslash followed by the digit 0, two ordinary characters and not a zero byte.
  // The search resumes behind each removed pair, so a new pair that forms where the pieces join is
  // kept.
  for (size_t at = str.find("\\0"); at != std::string_view::npos; at = str.find("\\0")) {
    trimmed += str.substr(0, at);
    str.remove_prefix(at + 2);
  }
  return trimmed.append(str);
}

}  // namespace QuarnCore::Client
