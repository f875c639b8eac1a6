/*
 * Counts updates to measure the frame rate and draws the result as text. `OnStart` opens the first
 * sample, `OnUpdate` closes one at the first update after at least half a second, and `OnGui`
 * draws the latest text and handles the key.
 */
#include "client/developer/fps_logic.h"

#include "client/developer/signal_colors.h"
#include "client/sdk/channel/tolva_sdk_mgr.h"
#include "core/numbers/numbers.h"
#include "engine/frame/frame_time.h"
#include "engine/immediate_gui/gui.h"
#include "engine/input/input.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(FpsLogic) {
  d.Class("FpsLogic", Base<Engine::Component>);
}

// 100 is still green, 101 to 999 are yellow, and 1000 is red.
Engine::Color FpsLogic::PingColor(int32_t ping) {
  return ping <= 100 ? SignalColors::Green : ping < 1000 ? SignalColors::Yellow : SignalColors::Red;
}

void FpsLogic::OnStart() {
  _mAfterTime = Engine::FrameTime::RealSeconds();
}

void FpsLogic::OnUpdate() {
  constexpr float kSampleSeconds = 0.5f;
  ++_mFps;
  const float now = Engine::FrameTime::RealSeconds();
  if (now - _mAfterTime < kSampleSeconds) return;
  // Divides by the time that really passed: 31 updates in 0.52 seconds show as 59.
  _mFpsStr = "FPS:" + std::to_string(TruncateToInt(static_cast<float>(_mFps) / (now - _mAfterTime)));
  _mFps = 0;
  _mAfterTime = now;
}

void FpsLogic::OnGui() {
  constexpr int32_t kFontSize = 40;
  if (TolvaSDKMgr::isTolvaSDK()) return;
  if (m_pressTimer > 0) --m_pressTimer;
  if (m_showFps) {
    const auto x = static_cast<float>(Engine::Screen::Width() - 200);
    const int32_t ping = GetPingValue();
    Engine::Gui::Label({x, 0, 100, 100}, _mFpsStr, {kFontSize, SignalColors::Red});
    Engine::Gui::Label({x, 50, 100, 100}, "Ping:" + std::to_string(ping), {kFontSize, PingColor(ping)});
  }
  if (Engine::Input::WentDown(Engine::Key::P) && m_pressTimer == 0) {
    // The next nine passes ignore the key, and the tenth accepts it again.
    m_pressTimer = 10;
    m_showFps = !m_showFps;
  }
}

}  // namespace QuarnCore::Client
