#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Base64 of any bytes. The forms for texts stand in core/text/encoding.h.
namespace QuarnCore::CUtils {

std::string BinToBase64(std::span<const uint8_t> bytes);
// A FormatError for text that is no Base64. White space between the characters is skipped.
std::string Base64ToBin(std::string_view base64);

}  // namespace QuarnCore::CUtils
