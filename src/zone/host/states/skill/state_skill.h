#pragma once

#include <optional>

#include "core/time/time_expire.h"
#include "zone/data/helpers/popup_key_frames.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/host/states/body_sweep.h"
#include "zone/host/states/state.h"
#include "zone/host/unit/movement/hit_move_speed.h"
#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

// One launch of a skill: its chant, then its actions in turn, each with its key frames and its way of moving.
// The zone steers it, unless the unit is a player whose client predicts its skills.
class StateSkill : public State {
 public:
  static constexpr KindOf<StateSkill, StateKind> kKind{StateKind::Skill};

  // What the running action allows; a key frame may change it.
  struct ActionStatus {
    bool IsControlMoveable = false;
    bool IsControlFaceable = false;
    bool IsCancelableBySkill = false;
    bool IsCancelableByMove = false;
    bool IsNoneBlock = false;  // a hit does not interrupt it
    bool IsNoneTouch = false;  // its dashes pass other bodies
    bool IsFaceToTarget = false;
  };

  StateSkill(InstanceUnit& owner, Ref<SkillState> performed, LaunchSkillParam launch);

  ActionStatus Status;
  float ActionSpeed;
  // Raised once, when the actions begin.
  Event<StateSkill&> OnSkillLaunched;

  std::string_view ClassName() const override { return "StateSkill"; }
  bool IsCounterSkill() const override { return SkillData().IsCounter; }
  SkillState& Skill() const { return *skill; }
  const SkillTemplate& SkillData() const { return *skill->Data(); }
  const LaunchSkillParam& StartParam() const { return param; }
  InstanceUnit* TargetUnit() const { return targetUnit.get(); }
  bool IsDone() const { return is_done; }
  bool IsChanting() const { return chantExpire.has_value(); }
  bool IsCancelableBySkill() const { return Status.IsCancelableBySkill; }
  bool IsCancelableByMove() const { return Status.IsCancelableByMove; }
  bool IsControlMoveable() const { return Status.IsControlMoveable; }
  bool IsControlFaceable() const { return Status.IsControlFaceable; }
  bool IsStartMove() const { return start_move && !start_move->IsEnd(); }
  int32_t ActionTotalTimeMS() const { return SkillData().ActionQueueTimeMS(); }
  int32_t CurrentActionIndex() const { return current_action ? next_action_ - 1 : 0; }
  int32_t CurrentPassTimeMS() const { return current_pass_time; }

  // Whether it can be performed now; asked once, before it is offered.
  bool tryLaunch();
  bool CanBlockByNewSkill(const SkillTemplate& other) const;
  bool onBlock(State& newState) override;
  // Ends it, for that state or else for the unit's decision.
  void block(Ref<State> newState);

  // ---- The player's input while the zone steers it; no axis stops the move ----

  void controlMoveTo(float x, float y);
  void controlMoveTo(const Zone::UnitAxisAction* axis);
  void controlFaceTo(float x, float y);
  // And while the client does.
  void doUpdatePosByClient(const Zone::UnitUpdatePosAction& action);

 protected:
  void onStart() override;
  void onUpdate() override;
  void onStop() override;
  void Disposing() override;

 private:
  using Action = Zone::UnitActionData;
  using KeyFrame = Action::KeyFrame;

  template <class Flags>
  void TakeStatus(const Flags& from) {
    Status = {from.IsControlMoveable, from.IsControlFaceable, from.IsCancelableBySkill, from.IsCancelable,
              from.IsNoneBlock,       from.IsNoneTouch,       from.IsFaceToTarget};
  }

  // state_skill.cpp
  bool Chant();
  void beginLaunch();
  void FocusNearTarget(bool mayTurn);
  bool nextAction();
  void EndAction();
  void SkipToNextAction();
  void AdvanceClock();
  void Finish();
  // The target, unless that is the caster.
  InstanceUnit* OtherTarget() const { return targetUnit.get() != &unit ? targetUnit.get() : nullptr; }

  // key_frames.cpp
  void RunKeyFrames();
  void doKeyFrame(const KeyFrame& frame);
  void doHitAttack(const Ref<Zone::AttackProp>& attack);
  void AttackInShape(const Action::AttackShape& shape, AttackSource& source);
  void AttackListed(AttackSource& source);
  void LaunchAtListed(const Ref<Zone::LaunchSpell>& spell);
  void LaunchAtTarget(const Ref<Zone::LaunchSpell>& spell);
  void StartDash(const Zone::StartMove& move);
  void Blink(const Zone::BlinkMove& blink);

  // action_moves.cpp
  static bool TurnsAtOnce(const Action& action);
  void FaceTarget(const Action& action);
  void RunMoves(const Action& action);
  void StopMoves();
  std::optional<Vector3> getTargetPos(const Action& action) const;
  bool TouchesTarget() const;
  bool startMoveToTarget(const Action& action);
  void doMoveToTarget(const Action& action);
  void startJumpToTarget(const Action& action);
  void doMove();
  void doBodyHit(const Action& action);
  void PushOthersAside();

  const Ref<SkillState> skill;
  LaunchSkillParam param;
  Ref<InstanceUnit> targetUnit;
  bool is_done = false;
  std::optional<TimeExpire> chantExpire;

  // The actions still to run are those of the template in [next_action_, end_action_).
  int32_t next_action_ = 0;
  int32_t end_action_ = 0;
  const Action* current_action = nullptr;
  GameData::Helper::PopupKeyFrames<KeyFrame> current_frames;
  int32_t current_pass_time = 0;
  MultiTimeLine::Countdown none_block_;  // of the running action

  std::optional<Vector2> move_to;
  std::optional<float> StopFaceTo;
  Ref<HitMoveSpeed> start_move;
  Vector3 body_hited_last_pos;
  BodySweep sweep_;
  Ref<IVoxelWayPoint> move_to_target_path;
  float jump_to_target_speed_sec = 0;
  Vector2 jump_to_target_pos;
};

}  // namespace QuarnCore::Game3D::Host
