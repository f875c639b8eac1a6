#pragma once

#include <string_view>

#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

struct LaunchSkillParam;

// The combat rules of a zone. The plain ones take an attack's own value as its damage, and allow everything.
class IFormula {
 public:
  virtual ~IFormula() = default;

  // The HP that the hit takes; negative heals.
  virtual int32_t OnHit(InstanceUnit& attacker, AttackSource& source, InstanceUnit& target);
  virtual void OnHitEnd(InstanceUnit& /*attacker*/, AttackSource&, InstanceUnit& /*target*/) {}
  virtual void OnUnitDead(InstanceUnit& /*dead*/, InstanceUnit& /*killer*/) {}
  virtual void OnUnitRemoved(InstanceUnit&) {}

  // False refuses. What is passed by reference may be changed.
  virtual bool TryLaunchSkill(InstanceUnit&, SkillState&, LaunchSkillParam&) { return true; }
  virtual bool TryFindTarget(InstanceUnit&, const SkillTemplate&, const Ref<GameData::ISkillProperties>&,
                             LaunchSkillParam&) {
    return true;
  }
  virtual bool TryResetSkill(InstanceUnit&) { return true; }
  virtual bool TryLaunchSpell(InstanceUnit& /*launcher*/, Ref<SpellTemplate>&) { return true; }
  virtual bool TryAddBuff(AddBuff&) { return true; }
  virtual bool TryRemoveBuff(BuffState&) { return true; }
  virtual bool TrySummonUnit(InstanceUnit&, const Zone::SummonUnit&, Ref<UnitInfo>&, Text& /*name*/) { return true; }
  virtual bool TryUseItem(InstanceUnit& /*owner*/, const ItemTemplate&, InstanceUnit& /*creater*/) { return true; }
  virtual bool TryLaunchAura(InstanceUnit&, const AuraTemplate&, int32_t /*level*/) { return true; }
  // The zone does not ask this one.
  virtual bool TryEnterAura(AuraState&, InstanceUnit& /*target*/) { return true; }

  virtual void OnBuffBegin(InstanceUnit& /*owner*/, BuffState&, InstanceUnit& /*sender*/) {}
  virtual void OnBuffUpdate(InstanceUnit&, BuffState&, int32_t /*tickCount*/) {}
  virtual void OnBuffEnd(InstanceUnit&, BuffState&, std::string_view /*reason*/) {}
  virtual void OnGotInventoryItem(InstanceUnit&, const ItemTemplate&) {}
  virtual void OnLostInventoryItem(InstanceUnit&, const ItemTemplate&) {}
  virtual void OnUseItem(InstanceUnit& /*owner*/, const ItemTemplate&, InstanceUnit& /*creater*/) {}
  virtual void OnZoneHandleNetMessage(InstanceZone&, const Ref<Zone::Action>&) {}
  virtual void OnUnitHandleNetMessage(InstanceUnit&, const Ref<Zone::ObjectAction>&) {}
};

// For combat rules to derive from; the zone itself has no use for it.
class BattleChannel {};

}  // namespace QuarnCore::Game3D::Host
