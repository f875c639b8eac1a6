#pragma once

#include <cstdint>
#include <span>
#include <type_traits>
#include <utility>

#include "core/collections/array.h"
#include "core/collections/support/container_errors.h"
#include "core/collections/support/present.h"

// Loops over index ranges and over arrays of several dimensions, and the arithmetic between coordinates and flat
// indices. The order is row-major everywhere: the first coordinate is the outer loop.
//
// Every visit takes an action; one that returns a bool stops the visit with true. The visit then returns whether it was
// stopped. Arrays are given themselves or behind a Ref; a null array is visited as an empty one.
namespace QuarnCore::CUtils {

namespace Detail {

// One dimension: from `first` while below `end`.
struct Steps {
  int32_t first;
  int32_t end;
  int32_t step = 1;
};

template <class Action>
bool Stops(const Action& action) {
  if constexpr (std::is_same_v<decltype(action()), bool>) {
    return action();
  } else {
    action();
    return false;
  }
}

// Calls action(coordinates...) for all combinations.
template <class Action, class... More>
bool Visit(const Action& action, Steps steps, More... more) {
  if (steps.step < 1) ContainerErrors::WrongStep();
  for (int64_t at = steps.first; at < steps.end; at += steps.step) {
    const int32_t x = static_cast<int32_t>(at);
    if constexpr (sizeof...(More) == 0) {
      if (Stops([&] { return action(x); })) return true;
    } else {
      const auto inner = [&](auto... rest) { return action(x, rest...); };
      if (Visit(inner, more...)) return true;
    }
  }
  return false;
}

template <class Grid>
bool IsNull(const Grid& grid) {
  if constexpr (kIsRef<Grid>) return grid == nullptr;
  return false;
}

}  // namespace Detail

// ---- Index ranges ----

template <class Action>
bool ForEach2D(int32_t w, int32_t h, const Action& action) {
  return Detail::Visit(action, {0, w}, Detail::Steps{0, h});
}
template <class Action>
bool ForEach3D(int32_t xlen, int32_t ylen, int32_t zlen, const Action& action) {
  return Detail::Visit(action, {0, xlen}, Detail::Steps{0, ylen}, Detail::Steps{0, zlen});
}
// From the first three or two numbers on, while below the next ones, in steps of the last ones, which are at least 1.
template <class Action>
bool ForEach2D(int32_t sx, int32_t sy, int32_t w, int32_t h, int32_t ax, int32_t ay, const Action& action) {
  return Detail::Visit(action, {sx, w, ax}, Detail::Steps{sy, h, ay});
}
template <class Action>
bool ForEach3D(int32_t sx, int32_t sy, int32_t sz, int32_t xlen, int32_t ylen, int32_t zlen, int32_t ax, int32_t ay,
               int32_t az, const Action& action) {
  return Detail::Visit(action, {sx, xlen, ax}, Detail::Steps{sy, ylen, ay}, Detail::Steps{sz, zlen, az});
}

// ---- Arrays ----

// Calls action(cell, x, y).
template <class Grid, class Action>
bool ForEachArray2D(Grid& array2d, const Action& action) {
  if (Detail::IsNull(array2d)) return false;
  auto& grid = Present(array2d);
  auto* cell = grid.begin();
  return ForEach2D(grid.Length(0), grid.Length(1), [&](auto... at) { return action(*cell++, at...); });
}
template <class Grid, class Action>
bool ForEachArray2D(Grid& array2d, int32_t sx, int32_t sy, int32_t xlen, int32_t ylen, int32_t ax, int32_t ay,
                    const Action& action) {
  if (Detail::IsNull(array2d)) return false;
  auto& grid = Present(array2d);
  return ForEach2D(sx, sy, xlen, ylen, ax, ay, [&](auto... at) { return action(grid(at...), at...); });
}
// Calls action(cell, x, y, z).
template <class Grid, class Action>
bool ForEachArray3D(Grid& matrix3D, const Action& action) {
  if (Detail::IsNull(matrix3D)) return false;
  auto& grid = Present(matrix3D);
  auto* cell = grid.begin();
  return ForEach3D(grid.Length(0), grid.Length(1), grid.Length(2), [&](auto... at) { return action(*cell++, at...); });
}
template <class Grid, class Action>
bool ForEachArray3D(Grid& matrix3D, int32_t sx, int32_t sy, int32_t sz, int32_t xlen, int32_t ylen, int32_t zlen,
                    int32_t ax, int32_t ay, int32_t az, const Action& action) {
  if (Detail::IsNull(matrix3D)) return false;
  auto& grid = Present(matrix3D);
  return ForEach3D(sx, sy, sz, xlen, ylen, zlen, ax, ay, az, [&](auto... at) { return action(grid(at...), at...); });
}

// Stores action(x, y) or action(x, y, z) into each cell.
template <class Grid, class Action>
void InitArray2D(Grid& array2d, const Action& action) {
  ForEachArray2D(array2d, [&](auto& cell, auto... at) { cell = action(at...); });
}
template <class Grid, class Action>
void InitArray3D(Grid& matrix3D, const Action& action) {
  ForEachArray3D(matrix3D, [&](auto& cell, auto... at) { cell = action(at...); });
}

// Visits square blocks of `slice` cells a side, one after the other: begin(x, y) with the block's first coordinates,
// action(cell, x, y) for its cells, end(x, y). A length that `slice` divides has one more, empty, block behind it.
template <class Grid, class Begin, class Action, class End>
void SliceArray2D(Grid& array2d, int32_t slice, const Begin& begin, const Action& action, const End& end) {
  if (slice < 1) ContainerErrors::WrongStep();
  if (Detail::IsNull(array2d)) return;
  auto& grid = Present(array2d);
  const int32_t w = grid.Length(0), h = grid.Length(1);
  ForEach2D(w / slice + 1, h / slice + 1, [&](int32_t i, int32_t j) {
    const int32_t x0 = i * slice, y0 = j * slice;
    begin(x0, y0);
    ForEachArray2D(grid, x0, y0, w - x0 < slice ? w : x0 + slice, h - y0 < slice ? h : y0 + slice, 1, 1, action);
    end(x0, y0);
  });
}
// The same in three dimensions. action(x, y, z) gives the callback for the cells of the block that begins there.
template <class Grid, class Action>
void SliceArray3D(Grid& matrix3D, int32_t slice, const Action& action) {
  if (slice < 1) ContainerErrors::WrongStep();
  if (Detail::IsNull(matrix3D)) return;
  auto& grid = Present(matrix3D);
  const auto end_of = [&](size_t dimension, int32_t from) {
    const int32_t length = grid.Length(dimension);
    return length - from < slice ? length : from + slice;
  };
  ForEach3D(grid.Length(0) / slice + 1, grid.Length(1) / slice + 1, grid.Length(2) / slice + 1,
            [&](int32_t i, int32_t j, int32_t k) {
              const int32_t x0 = i * slice, y0 = j * slice, z0 = k * slice;
              const auto visit = action(x0, y0, z0);
              ForEachArray3D(grid, x0, y0, z0, end_of(0, x0), end_of(1, y0), end_of(2, z0), 1, 1, 1, visit);
            });
}

// ---- Copies and conversions ----

// Copies `wc` by `hc` cells, one by one, from (sx, sy) to (dx, dy).
template <class Source, class Target>
void ArrayCopy2D(const Source& src, int32_t sx, int32_t sy, Target& dst, int32_t dx, int32_t dy, int32_t wc,
                 int32_t hc) {
  ForEach2D(wc, hc, [&](int32_t i, int32_t j) { Present(dst)(dx + i, dy + j) = Present(src)(sx + i, sy + j); });
}
template <class T, class Converter>
auto ConvertAll(const Array2D<T>& src, const Converter& converter) {
  Array2D<std::remove_cvref_t<decltype(converter(*src.begin()))>> converted(src.Lengths());
  auto* cell = converted.begin();
  for (const T& value : src) *cell++ = converter(value);
  return converted;
}

// ---- Index arithmetic ----

// The length of each dimension.
template <class T, size_t Rank>
Array<int32_t> GetArrayRanges(const MultiArray<T, Rank>& array) {
  return Array<int32_t>(array.Lengths());
}
template <class T>
Array<int32_t> GetArrayRanges(const Array<T>& array) {
  return {array.Length()};
}
template <class Grid>
int32_t GetArrayTotalCount(const Grid& array) {
  return static_cast<int32_t>(array.end() - array.begin());
}

// The coordinates of a flat index in an array with these lengths. With five or more dimensions an index outside the
// array fails; with fewer it gives a first coordinate outside.
Array<int32_t> GetArrayRankIndex(std::span<const int32_t> ranks, int32_t total_index);
// The flat index of coordinates, which are not checked.
int32_t GetArrayTotalIndex(std::span<const int32_t> ranks, std::span<const int32_t> indices);

}  // namespace QuarnCore::CUtils
