#pragma once

#include <atomic>
#include <cstdint>

#include "core/event.h"
#include "engine/platform/application.h"

namespace QuarnCore::Engine {

// The headless engine. At most one lives at a time; the thread that makes it is the main thread, and everything in this
// folder belongs to that thread unless its header says otherwise. Its end destroys every scene object and all that
// `PerEngine` holds, so that the next one starts from nothing. The phases of a frame are named in `RunPhases`.
class FrameLoop {
 public:
  explicit FrameLoop(ApplicationSettings settings = {});
  ~FrameLoop();
  FrameLoop(const FrameLoop&) = delete;
  FrameLoop& operator=(const FrameLoop&) = delete;

  // An InvalidOperationError when none lives.
  static FrameLoop& Current();
  // Any thread may ask these two.
  static bool Exists();
  static bool IsMainThread();

  // Frames a second that `Run` aims at; 0 runs without waiting.
  int32_t TargetFrameRate = 30;

  // For owners that are no components; each is raised after the components' call, with the frame's seconds.
  Event<float> OnUpdate;
  Event<float> OnLateUpdate;
  Event<> OnQuit;
  // At the engine's own end: the scene objects are gone, and what `PerEngine` holds still stands.
  Event<> OnEnd;

  // Runs frames until `Quit`, or `frames` of them when that is above 0; then calls `Finish`. The first frame takes no
  // time, every other one counts as 1 to 250 ms.
  void Run(int64_t frames = 0);
  // One frame that takes `seconds`, for owners that keep the time themselves. Not from inside a frame. `share` is the
  // part of them that came after the end of the frame before, where all that it began begins.
  void Step(float seconds, float share = 1);
  // Tells components and OnQuit that the application ends. Later calls do nothing.
  void Finish();

  // Ends the loop after the current frame. Any thread and signal handlers may call it.
  void Quit(int32_t exitCode = 0) {
    exitCode_ = exitCode;
    quit_ = true;
  }
  bool IsQuitting() const { return quit_; }
  int32_t ExitCode() const { return exitCode_; }

  // Of frames that have ended.
  int64_t FrameCount() const { return frames_; }

 private:
  void RunPhases(float seconds, float share);

  std::atomic<bool> quit_{false};
  std::atomic<int32_t> exitCode_{0};
  int64_t frames_ = 0;
  bool inFrame_ = false;
  bool finished_ = false;
};

}  // namespace QuarnCore::Engine
