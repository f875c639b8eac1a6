#pragma once

#include <bit>
#include <cstdint>
#include <string>

namespace QuarnCore::Client {

struct GameUtil {
  static constexpr uint32_t RGBA_To_ARGB(uint32_t rgba) { return std::rotr(rgba, 8); }
  // Opaque, as "ff1a2b3c".
  static std::string RGB_To_ARGBString(uint32_t rgb);
  // Of the text in ASCII, where every other unit is "?".
  static std::string MD5StringByString(std::string_view text);
};

}  // namespace QuarnCore::Client
