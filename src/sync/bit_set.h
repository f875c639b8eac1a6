#pragma once

#include <concepts>
#include <cstdint>
#include <vector>

#include "io/serializable.h"

namespace QuarnCore {

// One bit of an integer, counted from the lowest. Bits outside the integer read as off and are not set.
struct BitMask {
  template <std::integral M>
  static constexpr bool BitGetMask(M mask, int32_t i) {
    return static_cast<uint32_t>(i) < sizeof(M) * 8 && (static_cast<uint64_t>(mask) >> i & 1) != 0;
  }
  template <std::integral M>
  static constexpr void BitSetMask(M& mask, int32_t i, bool value) {
    if (static_cast<uint32_t>(i) >= sizeof(M) * 8) return;
    const uint64_t bit = uint64_t{1} << i;
    mask = static_cast<M>(value ? mask | bit : mask & ~bit);
  }
};

// A set of flags in one integer, which is also its stored form.
template <std::integral M>
struct FixedBitSet {
  M mMask = 0;

  constexpr FixedBitSet() = default;
  constexpr explicit FixedBitSet(M mask) : mMask(mask) {}

  constexpr M Mask() const { return mMask; }
  constexpr void SetMask(M mask) { mMask = mask; }
  constexpr bool Get(int32_t i) const { return BitMask::BitGetMask(mMask, i); }
  constexpr void Set(int32_t i, bool value) { BitMask::BitSetMask(mMask, i, value); }
  bool operator==(const FixedBitSet&) const = default;

  void WriteExternal(IO::IOutputStream& output) const;
  void ReadExternal(IO::IInputStream& input);

  template <class D>
  static void Describe(D& d) {
    d.Struct(sizeof(M) == 1   ? "QuarnCore.BitSet8"
             : sizeof(M) == 2 ? "QuarnCore.BitSet16"
             : sizeof(M) == 4 ? "QuarnCore.BitSet32"
                              : "QuarnCore.BitSet64");
    d.Field("mMask", &FixedBitSet::mMask);
  }
};
using BitSet8 = FixedBitSet<uint8_t>;
using BitSet16 = FixedBitSet<int16_t>;
using BitSet32 = FixedBitSet<int32_t>;
using BitSet64 = FixedBitSet<int64_t>;

// A set of flags of any length. It grows with the highest bit that was ever set or cleared, and never shrinks.
class BitSetVector : public IO::IExternalizable {
 public:
  // Reserves that many bytes; a negative number is an ArgumentOutOfRangeError.
  explicit BitSetVector(int32_t capacity = 1);

  // A bit that the set doesn't reach is off.
  bool Get(int32_t i) const {
    const uint32_t byte = static_cast<uint32_t>(i) / 8;
    return byte < mMasks.size() && (mMasks[byte] >> (i % 8) & 1) != 0;
  }
  void Set(int32_t i, bool value);
  // Turns every bit off and keeps the length.
  void Clear();
  bool IsEmpty() const;
  // No bit that is on lies at or beyond this.
  int32_t CurrentBitCount() const { return static_cast<int32_t>(mMasks.capacity() * 8); }

  const Type& RuntimeType() const override { return TypeOf<BitSetVector>(); }
  // A count of bytes, then the bytes, also those that are zero.
  void WriteExternal(IO::IOutputStream& output) const override;
  void ReadExternal(IO::IInputStream& input) override;

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.BitSetVector", Base<IO::IExternalizable>);
  }

 private:
  std::vector<uint8_t> mMasks;
};

}  // namespace QuarnCore

namespace QuarnCore::IO {

template <class F>
struct Wire;
template <class M>
struct Wire<FixedBitSet<M>> {
  static constexpr int32_t kLeast = sizeof(M);
  static void Put(IOutputStream& output, const FixedBitSet<M>& value) { value.WriteExternal(output); }
  static void Get(IInputStream& input, FixedBitSet<M>& value) { value.ReadExternal(input); }
};

}  // namespace QuarnCore::IO
