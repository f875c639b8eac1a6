#pragma once

#include <string>

#include "engine/assets/color.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Shows the frame rate and the ping at the top right of the screen; the key P hides and shows them. With the channel
// SDK it shows nothing.
class FpsLogic final : public Engine::Component {
 public:
  // Nothing measures it.
  static int32_t GetPingValue() { return 0; }
  static Engine::Color PingColor(int32_t ping);

  QUARN_DESCRIBED(FpsLogic);

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnGui() override;

  bool m_showFps = true;
  int32_t m_pressTimer = 10;  // passes until the key counts again
  float _mAfterTime = 0;
  int32_t _mFps = 0;
  std::string _mFpsStr = "0";
};

}  // namespace QuarnCore::Client
