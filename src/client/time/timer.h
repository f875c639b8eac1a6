#pragma once

#include "engine/scene/component.h"

namespace QuarnCore::Client {

// Gives the time manager its pass in every frame. It lives on the object "timer" for as long as there are timers.
class Timer final : public Engine::Component {
 public:
  // Nothing happens when one is alive, and when none is.
  static void CreateTimer();
  static void Dispose();

 private:
  void OnCreate() override;
  void OnLateUpdate() override;
};

}  // namespace QuarnCore::Client
