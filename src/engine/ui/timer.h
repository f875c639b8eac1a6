#pragma once

#include <cstdint>
#include <functional>

namespace QuarnCore::Engine::Ui {

// Calls in the UI phase of a frame, at most one for each timer, by the unscaled time of the frames that follow. A
// failure is logged.
struct Timer {
  // Both give the timer's id, which is above 0. With 0 seconds the call comes in the next UI phase to begin.
  static int32_t After(float seconds, std::function<void()> call);
  static int32_t Every(float seconds, std::function<void()> call);
  static void Stop(int32_t id);

  // ---- For the frame ----
  static void AdvanceAll();
};

}  // namespace QuarnCore::Engine::Ui
