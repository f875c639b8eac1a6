#pragma once

#include "core/event.h"
#include "core/time/time_expire.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/item_events.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/mirror/unit/buff_state.h"
#include "zone/mirror/unit/skill_action.h"

namespace QuarnCore::Game3D::Slave {

using PickTimer = TimeExpireOf<Ref<Zone::UnitStartPickObjectEvent>>;

// What a mirrored unit tells its views. Each is raised in the middle of the operation that causes it.
struct LayerUnitEvents {
  // The old value and the new one.
  using NumberChanged = Event<LayerUnit&, int32_t, int32_t>;
  NumberChanged OnHPChanged;
  NumberChanged OnMPChanged;
  NumberChanged OnMaxHPChanged;
  NumberChanged OnMaxMPChanged;
  NumberChanged OnMoneyChanged;

  // With the event that set the state, if one did. The first tick tells both states as they began.
  Event<LayerUnit&, UnitActionStatus, Ref<Zone::ObjectEvent>> OnActionChanged;
  Event<LayerUnit&, Text> OnSubActionChanged;

  // The id of the base skill, and those of all.
  Event<LayerUnit&, int32_t, ArrayList<int32_t>> OnSkillChanged;
  Event<LayerUnit&, Ref<SkillState>, Ref<Zone::UnitChantSkillEvent>> OnChantSkill;
  Event<LayerUnit&, Ref<SkillState>, Ref<Zone::UnitLaunchSkillEvent>> OnLaunchSkill;
  Event<LayerUnit&, Ref<SkillState>, uint8_t> OnSkillActionChanged;
  Event<LayerUnit&, Ref<ISkillAction>> OnSkillActionStart;  // also for each later action of the launch

  Event<LayerUnit&, Ref<BuffState>> OnBuffAdded;
  Event<LayerUnit&, Ref<BuffState>> OnBuffChanged;
  Event<LayerUnit&, Ref<BuffState>> OnBuffRemoved;

  Event<LayerUnit&, Ref<Zone::UnitDamageEvent>> OnDamage;
  Event<LayerUnit&, Ref<PickTimer>> OnStartPickObject;
  Event<LayerUnit&, Ref<Zone::UnitStopPickObjectEvent>> OnStopPickObject;
  Event<LayerUnit&, Ref<Zone::IUnitVisibleData>> OnVisibleChanged;
  Event<LayerUnit&, Text> OnScriptCommand;
  Event<LayerUnit&, Text, Any> OnEnvironmentVarChanged;

 protected:
  void ClearEvents() {
    ClearAllOf(*this, OnHPChanged, OnMPChanged, OnMaxHPChanged, OnMaxMPChanged, OnMoneyChanged, OnActionChanged,
               OnSubActionChanged, OnSkillChanged, OnChantSkill, OnLaunchSkill, OnSkillActionChanged,
               OnSkillActionStart, OnBuffAdded, OnBuffChanged, OnBuffRemoved, OnDamage, OnStartPickObject,
               OnStopPickObject, OnVisibleChanged, OnScriptCommand, OnEnvironmentVarChanged);
  }
};

}  // namespace QuarnCore::Game3D::Slave
