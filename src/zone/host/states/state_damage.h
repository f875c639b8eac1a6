#pragma once

#include "core/time/time_expire.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/states/body_sweep.h"
#include "zone/host/states/state.h"
#include "zone/host/unit/movement/hit_move_speed.h"

namespace QuarnCore::Game3D::Host {

// The unit reels from a hit: first it is thrown, if the hit does that, then it needs its time.
class StateDamage : public State {
 public:
  static constexpr KindOf<StateDamage, StateKind> kKind{StateKind::Damage};

  StateDamage(InstanceUnit& owner, const AttackSource& hit, InstanceUnit& from);

  std::string_view ClassName() const override { return "StateDamage"; }
  bool onBlock(State& newState) override;
  // The state that follows it in place of the unit's decision.
  void SetNextNoneControllable(Ref<State> state) { nextState = std::move(state); }

  bool IsHitMove() const { return hitMoveSpeed != nullptr; }
  bool IsFallingDown() const;
  bool IsKnockDown() const { return source.OutHasKnockDown; }
  bool IsDamageProtect() const { return source.Attack->IsDamageProtect; }
  int32_t DamageTimeMS() const { return damageExpire.TotalTimeMS(); }
  // What throws it: the spell or the attacker. None for a spell that is not known.
  InstanceZonePosition* HitMoveSource() const;

 protected:
  void onStart() override;
  void onUpdate() override;
  void onStop() override;

 private:
  bool onBlockNewDamage(const StateDamage& other) const;
  void StartHitMove();
  void doBodyAttack();
  void Land();
  void end();

  const AttackSource source;
  const Ref<InstanceUnit> attacker;
  float startDirection = 0;
  float rotateSpeedSEC = 0;
  bool isEnd = false;
  TimeExpire damageExpire;
  Ref<HitMoveSpeed> hitMoveSpeed;
  BodySweep sweep_;
  Ref<State> nextState;
};

}  // namespace QuarnCore::Game3D::Host
