#pragma once

#include <concepts>
#include <memory>
#include <mutex>
#include <type_traits>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/collections/stack.h"
#include "core/collections/support/present.h"
#include "core/pools/loan.h"
#include "core/pools/pool_state.h"
#include "core/pools/string_writer.h"

namespace QuarnCore {

// Borrowed collections: empty when handed out, emptied and given back when disposed, with the room they grew to.
// Without an element type they hold references to any object.
template <class T = Ref<void>>
using AutoReleaseList = Loan<ArrayList<T>>;
template <class T = Ref<void>>
using AutoReleaseStack = Loan<Stack<T>>;
template <class K, class V>
using AutoReleaseMap = Loan<HashMap<K, V>>;
using AutoReleaseStringWriter = Loan<StringWriter>;

// How the pools make and empty a collection of one class.
struct PooledClass {
  PoolElement* (*create)(const void*);
  void (*clear)(PoolElement& element);
};
template <class C>
inline constexpr PooledClass kPooledClass{
    [](const void*) -> PoolElement* { return new typename Loan<C>::Element([] { return C(); }); },
    [](PoolElement& element) { static_cast<typename Loan<C>::Element&>(element).value.Clear(); },
};

// Fills a borrowed list from what an `AllocList` was given: a number is the room it has at least, a callable fills it,
// and a sequence, or a Ref to one that may be null, is copied into it.
template <class T, class Source>
AutoReleaseList<T> FillList(AutoReleaseList<T> list, const Source& source) {
  if constexpr (std::integral<Source>) {
    if (source > 0) list->EnsureCapacity(source);
  } else if constexpr (std::is_invocable_v<const Source&, ArrayList<T>&>) {
    RequireCallback(source);
    source(*list);
  } else if constexpr (requires { source.get(); }) {
    if (source) list->AddRange(*source);
  } else {
    list->AddRange(source);
  }
  return list;
}

// Lends collections of any class, with one pool behind each.
class AbstractCollectionPool {
 public:
  virtual ~AbstractCollectionPool() = default;

  template <class T = Ref<void>>
  AutoReleaseList<T> AllocList() {
    return Alloc<ArrayList<T>>();
  }
  template <class T = Ref<void>, class Source>
  AutoReleaseList<T> AllocList(const Source& source) {
    return FillList<T>(AllocList<T>(), source);
  }
  template <class T = Ref<void>>
  AutoReleaseStack<T> AllocStack() {
    return Alloc<Stack<T>>();
  }
  template <class K, class V>
  AutoReleaseMap<K, V> AllocMap() {
    return Alloc<HashMap<K, V>>();
  }
  AutoReleaseStringWriter AllocStringWriter() { return Alloc<StringWriter>(); }

  // Empties and forgets every pool. Collections that are out on loan end when they come back.
  virtual void Clear() = 0;

 protected:
  virtual PoolElement* Take(const PooledClass& pooled) = 0;

 private:
  template <class C>
  Loan<C> Alloc() {
    return Loan<C>(Take(kPooledClass<C>));
  }
};

// For one owning thread.
class SingleThreadCollectionPool : public AbstractCollectionPool {
 public:
  SingleThreadCollectionPool() = default;
  SingleThreadCollectionPool(const SingleThreadCollectionPool&) = delete;
  SingleThreadCollectionPool& operator=(const SingleThreadCollectionPool&) = delete;
  ~SingleThreadCollectionPool() override { SingleThreadCollectionPool::Clear(); }

  void Clear() override;
  void Dispose() { Clear(); }

 private:
  PoolElement* Take(const PooledClass& pooled) override;

  HashMap<const PooledClass*, Ref<PoolState>> pools;
};

// Serves any thread; a collection may be borrowed on one and disposed on another.
class CollectionPool : public AbstractCollectionPool {
 public:
  CollectionPool() = default;
  CollectionPool(const CollectionPool&) = delete;
  CollectionPool& operator=(const CollectionPool&) = delete;
  ~CollectionPool() override { CollectionPool::Clear(); }

  static CollectionPool& Shared();

  void Clear() override;

 private:
  PoolElement* Take(const PooledClass& pooled) override;

  std::mutex mutex_;
  HashMap<const PooledClass*, Ref<PoolState>> pools;
};

// The process-wide pools of lists and stacks of T, for any thread, reached without an owner and without a look-up.
template <class T = Ref<void>>
class CollectionObjectPool {
 public:
  static AutoReleaseList<T> AllocList() { return Alloc<ArrayList<T>>(); }
  template <class Source>
  static AutoReleaseList<T> AllocList(const Source& source) {
    return FillList<T>(AllocList(), source);
  }
  static AutoReleaseStack<T> AllocStack() { return Alloc<Stack<T>>(); }

 private:
  template <class C>
  static Loan<C> Alloc() {
    // Never destroyed: other statics may borrow until the process ends.
    static const Ref<PoolState>& pool = *new Ref<PoolState>(New<PoolState>(true, kPooledClass<C>.clear));
    return Loan<C>(pool->Get(kPooledClass<C>.create));
  }
};

}  // namespace QuarnCore
