#pragma once

#include <cstdint>

#include "geometry/shapes/rectangle.h"

namespace QuarnCore::Engine {

// Settings that are only kept and read back.
struct ScreenSettings {
  static constexpr int32_t NeverSleep = -1;

  int32_t VerticalSync = 1;
  int32_t SleepSeconds = 0;
  int32_t Quality = 0;
  bool Batching = false;
  Geometry::RectangleF SafeArea{0, 0, 1080, 1920};
};

// The screen that nobody sees: 1080 x 1920 pixels at first, counted from the bottom left.
struct Screen {
  static int32_t Width();
  static int32_t Height();
  static Geometry::Vector2 Size();
  // The safe area becomes the whole of it. An ArgumentOutOfRangeError outside 1 to 8192.
  static void Resize(int32_t width, int32_t height);
  static ScreenSettings& Settings();
};

}  // namespace QuarnCore::Engine
