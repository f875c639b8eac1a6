/*
 * Writes and reads hits, damage states, deaths and rebirths of a unit. Effects and attack
 * properties go as serial numbers: BeforeWrite notes the number, the body sends it, and EndRead
 * finds the object again in the receiver's templates. BeforeWrite must therefore run before the
 * body is written, and EndRead after it was read. In hits and damage states a mask precedes the
 * optional fields.
 */
#include "zone/data/messages/events/combat_events.h"

#include "zone/data/interfaces/zone_object.h"
#include "zone/data/messages/events/serial_references.h"
#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(UnitHitEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitHitEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x810F));
  QUARN_PRIVATE_FIELD(_attackerID);
  QUARN_FIELD(hp);
  QUARN_FIELD(client_state);
  QUARN_PRIVATE_FIELD(bitMask);
  QUARN_PRIVATE_FIELD(biteffect_sn);
  QUARN_PRIVATE_FIELD(sourceAttack_sn);
}

// One template serves both directions, with a const self for writing and a mutable one for
// reading, so the two orders can't drift apart. bitMask must precede the two serial numbers, which
// are there only if their flags are set.
void UnitHitEvent::Transfer(auto body, auto& self) {
  body.Inherited(Base<ObjectEvent>);
  body(self._attackerID, WireAs::VU32());
  body(self.hp, WireAs::VS32());
  body(self.client_state);
  body(self.bitMask);
  if (self.HasEffect()) body(self.biteffect_sn, WireAs::VU32());
  if (self.HasSourceAttack()) body(self.sourceAttack_sn, WireAs::VU32());
}

void UnitHitEvent::WriteExternal(IO::IOutputStream& output) const {
  Transfer(IO::BodyWriter<UnitHitEvent>{output, *this}, *this);
}

void UnitHitEvent::ReadExternal(IO::IInputStream& input) {
  Transfer(IO::BodyReader<UnitHitEvent>{input, *this}, *this);
}

void UnitHitEvent::SetAttacker(Ref<Instance::IZoneObject> object) {
  // The id is read before the move, which leaves object empty. A null attacker gives id 0.
  _attackerID = object ? object->ObjectID() : 0;
  attacker = std::move(object);
}

void UnitHitEvent::SetEffect(Ref<LaunchEffect> value) {
  // The flag is taken before the move; afterwards value would be null and the flag false.
  SetHasEffect(value != nullptr);
  biteffect = std::move(value);
}

void UnitHitEvent::SetSourceAttack(Ref<AttackProp> value) {
  SetHasSourceAttack(value != nullptr);
  sourceAttack = std::move(value);
}

void UnitHitEvent::BeforeWrite(const TemplateManager&) {
  if (HasEffect()) NoteSerial(biteffect, biteffect_sn);
  if (HasSourceAttack()) NoteSerial(sourceAttack, sourceAttack_sn);
}

void UnitHitEvent::EndRead(const TemplateManager& templates) {
  // Without its flag a serial number was not sent, so there is nothing to look up.
  if (HasEffect()) ResolveSerial(templates, biteffect_sn, biteffect);
  if (HasSourceAttack()) ResolveSerial(templates, sourceAttack_sn, sourceAttack);
}

QUARN_DESCRIBE(UnitDamageEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitDamageEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8119));
  // Source stays in memory; source_sn travels in its place.
  QUARN_FIELD(Source, Mark::NotWritten);
  QUARN_FIELD(mask);
  QUARN_FIELD(source_sn);
  QUARN_FIELD(DamageTimeMS);
  QUARN_FIELD(MoveTimeMS);
}

QUARN_DEFINE_BODY(UnitDamageEvent) {
  body.Inherited(Base<ObjectEvent>);
  body(self.mask);
  body(self.source_sn, WireAs::VU32());
  if (self.HasDamageTime()) body(self.DamageTimeMS, WireAs::VS32());
  if (self.HasMoveTime()) body(self.MoveTimeMS, WireAs::VS32());
}

UnitDamageEvent::UnitDamageEvent(uint32_t unit_id, int32_t damageTimeMS, int32_t moveTimeMS, bool fly, bool knockDown,
                                 Ref<AttackProp> source)
    : ObjectEvent(unit_id), Source(std::move(source)), DamageTimeMS(damageTimeMS), MoveTimeMS(moveTimeMS) {
  // A time of 0 isn't sent. With 500 and 0 only DamageTimeMS follows the serial number, and a
  // newly made event on the reading side keeps its 0 for MoveTimeMS.
  SetHasDamageTime(damageTimeMS != 0);
  SetHasMoveTime(moveTimeMS != 0);
  SetHasFly(fly);
  SetHasKnockDown(knockDown);
}

Text UnitDamageEvent::DamageActionName() const {
  return Source ? Source->DamageActionName : std::nullopt;
}

bool UnitDamageEvent::HasDamageAction() const {
  // A missing name and an empty one both count as no action.
  return !DamageActionName().value_or("").empty();
}

void UnitDamageEvent::BeforeWrite(const TemplateManager&) {
  NoteSerial(Source, source_sn);
}

void UnitDamageEvent::EndRead(const TemplateManager& templates) {
  // With number 0 there is no source to find, and Source stays as it was.
  if (source_sn != 0) ResolveSerial(templates, source_sn, Source);
}

QUARN_DESCRIBE_STREAMED(UnitDeadEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitDeadEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8111));
  QUARN_FIELD(Crushed);
  QUARN_FIELD(attacker_id, WireAs::VU32());
  QUARN_FIELD(RebirthTimeMS, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(UnitRebirthEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitRebirthEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8117));
}

}  // namespace QuarnCore::GameData::Zone
