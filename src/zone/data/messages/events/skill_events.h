/*
 * Declares the events of a cast, from the chant through the launch to a change of action, and the
 * one that locks a spell onto its target. UnitLaunchSkillEvent keeps its values next to a set of
 * flags that tell which of them are sent. Whoever alters a value after construction must bring its
 * flag into line, except for the action times, which are compared with the template before
 * writing.
 */
#pragma once

#include <optional>

#include "sync/bit_set.h"
#include "zone/data/messages/message.h"

namespace QuarnCore::GameData::Zone {

struct SkillTemplate;

struct UnitChantSkillEvent : ObjectEvent {
  int32_t skill_id = 0;
  int32_t chant_ms = 0;

  UnitChantSkillEvent() = default;
  UnitChantSkillEvent(uint32_t unit_id, const SkillTemplate& skill);
  QUARN_STREAMED(UnitChantSkillEvent);
};

// A unit starts to cast. What equals the skill's template doesn't travel: the receiver takes it from its own.
struct UnitLaunchSkillEvent : ObjectEvent {
  int32_t skill_id = 0;
  // Stays 0 unless the skill is a single-action one; the constructor drops the index otherwise.
  uint8_t action_index = 0;
  Ref<Array<int32_t>> action_time_array;  // the duration of each action as it is cast
  int32_t TotalCDTimeMS = 0;
  // Reading replaces this 0 with 1 or with the speed sent, but a default-constructed event keeps
  // it.
  float action_speed = 0;
  uint32_t target_object_id = 0;
  std::optional<Geometry::Vector3> spell_target_pos;
  // Bits 0 and 2 to 7 have accessors below, bit 1 has none. The numbers are part of the wire
  // format, so they can't be closed up.
  BitSet8 bitMask;

  UnitLaunchSkillEvent() = default;
  // Pass std::nullopt for no position, 1 for normal speed and 0 for no target object; none of
  // these takes up space on the wire.
  UnitLaunchSkillEvent(uint32_t unit_id, const SkillTemplate& skill, uint8_t actionIndex, int32_t totalCDTimeMS,
                       bool autoFocusNearTarget, std::optional<Geometry::Vector3> spellTargetPos, float actionSpeed,
                       uint32_t targetObjectID);

  bool IsSingleAction() const { return bitMask.Get(0); }
  void SetIsSingleAction(bool value) { bitMask.Set(0, value); }
  bool IsActionSpeedUP() const { return bitMask.Get(2); }
  void SetIsActionSpeedUP(bool value) { bitMask.Set(2, value); }
  // Holds for an event that was read, or after BeforeWrite. The constructor doesn't set it.
  bool IsActionTimeChanged() const { return bitMask.Get(3); }
  void SetIsActionTimeChanged(bool value) { bitMask.Set(3, value); }
  bool IsAutoFocusNearTarget() const { return bitMask.Get(4); }
  void SetIsAutoFocusNearTarget(bool value) { bitMask.Set(4, value); }
  bool IsSpellTargetPos() const { return bitMask.Get(5); }
  void SetIsSpellTargetPos(bool value) { bitMask.Set(5, value); }
  bool IsTargetObject() const { return bitMask.Get(6); }
  void SetIsTargetObject(bool value) { bitMask.Set(6, value); }
  bool IsChangeTotalCDTime() const { return bitMask.Get(7); }
  void SetIsChangeTotalCDTime(bool value) { bitMask.Set(7, value); }

  int32_t TotalActionTimeMS() const;
  std::string ToString() const;
  // Settles IsActionTimeChanged.
  void BeforeWrite(const TemplateManager& templates) override;
  QUARN_STREAMED(UnitLaunchSkillEvent);
};

struct UnitSkillActionChangeEvent : ObjectEvent {
  uint8_t ActionIndex = 0;

  UnitSkillActionChangeEvent() = default;
  UnitSkillActionChangeEvent(uint32_t unit_id, uint8_t actionIndex) : ObjectEvent(unit_id), ActionIndex(actionIndex) {}
  QUARN_STREAMED(UnitSkillActionChangeEvent);
};

// Names a spell. The position lives in memory only.
struct SpellLockTargetEvent : ObjectEvent, PositionMessage {
  uint32_t target_obj_id = 0;
  float x = 0;
  float y = 0;
  float z = 0;

  SpellLockTargetEvent() = default;
  // The spell's id takes the place of the object id in the base, so this event is about the spell
  // and not its caster.
  SpellLockTargetEvent(uint32_t spell_id, uint32_t target_id, float x, float y, float z)
      : ObjectEvent(spell_id), target_obj_id(target_id), x(x), y(y), z(z) {}
  // These three answer for PositionMessage from the fields in memory.
  float X() const override { return x; }
  float Y() const override { return y; }
  float Z() const override { return z; }
  QUARN_STREAMED(SpellLockTargetEvent);
};

}  // namespace QuarnCore::GameData::Zone
