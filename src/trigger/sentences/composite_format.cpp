/*
 * Expands a format in one pass from left to right. Literal text gathers in a run that is wrapped
 * and written out before each placeholder and at the end, while arguments are inserted without the
 * wrapping.
 */
#include "trigger/sentences/composite_format.h"

#include <cstdlib>

#include "core/errors.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"

namespace QuarnCore::EventTrigger {
namespace {

constexpr int32_t kWidestPlaceholder = 999'999;

[[noreturn]] void FailFormat(std::string_view format) {
  throw FormatError("Input string was not in a correct format: " + std::string(format));
}

// `placeholder` is what stands between the braces.
std::string FillPlaceholder(std::string_view placeholder, std::span<const std::string> args, std::string_view format) {
  // The part from the first ':' is cut before splitting, so commas in it do not count: "0,8:x,y"
  // gives "0" and "8".
  const auto parts = CUtils::Split(placeholder.substr(0, placeholder.find(':')), ',');
  uint32_t index = 0;
  int32_t width = 0;
  // The position must start with a digit, which rules out a sign or a leading blank; the width may
  // be negative.
  const bool readable = parts.size() <= 2 && parts[0].find_first_of("0123456789") == 0 &&
                        ReadNumber(parts[0], index) == NumberReading::Done &&
                        (parts.size() == 1 || ReadNumber(parts[1], width) == NumberReading::Done);
  if (!readable || index >= args.size() || width < -kWidestPlaceholder || width > kWidestPlaceholder)
    FailFormat(format);
  return CUtils::FillPlaceHolder(args[index], std::abs(width), u' ', width < 0 ? 0 : 1);
}

}  // namespace

std::string FormatComposite(std::string_view format, std::span<const std::string> args, std::string_view open,
                            std::string_view close) {
  std::string text;
  std::string own;
  // An empty run is skipped, so adjacent placeholders get no empty pair of `open` and `close`
  // between them.
  const auto flush = [&] {
    if (!own.empty()) text.append(open).append(own).append(close);
    own.clear();
  };
  for (size_t at = 0; at < format.size(); ++at) {
    const char letter = format[at];
    if (letter != '{' && letter != '}') {
      own += letter;
    } else if (at + 1 < format.size() && format[at + 1] == letter) {
      // A doubled brace joins the current run and does not split it: "a{{b" is wrapped once, as
      // "a{b".
      own += format[++at];
    } else {
      // Stops at either brace, so that "{0{1}" fails instead of taking "0{1" as a placeholder.
      const size_t end = format.find_first_of("{}", at + 1);
      if (letter == '}' || end == std::string_view::npos || format[end] != '}') FailFormat(format);
      flush();
      text += FillPlaceholder(format.substr(at + 1, end - at - 1), args, format);
      at = end;
    }
  }
  flush();
  return text;
}

}  // namespace QuarnCore::EventTrigger
