#pragma once

#include <cstdint>

#include "core/arrays/array_utils.h"
#include "core/collections/array_list.h"
#include "core/collections/support/equality.h"
#include "core/collections/support/present.h"
#include "core/pools/collection_pool.h"

namespace QuarnCore::CUtils {

// Brings `dst` into line with `src`. Each element of `dst` is paired with the first free one of `src` that
// `equal(source, destination)` accepts. Then `doRemove(dst, element)` is called for those of `dst` that found no
// partner, and after them `doAdd(dst, element)` for those of `src` that are left, each in order. `dst` is only read
// until then, so what stays keeps its place.
template <class Source, class Target, class Equal, class Add, class Remove>
void SyncToDstList(const Source& src, Target& dst, const Equal& equal, const Add& doAdd, const Remove& doRemove) {
  auto& target = Present(dst);
  const auto pending = CollectionObjectPool<ElementOf<Source>>::AllocList(Present(src));
  const auto removals = CollectionObjectPool<ElementOf<Target>>::AllocList();
  for (const auto& element : target) {
    int32_t partner = 0;
    while (partner < pending->Count() && !equal((*pending)[partner], element)) ++partner;
    if (partner < pending->Count()) {
      pending->RemoveAt(partner);
    } else {
      removals->Add(element);
    }
  }
  for (const auto& element : *removals) doRemove(target, element);
  for (const auto& element : *pending) doAdd(target, element);
}

// The same between two lists of one type, by the elements' own equality; a null source element fails.
template <class T>
void SyncToDstList(const ArrayList<T>& src, ArrayList<T>& dst) {
  const auto equal = [](const T& a, const T& b) {
    if (IsNone(a)) FailNullReference();
    return DefaultEquals(a, b);
  };
  SyncToDstList(
      src, dst, equal, [](ArrayList<T>& list, const T& item) { list.Add(item); },
      [](ArrayList<T>& list, const T& item) { list.Remove(item); });
}

}  // namespace QuarnCore::CUtils
