#pragma once

#include <optional>

#include "client/events/event_manager.h"
#include "core/collections/array_list.h"
#include "engine/scene/component.h"
#include "engine/scene/rotation.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {
class Body;
class Collider;
}  // namespace QuarnCore::Engine

namespace QuarnCore::Client::Runner {

class Obstruct;

// A soldier, as large as its hit points. It runs along the lane, the player's toward -z and the enemy's toward +z, and
// tells the scripts what befalls it by the events "Event.MiniGame.*". Its object has a body and a capsule, and as
// children a model, "ying" (the shadow) and "fx_blue" (its death).
class SoldierCtrl final : public Engine::Component {
 public:
  using Place = Ref<Engine::Transform>;

  // Values of `Faction`.
  static constexpr int32_t kPlayer = 1;
  static constexpr int32_t kEnemy = 2;
  // Values of `targetDir`.
  static constexpr int32_t kAlongLane = 1;
  static constexpr int32_t kToTarget = 2;

  Ref<Engine::Body> rigidbody;
  int32_t Faction = 0;
  int32_t Hp = 0;
  int32_t targetDir = 0;
  Place targetRoot;                                                // its children are the targets
  Ref<ArrayList<int32_t>> copyRecord = New<ArrayList<int32_t>>();  // the gates that it has passed
  float speed = 5;
  bool startMove = false;
  Engine::Vector3 dir;  // its way in one fixed step

  void Birth(const Engine::Vector3& birthPos, int32_t hp, int32_t faction, Place targetBoss);
  // Each call turns an enemy on the lane round.
  void Move();
  // The nearest across the lane, or none.
  Place GetTarget() const;
  // Stops where it is.
  void OnBattleEnd();

  // Once for each gate, it becomes `num` soldiers.
  void CopySelf(int32_t instId, int32_t num);
  void GetHurt();
  void Death();
  void SetScale();

  void OnCollisionEnter(const Engine::Collider& other);
  void OnTriggerEnter(const Engine::Collider& other);

  QUARN_DESCRIBED(SoldierCtrl);

 private:
  void OnStart() override;
  void OnFixedStep() override;
  void OnOverlap(const Engine::Overlap& overlap) override;
  void OnDestroy() override { onBattleEnd_.reset(); }

  void HeadForTarget();
  void Enter(Obstruct& obstruct);
  void TradeHits(Obstruct& obstruct);

  std::optional<BusSubscription> onBattleEnd_;
};

}  // namespace QuarnCore::Client::Runner
