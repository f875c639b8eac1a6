#pragma once

#include "core/time/time_expire.h"
#include "zone/host/states/state.h"
#include "zone/host/unit/movement/move_ai.h"

namespace QuarnCore::Game3D::Host {

// Walks from one random place to the next, for a time.
class StateWander : public State {
 public:
  const MoveBlockResult& LastMoveResult() const { return mLastResult; }

 protected:
  StateWander(InstanceUnit& owner, int32_t timeMS, UnitActionStatus shown);

  // None keeps the way that it has.
  virtual const VoxelLayer* FindTargetPos() = 0;
  void onStart() override;
  void onUpdate() override;

  TimeExpire mExpire;

 private:
  const UnitActionStatus shown_;
  MoveAI mMoveAI;
  MoveBlockResult mLastResult;
};

// A stroll around a point.
class StateIdleMove : public StateWander {
 public:
  StateIdleMove(InstanceUnit& owner, const Vector3& centre, int32_t timeMS, float range);

  std::string_view ClassName() const override { return "StateIdleMove"; }
  bool onBlock(State&) override { return true; }

 protected:
  const VoxelLayer* FindTargetPos() override;

 private:
  const Vector3 mOrginPos;
  const float mRange;
};

// One that the unit's controller can't end. A hit only interrupts it.
class StateMoveNoneControllable : public StateWander {
 public:
  bool onBlock(State& newState) override;

 protected:
  StateMoveNoneControllable(InstanceUnit& owner, int32_t timeMS, UnitActionStatus shown);
};

class StateEscape : public StateMoveNoneControllable {
 public:
  // A distance that is not above 0 stands for the template's guard range.
  StateEscape(InstanceUnit& owner, int32_t timeMS, float distance);

  std::string_view ClassName() const override { return "StateEscape"; }

 protected:
  const VoxelLayer* FindTargetPos() override;

 private:
  const float mDistance;
};

class StateChaos : public StateMoveNoneControllable {
 public:
  StateChaos(InstanceUnit& owner, int32_t timeMS) : StateMoveNoneControllable(owner, timeMS, UnitActionStatus::Chaos) {}

  std::string_view ClassName() const override { return "StateChaos"; }

 protected:
  const VoxelLayer* FindTargetPos() override;
};

}  // namespace QuarnCore::Game3D::Host
