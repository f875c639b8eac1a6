#pragma once

#include "core/collections/hash_map.h"
#include "zone/host/unit/buffs/aura_state.h"

namespace QuarnCore::Game3D::Host {

// The auras that a unit gives off, at most one a template.
class UnitAuras {
 public:
  explicit UnitAuras(InstanceUnit& unit) : unit_(unit) {}

  // False when it has that aura at this level or a higher one, or the combat rules refuse.
  bool LaunchAura(const Ref<AuraTemplate>& aura, int32_t level, int32_t fromSkillID);
  // Draws the record's chance first.
  bool LaunchAura(const Zone::LaunchAura& launch, int32_t fromSkillID);
  Ref<Array<Zone::ClientStruct::UnitAuraStatus>> GetCurrentAuraStatus() const;

  void updateAuras();
  void ReleaseReferences() { mBindingAuras.Clear(); }

 private:
  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  bool LaunchAura(int32_t auraID, int32_t level, int32_t fromSkillID);
  bool RemoveAura(int32_t auraID);
  void ClearAura();
  bool HasAura(int32_t auraID) const { return mBindingAuras.ContainsKey(auraID); }

  InstanceUnit& unit_;
  HashMap<int32_t, Ref<AuraState>> mBindingAuras;
};

}  // namespace QuarnCore::Game3D::Host
