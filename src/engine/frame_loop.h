#pragma once

#include <atomic>
#include <cstdint>

#include "core/event.h"

namespace QuarnCore::Engine {

// The heart of the headless engine: calls its phases once per frame on the thread that runs it.
class FrameLoop {
 public:
  // Frames a second that `Run` aims at; 0 runs without waiting.
  int32_t TargetFrameRate = 30;

  // Each phase gets the time since the last frame in seconds; the first frame gets 0.
  Event<float> OnUpdate;
  Event<float> OnLateUpdate;
  Event<> OnQuit;

  // Runs frames until `Quit`, or `frames` of them when that is above 0; then raises OnQuit once.
  void Run(int64_t frames = 0);
  // One frame that takes `seconds`, for owners that keep the time themselves.
  void Step(float seconds);
  // Ends the loop after the current frame. Any thread and signal handlers may call it.
  void Quit() { quit_ = true; }

  int64_t FrameCount() const { return frames_; }

 private:
  std::atomic<bool> quit_{false};
  int64_t frames_ = 0;
};

}  // namespace QuarnCore::Engine
