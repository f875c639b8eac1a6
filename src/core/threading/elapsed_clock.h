#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "core/cutils.h"

namespace QuarnCore {

// Sums and differences of times are made in 64 bits and end at the bounds of a 32-bit time.
constexpr std::int32_t ClampMS(std::int64_t milliseconds) {
  using Limits = std::numeric_limits<std::int32_t>;
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(milliseconds, Limits::min(), Limits::max()));
}

// Measures the whole milliseconds between two readings of the process clock.
class ElapsedClock {
 public:
  std::int64_t LastUpdateTimeMS() const { return lastUpdateTime; }
  std::int32_t Next() {
    const std::int64_t now = CUtils::TickTimeMS();
    const std::int32_t elapsed = ClampMS(now - lastUpdateTime);
    lastUpdateTime = now;
    return elapsed;
  }

 private:
  std::int64_t lastUpdateTime = CUtils::TickTimeMS();
};

}  // namespace QuarnCore
