#pragma once

#include <vector>

#include "core/collections/hash_map.h"
#include "zone/host/unit/buffs/aura_state.h"
#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// The auras that a unit gives off, at most one a template, and the gifts of those in which it stands.
//
// An aura gives once, to who enters, and its gift lasts for the buff's life time. Until then the unit gets the buff
// back: when another aura has taken it, or one that excluded it, and at its return from a death.
class UnitAuras {
 public:
  explicit UnitAuras(InstanceUnit& unit) : unit_(unit) {}

  // False when it has that aura at this level or a higher one, or the combat rules refuse.
  bool LaunchAura(const Ref<AuraTemplate>& aura, int32_t level, int32_t fromSkillID);
  // Draws the record's chance first.
  bool LaunchAura(const Zone::LaunchAura& launch, int32_t fromSkillID);
  Ref<Array<Zone::ClientStruct::UnitAuraStatus>> GetCurrentAuraStatus() const;

  void updateAuras();
  void ReleaseReferences();

  // The unit has come into an aura, its own or another's.
  void Enter(const Ref<const AuraState>& aura);
  // It loses the aura's buffs, whoever gave them, but for what others still give.
  void Leave(const AuraState& aura);
  // Gives again what is missing of the gifts that last: of all, or of those that can't stand beside `lost`.
  void Regain(const BuffTemplate* lost = nullptr);

 private:
  struct Gift {
    Ref<const AuraState> from;
    Host::AddBuff add;
    int64_t endMS;
  };
  bool IsLasting(const Gift& gift) const;
  bool IsStillGiven(const BuffState& buff) const;

  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  bool LaunchAura(int32_t auraID, int32_t level, int32_t fromSkillID);
  bool RemoveAura(int32_t auraID);
  void ClearAura();
  bool HasAura(int32_t auraID) const { return mBindingAuras.ContainsKey(auraID); }

  InstanceUnit& unit_;
  HashMap<int32_t, Ref<AuraState>> mBindingAuras;
  std::vector<Gift> gifts_;
};

}  // namespace QuarnCore::Game3D::Host
