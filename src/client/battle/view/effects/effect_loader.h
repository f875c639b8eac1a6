#pragma once

#include <string>

#include "client/battle/vocabulary.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Battles {

// Effects and models are drawn at this share of their size.
inline constexpr float kEffectScale = 0.5f;

struct TestSkelderHelp {
  // A copy of the packaged object template that the zone's data names, or none when the game has no such template. A
  // time of 0, "play once", becomes the length of the first clip that it plays.
  static Ref<SceneObject> LoadEffect(const std::string& file, int32_t& timeMS);
};

// Settings that artists leave on an effect. Only kept.
class SkelderEffect final : public Engine::Component {
 public:
  std::string SkeletonDataName;
  std::string AnimationName;
  int32_t Layer = 0;

  QUARN_DESCRIBED(SkelderEffect);
};

}  // namespace QuarnCore::Client::Battles
