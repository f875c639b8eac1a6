#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/time/date_time.h"
#include "core/values.h"

// Lengths and widths count UTF-16 units.
namespace QuarnCore::CUtils {

inline constexpr int32_t BYTES_1K = 1024;
inline constexpr int32_t BYTES_1M = 1024 * BYTES_1K;
inline constexpr int32_t BYTES_1G = 1024 * BYTES_1M;
inline constexpr int64_t BYTES_1T = int64_t{1024} * BYTES_1G;

// Takes a line and gives its replacement.
using TransformText = std::function<std::string(const std::string& line)>;

// The same letters in either case, whatever the language. None equals only none.
bool StringEqualsIgnoreCase(std::string_view a, std::string_view b);
template <std::same_as<Text> T>
bool StringEqualsIgnoreCase(const T& a, const T& b) {
  return a && b ? StringEqualsIgnoreCase(std::string_view(*a), std::string_view(*b)) : a.has_value() == b.has_value();
}
bool StringStartWithIgnoreCase(std::string_view a, std::string_view b);

// The text without the white space around it.
std::string_view Trim(std::string_view text);
// The pieces between the separators, empty ones too; always at least one.
std::vector<std::string_view> Split(std::string_view text, char separator);

// "12.57k": whole units from 11 of one upward, then the whole units of the next smaller one.
std::string ToBytesSizeString(int64_t bytes);
// Fills "YY", "MM", "DD", "hh", "mm" and "ss".
std::string FormatTime(const DateTime& time, std::string format);
// Fills "hh" (which may pass 24), "mm" and "ss".
std::string FormatTime(int64_t seconds, std::string format);

std::string SequenceChar(char16_t ch, int32_t count);
// Pads to a width of `count`: behind the text (anchor 0), before it (1) or on both sides (2).
std::string FillPlaceHolder(std::string_view src, int32_t count, char16_t placeholder, int32_t anchor);
// A box drawn around the lines.
std::string FormatBlockTableString(std::string_view info);
std::string Indent(std::string_view txt, std::string_view indent);
std::string Indent(std::string_view txt, int32_t indent, char16_t indentChar, int32_t indentCharCount);

// From the first `begin` to the last `end`, with the markers or without them. False, and none, when there is no such
// region; an ArgumentOutOfRangeError when the markers overlap and are to be left out.
bool GetTextRegion(std::string_view text, std::string_view begin, std::string_view end, Text& region, bool include);
bool GetTextRegion(std::string_view text, char begin, char end, Text& region, bool include);
// The trimmed texts between the two characters, as in "[a] [b]"; ends where a closing one comes first.
std::vector<std::string> GetArray2D(std::string_view text, char ltc, char rtc);
// The lines, of whichever line ends, after `action`, joined by line feeds. Drops one line end at the end of the text.
std::string ProcessAllLines(std::string_view text, const TransformText& action);
// Replaces until no `src` is left, also where a replacement makes a new one. A `dst` that could make ever
// more of them, as one that holds `src`, is put in once for each that was there. An ArgumentError for an empty `src`.
std::string ReplaceAll(std::string str, std::string_view src, std::string_view dst);
std::string ReplaceAll(std::string str, char src, char dst);

// The calling thread's frames, innermost first: number, tab, source file, ":" and line, where they are known.
std::string GetStackInfo();

}  // namespace QuarnCore::CUtils
