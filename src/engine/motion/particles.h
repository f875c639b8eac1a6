#pragma once

#include "engine/scene/component.h"

namespace QuarnCore::Engine {

// Stands for a particle effect: only whether it plays is kept. It starts whenever it begins to run.
class Particles final : public Component {
 public:
  void Play() { playing_ = true; }
  void Stop() { playing_ = false; }
  bool IsPlaying() const { return playing_; }

  QUARN_DESCRIBED(Particles);

 private:
  void OnEnable() override { Play(); }
  void OnDisable() override { Stop(); }

  bool playing_ = false;
};

}  // namespace QuarnCore::Engine
