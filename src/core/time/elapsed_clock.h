#pragma once

#include <cstdint>

#include "core/cutils.h"
#include "core/numbers/numbers.h"

namespace QuarnCore {

// Measures the whole milliseconds between two readings of the process clock.
class ElapsedClock {
 public:
  int64_t LastUpdateTimeMS() const { return lastUpdateTime; }
  int32_t Next() {
    const int64_t now = CUtils::TickTimeMS();
    const int32_t elapsed = ClampToInt(now - lastUpdateTime);
    lastUpdateTime = now;
    return elapsed;
  }

 private:
  int64_t lastUpdateTime = CUtils::TickTimeMS();
};

}  // namespace QuarnCore
