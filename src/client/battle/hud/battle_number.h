#pragma once

#include <vector>

#include "client/battle/vocabulary.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {
class CanvasText;
}

namespace QuarnCore::Client::Battles {

// Plain floating numbers, for a scene without the HUD's package: copies of a text on a canvas, which rise by a pixel a
// frame.
class BattleNumber final : public Engine::Component {
 public:
  struct NumUnit {
    Ref<SceneObject> t;
    int32_t TimeCount;  // frames left
  };

  Ref<Engine::CanvasText> num;
  Ref<Camera> BattleCamera;
  std::vector<NumUnit> Gos;
  bool isPause = false;

  void Play(int32_t n, const Vector3& p);
  void Pause(bool p) { isPause = p; }
  // Also ends the pause.
  void Clear();

  QUARN_DESCRIBED(BattleNumber);

 private:
  void OnUpdate() override;
};

}  // namespace QuarnCore::Client::Battles
