#pragma once

#include <optional>

#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// Launches the spells that a launch record describes: its chance, then one spell or a pattern of them. On every road
// they go on with the chain of the spell before, if that has one, or begin a chain when the record says so.
class SpellLauncher {
 public:
  struct Aim {
    Vector3 start;
    uint32_t targetUnitID = 0;
    std::optional<Vector3> targetPos = std::nullopt;
  };
  using Launch = Ref<Zone::LaunchSpell>;

  explicit SpellLauncher(InstanceZone& zone) : zone_(zone) {}

  void unitLaunchSpell(InstanceUnit& launcher, const Launch& launch, Origin from, const Aim& aim,
                       const InstanceSpell* before = nullptr);
  void spellLaunchSpell(InstanceSpell& sender, const Launch& launch, const Aim& aim);
  // The spell that the attack carries, if any, from where the damaged unit stands.
  void attackLaunchSpell(InstanceUnit& attacker, InstanceUnit& damaged, const AttackSource& source);
  void BuffLaunchSpell(InstanceUnit& launcher, InstanceUnit& owner, const Launch& launch, const Aim& aim);

 private:
  bool RollChance(const Zone::LaunchSpell& launch);
  Ref<SpellTemplate> AllowedSpell(InstanceUnit& launcher, const Zone::LaunchSpell& launch);
  void AddPattern(AddSpell spell, float base, float scatterRadius);

  InstanceZone& zone_;
};

}  // namespace QuarnCore::Game3D::Host
