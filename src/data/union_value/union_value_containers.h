#pragma once

#include <cstdint>
#include <mutex>
#include <string>

#include "core/collections/array.h"
#include "core/collections/hash_map.h"
#include "core/nesting.h"
#include "data/union_value/union_value.h"
#include "reflection/type.h"

// The map and the array that a UnionValue holds.
namespace QuarnCore {

// Values under values. Enumerates in the order in which the keys were added; nothing is ever removed.
class UnionValueMap final : public Object {
 public:
  using Table = HashMap<UnionValue, UnionValue>;

  // Uses the given table itself.
  explicit UnionValueMap(Ref<Table> table = nullptr) : InnerMap(table ? std::move(table) : New<Table>()) {}
  // For single reads and writes from any thread; enumerates a copy.
  static Ref<UnionValueMap> NewConcurrent();

  const Ref<Table> InnerMap;

  int32_t Count() const;
  // An absent key is a KeyNotFoundError.
  UnionValue Get(const UnionValue& key) const;
  void Set(const UnionValue& key, const UnionValue& value);
  bool TryGetValue(const UnionValue& key, UnionValue& value) const;
  std::string ToString() const;

  // The table itself, or a copy of a concurrent one.
  Ref<const Table> Entries() const;
  // Entries with a `Key` and a `Value`.
  class Iterator;
  Iterator begin() const;
  std::nullptr_t end() const { return nullptr; }

  const Type& RuntimeType() const override { return TypeOf<UnionValueMap>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.UnionValueMap", Base<Object>);
  }

 private:
  std::unique_lock<std::mutex> Lock() const;

  std::unique_ptr<std::mutex> mutex_;  // of a concurrent map
};

class UnionValueMap::Iterator {
 public:
  explicit Iterator(Ref<const Table> table) : table_(std::move(table)), at_(table_->begin()) {}

  const Table::Entry& operator*() const { return *at_; }
  const Table::Entry* operator->() const { return &*at_; }
  Iterator& operator++() {
    ++at_;
    return *this;
  }
  bool operator==(std::nullptr_t) const { return at_ == Table::ConstIterator(); }

 private:
  Ref<const Table> table_;
  Table::ConstIterator at_;
};

inline UnionValueMap::Iterator UnionValueMap::begin() const {
  return Iterator(Entries());
}

class UnionValueArray final : public Object {
 public:
  static constexpr int32_t DefaultCapacity = 4;
  static constexpr int32_t MaxArrayLength = 0x7FEFFFFF;

  UnionValueArray() : UnionValueArray(DefaultCapacity) {}
  explicit UnionValueArray(int32_t capacity) : InnerArray(New<Array<UnionValue>>(capacity)) {}
  // Uses the given store itself, with all its slots as elements.
  explicit UnionValueArray(Ref<Array<UnionValue>> store) { Init(std::move(store)); }
  void Init(Ref<Array<UnionValue>> store);

  // Slots behind the last element hold Null.
  Ref<Array<UnionValue>> InnerArray;

  int32_t Count() const { return mContentSize; }
  int32_t Capacity() const { return InnerArray->Length(); }
  // Below the count, an ArgumentOutOfRangeError.
  void SetCapacity(int32_t capacity);
  void EnsureCapacity(int32_t min);

  // The slot itself; callers stay below `Count`. Outside the store, an ArgumentOutOfRangeError.
  UnionValue& operator[](int32_t index) { return (*InnerArray)[index]; }
  const UnionValue& operator[](int32_t index) const { return (*InnerArray)[index]; }
  void Set(int32_t index, const UnionValue& value);
  // Gives the new element's position.
  int32_t Add(UnionValue value);
  void RemoveAt(int32_t index);
  void Clear();
  std::string ToString() const;

  const UnionValue* begin() const { return InnerArray->begin(); }
  const UnionValue* end() const { return InnerArray->begin() + mContentSize; }

  const Type& RuntimeType() const override { return TypeOf<UnionValueArray>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.UnionValueArray", Base<Object>);
  }

 private:
  int32_t mContentSize = 0;
};

}  // namespace QuarnCore
