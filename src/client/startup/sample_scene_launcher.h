#pragma once

#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// For a developer's scene: at its start it loads the game editor's data, two folders above the data folder, and builds
// a local battle on one scene of it. Nothing steps that battle, so it only shows whether the data will do.
class SampleSceneLauncher final : public Engine::Component {
 public:
  int32_t SceneID = 10000;

  QUARN_DESCRIBED(SampleSceneLauncher);

 private:
  void OnStart() override;
};

}  // namespace QuarnCore::Client
