#pragma once

#include <bit>
#include <concepts>
#include <cstdint>

#include "core/numbers/named_colors.h"
#include "core/numbers/numbers.h"

// Colours packed into 32 bits; a packing's name lists its channels from the top byte down. Whatever the packing,
// channels are passed as red, green, blue, alpha: integers from 0 to 255, or fractions from 0 to 1.
namespace QuarnCore::Colors {

template <class T>
concept Channel = std::integral<T> || std::same_as<T, float>;

constexpr uint32_t RGBA2ARGB(uint32_t rgba) {
  return std::rotr(rgba, 8);
}
constexpr uint32_t ARGB2RGBA(uint32_t argb) {
  return std::rotl(argb, 8);
}

template <Channel T>
constexpr void DecodeRGBA(uint32_t rgba, T& r, T& g, T& b, T& a) {
  const auto at = [rgba](int shift) {
    const auto byte = static_cast<T>(rgba >> shift & 0xFF);
    if constexpr (std::integral<T>) {
      return byte;
    } else {
      return byte / 255;
    }
  };
  r = at(24), g = at(16), b = at(8), a = at(0);
}
template <Channel T>
constexpr void DecodeARGB(uint32_t argb, T& r, T& g, T& b, T& a) {
  DecodeRGBA(argb, a, r, g, b);
}
template <Channel T>
constexpr void DecodeABGR(uint32_t abgr, T& r, T& g, T& b, T& a) {
  DecodeRGBA(abgr, a, b, g, r);
}

// Fractions are truncated, so 0.5 gives 127. A channel out of its range spills into its neighbours.
template <Channel T>
constexpr uint32_t EncodeRGBA(T r, T g, T b, T a) {
  const auto bits = [](T channel) {
    if constexpr (std::integral<T>) {
      return static_cast<uint32_t>(channel);
    } else {
      return static_cast<uint32_t>(TruncateToInt(channel * 255));
    }
  };
  return bits(r) << 24 | bits(g) << 16 | bits(b) << 8 | bits(a);
}
template <Channel T>
constexpr uint32_t EncodeARGB(T r, T g, T b, T a) {
  return EncodeRGBA(a, r, g, b);
}
template <Channel T>
constexpr void EncodeRGBA(uint32_t& rgba, T r, T g, T b, T a) {
  rgba = EncodeRGBA(r, g, b, a);
}
template <Channel T>
constexpr void EncodeARGB(uint32_t& argb, T r, T g, T b, T a) {
  argb = EncodeARGB(r, g, b, a);
}

}  // namespace QuarnCore::Colors
