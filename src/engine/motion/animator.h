#pragma once

#include <vector>

#include "core/collections/hash_map.h"
#include "engine/frame/frame_time.h"
#include "engine/motion/clip.h"
#include "engine/scene/component.h"

namespace QuarnCore::Engine {

// The states that an animator can be in: one for each clip.
struct AnimatorController : Object {
  Ref<ClipList> Clips;

  QUARN_DESCRIBED(AnimatorController);
};

// Plays one state on each layer, in game time and while it runs. It begins in the first state on layer 0.
class Animator final : public Component {
 public:
  static constexpr int32_t LayerCount = 32;

  Ref<AnimatorController> Controller;
  float Speed = 1;
  // Only kept.
  HashMap<std::string, float> Parameters;

  // An ArgumentError for a state or a layer that is not there.
  void Play(std::string_view state, int32_t layer = 0, float normalizedTime = 0);
  // These two are 0 for a layer without a state. The time counts rounds: 1.25 is a quarter into the second.
  int32_t StateHash(int32_t layer) const;
  float NormalizedTime(int32_t layer) const;
  // What StateHash gives for that state: the CRC-32 of "layer/state".
  static int32_t HashOf(std::string_view state, int32_t layer = 0);

  // ---- For the frame ----
  static void AdvanceAll();

  QUARN_DESCRIBED(Animator);

 private:
  struct Layer {
    Ref<Clip> state;
    double rounds = 0;
    Beginning began = {};
  };

  void OnEnable() override;
  void OnDisable() override;
  const Layer* Find(int32_t layer) const;

  std::vector<Layer> layers_;
};

}  // namespace QuarnCore::Engine
