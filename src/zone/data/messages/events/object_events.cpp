/*
 * Streams the entry of units, items, spells and effects into the zone and the removal of objects.
 * Units and items carry a sync record, while spells and effects carry a serial number for their
 * launch data, noted in BeforeWrite and resolved in EndRead with the receiver's templates.
 * AddSpellEvent is the only one with a mask, which leaves out ids and positions that are repeated
 * or not used.
 */
#include "zone/data/messages/events/object_events.h"

#include "zone/data/interfaces/zone_object.h"
#include "zone/data/messages/events/serial_references.h"
#include "zone/data/messages/wire_forms.h"
#include "zone/data/templates/spell_template.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(AddUnitEvent) {
  d.Class("QuarnCore.GameData.Zone.AddUnitEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8001));
  QUARN_FIELD(Sync);
}

QUARN_DEFINE_BODY(AddUnitEvent) {
  body(self.Sync);
  // ErrorMessage isn't in the description above, so the body has to send it by name.
  body(self.ErrorMessage);
}

QUARN_DESCRIBE(AddItemEvent) {
  d.Class("QuarnCore.GameData.Zone.AddItemEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8004));
  QUARN_FIELD(Sync);
}

QUARN_DEFINE_BODY(AddItemEvent) {
  body(self.Sync);
  body(self.ErrorMessage);
}

QUARN_DESCRIBE(AddSpellEvent) {
  d.Class("QuarnCore.GameData.Zone.AddSpellEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8002));
  QUARN_FIELD(mask);
  QUARN_FIELD(launch_data, Mark::NotWritten);
  QUARN_FIELD(launch_data_sn);
  QUARN_FIELD(spell_id);
  QUARN_FIELD(launcher_unit_id);
  QUARN_FIELD(sender_unit_id);
  QUARN_FIELD(target_obj_id);
  QUARN_FIELD(target_pos);
  QUARN_FIELD(spell_pos);
  QUARN_FIELD(direction);
}

QUARN_DEFINE_BODY(AddSpellEvent) {
  body(self.mask);
  body(self.spell_id, WireAs::VU32());
  body(self.launch_data_sn, WireAs::VU32());
  // An id that is the same for both goes once: launcher 7 and sender 7 send a single 7, while
  // sender 9 and launcher 7 send 9, then 7.
  if (!self.IsLauncherSender()) body(self.sender_unit_id, WireAs::VU32());
  body(self.launcher_unit_id, WireAs::VU32());
  // The copy has to come after the launcher's id was read. It is compiled for reading only, as a
  // writer already has both ids.
  if constexpr (body.kReads) {
    if (self.IsLauncherSender()) self.sender_unit_id = self.launcher_unit_id;
  }
  if (self.IsTargetObject()) body(self.target_obj_id, WireAs::VU32());
  if (self.IsTargetPos()) body(self.target_pos, WireAs::Announced());
  if (self.IsSyncPos()) body(self.spell_pos);
  body(self.direction);
}

AddSpellEvent::AddSpellEvent(const Instance::IZoneSpell& spell)
    : launch_data(spell.LaunchData()),
      spell_id(spell.ObjectID()),
      launcher_unit_id(spell.LauncherID()),
      sender_unit_id(spell.SenderID()),
      target_obj_id(spell.TargetID()),
      target_pos(spell.TargetPos()),
      spell_pos(spell.Position()),
      direction(spell.Direction()) {
  // The spell must have template data, since it is dereferenced here. The members are already set
  // at this point, so the flags below can be derived from them.
  const SpellTemplate& data = *spell.TemplateData();
  SetIsLauncherSender(launcher_unit_id == sender_unit_id);
  // A target position is sent for Cannon spells only; with another motion it stays in the sender's
  // event.
  SetIsTargetPos(data.MType == SpellTemplate::MotionType::Cannon && target_pos);
  SetIsTargetObject(target_obj_id != 0);
  SetIsSyncPos(data.IsLaunchSpellEventSyncPos());
}

int32_t AddSpellEvent::spell_template_id() const {
  return launch_data ? launch_data->SpellID : 0;
}

void AddSpellEvent::BeforeWrite(const TemplateManager&) {
  NoteSerial(launch_data, launch_data_sn);
}
void AddSpellEvent::EndRead(const TemplateManager& templates) {
  // A received event has just the number until this has run, and spell_template_id() gives 0 if no
  // launch data was there before.
  ResolveSerial(templates, launch_data_sn, launch_data);
}

QUARN_DESCRIBE_STREAMED(AddEffectEvent) {
  d.Class("QuarnCore.GameData.Zone.AddEffectEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8003));
  QUARN_FIELD(senderID, WireAs::VU32());
  QUARN_FIELD(pos);
  QUARN_FIELD(direction);
  QUARN_FIELD(effect_sn, WireAs::VU32());
  // The reference stays in memory; the receiver gets it back from effect_sn in EndRead.
  QUARN_FIELD(effect, Mark::NotWritten);
}

void AddEffectEvent::BeforeWrite(const TemplateManager&) {
  NoteSerial(effect, effect_sn);
}
void AddEffectEvent::EndRead(const TemplateManager& templates) {
  ResolveSerial(templates, effect_sn, effect);
}

QUARN_DESCRIBE_STREAMED(RemoveObjectEvent) {
  d.Class("QuarnCore.GameData.Zone.RemoveObjectEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8005));
  QUARN_FIELD(object_id, WireAs::VU32());
}

}  // namespace QuarnCore::GameData::Zone
