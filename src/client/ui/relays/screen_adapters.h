#pragma once

#include "engine/scene/component.h"
#include "reflection/described.h"

// Two components that fit their object to the screen's shape at their start, and then destroy themselves.
namespace QuarnCore::Client {

// The canvas scaler matches the height on a screen that is taller than its reference size, else the width.
class CanvasScalerAdapter final : public Engine::Component {
 public:
  QUARN_DESCRIBED(CanvasScalerAdapter);

 private:
  void OnStart() override;
};

// The image covers the screen without distortion.
class ImageScaleAdapter final : public Engine::Component {
 public:
  // Its height over its width.
  float refRatio = 1.7777778f;

  QUARN_DESCRIBED(ImageScaleAdapter);

 private:
  void OnStart() override;
};

}  // namespace QuarnCore::Client
