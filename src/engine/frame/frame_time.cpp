#include "engine/frame/frame_time.h"

#include <cmath>

#include "core/errors.h"
#include "core/numbers/numbers.h"
#include "core/time/clock.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Engine {
namespace {

constexpr double kRounding = 1e-6;  // of frames in single precision

struct Times {
  const int64_t startTicks = Clock::Current().ElapsedTicks();
  int64_t frame = 0;
  float scale = 1;
  float seconds = 0;
  float unscaledSeconds = 0;
  float share = 1;
  double gameSeconds = 0;
  int64_t fixedSteps = 0;
};

}  // namespace

void FrameTime::Open() {
  PerEngine<Times>();
}

float FrameTime::Seconds() {
  return PerEngine<Times>().seconds;
}

float FrameTime::UnscaledSeconds() {
  return PerEngine<Times>().unscaledSeconds;
}

double FrameTime::GameSeconds() {
  return PerEngine<Times>().gameSeconds;
}

float FrameTime::RealSeconds() {
  const int64_t start = PerEngine<Times>().startTicks;
  return static_cast<float>(static_cast<double>(Clock::Current().ElapsedTicks() - start) / 1e7);
}

int64_t FrameTime::Frame() {
  return PerEngine<Times>().frame;
}

float FrameTime::Scale() {
  return PerEngine<Times>().scale;
}

void FrameTime::SetScale(float scale) {
  if (!(scale >= 0) || std::isinf(scale)) throw ArgumentOutOfRangeError("No time scale");
  PerEngine<Times>().scale = scale;
}

void FrameTime::BeginFrame(float seconds, float share) {
  Times& times = PerEngine<Times>();
  ++times.frame;
  times.share = share;
  times.unscaledSeconds = seconds;
  times.seconds = seconds * times.scale;
  times.gameSeconds += times.seconds;
}

bool FrameTime::TakeFixedStep() {
  Times& times = PerEngine<Times>();
  if (times.gameSeconds + kRounding < static_cast<double>(times.fixedSteps + 1) * FixedStepSeconds) return false;
  ++times.fixedSteps;
  return true;
}

float Beginning::Share() const {
  const Times& times = PerEngine<Times>();
  if (times.frame == frame_) return 0;
  return times.frame == frame_ + 1 ? times.share : 1;
}

bool Countdown::IsOver() const {
  return !(left_ > kRounding);
}

// In single precision a frame of whole milliseconds leaves no rest.
int32_t FrameMS::Next(float seconds) {
  float whole = 0, carried = 0;
  rest_ += std::modf(seconds * 1000, &whole);
  rest_ = std::modf(rest_, &carried);
  return TruncateToInt(whole + carried);
}

}  // namespace QuarnCore::Engine
