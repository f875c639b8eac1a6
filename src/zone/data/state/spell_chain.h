#pragma once

#include "core/collections/hash_map.h"
#include "core/values.h"

namespace QuarnCore::GameData::Instance {

class IZoneUnit;

}  // namespace QuarnCore::GameData::Instance

namespace QuarnCore::GameData::Zone {

struct LaunchSpell;

}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::GameData::Data {

// What the spells of one chain share: how often it may still jump, and whom it has hit.
class SpellChainLevelInfo {
 public:
  explicit SpellChainLevelInfo(const Zone::LaunchSpell& launch);

  // The spell that it launched last, and how often it may launch that one again.
  int32_t SpellID() const { return mSpellID; }
  int32_t Level() const { return mLevels.At(mSpellID); }
  const Ref<Instance::IZoneUnit>& LastTarget() const { return mLastTarget; }

  // Whether the chain may go on with that spell. The first launch of another spell is free, and each may then be
  // launched again as often as the chain's level says: a bolt's flash takes nothing from the bolts, and gives nothing
  // back to them.
  bool TryLaunch(int32_t spellID);
  void AddTarget(const Ref<Instance::IZoneUnit>& unit);
  bool ContainsTarget(const Instance::IZoneUnit& unit) const;

 private:
  const int32_t mChainLevel;
  int32_t mSpellID;
  HashMap<int32_t, int32_t> mLevels;  // what is left, by spell
  HashMap<uint32_t, Ref<Instance::IZoneUnit>> mChainList;
  Ref<Instance::IZoneUnit> mLastTarget;
};

}  // namespace QuarnCore::GameData::Data
