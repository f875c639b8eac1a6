#pragma once

#include <list>

#include "core/collections/array_list.h"
#include "core/pools/collection_pool.h"

// Runs `test` on every item, and only then removes those for which it held. The test may change its item.
namespace QuarnCore::DoAndRemoveCollection {

// Any collection that has `Remove(item)`, from the first.
template <class Collection, class Test>
void UpdateAndRemove(AbstractCollectionPool& pool, Collection& items, Test test) {
  const auto done = pool.AllocList<std::remove_cvref_t<decltype(*items.begin())>>();
  for (auto& item : items) {
    if (test(item)) done->Add(item);
  }
  for (const auto& item : *done) items.Remove(item);
}

// Lists, from the last.
template <class T, class Test>
void UpdateAndRemove(AbstractCollectionPool& pool, ArrayList<T>& list, Test test) {
  const auto done = pool.AllocList<int32_t>();
  for (int32_t index = list.Count(); index-- > 0;) {
    if (test(list[index])) done->Add(index);
  }
  for (const int32_t index : *done) list.RemoveAt(index);
}

template <class T, class Test>
void UpdateAndRemove(AbstractCollectionPool& pool, std::list<T>& list, Test test) {
  const auto done = pool.AllocList<typename std::list<T>::iterator>();
  for (auto node = list.end(); node != list.begin();) {
    if (test(*--node)) done->Add(node);
  }
  for (const auto& node : *done) list.erase(node);
}

}  // namespace QuarnCore::DoAndRemoveCollection
