#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <utility>

#include "core/algorithms/sort.h"
#include "core/collections/array_list.h"
#include "core/collections/support/container_errors.h"

namespace QuarnCore {

// A list with an order of its own, sorted at the first ordered read after a change. A comparison that fails leaves the
// values as they were and the order stale, so that the next read sorts again.
template <class V>
class LazilySorted {
 public:
  using Comparison = std::function<int32_t(const V&, const V&)>;

  explicit LazilySorted(Comparison comparer) : comparer(std::move(comparer)) {}

  int32_t Compare(const V& a, const V& b) const { return comparer(a, b); }
  void MarkSort() { sortDirty = true; }

 protected:
  // The values in order, which is then fresh unless the comparison itself changed something.
  ArrayList<V> Sorted(ArrayList<V> values) {
    sortDirty = false;
    try {
      StableSort(values, comparer);
    } catch (...) {
      sortDirty = true;
      throw;
    }
    return values;
  }

  ArrayList<V> sort;
  const Comparison comparer;
  bool sortDirty = true;
};

// A bag of values that enumerates in the order of its comparison. A change during a walk makes the next step of the
// walk fail with InvalidOperationError.
template <class V>
class ValueSortedCollection : public LazilySorted<V> {
 public:
  using typename LazilySorted<V>::Comparison;

  explicit ValueSortedCollection(Comparison comparer) : LazilySorted<V>(std::move(comparer)) {}

  int32_t Count() const { return sort.Count(); }
  static constexpr bool IsReadOnly() { return false; }
  bool Contains(const V& item) const { return sort.Contains(item); }

  void Add(V item) {
    sort.Add(std::move(item));
    ++version_;
    sortDirty = true;
  }
  bool Remove(const V& item) {
    if (!sort.Remove(item)) return false;
    ++version_;
    sortDirty = true;
    return true;
  }
  void Clear() {
    sort.Clear();
    ++version_;
  }

  // Writes the sorted values from `arrayIndex` on.
  template <class Target>
  void CopyTo(Target& array, int32_t arrayIndex) {
    SortRefresh();
    for (const V& value : sort) array[arrayIndex++] = value;
  }

  class Walker {
   public:
    explicit Walker(ValueSortedCollection* owner) : owner_(owner), version_(owner->version_) {}
    const V& operator*() const { return owner_->sort[at_]; }
    Walker& operator++() {
      if (version_ != owner_->version_) ContainerErrors::ChangedDuringWalk();
      ++at_;
      return *this;
    }
    bool operator==(std::nullptr_t) const { return at_ >= owner_->sort.Count(); }

   private:
    ValueSortedCollection* owner_;
    uint32_t version_;
    int32_t at_ = 0;
  };
  Walker begin() {
    SortRefresh();
    return Walker(this);
  }
  std::nullptr_t end() { return nullptr; }

 private:
  using LazilySorted<V>::sort;
  using LazilySorted<V>::sortDirty;

  void SortRefresh() {
    if (!sortDirty) return;
    ArrayList<V> sorted = this->Sorted(sort);
    if (sortDirty) return;
    sort = std::move(sorted);
    ++version_;
  }

  uint32_t version_ = 0;
};

}  // namespace QuarnCore
