#pragma once

#include <cstdint>

namespace QuarnCore::Engine {

// Game time, which frames move on and the scale stretches, and real time, which is the core clock's.
struct FrameTime {
  static constexpr float FixedStepSeconds = 0.02f;

  // The length of the current frame, times the scale.
  static float Seconds();
  static float UnscaledSeconds();
  // The sum of `Seconds` over all frames so far.
  static double GameSeconds();
  // Whether game time has come that far, but for the rounding of single-precision frames.
  static bool HasReached(double gameSeconds);
  // Since the engine was made.
  static float RealSeconds();
  // The number of the current frame, from 1; between frames that of the last one.
  static int64_t Frame();

  // 1 at first. A new one counts from the next frame on; a negative one is an ArgumentOutOfRangeError.
  static float Scale();
  static void SetScale(float scale);

  // ---- For the frame ----
  static void Open();
  static void BeginFrame(float seconds);
  // Whether one more fixed step is due.
  static bool TakeFixedStep();
};

// The moment at which something that moves by itself began. A frame's length has passed before anything happens in the
// frame, so the one in which it began adds nothing to its time.
class Beginning {
 public:
  // What the current frame adds.
  float Seconds() const { return IsNow() ? 0 : FrameTime::Seconds(); }
  float UnscaledSeconds() const { return IsNow() ? 0 : FrameTime::UnscaledSeconds(); }

 private:
  bool IsNow() const { return frame_ == FrameTime::Frame(); }

  int64_t frame_ = FrameTime::Frame();
};

// Frames for owners that count in whole milliseconds: the rest of one goes to the next.
class FrameMS {
 public:
  int32_t Next(float seconds);

 private:
  float rest_ = 0;
};

}  // namespace QuarnCore::Engine
