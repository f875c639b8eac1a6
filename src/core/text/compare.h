#pragma once

#include <string_view>

namespace QuarnCore {

// The order of names everywhere: punctuation, then digits, then letters without regard to case; where nothing else
// differs lower case comes first. Negative, 0 or positive; 0 only for equal texts.
int CompareText(std::string_view a, std::string_view b);

// The same as an order for sorting and ordered containers.
struct TextLess {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const { return CompareText(a, b) < 0; }
};

}  // namespace QuarnCore
