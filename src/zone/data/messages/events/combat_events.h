/*
 * Holds the events of a fight as they happen to one unit. UnitHitEvent keeps object references
 * beside the numbers that travel for them; these members are private, so that its setters can keep
 * a reference in step with its id or flag. UnitDamageEvent has its members public and sets its
 * flags in the constructor, so whoever changes a time later must also set the flag.
 */
#pragma once

#include "sync/bit_set.h"
#include "zone/data/messages/message.h"

namespace QuarnCore::GameData::Instance {

class IZoneObject;

}  // namespace QuarnCore::GameData::Instance

namespace QuarnCore::GameData::Zone {

struct AttackProp;
struct LaunchEffect;

// Names the unit that was hit.
class UnitHitEvent : public ObjectEvent {
 public:
  int32_t hp = 0;     // taken off
  Text client_state;  // for the view

  using ObjectEvent::ObjectEvent;

  // The object lives in memory only; its id travels.
  const Ref<Instance::IZoneObject>& Attacker() const { return attacker; }
  // This is what a receiver can use: reading fills the id and leaves Attacker() as it was.
  uint32_t AttackerID() const { return _attackerID; }
  void SetAttacker(Ref<Instance::IZoneObject> object);
  // Setting them also sets their flags.
  const Ref<LaunchEffect>& effect() const { return biteffect; }
  // The serial number isn't noted here but in BeforeWrite, so the effect may be replaced until
  // then.
  void SetEffect(Ref<LaunchEffect> value);
  const Ref<AttackProp>& SourceAttack() const { return sourceAttack; }
  void SetSourceAttack(Ref<AttackProp> value);

  // Bits 0, 2, 3 and 6 are in use and belong to the wire format. SetHasEffect and
  // SetHasSourceAttack change the flag alone; the setters above are the way to keep it true to the
  // reference.
  bool isDead() const { return bitMask.Get(0); }
  void SetIsDead(bool value) { bitMask.Set(0, value); }
  bool isCritical() const { return bitMask.Get(2); }
  void SetIsCritical(bool value) { bitMask.Set(2, value); }
  bool HasEffect() const { return bitMask.Get(3); }
  void SetHasEffect(bool value) { bitMask.Set(3, value); }
  bool HasSourceAttack() const { return bitMask.Get(6); }
  void SetHasSourceAttack(bool value) { bitMask.Set(6, value); }

  void BeforeWrite(const TemplateManager& templates) override;
  void EndRead(const TemplateManager& templates) override;
  QUARN_STREAMED(UnitHitEvent);

 private:
  // Defined in the .cpp file, where its two callers are. They pass a BodyWriter or a BodyReader as
  // body.
  static void Transfer(auto body, auto& self);

  Ref<Instance::IZoneObject> attacker;
  uint32_t _attackerID = 0;
  BitSet8 bitMask;
  Ref<LaunchEffect> biteffect;
  uint32_t biteffect_sn = 0;
  Ref<AttackProp> sourceAttack;
  uint32_t sourceAttack_sn = 0;
};

// A unit enters its damaged state.
struct UnitDamageEvent : ObjectEvent {
  Ref<AttackProp> Source;
  BitSet8 mask;
  uint32_t source_sn = 0;
  int32_t DamageTimeMS = 0;
  int32_t MoveTimeMS = 0;

  UnitDamageEvent() = default;
  UnitDamageEvent(uint32_t unit_id, int32_t damageTimeMS, int32_t moveTimeMS, bool fly, bool knockDown,
                  Ref<AttackProp> source);

  // Bits 0 and 5 decide whether the times are sent, while 1 and 3 have no field behind them and
  // say all they have to say themselves.
  bool HasDamageTime() const { return mask.Get(0); }
  void SetHasDamageTime(bool value) { mask.Set(0, value); }
  bool HasFly() const { return mask.Get(1); }
  void SetHasFly(bool value) { mask.Set(1, value); }
  bool HasKnockDown() const { return mask.Get(3); }
  void SetHasKnockDown(bool value) { mask.Set(3, value); }
  bool HasMoveTime() const { return mask.Get(5); }
  void SetHasMoveTime(bool value) { mask.Set(5, value); }

  // 500 and 200 give 700. A time that wasn't sent counts with its default of 0.
  int32_t TotalTimeMS() const { return DamageTimeMS + MoveTimeMS; }
  // That of the source; none without one.
  Text DamageActionName() const;
  bool HasDamageAction() const;

  void BeforeWrite(const TemplateManager& templates) override;
  void EndRead(const TemplateManager& templates) override;
  QUARN_STREAMED(UnitDamageEvent);
};

struct UnitDeadEvent : ObjectEvent {
  bool Crushed = false;
  uint32_t attacker_id = 0;
  int32_t RebirthTimeMS = 0;

  UnitDeadEvent() = default;
  UnitDeadEvent(uint32_t unit_id, uint32_t attacker_id, bool crushed, int32_t rebirthTimeMS)
      : ObjectEvent(unit_id), Crushed(crushed), attacker_id(attacker_id), RebirthTimeMS(rebirthTimeMS) {}
  QUARN_STREAMED(UnitDeadEvent);
};

// Adds no fields: the type and the unit in the base are the whole message.
struct UnitRebirthEvent : ObjectEvent {
  using ObjectEvent::ObjectEvent;
  QUARN_STREAMED(UnitRebirthEvent);
};

}  // namespace QuarnCore::GameData::Zone
