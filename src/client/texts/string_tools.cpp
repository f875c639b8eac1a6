/*
 * Searches, splits, fills in and converts text. The struct has no fields and its methods are
 * static, so `Instance` gives callers an object but no state. The short helpers rest on
 * `GetFirstMatch`, `Split` and `Replace` and take over their answers for empty input, while
 * `isNeedUpdata` goes through `SplitStr` and `GetValue`.
 */
#include "client/texts/string_tools.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <cmath>

#include "core/text/number_text.h"
#include "core/text/pattern.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"

namespace QuarnCore::Client::Tools {

StringTools& StringTools::Instance() {
  static StringTools instance;
  return instance;
}

Text StringTools::GetFirstMatch(std::string_view str, std::string_view regexStr) {
  if (str.empty() || regexStr.empty()) return std::nullopt;
  const Texts found = Pattern(regexStr).Find(str, 1);
  return found.empty() || found[0].empty() ? Text() : found[0];
}

std::optional<Texts> StringTools::GetAllMatchs(std::string_view str, std::string_view regexStr) {
  if (str.empty() || regexStr.empty()) return std::nullopt;
  Texts found = Pattern(regexStr).Find(str);
  // No match is answered by none as well, so a list that is returned has at least one entry.
  if (found.empty()) return std::nullopt;
  return found;
}

std::optional<Texts> StringTools::GetAllMatchs2(std::string_view str, std::string_view regexStr) {
  return GetAllMatchs(str, regexStr);
}

std::optional<Texts> StringTools::Split(std::string_view str, std::string_view splitStr) {
  if (str.empty() || splitStr.empty()) return std::nullopt;
  // The separator is a pattern: "." would match any character and has to be escaped to split at
  // dots. `SplitStr` takes its character literally.
  return Pattern(splitStr).Split(str);
}

std::optional<Texts> StringTools::Split2(std::string_view str, std::string_view splitStr) {
  return Split(str, splitStr);
}

std::optional<Texts> StringTools::SplitStr(std::string_view str, char splitChar) {
  if (str.empty()) return std::nullopt;
  const auto pieces = CUtils::Split(str, splitChar);
  return Texts(pieces.begin(), pieces.end());
}

Text StringTools::Replace(std::string_view str, std::string_view str1, const Text& str2) {
  // An empty `str2` is allowed and deletes the matches, which `RemoveReturn` relies on. An empty
  // `str` gives none, not an empty text.
  if (str.empty() || str1.empty() || !str2) return std::nullopt;
  return Pattern(str1).Replace(str, *str2);
}

Text StringTools::RemoveReturn(std::string_view str) {
  return Replace(str, "\r\n|\r|\n", "");
}

std::string StringTools::Format(std::string str, std::span<const TextArg> args) {
  static const Pattern placeholder(R"(\{[0-9]+\})");
  // Counts occurrences, not different numbers: "{0}-{1}" with three arguments gives 2, and the
  // third argument is not used.
  const size_t count = std::min(placeholder.Find(str).size(), args.size());
  for (size_t i = 0; i < count; ++i) {
    const std::string place = "{" + std::to_string(i) + "}", value = args[i].ToString();
    // The search goes on behind the inserted value. A value that itself contains "{0}" is
    // therefore not filled in again, which would never end.
    for (size_t at = str.find(place); at != std::string::npos; at = str.find(place, at + value.size())) {
      str.replace(at, place.size(), value);
    }
  }
  return str;
}

bool StringTools::isNeedUpdata(std::string_view wwwVer, std::string_view localVer) {
  if (localVer.empty()) return true;
  // The local list needs no test, since `SplitStr` gives none only for an empty text and that has
  // returned above.
  const Texts remote = SplitStr(wwwVer, '.').value_or(Texts{""}), local = *SplitStr(localVer, '.');
  for (int32_t i = 0; i < std::max(std::ssize(remote), std::ssize(local)); ++i) {
    const int32_t ours = GetValue(local, i), theirs = GetValue(remote, i);
    // The first differing part decides: remote "1.2" against local "1.1.9" stops at 2 and 1 and
    // gives true. Remote "1.2.0" against local "1.2" compares 0 with 0 at the end and gives false.
    if (ours != theirs) return ours < theirs;
  }
  return false;
}

int32_t StringTools::GetValue(const Texts& strs, int32_t ind) {
  return ind < std::ssize(strs) ? ParseNumber<int32_t>(strs.at(ind)) : 0;
}

Text StringTools::GetExName(std::string_view str) {
  // The dot itself is left out: "a.tar.gz" gives "gz". A text without a dot, or with nothing after
  // the last one, gives none.
  return GetFirstMatch(str, R"((?<=\.)[^\.]+$)");
}

std::string StringTools::RemoveExName(std::string_view str) {
  // The greedy match runs up to the last dot, so "a.tar.gz" gives "a.tar". Without a dot, or with
  // nothing before it as in ".gz", the text comes back whole.
  return GetFirstMatch(str, R"(.+(?=\.))").value_or(std::string(str));
}

std::string StringTools::ChangePathFormat(std::string path) {
  std::ranges::replace(path, '\\', '/');
  return path;
}

int32_t StringTools::String2Unicode(std::string_view str) {
  std::u16string units = Utf16::ToUnits(str);
  // Pads a shorter text with zeros, so both units can be read: "A" gives 0x41, "AB" gives
  // 0x00420041.
  units.resize(2);
  return static_cast<int32_t>(uint32_t{units[0]} | uint32_t{units[1]} << 16);
}

std::vector<int32_t> StringTools::String2Unicodes(std::string_view str) {
  const std::u16string units = Utf16::ToUnits(str);
  return {units.begin(), units.end()};
}

bool StringTools::IsNumber(std::string_view expression) {
  // Digits are needed before the point but not after it: "5." and "-5.25" pass, ".5" and "+5" do
  // not.
  static const Pattern number(R"(^\-?[0-9]+(\.[0-9]*)?$)");
  return number.Matches(expression);
}

std::string StringTools::GetSizeStr(int64_t size) {
  if (size < CUtils::BYTES_1K) return ToText(size) + "b";
  const bool small = size < CUtils::BYTES_1M;
  const float units = static_cast<float>(size) / static_cast<float>(small ? CUtils::BYTES_1K : CUtils::BYTES_1M);
  const int64_t hundredths = std::llround(double{units} * 100);
  // Adding 100 and cutting off the first digit keeps a leading zero. With 1024 bytes to the
  // kilobyte, 1075 gives 105 hundredths, then "1", "." and the "05" of "105": "1.05kb".
  return ToText(hundredths / 100) + "." + ToText(100 + hundredths % 100).substr(1) + (small ? "kb" : "mb");
}

std::string LowerCased(std::string text) {
  icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
  // `toUTF8String` appends, so the old content has to go first. The root locale keeps the result
  // independent of the device's language, as with the Turkish dotless i.
  text.clear();
  return units.toLower(icu::Locale::getRoot()).toUTF8String(text);
}

}  // namespace QuarnCore::Client::Tools
