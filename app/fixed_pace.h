#pragma once

#include <cstdint>
#include <optional>

#include "core/time/clock.h"

namespace QuarnCore::Engine {
class FrameLoop;
}

namespace Program {

// Frames of one length, on a clock that moves with them alone. It is the process's clock while it lives, so it is made
// before the engine.
class FixedPace {
 public:
  // Without a start, the clock begins at the current whole second.
  FixedPace(int32_t frameMS, std::optional<int64_t> startSeconds);

  // Until the loop is told to quit. Frames wait for real time only while the client awaits a server, whose time-outs
  // count this clock too.
  void Run(QuarnCore::Engine::FrameLoop& loop);

 private:
  const int32_t frameMS_;
  QuarnCore::ManualClock clock_;
};

}  // namespace Program
