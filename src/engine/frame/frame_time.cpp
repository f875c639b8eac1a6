#include "engine/frame/frame_time.h"

#include <cmath>

#include "core/errors.h"
#include "core/numbers/numbers.h"
#include "core/time/clock.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Engine {
namespace {

struct Times {
  const int64_t startTicks = Clock::Current().ElapsedTicks();
  int64_t frame = 0;
  float scale = 1;
  float seconds = 0;
  float unscaledSeconds = 0;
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

bool FrameTime::HasReached(double gameSeconds) {
  constexpr double kRounding = 1e-6;
  return GameSeconds() + kRounding >= gameSeconds;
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

void FrameTime::BeginFrame(float seconds) {
  Times& times = PerEngine<Times>();
  ++times.frame;
  times.unscaledSeconds = seconds;
  times.seconds = seconds * times.scale;
  times.gameSeconds += times.seconds;
}

bool FrameTime::TakeFixedStep() {
  int64_t& steps = PerEngine<Times>().fixedSteps;
  if (!HasReached(static_cast<double>(steps + 1) * FixedStepSeconds)) return false;
  ++steps;
  return true;
}

// In single precision a frame of whole milliseconds leaves no rest.
int32_t FrameMS::Next(float seconds) {
  float whole = 0, carried = 0;
  rest_ += std::modf(seconds * 1000, &whole);
  rest_ = std::modf(rest_, &carried);
  return TruncateToInt(whole + carried);
}

}  // namespace QuarnCore::Engine
