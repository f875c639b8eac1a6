#pragma once

#include "zone/host/states/follow/state_follow.h"

namespace QuarnCore::Game3D::Host {

class StateMove;

// Chases a unit into the reach of a skill, and launches skills at it. A skill that does not start from there is passed
// over, and the chase goes on into the reach of the default one. The same state goes on after a step back.
class StateFollowAndAttack : public StateFollow {
 public:
  StateFollowAndAttack(InstanceUnit& owner, InstanceUnit& victim, CastTarget expected, bool autoFocus);

  bool IsAutoFocusNearTarget;
  // Whether another skill may stand in for the expected one.
  bool IsLaunchRandomSkill = true;

  std::string_view ClassName() const override { return "StateFollowAndAttack"; }
  bool IsActive() const override;
  // A target that the skill does not reach is out of both ranges, however near it is. Who gets no nearer for some
  // seconds makes do with the larger one.
  bool CheckTargetInMinRange() const override;
  bool CheckTargetInMaxRange() const override { return StateFollow::CheckTargetInMaxRange() && IsInReach(); }
  InstanceUnit& TargetUnit() const;
  CastTarget ExpectTarget() const { return expectTarget; }
  SkillState* ExpectSkillState() const { return launchSkill.get(); }
  // Takes over the skill's kind of target, too.
  void SetExpectSkillState(SkillState* skill);
  // Without one, the unit's default skill; may be none.
  const SkillTemplate* ExpectSkill() const;

 protected:
  // The skill that was launched, or none.
  virtual const SkillTemplate* TryLaunchSkill();
  virtual bool OnEndAdjustKeepRange(StateMove& move);

  void onStart() override;
  void onUpdate() override;
  void onUpdateFollowed() override;

 private:
  static constexpr int32_t kPatienceMS = 5000;

  void Expect(SkillState* skill);
  Ref<SkillState> ApproachSkill() const;
  bool IsInReach() const;
  void resetMaxMinRange();
  void MaybeStepBack(const SkillTemplate& skill);

  CastTarget expectTarget;
  TimeInterval checkAdjustLaunchSkillTime{0};
  Ref<SkillState> launchSkill;
  bool passed_over_ = false;  // the expected skill
  // Into whose reach it goes, and whose ranges it has; none for the touch of the bodies.
  Ref<SkillState> approach_;
  TimeExpire patience_{kPatienceMS};
  bool can_attack = true;
};

}  // namespace QuarnCore::Game3D::Host
