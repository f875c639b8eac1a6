/*
 * Writes a colour as hexadecimal text, and hashes a text after reducing it to ASCII.
 */
#include "client/texts/game_util.h"

#include <charconv>

#include "core/text/md5.h"
#include "core/text/utf16.h"

namespace QuarnCore::Client {

std::string GameUtil::RGB_To_ARGBString(uint32_t rgb) {
  // The top byte is ff, so there are exactly eight digits and the buffer is filled without an end
  // sign.
  char digits[8];
  return {digits, std::to_chars(digits, digits + sizeof digits, rgb | 0xFF000000, 16).ptr};
}

std::string GameUtil::MD5StringByString(std::string_view text) {
  std::string ascii;
  for (const char16_t unit : Utf16::ToUnits(text)) ascii += unit < 0x80 ? static_cast<char>(unit) : '?';
  return CMD5::CalculateMD5(ascii);
}

}  // namespace QuarnCore::Client
