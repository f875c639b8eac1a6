#include "core/text_arg.h"

#include <charconv>
#include <cmath>
#include <iterator>
#include <locale>

#include "core/errors.h"

namespace QuarnCore {
namespace {

void AppendReal(std::string& text, double number, int digits, const std::locale* culture) {
  if (std::isnan(number)) {
    text += "NaN";
  } else if (std::isinf(number)) {
    text += number < 0 ? "-Infinity" : "Infinity";
  } else {
    char form[32];
    const auto end = std::to_chars(form, std::end(form), number + 0.0, std::chars_format::general, digits).ptr;
    for (char* at = form; at != end; ++at) {
      if (*at == 'e') *at = 'E';
      if (*at == '.' && culture) *at = std::use_facet<std::numpunct<char>>(*culture).decimal_point();
    }
    text.append(form, end);
  }
}

}  // namespace

void TextArg::AppendTo(std::string& text, const std::locale* culture) const {
  switch (kind_) {
    case Kind::None:
      break;
    case Kind::Text:
      text += text_;
      break;
    case Kind::Letter:
      text += static_cast<char>(signed_);
      break;
    case Kind::Flag:
      text += signed_ ? "True" : "False";
      break;
    case Kind::Signed:
      text += std::to_string(signed_);
      break;
    case Kind::Unsigned:
      text += std::to_string(unsigned_);
      break;
    case Kind::Single:
      AppendReal(text, real_, 7, culture);
      break;
    case Kind::Double:
      AppendReal(text, real_, 15, culture);
      break;
    case Kind::Error:
      text += error_->what();
      break;
    case Kind::CaughtError:
      text += MessageOf(*caught_);
      break;
    case Kind::Object:
      text += object_.text(object_.it);
      break;
  }
}

std::string TextArg::ToString() const {
  std::string text;
  AppendTo(text);
  return text;
}

std::string FormatText(std::string_view format, std::span<const TextArg> args, const std::locale* culture) {
  std::string text;
  for (std::size_t at = 0; at < format.size(); ++at) {
    const char letter = format[at];
    if (letter != '{' && letter != '}') {
      text += letter;
      continue;
    }
    if (at + 1 < format.size() && format[at + 1] == letter) {
      text += letter;
      ++at;
      continue;
    }
    std::size_t index = 0;
    std::size_t end = at + 1;
    for (; end < format.size() && format[end] >= '0' && format[end] <= '9' && index < args.size(); ++end) {
      index = index * 10 + static_cast<std::size_t>(format[end] - '0');
    }
    if (letter == '}' || end == at + 1 || end == format.size() || format[end] != '}' || index >= args.size()) {
      throw FormatError("Input string was not in a correct format: " + std::string(format));
    }
    args[index].AppendTo(text, culture);
    at = end;
  }
  return text;
}

}  // namespace QuarnCore
