/*
 * Builds and streams the events of a unit's casting: chanting, launching a skill, changing its
 * action and locking a spell's target. The launch event is the involved one. Its constructor
 * copies the cast's values and sets flags for those that differ from the usual, BeforeWrite
 * settles the flag for the action times against the template, and the body then sends just the
 * flagged values. BeforeWrite therefore has to run before the body is written.
 */
#include "zone/data/messages/events/skill_events.h"

#include <numeric>

#include "zone/data/messages/wire_forms.h"
#include "zone/data/templates/skill_template.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone {

namespace {

// How long the actions of a cast take by the skill's template.
Ref<Array<int32_t>> ActionTimesOf(const SkillTemplate& skill, bool single, uint8_t index) {
  if (!single) return skill.ActionQueueTimeArray();
  // A single action still gives an array, with one element, so callers handle both cases alike.
  // With actions of 300, 500 and 200 ms, index 1 gives {500}. The index has to name an entry of
  // ActionQueue.
  return New<Array<int32_t>>(Array<int32_t>{(*skill.ActionQueue)[index]->TotalTimeMS});
}

}  // namespace

QUARN_DESCRIBE_STREAMED(UnitChantSkillEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitChantSkillEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x810A));
  QUARN_FIELD(skill_id);
  QUARN_FIELD(chant_ms, WireAs::VS32());
}

UnitChantSkillEvent::UnitChantSkillEvent(uint32_t unit_id, const SkillTemplate& skill)
    : ObjectEvent(unit_id), skill_id(skill.ID), chant_ms(skill.ChantTimeMS) {}

QUARN_DESCRIBE(UnitLaunchSkillEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitLaunchSkillEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x810B));
  QUARN_FIELD(skill_id);
  QUARN_FIELD(action_index);
  QUARN_FIELD(action_time_array);
  QUARN_FIELD(TotalCDTimeMS);
  QUARN_FIELD(action_speed);
  QUARN_FIELD(target_object_id);
  QUARN_FIELD(spell_target_pos);
  QUARN_FIELD(bitMask);
}

// Serves reading and writing alike, so the flags must come before everything that depends on them.
// The auto-focus flag has no value to follow it.
QUARN_DEFINE_BODY(UnitLaunchSkillEvent) {
  body.Inherited(Base<ObjectEvent>);
  body(self.skill_id);
  body(self.bitMask);
  if (self.IsSingleAction()) body(self.action_index);
  if (self.IsActionTimeChanged() && self.IsSingleAction()) {
    // The reader has to create the array first, as the next line refers to its element 0. A single
    // action sends that one number, without a list around it.
    if constexpr (body.kReads) self.action_time_array = New<Array<int32_t>>(1);
    body((*self.action_time_array)[0], WireAs::VS32());
  } else if (self.IsActionTimeChanged()) {
    body(self.action_time_array, WireAs::List<WireAs::VS32>());
  }
  // A speed of 1 isn't sent, and the field starts at 0, so the reader puts the 1 back before it
  // looks at the flag.
  if constexpr (body.kReads) self.action_speed = 1;
  if (self.IsActionSpeedUP()) body(self.action_speed);
  if (self.IsChangeTotalCDTime()) body(self.TotalCDTimeMS, WireAs::VS32());
  if (self.IsTargetObject()) body(self.target_object_id, WireAs::VU32());
  if (self.IsSpellTargetPos()) body(self.spell_target_pos, WireAs::Announced());
}

UnitLaunchSkillEvent::UnitLaunchSkillEvent(uint32_t unit_id, const SkillTemplate& skill, uint8_t actionIndex,
                                           int32_t totalCDTimeMS, bool autoFocusNearTarget,
                                           std::optional<Geometry::Vector3> spellTargetPos, float actionSpeed,
                                           uint32_t targetObjectID)
    : ObjectEvent(unit_id),
      skill_id(skill.ID),
      action_index(skill.IsSingleAction ? actionIndex : 0),
      action_time_array(ActionTimesOf(skill, skill.IsSingleAction, actionIndex)),
      TotalCDTimeMS(totalCDTimeMS),
      action_speed(actionSpeed),
      target_object_id(targetObjectID),
      spell_target_pos(spellTargetPos) {
  // These flags follow from the arguments: a speed of exactly 1, a target id of 0 and an empty
  // position all mean "don't send". The flag for changed action times is left to BeforeWrite.
  SetIsAutoFocusNearTarget(autoFocusNearTarget);
  SetIsSingleAction(skill.IsSingleAction);
  SetIsActionSpeedUP(actionSpeed != 1);
  SetIsTargetObject(targetObjectID != 0);
  SetIsSpellTargetPos(spellTargetPos.has_value());
  // With a template cool-down of 5000 ms, a cast with 4000 sends its value; one with 5000 leaves
  // the receiver's field at 0 and the flag clear.
  SetIsChangeTotalCDTime(totalCDTimeMS != skill.CoolDownMS);
}

int32_t UnitLaunchSkillEvent::TotalActionTimeMS() const {
  // Times of 300 and 500 give 800. Without an array the sum is 0, which is also what a received
  // event gives when its times were left out as usual.
  return action_time_array ? std::accumulate(action_time_array->begin(), action_time_array->end(), 0) : 0;
}

std::string UnitLaunchSkillEvent::ToString() const {
  return "LaunchSkill: " + std::to_string(skill_id) + "@" + std::to_string(action_index);
}

void UnitLaunchSkillEvent::BeforeWrite(const TemplateManager& templates) {
  // Clearing the flag keeps the body from following a null array.
  if (!action_time_array) return SetIsActionTimeChanged(false);
  // The skill must be known to `templates`, since the result is dereferenced at once.
  const auto usual = ActionTimesOf(*templates.GetSkill(skill_id), IsSingleAction(), action_index);
  // For a single action just element 0 is compared, as nothing else would travel. Otherwise one
  // differing time, such as {300, 400} against {300, 500}, sends the whole list.
  SetIsActionTimeChanged(IsSingleAction() ? (*action_time_array)[0] != (*usual)[0] : *action_time_array != *usual);
}

QUARN_DESCRIBE_STREAMED(UnitSkillActionChangeEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitSkillActionChangeEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x811A));
  QUARN_FIELD(ActionIndex);
}

QUARN_DESCRIBE_STREAMED(SpellLockTargetEvent) {
  d.Class("QuarnCore.GameData.Zone.SpellLockTargetEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8130));
  QUARN_FIELD(target_obj_id, WireAs::VU32());
  // A freshly read event has 0 in all three coordinates; the target's id is what the receiver
  // gets.
  QUARN_FIELD(x, Mark::NotWritten);
  QUARN_FIELD(y, Mark::NotWritten);
  QUARN_FIELD(z, Mark::NotWritten);
}

}  // namespace QuarnCore::GameData::Zone
