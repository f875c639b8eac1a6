#pragma once

#include "core/collections/hash_map.h"
#include "zone/host/unit/buffs/buff_state.h"

namespace QuarnCore::Game3D::Host {

// The buffs of one unit, grouped by template. One that duplicates stands once for each sender, any other once.
class BuffMap {
 public:
  using Buffs = ArrayList<Ref<BuffState>>;

  // The latest of the template, and the one that stands for that sender; or none.
  BuffState* GetObject(int32_t id) const;
  BuffState* GetObject(int32_t id, uint32_t senderID) const;
  // Both append; groups come in the order in which their templates first came.
  void GetObjects(int32_t id, Buffs& list) const;
  void ToList(Buffs& list) const;
  // The first for which the predicate holds, which must not add or remove any.
  BuffState* ForEachRead(FunctionRef<bool(BuffState&)> predicate) const;
  // All of them, in a list that changes only with the next call.
  const Buffs& Refresh();

  void AddObject(const Ref<BuffState>& state);
  // False unless that very state was there.
  bool RemoveObject(const BuffState& state);
  void Clear();

 private:
  struct BuffList {
    bool duplicating = false;
    HashMap<uint32_t, Ref<BuffState>> list;
    BuffState* last = nullptr;

    uint32_t KeyOf(uint32_t senderID) const { return duplicating ? senderID : 0; }
  };

  HashMap<int32_t, BuffList> mObjects;
  Buffs mObjectsList;
  bool dirty = false;
};

}  // namespace QuarnCore::Game3D::Host
