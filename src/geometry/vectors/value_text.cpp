/*
 * Wraps each float as a text argument and formats them with a copy of the global locale taken at
 * each call.
 */
#include "geometry/vectors/value_text.h"

#include <locale>
#include <vector>

#include "core/text/text_arg.h"

namespace QuarnCore::Geometry {

std::string NumbersToText(std::string_view format, std::initializer_list<float> numbers) {
  const std::locale culture;
  const std::vector<TextArg> args(numbers.begin(), numbers.end());
  return FormatText(format, std::span<const TextArg>(args), &culture);
}

}  // namespace QuarnCore::Geometry
