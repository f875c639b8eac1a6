#pragma once

#include <vector>

namespace QuarnCore::Engine {

// A smooth function through keys with slopes; level before the first key and behind the last.
struct Curve {
  struct Point {
    float Time = 0;
    float Value = 0;
    float InTangent = 0;
    float OutTangent = 0;
  };

  std::vector<Point> Keys;  // by rising time

  // 0 without keys.
  float At(float time) const;
};

}  // namespace QuarnCore::Engine
