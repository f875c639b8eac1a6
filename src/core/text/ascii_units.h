#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

// ASCII text to and from raw UTF-16 units, a block of characters at a time. Most texts on the wire are short names and
// ids, for which a call would cost as much as the work, so the streams compile this in.
namespace QuarnCore::Utf16 {

namespace Detail {

typedef uint8_t Bytes __attribute__((vector_size(16)));
typedef uint64_t Words __attribute__((vector_size(16)));

// N bytes, and zeros behind them.
template <size_t N>
Words Load(const void* from) {
  std::conditional_t<N == sizeof(Words), Words, uint64_t> loaded{};
  std::memcpy(&loaded, from, N);
  return Words{loaded};
}

// A block with other characters in it gives false, and no unit of it is written.
template <size_t N>
bool Widen(const char* text, uint8_t* out) {
  const Words narrow = Load<N>(text);
  if ((narrow[0] & 0x8080808080808080) != 0) return false;
  const Bytes wide =
      __builtin_shufflevector(Bytes(narrow), Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23);
  std::memcpy(out, &wide, 2 * N);
  return true;
}

template <size_t N>
bool Narrow(const uint8_t* units, char* out) {
  const Words wide = Load<2 * N>(units);
  const Bytes narrow =
      __builtin_shufflevector(Bytes(wide), Bytes{}, 0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30);
  std::memcpy(out, &narrow, N);
  const Words both = wide | __builtin_shufflevector(wide, wide, 1, 0);
  return (both[0] & 0xFF80FF80FF80FF80) == 0;
}

// Runs `step<N>(at)` over `size` characters in the largest blocks that fit; the last one overlaps the one before it.
template <class Step>
[[gnu::always_inline]] inline bool InBlocks(size_t size, Step step) {
  if (size >= 8) {
    if (!step.template operator()<8>(0)) return false;
    for (size_t at = 8; at < size - 8; at += 8) {
      if (!step.template operator()<8>(at)) return false;
    }
    return step.template operator()<8>(size - 8);
  }
  if (size >= 4) return step.template operator()<4>(0) && step.template operator()<4>(size - 4);
  if (size >= 2) return step.template operator()<2>(0) && step.template operator()<2>(size - 2);
  return size == 0 || step.template operator()<1>(0);
}

}  // namespace Detail

// Writes two bytes for each of `text`. False for a text that is not all ASCII, of which only the start was written.
[[gnu::always_inline]] inline bool EncodeAscii(std::string_view text, uint8_t* out) {
  return Detail::InBlocks(text.size(),
                          [=]<size_t N>(size_t at) { return Detail::Widen<N>(text.data() + at, out + 2 * at); });
}

// Writes one byte for each unit. False when they are not all ASCII; what was written then means nothing.
[[gnu::always_inline]] inline bool DecodeAscii(const uint8_t* bytes, size_t units, char* out) {
  return Detail::InBlocks(units, [=]<size_t N>(size_t at) { return Detail::Narrow<N>(bytes + 2 * at, out + at); });
}

}  // namespace QuarnCore::Utf16
