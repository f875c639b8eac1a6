/*
 * Derives broken inputs from sound bytes for tests of readers. The choices come from the caller's
 * generator, so the same seed and the same calls give the same damage again.
 */
#include "support/io/damage.h"

#include <cstdlib>
#include <cstring>

namespace QuarnCore::IO {

std::vector<uint8_t> Damaged(const std::vector<uint8_t>& sound, std::mt19937& random) {
  static constexpr int32_t kNumbers[] = {0, 1, -1, -2, 127, 128, 255, 65535, 65536, INT32_MAX, INT32_MIN, 300, 0xAA00};
  auto below = [&](size_t limit) { return random() % std::max<size_t>(limit, 1); };
  std::vector<uint8_t> bytes = sound;
  // One to four steps. A cut at 0 leaves nothing to index, which ends the loop early.
  for (size_t steps = 1 + below(4); steps > 0 && !bytes.empty(); --steps) {
    const size_t at = below(bytes.size());
    switch (below(5)) {
      case 0:
        bytes[at] ^= static_cast<uint8_t>(1 << below(8));
        break;
      case 1:
        bytes[at] = static_cast<uint8_t>(random());
        break;
      case 2:
        bytes.resize(at);
        break;
      case 3: {
        const int32_t number = kNumbers[below(std::size(kNumbers))];
        // Near the end only a part of the number fits: with 2 bytes left, 2 of its 4 are written.
        std::memcpy(&bytes[at], &number, std::min<size_t>(4, bytes.size() - at));
        break;
      }
      default: {
        const size_t from = below(bytes.size());
        // The piece is copied first because a vector can't insert a range of itself.
        const std::vector<uint8_t> piece(bytes.begin() + from, bytes.begin() + from + below(bytes.size() - from));
        bytes.insert(bytes.begin() + at, piece.begin(), piece.end());
      }
    }
  }
  return bytes;
}

int64_t DamagedInputCount(int64_t usual) {
  const char* wanted = std::getenv("QUARN_DAMAGED_INPUTS");
  return wanted ? std::atoll(wanted) : usual;
}

}  // namespace QuarnCore::IO
