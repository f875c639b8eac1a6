/*
 * Provides fixed-length storage in one and in several dimensions. The multi-dimensional type keeps
 * its lengths beside a flat one-dimensional array, folds coordinates into a single index and
 * leaves storage and iteration to that array. Lengths are validated before any cells are
 * allocated, and element access through an index or coordinates is checked, while the pointers
 * from begin() and end() are not.
 */
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>

#include "core/collections/support/cells.h"
#include "core/collections/support/container_errors.h"

namespace QuarnCore {

// An array of fixed length, made of default elements. Positions outside it fail with ArgumentOutOfRangeError.
// Holders that share one, or may have none, use Ref<Array<T>>.
template <class T>
class Array {
 public:
  using value_type = T;

  Array() noexcept = default;
  // Note the round brackets: Array<int>{5} holds one 5.
  explicit Array(int32_t length) : cells_(Size(length)) {}
  // Reserving first means that the cells are allocated once; the items are then copied, since an
  // initializer_list gives only const access.
  Array(std::initializer_list<T> items) {
    cells_.reserve(items.size());
    for (const T& item : items) cells_.emplace_back(item);
  }

  // The elements of any sequence, in its order.
  template <class Sequence>
  requires requires(const Sequence& items) { items.begin(); }
  // Nothing is reserved here, because the sequence is only required to be iterable and may not
  // know its size.
  explicit Array(const Sequence& items) {
    for (const auto& item : items) cells_.emplace_back(item);
  }

  int32_t Length() const { return static_cast<int32_t>(cells_.size()); }
  int32_t Count() const { return Length(); }

  T* begin() { return FirstCell<T>(cells_); }
  T* end() { return begin() + cells_.size(); }
  const T* begin() const { return const_cast<Array*>(this)->begin(); }
  const T* end() const { return begin() + cells_.size(); }

  T& operator[](int32_t index) {
    // A negative index becomes a huge size_t, so one comparison rejects both ends.
    if (static_cast<size_t>(index) >= cells_.size()) ContainerErrors::IndexOutOfRange();
    return begin()[index];
  }
  // Casting const away reuses the checked access above, which changes nothing itself.
  const T& operator[](int32_t index) const { return const_cast<Array&>(*this)[index]; }

  friend bool operator==(const Array& a, const Array& b) {
    if (a.Length() != b.Length()) return false;
    for (int32_t i = 0; i < a.Length(); ++i) {
      // Only == is required of T; an element unequal to itself, such as a NaN, makes an array
      // unequal to its own copy.
      if (!(a.begin()[i] == b.begin()[i])) return false;
    }
    return true;
  }

 private:
  // Runs in the constructor's initializer, so a negative length fails before it could turn into an
  // enormous size.
  static size_t Size(int32_t length) {
    if (length < 0) ContainerErrors::WrongLength();
    return static_cast<size_t>(length);
  }

  Cells<T> cells_;
};

// A rectangular array of two or more dimensions. Elements lie in row-major order: the last coordinate varies fastest;
// begin() and end() walk them so.
template <class T, size_t Rank>
class MultiArray {
 public:
  static_assert(Rank >= 2);
  using value_type = T;
  static constexpr size_t kRank = Rank;
  using Coordinates = std::array<int32_t, Rank>;

  // All lengths are 0 and there are no cells, so any coordinates fail.
  MultiArray() noexcept = default;
  explicit MultiArray(const Coordinates& lengths) : lengths_(lengths), items_(Total(lengths)) {}
  template <class... Lengths>
  requires(sizeof...(Lengths) == Rank) explicit MultiArray(Lengths... lengths)
      : MultiArray(Coordinates{static_cast<int32_t>(lengths)...}) {}

  // A dimension of Rank or more throws std::out_of_range from std::array, not an error of
  // ContainerErrors.
  int32_t Length(size_t dimension) const { return lengths_.at(dimension); }
  const Coordinates& Lengths() const { return lengths_; }
  int32_t TotalLength() const { return items_.Length(); }

  T* begin() { return items_.begin(); }
  T* end() { return items_.end(); }
  const T* begin() const { return items_.begin(); }
  const T* end() const { return items_.end(); }

  T& At(const Coordinates& at) {
    int32_t index = 0;
    for (size_t i = 0; i < Rank; ++i) {
      // Each coordinate is checked by itself, since a wrong one can still give an index inside the
      // array: with lengths {2, 3}, (0, 3) would land on the cell of (1, 0).
      if (at[i] < 0 || at[i] >= lengths_[i]) ContainerErrors::IndexOutOfRange();
      index = index * lengths_[i] + at[i];
    }
    return begin()[index];
  }
  const T& At(const Coordinates& at) const { return const_cast<MultiArray&>(*this).At(at); }
  template <class... Indices>
  requires(sizeof...(Indices) == Rank) T& operator()(Indices... indices) {
    return At({static_cast<int32_t>(indices)...});
  }
  template <class... Indices>
  requires(sizeof...(Indices) == Rank) const T& operator()(Indices... indices) const {
    return At({static_cast<int32_t>(indices)...});
  }

  friend bool operator==(const MultiArray& a, const MultiArray& b) {
    // The lengths count too: a 2 by 3 array differs from a 3 by 2 one with the same elements in a
    // row.
    return a.lengths_ == b.lengths_ && a.items_ == b.items_;
  }

 private:
  static int32_t Total(const Coordinates& lengths) {
    int64_t total = 1;
    for (const int32_t length : lengths) {
      if (length < 0) ContainerErrors::WrongLength();
      total *= length;
      // Checking after each factor keeps the 64-bit product from overflowing. It also makes the
      // order matter: {70000, 70000, 0} fails at the second length, while {0, 70000, 70000} gives
      // 0.
      if (total > INT32_MAX) ContainerErrors::WrongLength();
    }
    return static_cast<int32_t>(total);
  }

  // Together with `items_` this keeps one rule: the product of the lengths is the number of cells,
  // which lets At() skip a second check of the folded index.
  Coordinates lengths_{};
  Array<T> items_;
};

template <class T>
using Array2D = MultiArray<T, 2>;
template <class T>
using Array3D = MultiArray<T, 3>;

}  // namespace QuarnCore
