#pragma once

#include <algorithm>
#include <cstdint>

namespace QuarnCore::Engine {

// Game time, which frames move on and the scale stretches, and real time, which is the core clock's.
//
// Who waits adds up the frames that he has lived through. None is longer than a quarter of a second, and what begins in
// one begins at its end, where players first see it. Only calendars, measurements and the delays of event scripts read
// a real clock.
struct FrameTime {
  static constexpr float FixedStepSeconds = 0.02f;

  // The length of the current frame, times the scale.
  static float Seconds();
  static float UnscaledSeconds();
  // The sum of `Seconds` over all frames so far.
  static double GameSeconds();
  // Since the engine was made.
  static float RealSeconds();
  // The number of the current frame, from 1; between frames that of the last one.
  static int64_t Frame();

  // 1 at first. A new one counts from the next frame on; a negative one is an ArgumentOutOfRangeError.
  static float Scale();
  static void SetScale(float scale);

  // ---- For the frame ----
  static void Open();
  // `share` is the part of the frame's length that came after the end of the frame before.
  static void BeginFrame(float seconds, float share);
  // Whether one more fixed step is due.
  static bool TakeFixedStep();
};

// The end of the frame in which something began that moves by itself. That frame adds nothing to its time, and the next
// one only what came after that end.
class Beginning {
 public:
  // What the current frame adds.
  float Seconds() const { return Share() * FrameTime::Seconds(); }
  float UnscaledSeconds() const { return Share() * FrameTime::UnscaledSeconds(); }
  bool IsInThisFrame() const { return frame_ == FrameTime::Frame(); }

 private:
  float Share() const;

  int64_t frame_ = FrameTime::Frame();
};

// What is left of somebody's wait. He calls one of the two `Advance` once a frame; both tell whether it is over.
class Countdown {
 public:
  explicit Countdown(float seconds) : left_(seconds) {}

  bool Advance() { return Take(began_.Seconds()); }
  bool AdvanceUnscaled() { return Take(began_.UnscaledSeconds()); }
  bool IsOver() const;
  // Another round, which begins where the last one was over, but no earlier than now.
  void Prolong(float seconds) { left_ = std::max(0.0, left_ + seconds); }
  const Beginning& Began() const { return began_; }

 private:
  bool Take(float seconds) { return left_ -= seconds, IsOver(); }

  double left_;
  Beginning began_;
};

// Frames for owners that count in whole milliseconds: the rest of one goes to the next.
class FrameMS {
 public:
  int32_t Next(float seconds);

 private:
  float rest_ = 0;
};

}  // namespace QuarnCore::Engine
