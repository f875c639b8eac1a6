#pragma once

#include <string>

#include "engine/immediate_gui/gui.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Tools {

// While the debug switch is on, shows the frame rate (red below 10, yellow below 25, else green) and the canvas objects
// under the pointer and last pressed.
class FPSQuelt final : public Engine::Component {
 public:
  // The rate of each frame, or else the mean over `updateInterval` seconds.
  bool isEveryUpdate = true;
  float updateInterval = 1;
  bool FPSOnly = false;  // only kept
  int32_t fomsSize = 20;
  // Where the four texts stand: the rate, what is under the pointer, and the two lines below.
  Geometry::RectangleF labRect{10, 70, 100, 20};
  Geometry::RectangleF labRect2{10, 200, 100, 20};
  Geometry::RectangleF labRect3{10, 300, 100, 20};
  Geometry::RectangleF labRect6{10, 360, 100, 20};
  // Two further lines, shown as they are.
  std::string target_varsion;
  std::string actorPos;

  QUARN_DESCRIBED(FPSQuelt);

 private:
  void OnStart() override { labStyle.FontSize = fomsSize; }
  void OnUpdate() override;
  void OnFixedStep() override;
  void OnGui() override;
  void Show(float fps);

  float accum = 0;
  int32_t frames = 0;
  float timeleft = 0;
  Engine::GuiStyle labStyle;
  std::string format;
  std::string target;
};

}  // namespace QuarnCore::Client::Tools
