#pragma once

#include <atomic>
#include <cstdint>

namespace QuarnCore {

// The one source of time. All code reads it through CUtils::TickTimeMS, DateTime::Now and their kin.
class Clock {
 public:
  static constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;  // UtcTicks at the start of 1970

  virtual ~Clock() = default;
  // 100 ns ticks since the process first asked for the time, the machine's sleep included; never goes back and ignores
  // changes of the wall clock.
  virtual int64_t ElapsedTicks() const = 0;
  // 100 ns ticks of universal time since the start of year 1.
  virtual int64_t UtcTicks() const = 0;

  static const Clock& Current();
};

// Takes the place of the current clock while it lives: time stands still until it is moved.
// Clocks are removed in the reverse order of their making.
class ManualClock final : public Clock {
 public:
  // Starts at the time of the clock it replaces.
  ManualClock();
  explicit ManualClock(int64_t utc_ticks);
  ~ManualClock() override;
  ManualClock(const ManualClock&) = delete;
  ManualClock& operator=(const ManualClock&) = delete;

  void AdvanceMS(int64_t milliseconds);
  // A change of the wall clock alone.
  void SetUtcTicks(int64_t utc_ticks) { utc_ = utc_ticks; }

  int64_t ElapsedTicks() const override { return elapsed_; }
  int64_t UtcTicks() const override { return utc_; }

 private:
  const Clock* replaced_;
  std::atomic<int64_t> elapsed_;  // other threads read the time while it is moved
  std::atomic<int64_t> utc_;
};

}  // namespace QuarnCore
