/*
 * Checks collection counts before they are trusted for a loop or narrowed to a byte.
 */
#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::IO::WireAs {

namespace {

// The limit itself is allowed: with 255, a count of 255 passes and 256 throws.
void CheckCountBelow(int64_t count, int32_t limit) {
  if (count < 0) throw IOError("Collection count below zero : " + std::to_string(count));
  if (count > limit) throw IOError("Collection overflow : " + std::to_string(count) + " > " + std::to_string(limit));
}

}  // namespace

void CheckCount(const IOStream& stream, int64_t count) {
  CheckCountBelow(count, stream.ARRAY_LIMIT);
}

void ByteCount::Put(IOutputStream& output, int32_t count) {
  // Must come before the cast, which would turn 256 into 0 and leave the elements behind a wrong
  // count.
  CheckCountBelow(count, UINT8_MAX);
  output.PutU8(static_cast<uint8_t>(count));
}

}  // namespace QuarnCore::IO::WireAs
