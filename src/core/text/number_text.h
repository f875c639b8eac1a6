#pragma once

#include <cstdint>
#include <string>

namespace QuarnCore {

// How every number is printed, whatever the device's language: integers in decimal, booleans "True" or "False",
// single precision with up to 7 and double precision with up to 15 significant digits and no trailing zeros,
// "1E-05" and "1E+15" where the plain form would need more.
std::string ToText(bool value);
std::string ToText(int32_t value);
std::string ToText(uint32_t value);
std::string ToText(int64_t value);
std::string ToText(uint64_t value);
std::string ToText(float value);
std::string ToText(double value);

// With that many digits behind the point; halves are rounded away from zero.
std::string ToFixedText(double value, int32_t decimals);

// The fewest digits that read back as the same number.
std::string ToExactText(float value);
std::string ToExactText(double value);

}  // namespace QuarnCore
