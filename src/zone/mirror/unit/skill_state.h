#pragma once

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/data/state/skill_active_state.h"
#include "zone/data/templates/skill_template.h"
#include "zone/mirror/vocabulary.h"

namespace QuarnCore::Game3D::Slave {

using GameData::Data::SkillActiveState;

// One skill of a unit: its cool-down, whether it may be used, and its step in a combination. A new one is ready.
class SkillState {
 public:
  SkillState(Ref<Zone::SkillTemplate> data, LayerUnit& owner);

  const Ref<Zone::SkillTemplate> Data;
  int32_t CurrentActionID = 0;

  // None once the unit is gone.
  Ref<LayerUnit> Owner() const { return owner_.lock(); }
  int32_t FullCDTimeMS() const { return total_cd_time_ms; }
  int32_t PassTimeMS() const { return pass_time_ms; }
  int32_t StopTimeMS() const { return stop_time_ms; }
  // 1 is ready, which a skill that cools down with its action always is.
  float CDPercent() const { return Data->IsCoolDownWithAction ? 1 : percent; }
  bool IsCD() const { return CDPercent() < 1; }
  float ActionSpeed() const { return action_speed; }
  SkillActiveState ActiveState() const { return current_state; }
  bool IsActive() const {
    return current_state == SkillActiveState::Active || current_state == SkillActiveState::ActiveAndHide;
  }
  bool IsPauseOnDeactive() const { return current_state == SkillActiveState::DeactiveAndPause; }

  // Whether it is active, ready and can be paid for.
  bool TryLaunch() const;
  // The action that the next launch plays.
  uint8_t NextAction() const;
  // The cool-down of a launch made now.
  int32_t ToFullTimeCD() const;

  void Launch(const Zone::UnitLaunchSkillEvent& evt);
  void SetActive(SkillActiveState state) { current_state = state; }
  void ChangeAction(int32_t step) { CurrentActionID = step; }
  void PlayerStop() { stop_time_ms = pass_time_ms; }
  // CDPercent follows these three in the next tick.
  void ClearCD() { pass_time_ms = total_cd_time_ms; }
  void DecreaseCD(int32_t ms);
  void DecreaseCD_Pct(float pct);
  void SetPassTime(int32_t passTime);
  void TimeChange(const Zone::PlayerSkillTimeChangedEvent& e);
  void Update(int32_t intervalMS);

 private:
  const WeakRef<LayerUnit> owner_;
  SkillActiveState current_state = SkillActiveState::Active;
  int32_t total_cd_time_ms;
  int32_t pass_time_ms;
  int32_t stop_time_ms;  // the pass time at which it last stopped, or came off its cool-down
  float percent = 1;
  float action_speed = 1;
};

// A unit's skills by template id, and in the order they were put.
class SkillMap {
 public:
  int32_t Count() const { return list_.Count(); }
  auto Keys() const { return map_.Keys(); }
  const ArrayList<Ref<SkillState>>& Skills() const { return list_; }
  const Ref<SkillState>& GetAt(int32_t i) const { return list_[i]; }
  Ref<SkillState> Get(int32_t id) const { return map_.Get(id); }
  bool ContainsKey(int32_t id) const { return map_.ContainsKey(id); }

  // One that replaces another goes to the end.
  void Put(const Ref<SkillState>& state);
  Ref<SkillState> RemoveByKey(int32_t id);
  void Clear();

 private:
  HashMap<int32_t, Ref<SkillState>> map_;
  ArrayList<Ref<SkillState>> list_;
};

}  // namespace QuarnCore::Game3D::Slave
