#pragma once

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"

namespace QuarnCore::Game3D::Host {

// The objects of one kind as they were at one moment. Adding and removing leave it as it is; its pointers are good
// until the step ends.
template <class T>
class Snapshot {
 public:
  explicit Snapshot(Ref<const ArrayList<T*>> list) : list_(std::move(list)) {}

  int32_t Count() const { return list_->Count(); }
  T* operator[](int32_t index) const { return (*list_)[index]; }
  T* const* begin() const { return list_->begin(); }
  T* const* end() const { return list_->end(); }

 private:
  Ref<const ArrayList<T*>> list_;
};

// A map of objects that lists its values again only after it has changed.
template <class K, class T>
class DirtyList {
 public:
  int32_t Count() const { return mObjects.Count(); }
  T* Get(typename HashMap<K, T*>::Lookup key) const { return mObjects.Get(key); }
  bool ContainsKey(const K& key) const { return mObjects.ContainsKey(key); }

  void Add(K key, T* value) {
    mObjects.Add(std::move(key), value);
    dirty = true;
  }
  void Put(K key, T* value) {
    mObjects.Put(std::move(key), value);
    dirty = true;
  }
  bool Remove(const K& key) {
    if (!mObjects.Remove(key)) return false;
    dirty = true;
    return true;
  }
  void Dispose() {
    mObjects.Clear();
    dirty = true;
  }

  Snapshot<T> Refresh() const {
    if (dirty) {
      if (mObjectsCollection.use_count() != 1) mObjectsCollection = New<ArrayList<T*>>();  // someone walks the old one
      mObjectsCollection->Clear();
      for (T* object : mObjects.Values()) mObjectsCollection->Add(object);
      dirty = false;
    }
    return Snapshot<T>(mObjectsCollection);
  }

 private:
  mutable bool dirty = true;
  mutable Ref<ArrayList<T*>> mObjectsCollection;
  HashMap<K, T*> mObjects;
};

}  // namespace QuarnCore::Game3D::Host
