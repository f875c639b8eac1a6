/*
 * Searches the map's events by linear scan, either for one exact cell entry or for all entries at
 * a position. Entries of MapEvents must not be null.
 */
#include "protocol/data/copy_map.h"

namespace Tabrine::Core::Data {

Ref<Table_CopyMapEvent> Table_CopyMapData::GetByKey(int32_t layer, int32_t x, int32_t y, int32_t index) const {
  for (const Ref<Table_CopyMapEvent>& each : *MapEvents) {
    const Table_CopyMapEvent& event = *each;
    // The first match in list order wins.
    if (event.Layer == layer && event.X == x && event.Y == y && event.Index == index) return each;
  }
  return nullptr;
}

Ref<ArrayList<Ref<Table_CopyMapEvent>>> Table_CopyMapData::GetByPos(int32_t x, int32_t y) const {
  auto found = New<ArrayList<Ref<Table_CopyMapEvent>>>();
  for (const Ref<Table_CopyMapEvent>& each : *MapEvents) {
    const Table_CopyMapEvent& event = *each;
    if (event.X == x && event.Y == y) found->Add(each);
  }
  // Without a match the list is empty, not null.
  return found;
}

}  // namespace Tabrine::Core::Data
