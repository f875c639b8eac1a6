/*
 * Keeps flags in one integer or in a vector of bytes, lowest bit first, and reads and writes both
 * forms.
 */
#include "sync/bit_set.h"

#include <algorithm>

#include "io/input_stream.h"
#include "io/output_stream.h"

namespace QuarnCore {

template <std::integral M>
void FixedBitSet<M>::WriteExternal(IO::IOutputStream& output) const {
  output.PutFixed(mMask);
}
template <std::integral M>
void FixedBitSet<M>::ReadExternal(IO::IInputStream& input) {
  mMask = input.GetFixed<M>();
}
// The bodies above are visible in this file alone, so an integer type that isn't listed here would
// not link.
template struct FixedBitSet<uint8_t>;
template struct FixedBitSet<int16_t>;
template struct FixedBitSet<int32_t>;
template struct FixedBitSet<int64_t>;

BitSetVector::BitSetVector(int32_t capacity) {
  if (capacity < 0) ContainerErrors::NegativeCapacity();
  mMasks.reserve(static_cast<size_t>(capacity));
}

void BitSetVector::Set(int32_t i, bool value) {
  // Needed before the division, as -1 / 8 is 0 and would reach the first byte.
  if (i < 0) ContainerErrors::IndexOutOfRange();
  const auto byte = static_cast<size_t>(i / 8);
  // Bit 10 is bit 2 of byte 1, so a vector of one byte grows to two. New bytes are zero.
  if (byte >= mMasks.size()) mMasks.resize(byte + 1);
  BitMask::BitSetMask(mMasks[byte], i % 8, value);
}

void BitSetVector::Clear() {
  std::fill(mMasks.begin(), mMasks.end(), uint8_t{0});
}

bool BitSetVector::IsEmpty() const {
  return std::all_of(mMasks.begin(), mMasks.end(), [](uint8_t byte) { return byte == 0; });
}

void BitSetVector::WriteExternal(IO::IOutputStream& output) const {
  if (output.PutCount(static_cast<int32_t>(mMasks.size()))) output.PutFixedRun(mMasks.data(), mMasks.size());
}

void BitSetVector::ReadExternal(IO::IInputStream& input) {
  const int32_t count = input.GetCount(1);
  if (count < 0) throw IOError("A bit set without bytes");
  // Read into a local vector and swapped in at the end, so a failed read leaves the old flags.
  std::vector<uint8_t> masks(static_cast<size_t>(count));
  for (uint8_t& mask : masks) mask = input.GetU8();
  mMasks.swap(masks);
}

}  // namespace QuarnCore
