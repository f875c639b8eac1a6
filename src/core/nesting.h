#pragma once

#include <cstdint>
#include <string>

#include "core/errors.h"

namespace QuarnCore {

// How deep values of any form may lie in one another: deeper than all data, and well within a thread's stack.
inline constexpr int32_t kMostNested = 500;

template <class Error>
[[noreturn, gnu::cold, gnu::noinline]] void FailAtNesting(int32_t limit) {
  throw Error("Nesting overflow : > " + std::to_string(limit));
}

// Fails with the Error of the walk when it is about to pass the limit, as one over an object that holds itself will.
template <class Error>
[[gnu::always_inline]] inline void CheckNesting(int32_t depth, int32_t limit = kMostNested) {
  if (depth >= limit) FailAtNesting<Error>(limit);
}

// One level of a recursive walk, counted in `depth` for as long as it lives.
template <class Error>
class NestingLevel {
 public:
  [[gnu::always_inline]] explicit NestingLevel(int32_t& depth, int32_t limit = kMostNested) : depth_(depth) {
    CheckNesting<Error>(depth, limit);
    ++depth;
  }
  [[gnu::always_inline]] ~NestingLevel() { --depth_; }
  NestingLevel(const NestingLevel&) = delete;
  NestingLevel& operator=(const NestingLevel&) = delete;

 private:
  int32_t& depth_;
};

}  // namespace QuarnCore
