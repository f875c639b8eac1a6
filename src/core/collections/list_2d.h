#pragma once

#include <algorithm>
#include <cmath>
#include <string>
#include <type_traits>

#include "core/collections/array.h"
#include "core/errors.h"
#include "core/numbers/numbers.h"

namespace QuarnCore {

// A grid that grows along both axes. Cells that a smaller size hides keep their content, and show it again unless the
// storage was replaced in between. A cell outside the size fails with ArgumentOutOfRangeError.
template <class T>
class List2D {
 public:
  explicit List2D(int32_t capacity = 10) : matrix(capacity, capacity) {}

  int32_t XCount() const { return xcount; }
  int32_t YCount() const { return ycount; }
  int32_t TotalCount() const { return xcount * ycount; }
  int32_t XCapacity() const { return matrix.Length(0); }
  int32_t YCapacity() const { return matrix.Length(1); }

  void SetSize(int32_t w, int32_t h) {
    if (w < 0 || h < 0) ContainerErrors::WrongLength();
    if (w > XCapacity() || h > YCapacity()) matrix = Copy(Room(XCapacity(), w), Room(YCapacity(), h));
    xcount = w;
    ycount = h;
  }
  void SetXCount(int32_t value) { SetSize(value, ycount); }
  void SetYCount(int32_t value) { SetSize(xcount, value); }
  // Never shrinks.
  void Expand(int32_t w, int32_t h) { SetSize(std::max(w, xcount), std::max(h, ycount)); }
  void AppendSquare() { SetSize(xcount + 1, ycount + 1); }
  void AppendX() { SetSize(xcount + 1, ycount); }
  void AppendY() { SetSize(xcount, ycount + 1); }
  void TrimExcess() {
    if (xcount < XCapacity() || ycount < YCapacity()) matrix = ToArray();
  }
  Array2D<T> ToArray() const { return Copy(xcount, ycount); }

  bool TryGet(int32_t x, int32_t y, T& v) const {
    v = InUse(x, y) ? matrix(x, y) : T();
    return InUse(x, y);
  }
  bool TrySet(int32_t x, int32_t y, T v) {
    if (InUse(x, y)) matrix(x, y) = std::move(v);
    return InUse(x, y);
  }
  T& operator()(int32_t x, int32_t y) {
    if (!InUse(x, y)) FailAt(x, y);
    return matrix(x, y);
  }
  const T& operator()(int32_t x, int32_t y) const { return const_cast<List2D&>(*this)(x, y); }
  T Get(int32_t x, int32_t y) const { return (*this)(x, y); }
  void Set(int32_t x, int32_t y, T v) { (*this)(x, y) = std::move(v); }
  // Grows until the cell is there.
  void Add(int32_t x, int32_t y, T v) {
    Expand(x + 1, y + 1);
    Set(x, y, std::move(v));
  }

  // Calls `visit(x, y, value)` with y varying fastest, also for cells that it adds. One that answers true ends the
  // walk, whose result is then true.
  template <class Visit>
  bool ForEach(Visit&& visit) const {
    for (int32_t x = 0; x < xcount; ++x) {
      for (int32_t y = 0; y < ycount; ++y) {
        if constexpr (std::is_void_v<decltype(visit(x, y, Get(x, y)))>) {
          visit(x, y, Get(x, y));
        } else if (visit(x, y, Get(x, y))) {
          return true;
        }
      }
    }
    return false;
  }

 private:
  static int32_t Room(int32_t capacity, int32_t size) {
    return size <= capacity ? capacity : TruncateToInt(std::ceil(size * 1.4));
  }
  bool InUse(int32_t x, int32_t y) const { return x >= 0 && y >= 0 && x < xcount && y < ycount; }
  Array2D<T> Copy(int32_t w, int32_t h) const {
    Array2D<T> copy(w, h);
    for (int32_t x = 0; x < xcount; ++x) {
      for (int32_t y = 0; y < ycount; ++y) copy(x, y) = matrix(x, y);
    }
    return copy;
  }
  [[noreturn]] void FailAt(int32_t x, int32_t y) const {
    throw ArgumentOutOfRangeError("x=" + std::to_string(x) + " y=" + std::to_string(y) +
                                  " xcount=" + std::to_string(xcount) + " ycount=" + std::to_string(ycount));
  }

  Array2D<T> matrix;
  int32_t xcount = 0;
  int32_t ycount = 0;
};

}  // namespace QuarnCore
