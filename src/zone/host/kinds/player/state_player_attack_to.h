#pragma once

#include <optional>

#include "zone/host/states/state.h"
#include "zone/host/unit/movement/move_ai.h"

namespace QuarnCore::Game3D::Host {

// A player's walk to a point. It may be left for a fight and started again, until it is done.
class StatePlayerAttackTo : public State {
 public:
  StatePlayerAttackTo(InstanceUnit& owner, const Vector3& pos, bool attack)
      : State(owner), target(pos), is_attack(attack) {}

  bool IsDone() const { return !target; }
  // Whether the player may fight on the way.
  bool IsAttack() const { return is_attack; }

  std::string_view ClassName() const override { return "StatePlayerAttackTo"; }
  bool onBlock(State&) override { return true; }

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  bool IsOver(const MoveBlockResult& step) const;

  std::optional<Vector3> target;
  std::optional<MoveAI> moveAI;
  const bool is_attack;
};

}  // namespace QuarnCore::Game3D::Host
