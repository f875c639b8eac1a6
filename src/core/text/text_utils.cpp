#include "core/text/text_utils.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cstdio>

#include "core/errors.h"
#include "core/text/utf16.h"

namespace QuarnCore::CUtils {
namespace {

bool IsAscii(char c) {
  return static_cast<uint8_t>(c) < 0x80;
}
char AsciiUpper(char c) {
  return c >= 'a' && c <= 'z' ? static_cast<char>(c - 0x20) : c;
}

char16_t Upper(char16_t unit) {
  UChar32 upper = u_toupper(unit);
  return upper < 0x10000 ? static_cast<char16_t>(upper) : unit;
}

// Whether `a` begins with `b`, or is equal to it.
bool MatchIgnoreCase(std::string_view a, std::string_view b, bool whole) {
  size_t i = 0;
  while (i < a.size() && i < b.size() && IsAscii(a[i]) && IsAscii(b[i])) {
    if (AsciiUpper(a[i]) != AsciiUpper(b[i])) {
      return false;
    }
    ++i;
  }
  if (i == b.size()) {
    return !whole || i == a.size();
  }
  std::u16string text = Utf16::ToUnits(a.substr(i));
  std::u16string start = Utf16::ToUnits(b.substr(i));
  return (whole ? text.size() == start.size() : text.size() >= start.size()) &&
         std::equal(start.begin(), start.end(), text.begin(),
                    [](char16_t x, char16_t y) { return Upper(x) == Upper(y); });
}

int32_t Width(std::string_view text) {
  return static_cast<int32_t>(Utf16::Length(text));
}

std::string Digits(int64_t value, int least) {
  char buffer[32];
  std::snprintf(buffer, sizeof buffer, "%0*lld", least + (value < 0), static_cast<long long>(value));
  return buffer;
}

void ReplaceEach(std::string& str, std::string_view src, std::string_view dst) {
  for (size_t at = str.find(src); at != std::string::npos; at = str.find(src, at + dst.size())) {
    str.replace(at, src.size(), dst);
  }
}

// Whether some end of `a`, but not all of it, begins `b`.
bool RunsInto(std::string_view a, std::string_view b) {
  for (size_t shared = 1; shared < std::min(a.size(), b.size()); ++shared) {
    if (a.ends_with(b.substr(0, shared))) {
      return true;
    }
  }
  return false;
}

// Whether replacing can make ever more occurrences. A text that grows is safe while new ones reach out of a replacement
// on one side only: each then uses up a letter that was there at the start. One that does not grow comes to an end, as
// it shrinks or moves one way in the order of texts.
bool MayRunAway(std::string_view src, std::string_view dst) {
  return dst.find(src) != std::string_view::npos ||
         (dst.size() > src.size() && RunsInto(src, dst) && RunsInto(dst, src));
}

}  // namespace

bool StringEqualsIgnoreCase(std::string_view a, std::string_view b) {
  return MatchIgnoreCase(a, b, true);
}
bool StringStartWithIgnoreCase(std::string_view a, std::string_view b) {
  return MatchIgnoreCase(a, b, false);
}

std::string_view Trim(std::string_view text) {
  auto bytes = reinterpret_cast<const uint8_t*>(text.data());
  int32_t start = 0;
  int32_t end = static_cast<int32_t>(text.size());
  UChar32 c = 0;
  for (int32_t next = start; start < end; start = next) {
    U8_NEXT(bytes, next, end, c);
    if (c < 0 || !u_isUWhiteSpace(c)) {
      break;
    }
  }
  for (int32_t previous = end; end > start; end = previous) {
    U8_PREV(bytes, start, previous, c);
    if (c < 0 || !u_isUWhiteSpace(c)) {
      break;
    }
  }
  return text.substr(static_cast<size_t>(start), static_cast<size_t>(end - start));
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (size_t at = text.find(separator); at != std::string_view::npos; at = text.find(separator)) {
    pieces.push_back(text.substr(0, at));
    text.remove_prefix(at + 1);
  }
  pieces.push_back(text);
  return pieces;
}

std::string ToBytesSizeString(int64_t bytes) {
  struct Unit {
    int64_t size;
    char name;
  };
  for (const Unit& unit : {Unit{BYTES_1T, 't'}, Unit{BYTES_1G, 'g'}, Unit{BYTES_1M, 'm'}, Unit{BYTES_1K, 'k'}}) {
    if (bytes >= 11 * unit.size) {
      return std::to_string(bytes / unit.size) + '.' + std::to_string(bytes / (unit.size / 1024) % 1024) + unit.name;
    }
  }
  return std::to_string(bytes) + 'b';
}

std::string FormatTime(const DateTime& time, std::string format) {
  ReplaceEach(format, "YY", Digits(time.Year(), 4));
  ReplaceEach(format, "MM", Digits(time.Month(), 2));
  ReplaceEach(format, "DD", Digits(time.Day(), 2));
  ReplaceEach(format, "hh", Digits(time.Hour(), 2));
  ReplaceEach(format, "mm", Digits(time.Minute(), 2));
  ReplaceEach(format, "ss", Digits(time.Second(), 2));
  return format;
}

std::string FormatTime(int64_t seconds, std::string format) {
  ReplaceEach(format, "hh", std::to_string(seconds / 3600));
  ReplaceEach(format, "mm", Digits(seconds / 60 - seconds / 3600 * 60, 2));
  ReplaceEach(format, "ss", Digits(seconds % 60, 2));
  return format;
}

std::string SequenceChar(char16_t ch, int32_t count) {
  if (count < 0) {
    throw ArgumentOutOfRangeError("A count of characters cannot be negative");
  }
  std::string one = Utf16::FromUnits({&ch, 1});
  std::string text;
  text.reserve(one.size() * static_cast<size_t>(count));
  for (int32_t i = 0; i < count; ++i) {
    text += one;
  }
  return text;
}

std::string FillPlaceHolder(std::string_view src, int32_t count, char16_t placeholder, int32_t anchor) {
  int32_t missing = std::max(0, count - Width(src));
  int32_t before = anchor == 1 ? missing : anchor == 2 ? missing / 2 : 0;
  return SequenceChar(placeholder, before) + std::string(src) + SequenceChar(placeholder, missing - before);
}

std::string FormatBlockTableString(std::string_view info) {
  std::vector<std::string_view> lines = Split(info, '\n');
  int32_t width = 0;
  for (std::string_view line : lines) {
    width = std::max(width, Width(line));
  }
  std::string edge = SequenceChar(u'─', width);
  std::string box = "┌" + edge + "┐\n";
  for (std::string_view line : lines) {
    box += "│" + FillPlaceHolder(line, width, ' ', 0) + "│\n";
  }
  return box + "└" + edge + "┘\n";
}

std::string Indent(std::string_view txt, std::string_view indent) {
  std::string indented;
  for (std::string_view line : Split(txt, '\n')) {
    indented.append(indent).append(line) += '\n';
  }
  return indented;
}

std::string Indent(std::string_view txt, int32_t indent, char16_t indentChar, int32_t indentCharCount) {
  return Indent(txt, SequenceChar(indentChar, indent * indentCharCount));
}

bool GetTextRegion(std::string_view text, std::string_view begin, std::string_view end, Text& region, bool include) {
  region.reset();
  size_t first = text.find(begin);
  size_t last = text.rfind(end);
  if (first == std::string_view::npos || last == std::string_view::npos || first >= last) {
    return false;
  }
  if (include) {
    region = text.substr(first, last + end.size() - first);
    return true;
  }
  first += begin.size();
  if (first > last) {
    throw ArgumentOutOfRangeError("The markers of the text region overlap");
  }
  region = text.substr(first, last - first);
  return true;
}

bool GetTextRegion(std::string_view text, char begin, char end, Text& region, bool include) {
  return GetTextRegion(text, std::string_view(&begin, 1), std::string_view(&end, 1), region, include);
}

std::vector<std::string> GetArray2D(std::string_view text, char ltc, char rtc) {
  std::vector<std::string> items;
  size_t at = 0;
  while (true) {
    size_t left = text.find(ltc, at);
    size_t right = text.find(rtc, at);
    if (left == std::string_view::npos || right == std::string_view::npos || left >= right) {
      return items;
    }
    items.emplace_back(Trim(text.substr(left + 1, right - left - 1)));
    at = right + 1;
  }
}

std::string ProcessAllLines(std::string_view text, const TransformText& action) {
  for (char end : {'\r', '\n'}) {
    if (text.ends_with(end)) {
      text.remove_suffix(1);
    }
  }
  std::string processed;
  bool first = true;
  for (std::string_view line : Split(text, '\n')) {
    if (line.ends_with('\r')) {
      line.remove_suffix(1);
    }
    if (!first) {
      processed += '\n';
    }
    first = false;
    processed += action(std::string(line));
  }
  return processed;
}

std::string ReplaceAll(std::string str, std::string_view src, std::string_view dst) {
  if (src.empty()) {
    throw ArgumentError("The text to replace cannot be empty");
  }
  if (MayRunAway(src, dst)) {
    ReplaceEach(str, src, dst);
    return str;
  }
  for (size_t at = str.find(src); at != std::string::npos;) {
    str.replace(at, src.size(), dst);
    // Nothing before this one was left, so a new one reaches into the replacement.
    at = str.find(src, at < src.size() ? 0 : at - src.size() + 1);
  }
  return str;
}

std::string ReplaceAll(std::string str, char src, char dst) {
  std::replace(str.begin(), str.end(), src, dst);
  return str;
}

}  // namespace QuarnCore::CUtils
