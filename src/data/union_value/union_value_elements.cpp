#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "core/numbers/numbers.h"
#include "data/union_value/union_value.h"
#include "data/union_value/union_value_containers.h"

namespace QuarnCore {
namespace {

// The position that a key stands for: an integer, or a float without a fraction, within 32 bits.
bool IsPosition(const UnionValue& key, int32_t& position) {
  if (!key.IsInteger() && !key.IsFloat()) return false;
  const double number = key.ToDouble();
  position = TruncateToInt(number);
  return position == number;
}

template <class T>
Ref<T> Held(const Any& content) {
  return Ref<T>(content.Pointer(), static_cast<T*>(static_cast<Object*>(content.Address())));
}

}  // namespace

Ref<UnionValueMap> UnionValue::Map() const {
  return IsMap() ? Held<QuarnCore::UnionValueMap>(content_) : nullptr;
}

Ref<UnionValueArray> UnionValue::Arr() const {
  return IsArray() ? Held<QuarnCore::UnionValueArray>(content_) : nullptr;
}

int32_t UnionValue::ElementCount() const {
  if (const auto map = Map()) return map->Count();
  const auto array = Arr();
  return array ? array->Count() : 0;
}

UnionValue UnionValue::GetElement(const UnionValue& key) const {
  return GetElement(key, Null);
}

UnionValue UnionValue::GetElement(const UnionValue& key, const UnionValue& defaultValue) const {
  UnionValue value;
  if (const auto map = Map()) return map->TryGetValue(key, value) ? value : defaultValue;
  int32_t index = 0;
  const auto array = Arr();
  if (!array || !key.IsInteger() || !IsPosition(key, index) || index >= array->Count()) return defaultValue;
  return (*array)[index];
}

void UnionValue::SetElement(const UnionValue& key, const UnionValue& value) {
  if (const auto map = Map()) return map->Set(key, value);
  int32_t index = 0;
  const auto array = Arr();
  if (!array || !key.IsInteger() || !IsPosition(key, index)) return;
  if (index < array->Count()) {
    (*array)[index] = value;
  } else {
    while (array->Count() < index) array->Add(Null);
    array->Add(value);
  }
}

bool UnionValue::ContainsValue(const UnionValue& value) const {
  return !TrueForEachElement([&](const UnionValue&, const UnionValue& each) { return !(each == value); });
}

void UnionValue::ForEachElement(ElementAction action) const {
  TrueForEachElement([&](const UnionValue& key, const UnionValue& value) {
    action(key, value);
    return true;
  });
}

bool UnionValue::TrueForEachElement(ElementPredicate predicate) const {
  if (const auto map = Map()) {
    for (const auto& entry : *map) {
      if (!predicate(entry.Key, entry.Value)) return false;
    }
  } else if (const auto array = Arr()) {
    for (int32_t i = 0; i < array->Count(); ++i) {
      const UnionValue value = (*array)[i];  // the array may grow meanwhile
      if (!predicate(i, value)) return false;
    }
  }
  return true;
}

UnionValue UnionValue::TryArrayToMap(int32_t startIndex) const {
  const auto array = Arr();
  if (!array) return Null;
  const auto map = New<QuarnCore::UnionValueMap>();
  for (int32_t i = 0; i < array->Count(); ++i) map->Set(int64_t{startIndex} + i, (*array)[i]);
  return map;
}

UnionValue UnionValue::TryMapToArray(bool force, int32_t startIndex, bool removeEmptyEnd) const {
  const auto map = Map();
  if (!map) return Null;
  std::vector<std::pair<int32_t, const UnionValue*>> places;
  int32_t length = 0;
  const UnionValueMap::Iterator first = map->begin();  // keeps the entries
  for (auto entry = first; !(entry == nullptr); ++entry) {
    int32_t key = 0;
    const int64_t index = IsPosition(entry->Key, key) ? int64_t{key} - startIndex : -1;
    if (index >= 0 && index < MaxConvertArraySize && key < MaxConvertArraySize) {
      places.emplace_back(static_cast<int32_t>(index), &entry->Value);
      length = std::max(length, places.back().first + 1);
    } else if (!force) {
      return Null;
    }
  }
  const auto store = New<Array<UnionValue>>(length);
  std::vector<bool> filled(static_cast<size_t>(length));
  for (const auto& [index, value] : places) {
    (*store)[index] = *value;
    filled[static_cast<size_t>(index)] = true;
  }
  if (!force &&
      (std::cmp_not_equal(places.size(), length) || std::find(filled.begin(), filled.end(), false) != filled.end())) {
    return Null;
  }
  const auto array = New<QuarnCore::UnionValueArray>(store);
  while (removeEmptyEnd && array->Count() > 0 && (*array)[array->Count() - 1].IsNull()) {
    array->RemoveAt(array->Count() - 1);
  }
  return array;
}

bool UnionValue::TryFloatToInt(UnionValue& ret) const {
  ret = Null;
  if (!IsFloat()) return false;
  const double value = ToDouble();
  if (std::isnan(value)) throw OverflowError("NaN is no integer");
  constexpr double kEnd = 2147483648.0;
  if (value <= -kEnd - 1 || value >= kEnd || std::abs(value - std::trunc(value)) > 0.00001) return false;
  ret = ToInt32();
  return true;
}

}  // namespace QuarnCore
