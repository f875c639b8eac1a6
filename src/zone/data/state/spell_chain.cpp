/*
 * Gives every spell ID seen in a chain its own link, with a remaining level and the IDs that led
 * to it, and keeps the targets apart by ObjectID.
 */
#include "zone/data/state/spell_chain.h"

#include "zone/data/interfaces/zone_unit.h"
#include "zone/data/records/launches.h"

namespace QuarnCore::GameData::Data {

SpellChainLevelInfo::SpellChainLevelInfo(const Zone::LaunchSpell& launch)
    : mChainLevel(launch.ChainLevel), mSpellID(launch.SpellID) {
  LinkOf(mSpellID);
}

SpellChainLevelInfo::Link& SpellChainLevelInfo::LinkOf(int32_t spellID) {
  mLinks.TryAdd(spellID, {mChainLevel, {}});
  return mLinks.At(spellID);
}

bool SpellChainLevelInfo::TryLaunch(int32_t spellID, int32_t senderID) {
  mSpellID = spellID;
  // Taken by value, since the second LinkOf can add an entry to mLinks.
  HashMap<int32_t, bool> line = LinkOf(senderID).forebears;
  line.Put(senderID, true);
  Link& link = LinkOf(spellID);
  // Only a repeat costs a level: from 2, a spell that launches itself passes at 1 and 0 and is
  // refused at -1.
  if (line.ContainsKey(spellID) && --link.level < 0) return false;
  for (const auto& [id, _] : line) link.forebears.Put(id, true);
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
