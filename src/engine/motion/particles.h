#pragma once

#include "engine/scene/component.h"

namespace QuarnCore::Engine {

// Stands for a particle effect: only whether it plays is kept. It starts whenever it begins to run.
class Particles final : public Component {
 public:
  // From the beginning.
  void Play() { playing_ = true, ++starts_; }
  void Stop() { playing_ = false; }
  bool IsPlaying() const { return playing_; }
  int32_t StartCount() const { return starts_; }

  QUARN_DESCRIBED(Particles);

 private:
  void OnEnable() override { Play(); }
  void OnDisable() override { Stop(); }

  bool playing_ = false;
  int32_t starts_ = 0;
};

}  // namespace QuarnCore::Engine
