#pragma once

#include <cstdint>

namespace QuarnCore {

// A source of uniform random numbers. Number and order of the draws are behaviour that callers rely on:
// every call is one draw.
class IRandom {
 public:
  virtual ~IRandom() = default;
  virtual int32_t Next(int32_t n) = 0;               // in [0, n); 0 for 0
  virtual int32_t Next(int32_t lo, int32_t hi) = 0;  // in [lo, hi); lo when they are equal
  virtual double NextDouble() = 0;                   // in [0, 1)
};

// The system's own generator: equal seeds give equal numbers on every machine.
class PseudoRandom final : public IRandom {
 public:
  PseudoRandom();  // seeded from the time, no two alike
  explicit PseudoRandom(uint64_t seed);

  int32_t Next(int32_t n) override;
  int32_t Next(int32_t lo, int32_t hi) override;
  double NextDouble() override;

 private:
  uint64_t Draw();

  uint64_t state_[4];
};

}  // namespace QuarnCore
