#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// The same memory seen as bytes or as text. Nothing is copied, converted or checked.
namespace QuarnCore {

inline std::span<const uint8_t> BytesOfText(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

inline std::string_view TextOfBytes(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace QuarnCore
