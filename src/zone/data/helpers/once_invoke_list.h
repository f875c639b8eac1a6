#pragma once

#include "core/pools/collection_pool.h"

namespace QuarnCore::GameData::Helper {

template <class T>
concept IOnceInvoke = requires(const T& entry) {
  { entry.IsDone() } -> std::same_as<bool>;
};

// Entries that are offered to a handler until they are done.
template <IOnceInvoke T>
class OnceInvokeList {
 public:
  // The pool outlives the list.
  explicit OnceInvokeList(AbstractCollectionPool& pool) : pool(pool) {}

  int32_t Count() const { return mInvokeList.Count(); }
  void Add(T e) { mInvokeList.Add(New<T>(std::move(e))); }
  void Add(Ref<T> e) { mInvokeList.Add(std::move(e)); }
  void Clear() { mInvokeList.Clear(); }

  // Calls `on_invoke(T&)` for the entries that are there now, then drops those that are done. The handler may change
  // the list. When it fails, none is dropped.
  template <class F>
  void Invoke(const F& on_invoke) {
    if (Count() == 0) return;
    const auto pass = pool.AllocList<Ref<T>>(mInvokeList);
    for (const Ref<T>& entry : *pass) on_invoke(*entry);
    for (int32_t i = Count() - 1; i >= 0; --i) {
      if (mInvokeList[i]->IsDone()) mInvokeList.RemoveAt(i);
    }
  }

 private:
  AbstractCollectionPool& pool;
  ArrayList<Ref<T>> mInvokeList;
};

}  // namespace QuarnCore::GameData::Helper
