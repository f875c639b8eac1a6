#include "core/collections/support/key_comparer.h"

#include <cstring>

namespace QuarnCore {
namespace {

template <class Word>
std::uint64_t Read(const char* from) {
  Word word;
  std::memcpy(&word, from, sizeof(word));
  return word;
}

// Folds the full product, so that every bit of both words reaches every bit of the result.
std::uint64_t Mix(std::uint64_t a, std::uint64_t b) {
  const auto product = static_cast<unsigned __int128>(a) * b;
  return static_cast<std::uint64_t>(product) ^ static_cast<std::uint64_t>(product >> 64);
}

constexpr std::uint64_t kFirst = 0xA0761D6478BD642Fu;
constexpr std::uint64_t kSecond = 0xE7037ED1A0B428DBu;

}  // namespace

std::size_t HashText(std::string_view text) {
  const char* at = text.data();
  std::size_t left = text.size();
  std::uint64_t hash = kFirst ^ left;
  for (; left > 16; at += 16, left -= 16)
    hash = Mix(Read<std::uint64_t>(at) ^ kSecond, Read<std::uint64_t>(at + 8) ^ hash);
  // The two reads of the rest overlap, so that no length needs a loop.
  std::uint64_t head = 0;
  std::uint64_t tail = 0;
  if (left >= 8) {
    head = Read<std::uint64_t>(at);
    tail = Read<std::uint64_t>(at + left - 8);
  } else if (left >= 4) {
    head = Read<std::uint32_t>(at);
    tail = Read<std::uint32_t>(at + left - 4);
  } else if (left > 0) {
    head = Read<std::uint8_t>(at) << 16 | Read<std::uint8_t>(at + left / 2) << 8 | Read<std::uint8_t>(at + left - 1);
  }
  return Mix(head ^ kSecond, tail ^ hash);
}

}  // namespace QuarnCore
