/*
 * Drops the subscribers of all the events in UnitEvents at once, leaving those of
 * UnitBindingEvents alone.
 */
#include "zone/host/unit/unit_events.h"

namespace QuarnCore::Game3D::Host {

void UnitEvents::ClearUnitEvents() {
  // An event added to UnitEvents has to be named here as well, or its subscribers stay.
  ClearAllOf(*this, OnEnvironmentVarChangeHandler, OnUpdate, OnHandleAction, OnHandleResetAI, OnRemoved, OnActivated,
             OnStateChanged, OnTransport, OnDamage, OnAttack_Prepare, OnAttack_Calculation, OnAttack, OnAttack_Kill,
             OnFallDown, OnDead, OnRebirth, TryPickUnit, OnPickUnit, OnGotInstanceItem, OnGotInventoryItem,
             OnLostInventoryItem, OnUseItem, OnTryAddSkill, OnSkillAdded, OnSkillRemoved, OnSkillChanged, OnLaunchSkill,
             OnSkillEnd, OnGotBuff, OnLoseBuff, OnLaunchAura, OnEnterAura, OnLeaveAura);
}

}  // namespace QuarnCore::Game3D::Host
