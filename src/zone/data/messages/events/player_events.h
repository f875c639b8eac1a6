/*
 * Holds the events that tell a player about its own unit: guarding, cool-downs, skills gained,
 * lost, stopped or retimed, the focused target and script commands. The constructors pass the
 * unit's id to the base event and the rest into plain fields, which the descriptions in the source
 * file then put on the wire. Two events pack their flags into a BitSet8, so their bit numbers are
 * part of the format. In PlayerCDEvent these flags also decide which fields are sent.
 */
#pragma once

#include "sync/bit_set.h"
#include "zone/data/messages/message.h"
#include "zone/data/state/skill_active_state.h"
#include "zone/data/templates/skill_template.h"

// What only a unit's own player needs to know of it.
namespace QuarnCore::GameData::Zone {

struct PlayerGuardEvent : PlayerEvent {
  BitSet8 bits;
  Text reason;

  PlayerGuardEvent() = default;
  // Sets the guard flag alone; follow needs its own call to SetFollow. In the initializer the
  // moved `reason` is the parameter, not the field.
  PlayerGuardEvent(uint32_t unit_id, bool guard, Text reason = {}) : PlayerEvent(unit_id), reason(std::move(reason)) {
    SetGuard(guard);
  }
  bool guard() const { return bits.Get(0); }
  void SetGuard(bool value) { bits.Set(0, value); }
  bool follow() const { return bits.Get(1); }
  void SetFollow(bool value) { bits.Set(1, value); }
  QUARN_STREAMED(PlayerGuardEvent);
};

// The cool-down of one skill, or of all, is cleared or cut by a time or a fraction.
struct PlayerCDEvent : PlayerEvent {
  // Says which of the values below travel. Filling in a value without setting its flag loses it on
  // the way, and the receiver keeps the initial 0.
  BitSet8 mask;
  int32_t decrease_timeMS = 0;
  float decrease_pct = 0;
  // Not sent when is_all() holds, so a receiver must test that flag before it reads the id.
  int32_t skill_template_id = 0;

  using PlayerEvent::PlayerEvent;
  bool is_all() const { return mask.Get(0); }
  void SetIsAll(bool value) { mask.Set(0, value); }
  bool is_decrease_time() const { return mask.Get(1); }
  void SetIsDecreaseTime(bool value) { mask.Set(1, value); }
  bool is_decrease_pct() const { return mask.Get(2); }
  void SetIsDecreasePct(bool value) { mask.Set(2, value); }
  // No amount belongs to this flag: the bit itself is the whole message.
  bool is_clear() const { return mask.Get(3); }
  void SetIsClear(bool value) { mask.Set(3, value); }
  QUARN_STREAMED(PlayerCDEvent);
};

// Whole templates travel here, not their ids.
struct PlayerSkillChangedEvent : PlayerEvent {
  float unitFastCastRate = 0;
  Ref<SkillTemplate> baseSkill;
  // Starts as an empty list and not as null, so skills can be added at once.
  Ref<ArrayList<Ref<SkillTemplate>>> skills = New<ArrayList<Ref<SkillTemplate>>>();

  using PlayerEvent::PlayerEvent;
  QUARN_STREAMED(PlayerSkillChangedEvent);
};

struct PlayerSkillAddedEvent : PlayerEvent {
  Ref<SkillTemplate> Skill;
  bool IsDefault = false;

  PlayerSkillAddedEvent() = default;
  PlayerSkillAddedEvent(uint32_t unit_id, Ref<SkillTemplate> skill, bool isDefault)
      : PlayerEvent(unit_id), Skill(std::move(skill)), IsDefault(isDefault) {}
  QUARN_STREAMED(PlayerSkillAddedEvent);
};

struct PlayerSkillRemovedEvent : PlayerEvent {
  int32_t SkillID = 0;

  PlayerSkillRemovedEvent() = default;
  PlayerSkillRemovedEvent(uint32_t unit_id, int32_t skillID) : PlayerEvent(unit_id), SkillID(skillID) {}
  QUARN_STREAMED(PlayerSkillRemovedEvent);
};

struct PlayerSkillStopEvent : PlayerEvent {
  int32_t SkillID = 0;

  PlayerSkillStopEvent() = default;
  PlayerSkillStopEvent(uint32_t unit_id, int32_t skillID) : PlayerEvent(unit_id), SkillID(skillID) {}
  QUARN_STREAMED(PlayerSkillStopEvent);
};

struct PlayerSkillActiveChangedEvent : PlayerEvent {
  struct State {
    int32_t SkillTemplateID = 0;
    // An entry that nobody fills in counts as active.
    Data::SkillActiveState ST = Data::SkillActiveState::Active;

    bool IsActive() const { return ST == Data::SkillActiveState::Active; }
    // Not the opposite of IsActive(): each tests for one value of ST, and with any other value
    // both are false. A skill that isn't active is therefore not necessarily paused.
    bool IsPauseOnDeactive() const { return ST == Data::SkillActiveState::DeactiveAndPause; }
    QUARN_STREAMED(State);
  };

  Ref<ArrayList<State>> Skills;

  // Delegates with a count of 0, so Skills refers to a list after either constructor.
  PlayerSkillActiveChangedEvent() : PlayerSkillActiveChangedEvent(0, 0) {}
  PlayerSkillActiveChangedEvent(uint32_t unit_id, int32_t count)
      : PlayerEvent(unit_id), Skills(New<ArrayList<State>>(count)) {}
  QUARN_STREAMED(PlayerSkillActiveChangedEvent);
};

struct PlayerSkillTimeChangedEvent : PlayerEvent {
  int32_t SkillTemplateID = 0;
  int32_t SkillPassTimeMS = 0;
  int32_t SkillTotalTimeMS = 0;

  PlayerSkillTimeChangedEvent() = default;
  // Both times are plain milliseconds of the same type, so the compiler won't notice if they are
  // swapped: the passed time comes before the total.
  PlayerSkillTimeChangedEvent(uint32_t unit_id, int32_t skillID, int32_t passTimeMS, int32_t totalTimeMS)
      : PlayerEvent(unit_id), SkillTemplateID(skillID), SkillPassTimeMS(passTimeMS), SkillTotalTimeMS(totalTimeMS) {}
  QUARN_STREAMED(PlayerSkillTimeChangedEvent);
};

struct PlayerFocuseTargetEvent : PlayerEvent {
  uint32_t targetUnitID = 0;
  // The braces value-initialize it, so a default event never carries an indeterminate value.
  SkillTemplate::CastTarget expectTarget{};

  PlayerFocuseTargetEvent() = default;
  PlayerFocuseTargetEvent(uint32_t unit_id, uint32_t target_id, SkillTemplate::CastTarget expect)
      : PlayerEvent(unit_id), targetUnitID(target_id), expectTarget(expect) {}
  QUARN_STREAMED(PlayerFocuseTargetEvent);
};

struct PlayerScriptCommandEvent : PlayerEvent {
  Text message;

  PlayerScriptCommandEvent() = default;
  PlayerScriptCommandEvent(uint32_t unit_id, Text message) : PlayerEvent(unit_id), message(std::move(message)) {}
  QUARN_STREAMED(PlayerScriptCommandEvent);
};

// No PlayerEvent: it reaches everyone who sees the unit.
struct PlayerSyncEnvironmentVarEvent : ObjectEvent {
  Text Key;
  Any Value;

  PlayerSyncEnvironmentVarEvent() = default;
  PlayerSyncEnvironmentVarEvent(uint32_t unit_id, Text key, Any value)
      : ObjectEvent(unit_id), Key(std::move(key)), Value(std::move(value)) {}
  QUARN_STREAMED(PlayerSyncEnvironmentVarEvent);
};

}  // namespace QuarnCore::GameData::Zone
