#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {
class TextMesh;
class Tween;
}  // namespace QuarnCore::Engine

// The built-in side of the runner game. Spawning, the score and the win are the scripts'. Main thread only.
namespace QuarnCore::Client::Runner {

// What stands in the soldiers' way. Its child "numText" shows its number, and "fx_boss" a hit; it needs neither.
class Obstruct final : public Engine::Component {
 public:
  // Values of `type`.
  static constexpr int32_t kGate = 2;      // multiplies a soldier by `param`
  static constexpr int32_t kTrap = 3;      // kills it
  static constexpr int32_t kObstacle = 4;  // has `param` hit points
  static constexpr int32_t kTarget = 100;  // the same, and each hit scores
  // Values of `moveType`; with 0 it stands still.
  static constexpr int32_t kSway = 1;   // by `moveParam` to the left, and back
  static constexpr int32_t kSwing = 2;  // through `moveParam` degrees, with a rest at each end
  static constexpr int32_t kSpin = 3;

  Ref<Engine::TextMesh> numText;
  Ref<Engine::Transform> fx_hurt;
  int32_t type = 0;
  int32_t param = 0;
  int32_t moveType = 0;
  int32_t moveParam = 0;
  std::function<void()> OnDestory;  // called once, by `DestroySelf`
  float moveSpeed = 4;              // units a second
  float rotateSpeed = 30;           // degrees a second

  void Init(int32_t newType, int32_t newParam, int32_t newMoveType, int32_t newMoveParam);
  void DoMove();
  Engine::Routine DoRotateIE();
  // Takes a hit point, if it has such; at the last it destroys itself.
  void GetHurt();
  void DestroySelf();

  QUARN_DESCRIBED(Obstruct);

 private:
  void OnStart() override;
  void OnDestroy() override { OnDestory = nullptr; }  // the script's function may hold this obstacle
  void StopMoving();
  // From the other end, in degrees.
  Ref<Engine::Tween> SwingTo(float end);
  void ShowNumber();
  void ShowHit();
  float HalfSwing() const { return static_cast<float>(moveParam / 2); }
};

}  // namespace QuarnCore::Client::Runner
