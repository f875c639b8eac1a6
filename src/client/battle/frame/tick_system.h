#pragma once

#include <cstdint>
#include <functional>

namespace QuarnCore::Client::Battles {

// Timers in game time. One fires at most once a frame; what is left over counts toward its next firing. A callback may
// start, pause and cancel any timer. One that fails is logged, and has fired.
struct TickSystem {
  // `index` counts the firings, from 0.
  using TickHandler = std::function<void(int64_t serial, int32_t index)>;

  // A count of 0 or less repeats without end, except that count 0 without an interval calls back at once and gives
  // serial 0. A timer with an interval begins to gather time after the next pass of the timers.
  static int64_t Tick(float intervalTime, TickHandler callback, int32_t count);

  // These two ignore an unknown serial. With `callback`, the timer's is called once more, with 0 and 0.
  static void TickCancel(int64_t serial, bool callback);
  // It gathers no time, but still fires for what it has gathered.
  static void TickPause(int64_t serial, bool pause);
};

}  // namespace QuarnCore::Client::Battles
