#pragma once

#include <cstdint>

#include "core/cutils.h"
#include "core/numbers/numbers.h"

namespace QuarnCore {

// Measures the whole milliseconds between two readings of the process clock.
class ElapsedClock {
 public:
  std::int64_t LastUpdateTimeMS() const { return lastUpdateTime; }
  std::int32_t Next() {
    const std::int64_t now = CUtils::TickTimeMS();
    const std::int32_t elapsed = ClampToInt(now - lastUpdateTime);
    lastUpdateTime = now;
    return elapsed;
  }

 private:
  std::int64_t lastUpdateTime = CUtils::TickTimeMS();
};

}  // namespace QuarnCore
