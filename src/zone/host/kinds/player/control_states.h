#pragma once

#include <array>
#include <optional>

#include "zone/data/messages/actions/move_actions.h"
#include "zone/host/states/state.h"

// The four ways in which a client moves its player.
namespace QuarnCore::Game3D::Host {

class FallingDown;

// Sees every action of its player, so that it has the latest input also while it does not run, and after a death.
class IStateControllable : public State {
 public:
  virtual void OnControlAction(const Zone::ObjectAction& act) = 0;
  // Nobody holds the stick any more.
  virtual void LetGo() = 0;
  // Shows the unit's status again.
  virtual void OnReconnected();

 protected:
  explicit IStateControllable(InstanceUnit& owner) : State(owner) { MarkKind(StateKind::Controllable); }
  // Whether it moves the unit now.
  bool IsCurrent() const;
};

// The client moves it, and reports.
class StatePlayerUpdateMove : public IStateControllable {
 public:
  explicit StatePlayerUpdateMove(InstanceUnit& owner) : IStateControllable(owner) {}

  bool IsMove() const { return act && act->moves; }
  bool IsIdle() const { return act && !act->moves; }
  bool IsPosChanged() const;

  std::string_view ClassName() const override { return "StatePlayerUpdateMove"; }
  void OnControlAction(const Zone::ObjectAction& action) override;
  void LetGo() override;
  bool onBlock(State&) override { return true; }

 protected:
  void onStart() override { onUpdate(); }
  void onUpdate() override;
  void onStop() override { act.reset(); }

 private:
  struct Report {
    Vector3 pos;
    bool moves;
  };
  std::optional<Report> act;
};

// The zone moves it by the joystick.
class StatePlayerControlMove : public IStateControllable {
 public:
  explicit StatePlayerControlMove(InstanceUnit& owner) : IStateControllable(owner) {}

  bool IsMove() const { return has_input_ && mAction.distance != 0; }

  std::string_view ClassName() const override { return "StatePlayerControlMove"; }
  void OnControlAction(const Zone::ObjectAction& act) override;
  void LetGo() override { has_input_ = false; }
  bool onBlock(State&) override { return true; }

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  // Whether it has moved.
  bool Steer();

  Zone::UnitAxis3DAction mAction;
  bool has_input_ = false;
  bool is_3d_ = false;
};

// A jump that the joystick steers. Another jump in the air jumps again.
class StateControlJump : public IStateControllable {
 public:
  explicit StateControlJump(InstanceUnit& owner) : IStateControllable(owner) {}

  std::string_view ClassName() const override { return "StateControlJump"; }
  void OnControlAction(const Zone::ObjectAction& act) override;
  void LetGo() override { moveSpeed = 0; }
  void OnReconnected() override {}
  bool onBlock(State& newState) override;

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  float direction = 0;
  float moveSpeed = 0;
  float speedz = 0;
  float gravity = 0;
  Ref<FallingDown> falldown;
};

// A move that the client animates itself, such as climbing; gravity rests meanwhile. It needs no stick, and waits for a
// client that is gone.
class StatePlayerCustomAction : public IStateControllable {
 public:
  explicit StatePlayerCustomAction(InstanceUnit& owner) : IStateControllable(owner) {}

  std::string_view ClassName() const override { return "StatePlayerCustomAction"; }
  void OnControlAction(const Zone::ObjectAction& act) override;
  void LetGo() override {}
  bool onBlock(State& newState) override;

 protected:
  void onStart() override;
  void onUpdate() override {}
  void onStop() override;

 private:
  void Leap(const Zone::UnitJumpAction& jump);
  // Whether the unit still has the speed of the last leap.
  bool HasLeapSpeed() const;

  Text sub_state_;
  std::optional<float> leap_speed_;
  float speed_before_ = 0;
};

// A player keeps the same four for its whole life.
struct ControlStates {
  explicit ControlStates(InstanceUnit& player);
  // In the order in which they see an action.
  std::array<IStateControllable*, 4> All() const { return {Custom.get(), Move.get(), UpdateMove.get(), Jump.get()}; }

  const Ref<StatePlayerCustomAction> Custom;
  const Ref<StatePlayerControlMove> Move;
  const Ref<StatePlayerUpdateMove> UpdateMove;
  const Ref<StateControlJump> Jump;
};

// Turns the unit and puts it there, unless the terrain refuses.
void PlaceAsReported(InstanceUnit& unit, const Zone::UnitUpdatePosAction& report);

}  // namespace QuarnCore::Game3D::Host
