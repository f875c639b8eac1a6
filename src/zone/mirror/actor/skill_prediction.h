#pragma once

#include <optional>

#include "core/time/time_expire.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/mirror/unit/skill_action.h"

namespace QuarnCore::Game3D::Slave {

// A move of the actor that a skill's key frame starts: straight, at a changing speed, for a time.
class PreSkillStartMove {
 public:
  // The move's direction counts from the actor's facing.
  PreSkillStartMove(LayerPlayer& owner, const Zone::StartMove& move);

  bool IsEnd = false;
  bool IsNoneTouch;  // it passes through units

  int32_t TotalTimeMS() const { return hitMoveTime.TotalTimeMS(); }
  // From where it began.
  float TotalDistance() const { return total_distance_; }

  // With both, it ends that far from the target's body.
  void SetMoveTarget(const Ref<LayerUnit>& target, bool targetBodyBlock, float targetKeepRange);
  void Stop() { IsEnd = true; }
  // True when it has ended.
  bool Update(int32_t intervalMS);

 private:
  LayerPlayer& owner;
  const float startDirection;
  const float moveSpeedAdd;
  const float moveSpeedAcc;
  const float RotateSpeedSEC;
  const bool hasFly;
  const Vector3 startPos;
  float moveSpeedSEC;
  TimeExpire hitMoveTime;
  WeakRef<LayerUnit> moveTarget;
  float moveTargetKeepRange = 0;
  float total_distance_ = 0;
};

// A skill of an actor that the simulation moves is played like any unit's.
using PreSkillByServer = UnitSkillAction;

// A skill of an actor that the client moves: it also plays the moves of its key frames, follows its target, and lets
// the player steer as far as the present action allows.
class PreSkillByClient : public ISkillAction {
 public:
  PreSkillByClient(LayerPlayer& actor, Ref<SkillState> state);

  // The last input of the stick; the actor faces that way when the skill stops.
  Ref<Zone::UnitAxisAction> StopFaceTo;

  void onLaunch(const Ref<Zone::UnitLaunchSkillEvent>& e) override;
  void onStop() override;
  // The input of this tick, or none.
  void controlMoveTo(const Ref<Zone::UnitAxisAction>& axis);

 protected:
  bool nextAction(int32_t index) override;
  void doKeyFrame(const Zone::UnitActionData::KeyFrame& kf) override;
  void StepAction(int32_t intervalMS) override;

 private:
  void EndMove();
  bool TurnsGradually() const;
  // Where the target stands, unless it is the actor.
  std::optional<Vector2> TargetUnitPlace() const;

  LayerPlayer& ownerUnit;
  Ref<LayerUnit> targetUnit;
  std::optional<Vector2> targetPos;
  std::optional<Vector2> move_to;
  Ref<PreSkillStartMove> action_move_time;
};

}  // namespace QuarnCore::Game3D::Slave
