#pragma once

#include "zone/host/states/state.h"

namespace QuarnCore::Game3D::Host {

// Steps out of the way of a unit that has walked into it, by its own body's size.
class StateMoveAway : public State {
 public:
  // One draw.
  StateMoveAway(InstanceUnit& owner, const InstanceUnit& mover);

  std::string_view ClassName() const override { return "StateMoveAway"; }
  bool onBlock(State&) override { return true; }

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  Vector2 target;
};

}  // namespace QuarnCore::Game3D::Host
