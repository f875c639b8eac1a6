#pragma once

#include <vector>

#include "engine/assets/color.h"
#include "engine/frame/frame_time.h"
#include "engine/scene/rotation.h"

namespace QuarnCore::Engine {

// Lines for developers, which are only kept: until the next frame begins, or for their seconds of game time.
struct DebugLines {
  struct Line {
    Vector3 From;
    Vector3 To;
    Color Tint;
    Countdown Left;
  };

  static void Add(const Vector3& from, const Vector3& to, const Color& tint = Color::White, float seconds = 0);
  static const std::vector<Line>& All();

  // ---- For the frame ----
  static void Expire();
};

}  // namespace QuarnCore::Engine
