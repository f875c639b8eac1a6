#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/support/equality.h"
#include "core/collections/support/present.h"
#include "core/values.h"

// Searches. Each returns whether it found something and delivers it through its output, which is else the default of
// its type, or -1.
namespace QuarnCore::CUtils {

template <class T>
concept SearchedList = !std::is_convertible_v<const T&, std::string_view>;

// The first element for which `ch` holds, and where it is.
template <class List, class Test, class T>
bool TryFindIndex(const List& str, const Test& ch, T& value, int32_t& index) {
  const auto& items = Present(str);
  for (index = 0; index < items.Count(); ++index) {
    if (!ch(items[index])) continue;
    value = items[index];
    return true;
  }
  value = T();
  index = -1;
  return false;
}
template <class List, class Test, class T>
bool TryFind(const List& str, const Test& ch, T& value) {
  int32_t index;
  return TryFindIndex(str, ch, value, index);
}
// The first object that is a D and for which `ch` holds.
template <class List, class Test, class D>
bool TryFindAs(const List& str, const Test& ch, Ref<D>& value) {
  for (const auto& item : Present(str)) {
    value = As<D>(item);
    if (value && ch(value)) return true;
  }
  value = nullptr;
  return false;
}
// All of them, in order.
template <class List, class Test, class D>
bool TryFindTypes(const List& str, const Test& ch, Array<Ref<D>>& value) {
  ArrayList<Ref<D>> found;
  for (const auto& item : Present(str)) {
    if (auto cast = As<D>(item); cast && ch(cast)) found.Add(std::move(cast));
  }
  value = Array<Ref<D>>(found);
  return found.Count() > 0;
}

// Places of an element in an array or list, and of a letter or a text in a text, where places count UTF-16 units.
// A `start` or `count` outside the sequence fails with ArgumentOutOfRangeError.

// A span of places to look at.
struct Places {
  int32_t first;
  int32_t end;

  // `count` places from `start` on; without them from the first place, to the last.
  static Places Forward(int32_t length, std::optional<int32_t> start, std::optional<int32_t> count);
  // `count` places up to `start`; without them up to the last place, from the first.
  static Places Backward(int32_t length, std::optional<int32_t> start, std::optional<int32_t> count);
};

// The first equal element among the `count` places from `start` on.
template <SearchedList List>
bool TryIndexOf(const List& str, const ElementOf<List>& ch, int32_t& index, std::optional<int32_t> start = {},
                std::optional<int32_t> count = {}) {
  const auto& items = Present(str);
  const Places places = Places::Forward(items.Count(), start, count);
  for (index = places.first; index < places.end; ++index) {
    if (DefaultEquals(items[index], ch)) return true;
  }
  index = -1;
  return false;
}
// The last equal element among the `count` places that end with `start`.
template <SearchedList List>
bool TryLastIndexOf(const List& str, const ElementOf<List>& ch, int32_t& index, std::optional<int32_t> start = {},
                    std::optional<int32_t> count = {}) {
  const auto& items = Present(str);
  const Places places = Places::Backward(items.Count(), start, count);
  for (index = places.end - 1; index >= places.first; --index) {
    if (DefaultEquals(items[index], ch)) return true;
  }
  index = -1;
  return false;
}

// The first occurrence that lies within the `count` places from `start` on.
bool TryIndexOf(std::string_view str, std::string_view ch, int32_t& index, std::optional<int32_t> start = {},
                std::optional<int32_t> count = {});
bool TryIndexOf(std::string_view str, char16_t ch, int32_t& index, std::optional<int32_t> start = {},
                std::optional<int32_t> count = {});
// The last occurrence that begins within the `count` places that end with `start`.
bool TryLastIndexOf(std::string_view str, std::string_view ch, int32_t& index, std::optional<int32_t> start = {},
                    std::optional<int32_t> count = {});
bool TryLastIndexOf(std::string_view str, char16_t ch, int32_t& index, std::optional<int32_t> start = {},
                    std::optional<int32_t> count = {});

}  // namespace QuarnCore::CUtils
