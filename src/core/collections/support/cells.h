#pragma once

#include <type_traits>
#include <vector>

namespace QuarnCore {

// Lets std::vector keep booleans as one byte each, so that elements have addresses and real references.
struct BoolCell {
  BoolCell(bool value = false) : value(value) {}
  bool value;
};

template <class T>
using Cells = std::vector<std::conditional_t<std::is_same_v<T, bool>, BoolCell, T>>;

template <class T>
T* FirstCell(Cells<T>& cells) {
  if constexpr (std::is_same_v<T, bool>) {
    static_assert(sizeof(BoolCell) == sizeof(bool));
    return reinterpret_cast<bool*>(cells.data());
  } else {
    return cells.data();
  }
}

}  // namespace QuarnCore
