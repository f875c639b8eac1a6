#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "core/values.h"

namespace QuarnCore {

template <class T>
class Array;

// UTF-8 as bytes outside the process. What is no valid text there, also half of a surrogate pair, is U+FFFD.
class TextEncoding {
 public:
  constexpr explicit TextEncoding(std::string_view preamble) : preamble_(preamble) {}

  // What a file written in this encoding starts with. GetBytes does not write it.
  constexpr std::string_view Preamble() const { return preamble_; }
  std::string GetBytes(std::string_view text) const;
  std::string GetString(std::span<const uint8_t> data) const;

 private:
  std::string_view preamble_;
};

namespace CUtils {

inline constexpr TextEncoding UTF8{""};
inline constexpr TextEncoding UTF8_BOM{"\xEF\xBB\xBF"};

// The text without its byte-order mark. Three bytes that are nothing but the mark are the character U+FEFF.
std::string DecodeUTF8(std::span<const uint8_t> data);
std::string DecodeUTF8(std::string_view data);
// The whole file; an IOError when it cannot be read.
std::string ReadAllText(const std::string& path);

std::string ToBase64(std::string_view text);
// A FormatError for text that is no Base64. White space between the characters is skipped.
std::string FromBase64(std::string_view base64);

// Two upper-case digits a byte.
std::string BinToHex(std::span<const uint8_t> bin);
// An ArgumentOutOfRangeError for a range outside `bin`.
std::string BinToHex(std::span<const uint8_t> bin, int32_t offset, int32_t length);
// None for none.
Text BinToHex(const Ref<Array<uint8_t>>& bin);
Text BinToHex(const Ref<Array<uint8_t>>& bin, int32_t offset, int32_t length);
// Digits of either case; a 0 is put before an odd number of them. A FormatError for anything else.
Ref<Array<uint8_t>> HexToBin(std::string_view hex);
template <std::same_as<Text> T>
Ref<Array<uint8_t>> HexToBin(const T& hex) {
  return hex ? HexToBin(std::string_view(*hex)) : nullptr;
}

// An address with "%" and two digits for each byte that none may hold. What gives an address its form stays, and so do
// the escapes in it.
std::string EscapeAsUri(std::string_view address);

}  // namespace CUtils
}  // namespace QuarnCore
