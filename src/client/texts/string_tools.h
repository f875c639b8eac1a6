#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/text/text_arg.h"
#include "core/values.h"

namespace QuarnCore::Client::Tools {

using Texts = std::vector<std::string>;

// Text helpers, most of them over regular expressions. Those that can answer none do so for an empty text or pattern.
struct StringTools {
  static StringTools& Instance();

  // Also none when the first match is empty, or nothing matches.
  static Text GetFirstMatch(std::string_view str, std::string_view regexStr);
  static std::optional<Texts> GetAllMatchs(std::string_view str, std::string_view regexStr);
  static std::optional<Texts> GetAllMatchs2(std::string_view str, std::string_view regexStr);
  static std::optional<Texts> Split(std::string_view str, std::string_view splitStr);
  static std::optional<Texts> Split2(std::string_view str, std::string_view splitStr);
  static std::optional<Texts> SplitStr(std::string_view str, char splitChar);
  static Text Replace(std::string_view str, std::string_view str1, const Text& str2);
  static Text RemoveReturn(std::string_view str);
  // Fills "{0}", "{1}" ..., but only as many numbers as the text has placeholders.
  static std::string Format(std::string str, std::span<const TextArg> args);

  // Whether the dotted version `localVer` is missing or below `wwwVer`. Missing parts count as 0.
  static bool isNeedUpdata(std::string_view wwwVer, std::string_view localVer);
  // The number in piece `ind`, 0 past the end; a FormatError for a piece that is none.
  static int32_t GetValue(const Texts& strs, int32_t ind);

  // What follows the last dot, and what precedes it.
  static Text GetExName(std::string_view str);
  static std::string RemoveExName(std::string_view str);
  static std::string ChangePathFormat(std::string path);

  // The first two UTF-16 units as one number, the first lowest.
  static int32_t String2Unicode(std::string_view str);
  static std::vector<int32_t> String2Unicodes(std::string_view str);
  static bool IsNumber(std::string_view expression);
  // "1023b", "1.50kb", "1.00mb".
  static std::string GetSizeStr(int64_t size);
};

// In any language.
std::string LowerCased(std::string text);

}  // namespace QuarnCore::Client::Tools
