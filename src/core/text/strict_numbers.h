#pragma once

#include <string_view>

namespace QuarnCore {

// Reading values that must be right, unlike those of data files (core/text/parser.h). Numbers are decimal, with white
// space around them and a sign in front; real ones also with an exponent, "," between digits, and "NaN" or "Infinity".
enum class NumberReading { Done, Malformed, TooLarge };

// For all integers and floating-point types.
template <class T>
NumberReading ReadNumber(std::string_view text, T& value);

// A FormatError for a text that is no number, an OverflowError for a number that T can't hold.
template <class T>
T ParseNumber(std::string_view text);

// "True" or "False" in any case, white space around it allowed; a FormatError for anything else.
bool ParseTrueOrFalse(std::string_view text);

}  // namespace QuarnCore
