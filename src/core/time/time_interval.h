#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

#include "core/event.h"
#include "core/time/elapsed_clock.h"
#include "core/values.h"

namespace QuarnCore {

// A repeating interval. Its owner passes the elapsed milliseconds; it fires once for every whole interval in them.
// While `FirstTimeEnable` is on, it also fires at the start of the first update, and of the first one after a `Reset`.
// An interval below 1 never fires.
class TimeInterval {
 public:
  explicit TimeInterval(int32_t intervalMS) : mIntervalTimeMS(intervalMS) {}

  int32_t IntervalTimeMS() const { return mIntervalTimeMS; }
  // Fires since construction or `Reset`.
  int32_t TotalTickCount() const { return mTickCount; }
  // Time accumulated toward the next fire.
  int32_t TotalPassTimeMS() const { return ClampToInt(mPassTimeMS); }

  void SetFirstTimeEnable(bool enable) { mFirstTimeEnable = enable; }
  void SetPassTime(int32_t passtimeMS) { mPassTimeMS = passtimeMS; }
  void Reset() { mPassTimeMS = 0, mTickCount = 0; }
  void Reset(int32_t intervalMS) { Reset(), mIntervalTimeMS = intervalMS; }
  // Takes over the time and the fires of another, which may have a longer interval.
  void GoOnFrom(const TimeInterval& other) {
    mPassTimeMS = std::clamp<int64_t>(other.mPassTimeMS, 0, std::max(0, mIntervalTimeMS));
    mTickCount = other.mTickCount;
  }

  // True when it fired. A handler may change the interval and the accumulated time.
  bool Update(int32_t intervalMS);

  Event<> Handler;
  Ref<void> UserTag;

 private:
  int64_t mPassTimeMS = 0;
  int32_t mIntervalTimeMS;
  int32_t mTickCount = 0;
  bool mFirstTimeEnable = true;
};

// With a typed tag for its owner.
template <class T>
class TimeIntervalOf : public TimeInterval {
 public:
  explicit TimeIntervalOf(int32_t intervalMS) : TimeInterval(intervalMS) {}
  TimeIntervalOf(T tag, int32_t intervalMS) : TimeInterval(intervalMS), Tag(std::move(tag)) {}

  T Tag{};
};

// Measures the elapsed time itself.
template <class T>
class SystemTimeInterval : public TimeIntervalOf<T> {
 public:
  using TimeIntervalOf<T>::TimeIntervalOf;

  bool Update() { return TimeInterval::Update(clock_.Next()); }

 private:
  ElapsedClock clock_;
};

}  // namespace QuarnCore
