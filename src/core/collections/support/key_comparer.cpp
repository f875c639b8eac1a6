#include "core/collections/support/key_comparer.h"

#include <cstring>
#include <random>

namespace QuarnCore {
namespace {

template <class Word>
uint64_t Read(const char* from) {
  Word word;
  std::memcpy(&word, from, sizeof(word));
  return word;
}

}  // namespace

Detail::HashSeeds::HashSeeds() {
  std::random_device source;
  for (uint64_t* seed : {&first, &second}) *seed = uint64_t{source()} << 32 | source();
}

// Ahead of every other static, since those may be maps.
[[gnu::init_priority(101)]] const Detail::HashSeeds Detail::kHashSeeds;

size_t HashText(std::string_view text) {
  using Detail::Mix;
  const auto [first, second] = Detail::kHashSeeds;
  const char* at = text.data();
  size_t left = text.size();
  uint64_t hash = first ^ left;
  for (; left > 16; at += 16, left -= 16) hash = Mix(Read<uint64_t>(at) ^ second, Read<uint64_t>(at + 8) ^ hash);
  // The two reads of the rest overlap, so that no length needs a loop.
  uint64_t head = 0;
  uint64_t tail = 0;
  if (left >= 8) {
    head = Read<uint64_t>(at);
    tail = Read<uint64_t>(at + left - 8);
  } else if (left >= 4) {
    head = Read<uint32_t>(at);
    tail = Read<uint32_t>(at + left - 4);
  } else if (left > 0) {
    head = Read<uint8_t>(at) << 16 | Read<uint8_t>(at + left / 2) << 8 | Read<uint8_t>(at + left - 1);
  }
  return Mix(head ^ second, tail ^ hash);
}

}  // namespace QuarnCore
