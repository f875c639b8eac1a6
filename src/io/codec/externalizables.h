#pragma once

#include <algorithm>
#include <span>

#include "io/input_stream.h"
#include "io/output_stream.h"

// Bases for classes that write themselves.
namespace QuarnCore::IO {

// Needs no stream code: its public fields travel by name, as values that name their own type. A field that is none, or
// a structure without a tagged form, is left out and keeps what the reader's constructor gave it.
struct AutoExternalizable : IExternalizable {
  void WriteExternal(IOutputStream& output) const override {
    output.PutNamedFields(RuntimeType(), static_cast<const Object*>(this));
  }
  void ReadExternal(IInputStream& input) override { input.GetNamedFields(RuntimeType(), static_cast<Object*>(this)); }

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.IO.AutoExternalizable", Base<IExternalizable>, Mark::Abstract);
  }
};

namespace Detail {

// An ArgumentError when they don't fit.
template <class Items, class T>
void CopyItemsTo(const Items& items, Array<T>& array, int32_t index) {
  if (index < 0 || items.Count() > array.Length() - index) throw ArgumentError("The array is too short for the items");
  for (const auto& item : items) array[index++] = item;
}

}  // namespace Detail

// A list whose stored form is the derived class's. It shares a list that it is given.
template <class T>
class SerializableList : public IExternalizable {
 public:
  explicit SerializableList(Ref<ArrayList<T>> items = New<ArrayList<T>>()) : list(std::move(items)) {}

  int32_t Count() const { return list->Count(); }
  bool IsReadOnly() const { return false; }
  T& operator[](int32_t index) const { return (*list)[index]; }
  T* begin() const { return list->begin(); }
  T* end() const { return list->end(); }
  int32_t IndexOf(const T& item) const { return list->IndexOf(item); }
  bool Contains(const T& item) const { return list->Contains(item); }
  void CopyTo(Array<T>& array, int32_t index) const { Detail::CopyItemsTo(*list, array, index); }

  void Add(T item) { list->Add(std::move(item)); }
  void Insert(int32_t index, T item) { list->Insert(index, std::move(item)); }
  bool Remove(const T& item) { return list->Remove(item); }
  void RemoveAt(int32_t index) { list->RemoveAt(index); }
  void Clear() { list->Clear(); }

 protected:
  const Ref<ArrayList<T>> list;
};

// The same for a map. Of a pair that is looked for or removed, only the key counts.
template <class K, class V>
class SerializableDictionary : public IExternalizable {
 public:
  using Map = HashMap<K, V>;
  using Entry = typename Map::Entry;

  explicit SerializableDictionary(Ref<Map> entries = New<Map>()) : map(std::move(entries)) {}

  int32_t Count() const { return map->Count(); }
  bool IsReadOnly() const { return false; }
  // A missing key is a KeyNotFoundError; `Put` sets one.
  V& operator[](const K& key) const { return map->At(key); }
  auto begin() const { return map->begin(); }
  auto end() const { return map->end(); }
  auto Keys() const { return map->Keys(); }
  auto Values() const { return map->Values(); }
  bool TryGetValue(const K& key, V& value) const { return map->TryGetValue(key, value); }
  bool ContainsKey(const K& key) const { return map->ContainsKey(key); }
  bool ContainsValue(const V& value) const {
    return std::any_of(begin(), end(), [&](const Entry& entry) { return entry.Value == value; });
  }
  bool Contains(const Entry& pair) const { return ContainsKey(pair.Key); }
  void CopyTo(Array<Entry>& array, int32_t index) const { Detail::CopyItemsTo(*map, array, index); }

  void Put(K key, V value) { map->Put(std::move(key), std::move(value)); }
  void Add(K key, V value) { map->Add(std::move(key), std::move(value)); }
  void Add(const Entry& pair) { Add(pair.Key, pair.Value); }
  bool Remove(const K& key) { return map->Remove(key); }
  bool Remove(const Entry& pair) { return Remove(pair.Key); }
  void Clear() { map->Clear(); }

 protected:
  const Ref<Map> map;
};

}  // namespace QuarnCore::IO
