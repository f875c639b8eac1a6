#pragma once

#include "client/battle/battle_zone.h"
#include "engine/frame/frame_time.h"

namespace QuarnCore::Client::Battles {

class HollenBattle;

// One battle without scripts, for the zone's designers. The program's first argument names it:
//
//   -CustomArgs:ResPath=/data/game;MapID=10001
//
// Without such an argument its creation fails, and no battle runs.
class SampleBattle final : public Engine::Component {
 public:
  int32_t SceneID = 10000;  // only kept
  Ref<SceneObject> SceneRoot;
  Ref<SceneObject> UnitRoot;
  Ref<SceneObject> CameraRoot;

  Ref<Editor::EditorTemplates> Templates;
  Ref<HollenBattle> Battle;

  QUARN_DESCRIBED(SampleBattle);

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

  int32_t mapID_ = 0;
  Engine::FrameMS frameMS_;
};

}  // namespace QuarnCore::Client::Battles
