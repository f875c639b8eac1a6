#pragma once

#include <optional>

#include "zone/host/states/state.h"
#include "zone/host/unit/movement/move_ai.h"

namespace QuarnCore::Game3D::Host {

class InstancePet;

// The point of the ground under a unit that jumps; none for another.
std::optional<Vector3> GroundUnderJump(const InstanceUnit& unit);

// A pet walks to its master, and is put there when it finds no way. Until it has arrived only death stops it.
class StateFollowMaster : public State {
 public:
  StateFollowMaster(InstancePet& pet, InstanceUnit& master);

  std::string_view ClassName() const override { return "StateFollowMaster"; }
  bool onBlock(State& newState) override;

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  bool HasArrived() const;
  void GiveUpWalking();

  InstancePet& pet_;
  const Ref<InstanceUnit> master;
  MoveAI move;
  std::optional<Vector3> destPos;  // in place of a master that was in the air at the start
  TimeExpire holdTime{0};          // runs while there is no way
};

}  // namespace QuarnCore::Game3D::Host
