#pragma once

#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

// The list of a unit's skills, and the operations on their cooldowns. Every change reaches the client.
class UnitSkills {
 public:
  explicit UnitSkills(InstanceUnit& unit) : unit_(unit) {}

  // In the order they were added.
  const ArrayList<Ref<SkillState>>& SkillStatus() const;
  SkillState* GetSkillState(int32_t skillID) const;
  // None for a unit without a base skill.
  Ref<SkillTemplate> DefaultSkill() const;
  bool IsNoneSkill() const;
  // The first for that kind of target that is active and ready.
  SkillState* getAvailableSkill(CastTarget expectTarget) const;

  // For a client that takes the unit over.
  Ref<Zone::PlayerSkillChangedEvent> GetSkillEvent() const;
  Ref<Array<Zone::ClientStruct::UnitSkillStatus>> GetCurrentSkillStatus() const;
  Ref<Zone::PlayerSkillActiveChangedEvent> GetSyncSkillActives() const;

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
