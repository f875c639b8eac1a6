#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>

#include "core/text/encoding.h"

namespace QuarnCore {

namespace IO {
class Stream;
}

// MD5 digests as 32 lower-case hexadecimal digits.
struct CMD5 {
  // Two lower-case digits a byte.
  static std::string ToHexString(std::span<const uint8_t> data);

  // From the stream's position to its end, where it stays open.
  static std::string CalculateMD5(IO::Stream& stream);
  static std::string CalculateMD5(std::span<const uint8_t> data);
  static std::string CalculateMD5(const Ref<Array<uint8_t>>& data);  // an ArgumentNullError for none
  static std::string CalculateMD5(std::string_view text, const TextEncoding& encoding = CUtils::UTF8);
  // An IOError when the file cannot be read.
  static std::string CalculateMD5(const std::filesystem::directory_entry& file) { return OfFile(file.path()); }
  static std::string OfFile(const std::string& path);
};

}  // namespace QuarnCore
