#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// A unit that knows who summoned it. The zone tells it when it is added.
class ISummonedUnit {
 public:
  virtual InstanceUnit* SummonerUnit() const = 0;
  virtual void SetSummonerUnit(InstanceUnit* summoner) = 0;

 protected:
  ~ISummonedUnit() = default;
};

// Adds units to the force of their summoner, and kills them for good when their template's life time is over. Those for
// whom the zone has no room are left out.
class Summoner {
 public:
  explicit Summoner(InstanceZone& zone) : zone_(zone) {}

  // In front of the unit.
  void unitSummonUnit(InstanceUnit& summoner, const Zone::SummonUnit& summon);
  // Within the spell's body, for its launcher.
  void spellSummonUnit(InstanceSpell& spell, const Zone::SummonUnit& summon);
  InstanceUnit* summonUnit(InstanceUnit& summoner, Ref<UnitInfo> info, const Text& name, int32_t level,
                           const Vector3& pos, float direction);

 private:
  Vector3 PlaceBeside(const InstanceUnit& summoner, const Vector3& pos) const;
  Ref<UnitInfo> AllowedUnit(InstanceUnit& summoner, const Zone::SummonUnit& summon, Text& name);

  InstanceZone& zone_;
};

}  // namespace QuarnCore::Game3D::Host
