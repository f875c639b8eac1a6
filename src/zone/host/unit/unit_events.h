#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// What can be watched of a unit; the first argument is always the unit itself. Its disposal drops the subscribers.
struct UnitEvents {
  // (unit, the other one, HP taken, source)
  using HitEvent = Event<InstanceUnit&, InstanceUnit&, int32_t, AttackSource&>;

  // (unit, key, value)
  Event<InstanceUnit&, Text, Any> OnEnvironmentVarChangeHandler;
  Event<InstanceUnit&> OnUpdate;
  Event<InstanceUnit&, Ref<Zone::ObjectAction>> OnHandleAction;
  Event<InstanceUnit&> OnHandleResetAI;
  Event<InstanceUnit&> OnRemoved;
  Event<InstanceUnit&> OnActivated;
  // (unit, old state, new state)
  Event<InstanceUnit&, State*, State&> OnStateChanged;
  // (unit, where it was)
  Event<InstanceUnit&, Vector3> OnTransport;

  HitEvent OnDamage;
  HitEvent OnAttack_Prepare;
  HitEvent OnAttack_Calculation;
  HitEvent OnAttack;
  HitEvent OnAttack_Kill;
  Event<InstanceUnit&> OnFallDown;
  // (unit, killer)
  Event<InstanceUnit&, InstanceUnit&> OnDead;
  Event<InstanceUnit&> OnRebirth;

  // (unit, the one to be picked)
  VetoEvent<InstanceUnit&, InstanceUnit*> TryPickUnit;
  Event<InstanceUnit&, InstanceUnit&> OnPickUnit;

  Event<InstanceUnit&, InstanceItem&> OnGotInstanceItem;
  Event<InstanceUnit&, Ref<ItemTemplate>> OnGotInventoryItem;
  Event<InstanceUnit&, Ref<ItemTemplate>> OnLostInventoryItem;
  // (unit, item, its creator)
  Event<InstanceUnit&, Ref<ItemTemplate>, InstanceUnit&> OnUseItem;

  // A handler may replace the template, or set it to none.
  VetoEvent<InstanceUnit&, Ref<SkillTemplate>&> OnTryAddSkill;
  Event<InstanceUnit&, SkillState&> OnSkillAdded;
  Event<InstanceUnit&, SkillState&> OnSkillRemoved;
  // (unit, default skill, all skills)
  Event<InstanceUnit&, SkillState*, ArrayList<Ref<SkillState>>> OnSkillChanged;
  Event<InstanceUnit&, SkillState&> OnLaunchSkill;
  Event<InstanceUnit&, SkillState&> OnSkillEnd;

  Event<InstanceUnit&, BuffState&> OnGotBuff;
  Event<InstanceUnit&, BuffState&> OnLoseBuff;
  Event<InstanceUnit&, AuraState&> OnLaunchAura;
  Event<InstanceUnit&, AuraState&> OnEnterAura;
  Event<InstanceUnit&, AuraState&> OnLeaveAura;

 protected:
  void ClearUnitEvents();
};

// Its disposal leaves the subscribers of these; `ReleaseReferences` drops them.
struct UnitBindingEvents {
  Event<InstanceUnit&, Ref<Zone::UnitEventTemplate>> OnBindUnitEvt;
  // (unit, the template's id)
  Event<InstanceUnit&, int32_t> OnUnBindUnitEvt;
};

}  // namespace QuarnCore::Game3D::Host
