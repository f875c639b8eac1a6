/*
 * Picks at most one entry from each drop list by percentage and repeats its item by the entry's
 * count. The constructor copies the lists, so the shuffle in Roll leaves the source order alone;
 * Drop then looks up the item of the entry that Roll gives.
 */
#include "zone/data/helpers/drop_item_generator.h"

#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Helper {

DropItemGenerator::DropItemGenerator(const Ref<ArrayList<Ref<Zone::DropItemList>>>& drops) {
  if (!drops) return;
  for (const auto& list : *drops) Drops.Add({*list->DropItems});
}

const ArrayList<DropItemGenerator::Dropped>& DropItemGenerator::Drop(const Zone::TemplateManager& templates,
                                                                     IRandom& random) {
  ret.Clear();
  for (DropList& list : Drops) {
    const auto entry = list.Roll(random);
    const auto item = entry ? templates.GetItem(entry->ItemTemplateID) : nullptr;
    for (int32_t i = 0; item && i < entry->DropCount; ++i) ret.Add({item, entry});
  }
  return ret;
}

Ref<Zone::DropItem> DropItemGenerator::DropList::Roll(IRandom& random) {
  // Where the percentages add up to more than 100, the entries beyond 100 can't win; the shuffle
  // varies which ones those are.
  for (auto& item : Items) item.swap(Items[random.Next(Items.Count())]);
  const auto roll = static_cast<float>(100 * random.NextDouble());
  float from = 0;
  // With 30 and 20 percent, a roll of 42 falls in the second range, 30 to 50, and a roll of 70
  // gives none.
  for (const auto& item : Items) {
    const float to = from + item->DropPercent;
    if (from <= roll && roll <= to) return item;
    from = to;
  }
  return nullptr;
}

}  // namespace QuarnCore::GameData::Helper
