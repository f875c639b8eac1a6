/*
 * Holds a size and settings per engine, with no real display behind them. Resize checks both sides
 * before it changes either, and resets the safe area; Settings hands out a reference to the kept
 * state itself, so writes through it last.
 */
#include "engine/view/screen.h"

#include "core/errors.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Engine {
namespace {

struct ScreenState {
  int32_t width = 1080;
  int32_t height = 1920;
  ScreenSettings settings;
};

}  // namespace

int32_t Screen::Width() {
  return PerEngine<ScreenState>().width;
}

int32_t Screen::Height() {
  return PerEngine<ScreenState>().height;
}

Geometry::Vector2 Screen::Size() {
  return {static_cast<float>(Width()), static_cast<float>(Height())};
}

void Screen::Resize(int32_t width, int32_t height) {
  if (width < 1 || width > 8192 || height < 1 || height > 8192) throw ArgumentOutOfRangeError("No size of a screen");
  ScreenState& screen = PerEngine<ScreenState>();
  screen.width = width;
  screen.height = height;
  // Size() reads the same state, so the new width and height have to be stored first.
  screen.settings.SafeArea = {0, 0, Size().X, Size().Y};
}

ScreenSettings& Screen::Settings() {
  return PerEngine<ScreenState>().settings;
}

}  // namespace QuarnCore::Engine
