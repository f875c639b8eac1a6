/*
 * Works out the frame rate in the update, looks up the canvas objects in the fixed step, and draws
 * both in the GUI pass. The passes meet only in members: `format`, `target` and the ink of
 * `labStyle`, so drawing repeats what was last worked out. Each pass returns at once while the
 * debug switch is off, which leaves the last texts and the running sums as they were.
 */
#include "client/developer/fps_quelt.h"

#include <cstdio>

#include "client/developer/hollen_debug_gui.h"
#include "client/developer/signal_colors.h"
#include "engine/frame/frame_time.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Tools {

using Engine::FrameTime;

QUARN_DESCRIBE(FPSQuelt) {
  d.Class("Tools.FPSQuelt", Base<Engine::Component>);
  QUARN_FIELD(isEveryUpdate);
  QUARN_FIELD(updateInterval);
  QUARN_FIELD(FPSOnly);
  QUARN_FIELD(fomsSize);
  QUARN_FIELD(labRect);
  QUARN_FIELD(labRect2);
  QUARN_FIELD(labRect3);
  QUARN_FIELD(labRect6);
  QUARN_FIELD(target_varsion);
  QUARN_FIELD(actorPos);
}

void FPSQuelt::OnUpdate() {
  const float seconds = FrameTime::Seconds();
  if (!HollenDebugGUI::DEBUG_MODE || seconds <= 0) return;  // a frame without a length has no rate
  if (isEveryUpdate) return Show(1 / seconds);
  timeleft -= seconds;
  // Sums rates, not times, so each frame weighs the same: at scale 1, frames of 0.01 s and 0.03 s
  // give (100 + 33.3) / 2 = 66.7.
  accum += FrameTime::Scale() / seconds;
  ++frames;
  if (timeleft > 0) return;
  Show(accum / static_cast<float>(frames));
  accum = 0;
  frames = 0;
  // As `timeleft` starts at 0, the first measured frame is shown at once; full intervals follow.
  timeleft = updateInterval;
}

void FPSQuelt::OnFixedStep() {
  if (!HollenDebugGUI::DEBUG_MODE) return;
  const auto hits = Engine::CanvasPointer::HitsAt(Engine::Input::PointerPosition());
  const auto selected = Engine::CanvasPointer::Selected();
  target = "当前目标：" + (hits.empty() ? "无" : hits.front()->Name()) + "\n点击目标：" +
           (selected ? selected->Name() : "无");
}

void FPSQuelt::OnGui() {
  if (!HollenDebugGUI::DEBUG_MODE) return;
  Engine::Gui::Label(labRect, format, labStyle);
  Engine::Gui::Label(labRect2, target, labStyle);
  Engine::Gui::Label(labRect3, target_varsion, labStyle);
  Engine::Gui::Label(labRect6, actorPos, labStyle);
}

void FPSQuelt::Show(float fps) {
  char text[64];
  std::snprintf(text, sizeof text, "Fps:%.1f\n", double{fps});
  format = text;
  labStyle.Ink = fps < 10 ? SignalColors::Red : fps < 25 ? SignalColors::Yellow : SignalColors::Green;
}

}  // namespace QuarnCore::Client::Tools
