#include "core/text/text_arg.h"

#include <locale>

#include "core/errors.h"
#include "core/text/number_text.h"

namespace QuarnCore {
namespace {

std::string RealText(std::string text, const std::locale* culture) {
  if (const auto point = text.find('.'); culture && point != text.npos) {
    text[point] = std::use_facet<std::numpunct<char>>(*culture).decimal_point();
  }
  return text;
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
      text += ToText(signed_ != 0);
      break;
    case Kind::Signed:
      text += ToText(signed_);
      break;
    case Kind::Unsigned:
      text += ToText(unsigned_);
      break;
    case Kind::Single:
      text += RealText(ToText(static_cast<float>(real_)), culture);
      break;
    case Kind::Double:
      text += RealText(ToText(real_), culture);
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
