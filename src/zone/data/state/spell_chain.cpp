#include "zone/data/state/spell_chain.h"

#include "zone/data/interfaces/zone_unit.h"
#include "zone/data/records/launches.h"

namespace QuarnCore::GameData::Data {

SpellChainLevelInfo::SpellChainLevelInfo(const Zone::LaunchSpell& launch)
    : mSpellID(launch.SpellID), mChainLevel(launch.ChainLevel) {}

bool SpellChainLevelInfo::TryLaunch(int32_t spellID) {
  if (spellID == mSpellID) return --mChainLevel >= 0;
  mSpellID = spellID;
  return true;
}

void SpellChainLevelInfo::AddTarget(const Ref<Instance::IZoneUnit>& unit) {
  mChainList.Put(unit->ObjectID(), unit);
  mLastTarget = unit;
}

bool SpellChainLevelInfo::ContainsTarget(const Instance::IZoneUnit& unit) const {
  return mChainList.ContainsKey(unit.ObjectID());
}

}  // namespace QuarnCore::GameData::Data
