/*
 * Implements the map and the growable array behind dynamic values. A map wraps a table and has a
 * mutex only when made by NewConcurrent; the accessors here take Lock first, which does nothing
 * for a plain map. An array keeps its elements in the first mContentSize slots of a larger store
 * and replaces that store when it must grow. Freed slots are reset, so they keep no shared object
 * alive.
 */
#include "data/union_value/union_value_containers.h"

#include <algorithm>

namespace QuarnCore {

Ref<UnionValueMap> UnionValueMap::NewConcurrent() {
  auto map = New<UnionValueMap>();
  map->mutex_ = std::make_unique<std::mutex>();
  return map;
}

std::unique_lock<std::mutex> UnionValueMap::Lock() const {
  // The caller must keep the result in a named variable, since a temporary would unlock at once.
  // Without a mutex the lock is empty and owns nothing.
  return mutex_ ? std::unique_lock(*mutex_) : std::unique_lock<std::mutex>();
}

int32_t UnionValueMap::Count() const {
  const auto lock = Lock();
  return InnerMap->Count();
}

UnionValue UnionValueMap::Get(const UnionValue& key) const {
  const auto lock = Lock();
  return InnerMap->At(key);
}

void UnionValueMap::Set(const UnionValue& key, const UnionValue& value) {
  const auto lock = Lock();
  InnerMap->Put(key, value);
}

bool UnionValueMap::TryGetValue(const UnionValue& key, UnionValue& value) const {
  const auto lock = Lock();
  return InnerMap->TryGetValue(key, value);
}

std::string UnionValueMap::ToString() const {
  return RuntimeType().FullName();
}

Ref<const UnionValueMap::Table> UnionValueMap::Entries() const {
  const auto lock = Lock();
  // A concurrent map gives a copy, so it can be walked without the lock and shows no later writes.
  // A plain map gives its live table.
  return mutex_ ? New<Table>(*InnerMap) : InnerMap;
}

void UnionValueArray::Init(Ref<Array<UnionValue>> store) {
  // The array takes over the given store and counts all its slots as elements, even Null ones.
  mContentSize = store ? store->Length() : 0;
  InnerArray = store ? std::move(store) : New<Array<UnionValue>>(DefaultCapacity);
}

void UnionValueArray::SetCapacity(int32_t capacity) {
  if (capacity < mContentSize) throw ArgumentOutOfRangeError("The capacity is below the count");
  if (capacity == Capacity()) return;
  // A capacity below 1 gets this far only for an empty array, and then means the default size.
  auto store = New<Array<UnionValue>>(capacity < 1 ? DefaultCapacity : capacity);
  std::copy_n(InnerArray->begin(), mContentSize, store->begin());
  InnerArray = std::move(store);
}

void UnionValueArray::EnsureCapacity(int32_t min) {
  if (Capacity() >= min) return;
  // Doubles in 64 bits, as 1500000000 * 2 does not fit in 32. From capacity 4, a `min` of 5 gives
  // 8 and a `min` of 20 gives 20.
  const int64_t grown = Capacity() == 0 ? DefaultCapacity : int64_t{Capacity()} * 2;
  SetCapacity(std::max(static_cast<int32_t>(std::min<int64_t>(grown, MaxArrayLength)), min));
}

void UnionValueArray::Set(int32_t index, const UnionValue& value) {
  // Checks against the count, not the capacity: the slots beyond the count exist but hold no
  // elements.
  if (index < 0 || index >= mContentSize) throw ArgumentOutOfRangeError("Index was out of range.");
  (*this)[index] = value;
}

// Taking `value` by copy lets an array add one of its own elements even when growing replaces the
// store. Returns the position of the new element.
int32_t UnionValueArray::Add(UnionValue value) {
  if (mContentSize == Capacity()) EnsureCapacity(mContentSize + 1);
  (*this)[mContentSize] = std::move(value);
  return mContentSize++;
}

void UnionValueArray::RemoveAt(int32_t index) {
  if (index < 0 || index >= mContentSize) throw ArgumentOutOfRangeError("index");
  UnionValue* slots = InnerArray->begin();
  // Closes the gap from the left: removing position 1 of [a, b, c, d] leaves [a, c, d], and the
  // old last slot is then reset.
  std::move(slots + index + 1, slots + mContentSize, slots + index);
  slots[--mContentSize] = UnionValue();
}

void UnionValueArray::Clear() {
  // Only the used slots need a reset; the capacity stays for later additions.
  std::fill_n(InnerArray->begin(), mContentSize, UnionValue());
  mContentSize = 0;
}

std::string UnionValueArray::ToString() const {
  return TypeOf<UnionValue>().FullName() + "[],";
}

}  // namespace QuarnCore
