#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <type_traits>
#include <utility>

#include "core/collections/support/cells.h"
#include "core/collections/support/container_errors.h"
#include "core/collections/support/equality.h"
#include "core/values.h"

namespace QuarnCore {

// The framework's list: contiguous, grows at its end. Positions outside the list fail with ArgumentOutOfRangeError.
// begin() and end() are plain pointers, for every T, and end with the next change of the count. A copy of the list
// is a list of its own; holders that share one use Ref<ArrayList<T>>.
template <class T>
class ArrayList {
 public:
  using value_type = T;

  ArrayList() noexcept = default;
  // An empty list with room; note the round brackets: ArrayList<int>{5} holds one 5.
  explicit ArrayList(int32_t capacity) { EnsureCapacity(capacity); }
  ArrayList(std::initializer_list<T> items) { AddRange(items); }
  // The elements of any sequence, in its order. A Ref to a sequence must not be null.
  template <class Sequence>
  requires(!std::integral<Sequence> && !std::same_as<Sequence, ArrayList>) explicit ArrayList(const Sequence& items) {
    AddRange(items);
  }

  int32_t Count() const { return static_cast<int32_t>(cells_.size()); }
  int32_t Capacity() const { return static_cast<int32_t>(cells_.capacity()); }
  // Never shrinks.
  void EnsureCapacity(int32_t capacity) {
    if (capacity < 0) ContainerErrors::NegativeCapacity();
    cells_.reserve(static_cast<size_t>(capacity));
  }

  T* begin() { return FirstCell<T>(cells_); }
  T* end() { return begin() + cells_.size(); }
  const T* begin() const { return const_cast<ArrayList*>(this)->begin(); }
  const T* end() const { return begin() + cells_.size(); }

  T& operator[](int32_t index) {
    if (static_cast<size_t>(index) >= cells_.size()) ContainerErrors::IndexOutOfRange();
    return begin()[index];
  }
  const T& operator[](int32_t index) const { return const_cast<ArrayList&>(*this)[index]; }

  void Add(T item) { cells_.emplace_back(std::move(item)); }
  // Appends a sequence in its order; it may be this list.
  template <class Sequence>
  void AddRange(const Sequence& items) {
    if constexpr (std::same_as<Sequence, ArrayList>) {
      if (&items == this) {
        for (int32_t i = 0, count = Count(); i < count; ++i) Add(T(begin()[i]));
      } else {
        cells_.insert(cells_.end(), items.cells_.begin(), items.cells_.end());
      }
    } else {
      for (const auto& item : items) Add(item);
    }
  }
  template <class Sequence>
  void AddRange(const Ref<Sequence>& items) {
    if (!items) ContainerErrors::MissingArgument();
    AddRange(*items);
  }
  void Insert(int32_t index, T item) {
    CheckRange(index, 0);
    cells_.emplace(cells_.begin() + index, std::move(item));
  }
  void Clear() { cells_.clear(); }

  // Removes the first equal element.
  bool Remove(const T& item) {
    const int32_t index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void RemoveAt(int32_t index) { RemoveRange(index, 1); }
  void RemoveRange(int32_t index, int32_t count) {
    CheckRange(index, count);
    cells_.erase(cells_.begin() + index, cells_.begin() + index + count);
  }

  // -1 when no element is equal.
  int32_t IndexOf(const T& item) const {
    for (const T& each : *this) {
      if (DefaultEquals(each, item)) return static_cast<int32_t>(&each - begin());
    }
    return -1;
  }
  int32_t LastIndexOf(const T& item) const {
    int32_t index = Count() - 1;
    while (index >= 0 && !DefaultEquals(begin()[index], item)) --index;
    return index;
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }

  void Reverse() {
    for (T *low = begin(), *high = end(); low < high && low < --high; ++low) std::swap(*low, *high);
  }

  friend bool operator==(const ArrayList& a, const ArrayList& b) {
    if (a.Count() != b.Count()) return false;
    for (int32_t i = 0; i < a.Count(); ++i) {
      if (!(a.begin()[i] == b.begin()[i])) return false;
    }
    return true;
  }

 private:
  void CheckRange(int32_t index, int32_t count) const {
    if (index < 0 || count < 0 || index > Count() - count) ContainerErrors::IndexOutOfRange();
  }

  Cells<T> cells_;
};

}  // namespace QuarnCore
