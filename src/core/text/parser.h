#pragma once

#include <cstdint>
#include <string_view>

#include "core/time/date_time.h"

// Reading single values from the texts of data files, whatever the device's language. A text that is none leaves the
// value 0 and gives false. Writing them is ToText, DateTime::ToStamp and the ticks of a TimeSpan.
namespace QuarnCore {

// A sign and decimal digits, white space around them allowed.
bool TryParseInteger(std::string_view text, int64_t& value);

// "true" or "false" in any case, or an integer that is not 0.
bool TryParseValue(std::string_view text, bool& value);

// Decimal with white space around it, a sign on either side, "," between digits and a fraction of zeros;
// or "0x" and hexadecimal digits, which are a signed value's bits. False for a number the type cannot hold.
bool TryParseValue(std::string_view text, int8_t& value);
bool TryParseValue(std::string_view text, uint8_t& value);
bool TryParseValue(std::string_view text, int16_t& value);
bool TryParseValue(std::string_view text, uint16_t& value);
bool TryParseValue(std::string_view text, int32_t& value);
bool TryParseValue(std::string_view text, uint32_t& value);
bool TryParseValue(std::string_view text, int64_t& value);
bool TryParseValue(std::string_view text, uint64_t& value);

// Decimal with an exponent, "," and white space allowed; also "NaN", "Infinity" and "-Infinity".
// A "0x" in front is dropped: "0x10" is ten.
bool TryParseValue(std::string_view text, float& value);
bool TryParseValue(std::string_view text, double& value);

// "yyyyMMdd_HHmmss_fff", and a count of 100 ns ticks.
bool TryParseValue(std::string_view text, DateTime& value);
bool TryParseValue(std::string_view text, TimeSpan& value);

}  // namespace QuarnCore
