#pragma once

#include <string_view>

namespace QuarnCore {

// Reading numbers that must be right, unlike those of data files (core/text/parser.h): decimal, with white space around
// them and a sign in front; real ones also with an exponent, "," between digits, and "NaN" or "Infinity".
enum class NumberReading { Done, Malformed, TooLarge };

// For all integers and floating-point types.
template <class T>
NumberReading ReadNumber(std::string_view text, T& value);

// A FormatError for a text that is no number, an OverflowError for a number that T can't hold.
template <class T>
T ParseNumber(std::string_view text);

}  // namespace QuarnCore
