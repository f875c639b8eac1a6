#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

#include "core/collections/array_list.h"
#include "core/time/elapsed_clock.h"
#include "core/values.h"

namespace QuarnCore {

// A countdown. Its owner passes the elapsed milliseconds; it stays ended until `Reset`.
class TimeExpire {
 public:
  explicit TimeExpire(int32_t totalMS) : mTotalTimeMS(totalMS) {}

  int32_t TotalTimeMS() const { return mTotalTimeMS; }
  int32_t PassTimeMS() const { return mPassTimeMS; }
  // The time left.
  int32_t ExpireTimeMS() const { return ClampToInt(int64_t{mTotalTimeMS} - mPassTimeMS); }
  bool IsEnd() const { return mPassTimeMS >= mTotalTimeMS; }
  // The part done, up to 1.
  float Percent() const {
    if (mTotalTimeMS == 0) return 1.0f;
    return std::min(static_cast<float>(mPassTimeMS) / static_cast<float>(mTotalTimeMS), 1.0f);
  }

  void Reset() { mPassTimeMS = 0; }
  void Reset(int32_t totalTimeMS) { mTotalTimeMS = totalTimeMS, mPassTimeMS = 0; }
  void End() { mPassTimeMS = mTotalTimeMS; }

  // True when the countdown has ended.
  bool Update(int32_t intervalMS) {
    const int64_t sum = int64_t{mPassTimeMS} + intervalMS;
    mPassTimeMS = ClampToInt(std::min<int64_t>(sum, mTotalTimeMS));
    return sum >= mTotalTimeMS;
  }

  Ref<void> UserTag;

 private:
  int32_t mTotalTimeMS;
  int32_t mPassTimeMS = 0;
};

// With a typed tag for its owner.
template <class T>
class TimeExpireOf : public TimeExpire {
 public:
  explicit TimeExpireOf(int32_t totalMS) : TimeExpire(totalMS) {}
  TimeExpireOf(T tag, int32_t totalMS) : TimeExpire(totalMS), Tag(std::move(tag)) {}

  T Tag{};
};

// Measures the elapsed time itself.
template <class T>
class SystemTimeExpire : public TimeExpireOf<T> {
 public:
  using TimeExpireOf<T>::TimeExpireOf;

  bool Update() { return TimeExpire::Update(clock_.Next()); }

 private:
  ElapsedClock clock_;
};

// A set of countdowns that drops each one when it ends; enabled while any is left.
class MultiTimeLine {
 public:
  using Countdown = Ref<TimeExpireOf<int32_t>>;

  Countdown Add(int32_t timeMS);
  // Ends the countdown, also when it is not in the set; true when it was.
  bool Remove(const Countdown& task);
  // Ends and drops them all.
  void Clear();
  void Update(int32_t intervalMS);
  bool Enable() const { return Times.Count() > 0; }

  ArrayList<Countdown> Times;
};

class SystemMultiTimeLine : public MultiTimeLine {
 public:
  void Update() { MultiTimeLine::Update(clock_.Next()); }

 private:
  ElapsedClock clock_;
};

// Measures the time between two of its updates.
class SystemTimeRecoder {
 public:
  void Reset() { clock_ = {}, current_interval = 0; }
  // Milliseconds since the previous reading.
  int32_t Update() { return current_interval = clock_.Next(); }
  int64_t LastUpdateTimeMS() const { return clock_.LastUpdateTimeMS(); }
  int32_t CurrentIntervalMS() const { return current_interval; }

 private:
  ElapsedClock clock_;
  int32_t current_interval = 0;
};

}  // namespace QuarnCore
