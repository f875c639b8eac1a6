#pragma once

#include <algorithm>
#include <cstdint>
#include <list>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/collections/support/checked_cast.h"
#include "core/collections/support/equality.h"
#include "core/collections/support/present.h"
#include "core/function_ref.h"

// Operations on arrays, lists, maps and queues. Where any List or Sequence is taken, a Ref to one serves as well; a
// null one fails with NullReferenceError unless a comment says otherwise. Elements that change their type are cast; see
// CheckedCast. Searches are in core/arrays/array_utils_search.h, the alignment of one list with another in
// core/arrays/array_utils_sync.h, arrays of several dimensions in core/arrays/array_utils_2d.h.
namespace QuarnCore::CUtils {

// ---- Adding, copying and converting ----

// Appends every item of `add` to `src`.
template <class List, class Sequence>
void AddRange(List& src, const Sequence& add) {
  auto& target = Present(src);
  const auto& items = Present(add);
  if constexpr (std::is_same_v<ElementOf<List>, ElementOf<Sequence>> && requires { target.AddRange(items); }) {
    target.AddRange(items);  // which may be the list itself
  } else {
    for (const auto& item : items) target.Add(CheckedCast<ElementOf<List>>(item));
  }
}
// Appends up to `count` items from `index` on and returns how many; a count below 1 is returned as it is.
template <class List, class Source>
int32_t AddRange(List& src, const Source& add, int32_t index, int32_t count) {
  const auto& source = Present(add);
  if (count < 1) return count;
  int32_t added = 0;
  for (; added < count && index + added < source.Count(); ++added) Present(src).Add(source[index + added]);
  return added;
}
// Appends what is not null in `dst` to `src`; a null `dst` appends nothing.
template <class List, class Sequence>
void AddRangeNotNull(List& src, const Sequence& dst) {
  if (IsNone(dst)) return;
  for (const auto& item : Present(dst)) {
    if (!IsNone(item)) Present(src).Add(item);
  }
}
// Appends every item of `src` to `dst`, which may be a queue.
template <class Sequence, class Target>
void ArrayCopy(const Sequence& src, Target& dst) {
  auto& target = Present(dst);
  for (const auto& item : Present(src)) {
    if constexpr (requires { target.Enqueue(item); }) {
      target.Enqueue(item);
    } else {
      target.Add(item);
    }
  }
}

template <class T>
Array<T> ArrayLink(const Array<T>& a, const Array<T>& b) {
  Array<T> joined(a.Length() + b.Length());
  std::copy(b.begin(), b.end(), std::copy(a.begin(), a.end(), joined.begin()));
  return joined;
}
template <class T>
Array<T> ArrayAppend(const Array<T>& src, const Array<T>& append) {
  return ArrayLink(src, append);
}
template <class List>
Array<ElementOf<List>> GetRange(const List& src, int32_t index, int32_t count) {
  Array<ElementOf<List>> range(count);
  for (int32_t i = 0; i < count; ++i) range[i] = Present(src)[index + i];
  return range;
}
template <class List>
Array<ElementOf<List>> ArrayExcludeNull(const List& src) {
  const auto& items = Present(src);
  const auto is_present = [](const auto& item) { return !IsNone(item); };
  Array<ElementOf<List>> present(static_cast<int32_t>(std::count_if(items.begin(), items.end(), is_present)));
  std::copy_if(items.begin(), items.end(), present.begin(), is_present);
  return present;
}

template <class T, class Sequence>
ArrayList<T> ToGenericList(const Sequence& list, int32_t capacity = 0) {
  ArrayList<T> items(std::max(capacity, 0));
  AddRange(items, list);
  return items;
}

// The items as an array: an array of that type is given back itself, not copied.
template <class T>
Ref<Array<T>> ToArray(const Ref<Array<T>>& list) {
  return list;
}
template <class T = void, class Sequence>
auto ToArray(const Sequence& list) {
  if constexpr (std::is_void_v<T>) {
    return New<Array<ElementOf<Sequence>>>(Present(list));
  } else {
    return New<Array<T>>(ToGenericList<T>(list));
  }
}
template <class T, class Converter>
auto ConvertAll(const Array<T>& src, const Converter& converter) {
  Array<std::remove_cvref_t<decltype(converter(src[0]))>> converted(src.Length());
  for (int32_t i = 0; i < src.Length(); ++i) converted[i] = converter(src[i]);
  return converted;
}
// Casts each item to A, unless A is left out, and appends what `converter` makes of it.
template <class A = void, class Sequence, class Target, class Converter>
void ConvertTo(const Sequence& src, Target& dst, const Converter& converter) {
  using Item = std::conditional_t<std::is_void_v<A>, ElementOf<Sequence>, A>;
  for (const auto& item : Present(src)) Present(dst).Add(converter(CheckedCast<Item>(item)));
}
// The converted items as an array when `src` knows its count, else as a list.
template <class A = void, class Sequence, class Converter>
auto ConvertTo(const Sequence& src, const Converter& converter) {
  using Item = std::conditional_t<std::is_void_v<A>, ElementOf<Sequence>, A>;
  using B = std::remove_cvref_t<decltype(converter(std::declval<Item>()))>;
  ArrayList<B> converted;
  ConvertTo<A>(src, converted, converter);
  if constexpr (requires { Present(src).Count(); }) {
    return Array<B>(converted);
  } else {
    return converted;
  }
}

// ---- Cloning ----

// A copy of its own: of an object what its `Clone()` makes, cast back to T; of a value the value. Null stays null.
template <class T>
T TryClone(const T& src) {
  if constexpr (kIsRef<T>) {
    if (!src) return nullptr;
    if constexpr (kIsRef<std::remove_cvref_t<decltype(src->Clone())>>) {
      return CheckedCast<T>(src->Clone());
    } else {
      return New<typename T::element_type>(src->Clone());
    }
  } else {
    return src;
  }
}
// New collections of clones; null for a null source.
template <class T>
Ref<Array<T>> CloneArray(const Ref<Array<T>>& src) {
  if (!src) return nullptr;
  auto clone = New<Array<T>>(src->Length());
  std::transform(src->begin(), src->end(), clone->begin(), TryClone<T>);
  return clone;
}
template <class T>
Ref<ArrayList<T>> CloneList(const Ref<ArrayList<T>>& src) {
  if (!src) return nullptr;
  auto clone = New<ArrayList<T>>(src->Count());
  for (const T& item : *src) clone->Add(TryClone(item));
  return clone;
}
// The clone has the same keys, not clones of them.
template <class K, class V>
Ref<HashMap<K, V>> CloneMap(const Ref<HashMap<K, V>>& map) {
  if (!map) return nullptr;
  auto clone = New<HashMap<K, V>>(map->Count());
  for (const auto& [key, value] : *map) clone->Add(key, TryClone(value));
  return clone;
}
template <class T, class Create>
T GetOrCreate(const T& obj, const Create& create) {
  return IsNone(obj) ? T(create()) : obj;
}

// ---- Removing and resizing ----

template <class List>
void RemoveRange(List& list, int32_t index, int32_t count) {
  if (count > 0) Present(list).RemoveRange(index, count);
}
// Removes from the end, or appends `create(index)` for each missing item.
template <class List, class Create>
void SetListLength(List& list, int32_t length, const Create& create) {
  auto& items = Present(list);
  if (length < items.Count()) RemoveRange(items, length, items.Count() - length);
  while (items.Count() < length) items.Add(create(items.Count()));
}
template <class List>
void SetListLength(List& list, int32_t length) {
  SetListLength(list, length, [](int32_t) { return ElementOf<List>(); });
}
template <class List, class... Create>
void SetListSize(List& list, int32_t length, const Create&... create) {
  SetListLength(list, length, create...);
}

// Tells whether an element is to be removed. Elements are asked from the last to the first, and nothing is removed
// before all were asked.
template <class T>
using TestRemove = FunctionRef<bool(const T& element)>;

template <class T, class Test>
requires std::is_invocable_r_v<bool, const Test&, const T&>
void RemoveAll(ArrayList<T>& list, const Test& test) {
  std::vector<int32_t> hits;
  for (int32_t i = list.Count(); i-- > 0;) {
    if (test(std::as_const(list[i]))) hits.push_back(i);
  }
  if (hits.empty()) return;
  int32_t kept = hits.back();
  for (int32_t i = kept; i < list.Count(); ++i) {
    if (!hits.empty() && hits.back() == i) {
      hits.pop_back();
    } else {
      list[kept++] = std::move(list[i]);
    }
  }
  list.RemoveRange(kept, list.Count() - kept);
}
template <class T, class Test>
void RemoveAll(std::list<T>& list, const Test& test) {
  std::vector<typename std::list<T>::iterator> hits;
  for (auto at = list.end(); at != list.begin();) {
    if (test(std::as_const(*--at))) hits.push_back(at);
  }
  for (const auto hit : hits) list.erase(hit);
}
// Collections without positions are asked in their own order.
template <class Collection, class Test>
requires requires(Collection& list, const ElementOf<Collection>& item) {
  list.Remove(item);
}
void RemoveAll(Collection& list, const Test& test) {
  std::vector<ElementOf<Collection>> hits;
  for (const auto& item : list) {
    if (test(item)) hits.push_back(item);
  }
  for (auto hit = hits.rbegin(); hit != hits.rend(); ++hit) list.Remove(*hit);
}
// Removes what the other collection contains, except nulls, and gives the list back.
template <class T, class Collection>
requires(!std::is_invocable_v<const Collection&, const T&>) ArrayList<T>
&RemoveAll(ArrayList<T>& src, const Collection& list) {
  const auto& others = Present(list);
  RemoveAll(src, [&](const T& item) {
    return !IsNone(item) &&
           std::any_of(others.begin(), others.end(), [&](const T& each) { return DefaultEquals(each, item); });
  });
  return src;
}

// ---- Splitting, swapping, comparing, picking ----

// Pieces of `everyCount` elements in order, the last one shorter when they do not come out even; none for less than 1.
template <class T>
Array<ArrayList<T>> SplitList(const ArrayList<T>& src, int32_t everyCount) {
  if (everyCount < 1) return {};
  Array<ArrayList<T>> pieces(src.Count() / everyCount + (src.Count() % everyCount != 0));
  for (int32_t i = 0; i < src.Count(); ++i) pieces[i / everyCount].Add(src[i]);
  return pieces;
}
template <class T>
Array<Array<T>> SplitArray(const Array<T>& src, int32_t everyCount) {
  const auto pieces = SplitList(ArrayList<T>(src), everyCount);
  return ConvertAll(pieces, [](const ArrayList<T>& piece) { return Array<T>(piece); });
}

template <class T>
void Swap(T& a, T& b) {
  std::swap(a, b);
}
template <class List>
void SwapInList(List& list, int32_t i, int32_t j) {
  std::swap(Present(list)[i], Present(list)[j]);
}
template <class List>
void SwapInArray(List& array, int32_t i, int32_t j) {
  SwapInList(array, i, j);
}

template <class T>
bool ArraysEqual(const Array<T>& a1, const Array<T>& a2) {
  return std::equal(a1.begin(), a1.end(), a2.begin(), a2.end(), DefaultEquals<T>);
}
// A null array equals only a null one.
template <class T>
bool ArraysEqual(const Ref<Array<T>>& a1, const Ref<Array<T>>& a2) {
  return a1 == a2 || (a1 && a2 && ArraysEqual(*a1, *a2));
}

// The element at the position, or at the end that is nearest to it; the default when there is none.
template <class List>
ElementOf<List> GetMinOrMax(const List& list, int32_t index) {
  const auto& items = Present(list);
  return items.Count() > 0 ? items[std::clamp(index, 0, items.Count() - 1)] : ElementOf<List>();
}

}  // namespace QuarnCore::CUtils
