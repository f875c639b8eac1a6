#pragma once

#include "protocol/record.h"

namespace Tabrine::Core {

// Appends to the list under the key, which is made for its first item.
template <class Lists, class Item>
void AddToList(const Ref<Lists>& lists, int32_t key, Item item) {
  typename Lists::ValueType list;
  lists->TryGetOrCreate(key, list, [](int32_t) { return New<ArrayList<Item>>(); });
  list->Add(std::move(item));
}

}  // namespace Tabrine::Core
