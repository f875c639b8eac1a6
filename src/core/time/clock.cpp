/*
 * Keeps one process-wide pointer to the clock in force, at first a system clock built on first
 * use. A manual clock puts itself there when constructed and puts its predecessor back when
 * destroyed, so lifetimes must nest. Readers load the pointer without a lock.
 */
#include "core/time/clock.h"

#include <time.h>

#include <atomic>
#include <chrono>

namespace QuarnCore {
namespace {

using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

class SystemClock final : public Clock {
 public:
  int64_t ElapsedTicks() const override { return SinceBoot() - start_; }
  int64_t UtcTicks() const override {
    auto since_epoch = std::chrono::system_clock::now().time_since_epoch();
    // Rounds down, so that a time before 1970 also falls to the earlier tick.
    return UnixEpochTicks + std::chrono::floor<Ticks>(since_epoch).count();
  }

 private:
  // std::chrono::steady_clock stands while the machine sleeps.
  static int64_t SinceBoot() {
    timespec now{};
    ::clock_gettime(CLOCK_BOOTTIME, &now);
    return now.tv_sec * Ticks::period::den + now.tv_nsec / 100;
  }

  const int64_t start_ = SinceBoot();
};

std::atomic<const Clock*>& Installed() {
  static const SystemClock system;
  static std::atomic<const Clock*> installed{&system};
  return installed;
}

}  // namespace

const Clock& Clock::Current() {
  return *Installed().load(std::memory_order_acquire);
}

ManualClock::ManualClock() : ManualClock(Current().UtcTicks()) {}

ManualClock::ManualClock(int64_t utc_ticks)
    : replaced_(&Current()), elapsed_(replaced_->ElapsedTicks()), utc_(utc_ticks) {
  // Stored once the members are set; with the acquire in `Current`, a thread that sees this clock
  // also sees its times.
  Installed().store(this, std::memory_order_release);
}

ManualClock::~ManualClock() {
  Installed().store(replaced_, std::memory_order_release);
}

void ManualClock::AdvanceMS(int64_t milliseconds) {
  elapsed_ += milliseconds * 10'000;
  utc_ += milliseconds * 10'000;
}

}  // namespace QuarnCore
