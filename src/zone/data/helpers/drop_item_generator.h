#pragma once

#include "core/numbers/random.h"
#include "zone/data/records/items.h"

namespace QuarnCore::GameData::Zone {
struct ItemTemplate;
class TemplateManager;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::GameData::Helper {

// Rolls what a dying unit drops.
class DropItemGenerator {
 public:
  struct Dropped {
    Ref<Zone::ItemTemplate> Key;
    Ref<Zone::DropItem> Value;
  };

  // None gives no drops.
  explicit DropItemGenerator(const Ref<ArrayList<Ref<Zone::DropItemList>>>& drops);

  // Rolls each list once; an entry whose item is known stands DropCount times in the result, which the next roll
  // overwrites.
  const ArrayList<Dropped>& Drop(const Zone::TemplateManager& templates, IRandom& random);

 private:
  struct DropList {
    ArrayList<Ref<Zone::DropItem>> Items;  // stays as the last roll shuffled it

    // One draw for each entry, and one more. What the percentages leave of 100 is the chance of none.
    Ref<Zone::DropItem> Roll(IRandom& random);
  };

  ArrayList<DropList> Drops;
  ArrayList<Dropped> ret;
};

}  // namespace QuarnCore::GameData::Helper
