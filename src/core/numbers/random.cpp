/*
 * Draws uniform numbers from a state of four 64-bit words. A seed is spread over the state once;
 * after that each public call advances it by exactly one step and shapes the result to its range.
 */
#include "core/numbers/random.h"

#include <atomic>
#include <bit>

#include "core/errors.h"
#include "core/time/clock.h"

namespace QuarnCore {
namespace {

// SplitMix64: spreads any seed, also 0 and neighbours, over the whole state.
uint64_t Spread(uint64_t& seed) {
  // The seed is advanced in place, so repeated calls with one variable give a new word each time.
  uint64_t z = (seed += 0x9e3779b97f4a7c15);
  z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
  z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
  return z ^ (z >> 31);
}

uint64_t FreshSeed() {
  // The counter tells apart generators made within the same clock tick. Only its being unique
  // matters, so relaxed order is enough.
  static std::atomic<uint64_t> made{0};
  uint64_t seed = made.fetch_add(1, std::memory_order_relaxed);
  return Spread(seed) ^ static_cast<uint64_t>(Clock::Current().UtcTicks());
}

}  // namespace

PseudoRandom::PseudoRandom() : PseudoRandom(FreshSeed()) {}

PseudoRandom::PseudoRandom(uint64_t seed) {
  // A state of four zeros would stay zero for ever. Spread is one-to-one and sees four different
  // seeds here, so at most one word can be 0.
  for (uint64_t& word : state_) {
    word = Spread(seed);
  }
}

// xoshiro256**
uint64_t PseudoRandom::Draw() {
  uint64_t result = std::rotl(state_[1] * 5, 7) * 9;
  uint64_t t = state_[1] << 17;
  state_[2] ^= state_[0];
  state_[3] ^= state_[1];
  state_[1] ^= state_[2];
  state_[0] ^= state_[3];
  state_[2] ^= t;
  state_[3] = std::rotl(state_[3], 45);
  return result;
}

int32_t PseudoRandom::Next(int32_t n) {
  if (n < 0) {
    throw ArgumentOutOfRangeError("A random number needs a limit of 0 or more");
  }
  return Next(0, n);
}

int32_t PseudoRandom::Next(int32_t lo, int32_t hi) {
  if (lo > hi) {
    throw ArgumentOutOfRangeError("A random number needs limits in ascending order");
  }
  // Widened first, as the distance can reach 2^32 - 1.
  uint64_t range = static_cast<uint64_t>(int64_t{hi} - lo);
  // Scales the upper 32 bits instead of drawing again for evenness, which keeps it at one draw:
  // for 10 to 16, a half of 2^31 gives 3, so 13.
  uint64_t offset = (Draw() >> 32) * range >> 32;  // range < 2^32, so the product fits
  return static_cast<int32_t>(lo + static_cast<int64_t>(offset));
}

double PseudoRandom::NextDouble() {
  // The upper 53 bits are what a double holds exactly, so the result never rounds up to 1.
  return static_cast<double>(Draw() >> 11) * 0x1.0p-53;
}

}  // namespace QuarnCore
