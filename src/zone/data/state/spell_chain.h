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
  int32_t Level() const { return mLinks.At(mSpellID).level; }
  const Ref<Instance::IZoneUnit>& LastTarget() const { return mLastTarget; }

  // Whether the chain's spell `senderID` may launch that one. Only what comes again in its own line of launches is a
  // jump, and each spell has the chain's whole level for those. So bolts may strike many at once, with a flash for
  // each, and two spells that launch each other in turn still end.
  bool TryLaunch(int32_t spellID, int32_t senderID);
  void AddTarget(const Ref<Instance::IZoneUnit>& unit);
  bool ContainsTarget(const Instance::IZoneUnit& unit) const;

 private:
  // What is known of one kind of spell in the chain.
  struct Link {
    int32_t level = 0;                 // what is left
    HashMap<int32_t, bool> forebears;  // the spells that have led to it
  };
  Link& LinkOf(int32_t spellID);

  const int32_t mChainLevel;
  int32_t mSpellID;
  HashMap<int32_t, Link> mLinks;
  HashMap<uint32_t, Ref<Instance::IZoneUnit>> mChainList;
  Ref<Instance::IZoneUnit> mLastTarget;
};

}  // namespace QuarnCore::GameData::Data
