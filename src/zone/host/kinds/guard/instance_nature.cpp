/*
 * Feeds a neutral unit's hits and steps into its Pursuit. A hit is recorded as hate and opens a
 * chase of the attacker, and an idle unit takes up the most hated enemy again. Init makes the
 * threat table, so it must run before the first hit or step.
 */
#include "zone/host/kinds/guard/instance_nature.h"

#include "zone/host/states/follow/state_follow_and_attack.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceNature) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceNature", Base<InstanceUnit>);
}

void InstanceNature::Init(const Host::AddUnit& add) {
  InstanceUnit::Init(add);
  pursuit_.Init();
}

bool InstanceNature::followAndAttack(InstanceUnit* target, AttackReason reason) {
  // Also refuses null, which MostHated returns when nobody can be got at.
  if (!pursuit_.Admit(target, reason)) return false;
  pursuit_.Start(*target);
  return true;
}

void InstanceNature::onDamaged(InstanceUnit& attacker, AttackSource& attack, int32_t reduceHP) {
  pursuit_.Hate().OnHitted(attacker, attack, reduceHP);
  followAndAttack(&attacker, AttackReason::Damaged);
}

void InstanceNature::onUpdateAI() {
  pursuit_.Update();
  if (States().CurrentIs(StateKind::Idle)) followAndAttack(pursuit_.MostHated(), AttackReason::Tracing);
  if (!pursuit_.LooksAgain()) return;
  // Not null here, since LooksAgain is true only while this chase is the running state.
  const Ref<StateFollowAndAttack> chase = pursuit_.Tracing();
  pursuit_.OnHeldUp(*chase);
  if (!pursuit_.Reach().CanGetAt(chase->TargetUnit())) DoSomething();
}

void InstanceNature::OnResetAI() {
  pursuit_.Clear();
  DoSomething();
}

void InstanceNature::ReleaseReferences() {
  pursuit_.ReleaseReferences();
  InstanceUnit::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
