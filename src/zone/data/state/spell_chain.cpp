#include "zone/data/state/spell_chain.h"

#include "zone/data/interfaces/zone_unit.h"
#include "zone/data/records/launches.h"

namespace QuarnCore::GameData::Data {

SpellChainLevelInfo::SpellChainLevelInfo(const Zone::LaunchSpell& launch)
    : mChainLevel(launch.ChainLevel), mSpellID(launch.SpellID), mLevels{{launch.SpellID, launch.ChainLevel}} {}

bool SpellChainLevelInfo::TryLaunch(int32_t spellID) {
  mSpellID = spellID;
  return mLevels.TryAdd(spellID, mChainLevel) || --mLevels.At(spellID) >= 0;
}

void SpellChainLevelInfo::AddTarget(const Ref<Instance::IZoneUnit>& unit) {
  mChainList.Put(unit->ObjectID(), unit);
  mLastTarget = unit;
}

bool SpellChainLevelInfo::ContainsTarget(const Instance::IZoneUnit& unit) const {
  return mChainList.ContainsKey(unit.ObjectID());
}

}  // namespace QuarnCore::GameData::Data
