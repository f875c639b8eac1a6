#include "engine/frame_loop.h"

#include <chrono>
#include <thread>

namespace QuarnCore::Engine {

void FrameLoop::Run(int64_t frames) {
  using Clock = std::chrono::steady_clock;
  const int64_t last = frames > 0 ? frames_ + frames : 0;
  Clock::time_point begin = Clock::now();
  Clock::time_point previous = begin;
  while (!quit_ && (last == 0 || frames_ < last)) {
    Step(std::chrono::duration<float>(begin - previous).count());
    previous = begin;
    if (TargetFrameRate > 0)
      std::this_thread::sleep_until(begin + std::chrono::microseconds(1'000'000 / TargetFrameRate));
    begin = Clock::now();
  }
  OnQuit();
}

void FrameLoop::Step(float seconds) {
  OnUpdate(seconds);
  OnLateUpdate(seconds);
  ++frames_;
}

}  // namespace QuarnCore::Engine
