#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Text is kept as UTF-8 while the wire, limits and positions count UTF-16 units. An unpaired surrogate is kept as its
// own three bytes and survives every conversion here. Bytes that are no UTF-8 each count as one U+FFFD.
namespace QuarnCore::Utf16 {

// Units of `text`.
size_t Length(std::string_view text);

// Writes the units of `text` to `out`, two bytes each, low byte first, and returns how many they are.
// `out` has room for two bytes per byte of `text`.
size_t Encode(std::string_view text, uint8_t* out);
// The text of `units` units stored that way.
std::string Decode(const uint8_t* bytes, size_t units);
void Decode(const uint8_t* bytes, size_t units, std::string& text);

std::u16string ToUnits(std::string_view text);
std::string FromUnits(std::u16string_view units);
// The text of one code point, which is at most U+10FFFF; half of a pair stays one.
std::string TextOf(char32_t code);

// `count` units from unit `start`, cut to the text's end. A cut through a pair leaves its half.
std::string Substring(std::string_view text, size_t start, size_t count = std::string_view::npos);

// The text with bytes that are no UTF-8 and halves of pairs replaced by U+FFFD, as it may leave the process.
std::string Repair(std::string_view text);

// The unit that begins at byte `byte` of `text`, counted from the text's start, and the byte where a unit begins:
// for positions that never lie inside a pair, such as those of a search.
inline size_t UnitAtByte(std::string_view text, size_t byte) {
  return Length(text.substr(0, byte));
}
size_t ByteAtUnit(std::string_view text, size_t unit);

}  // namespace QuarnCore::Utf16
