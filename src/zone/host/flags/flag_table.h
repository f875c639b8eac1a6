#pragma once

#include "core/collections/hash_map.h"
#include "zone/host/objects/object_kind.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The flags of a zone by name, in the order they were added. They stay as long as the zone.
class FlagTable {
 public:
  // False when the name is taken.
  bool addFlag(const Ref<InstanceFlag>& flag);
  // False when there is no such flag.
  bool setFlag(const Text& name, bool enable);
  bool HasArea() const { return mHasArea; }

  InstanceFlag* getFlag(const Text& name) const { return name ? by_name_.Get(*name) : nullptr; }
  template <class T>
  T* getFlagAs(const Text& name) const {
    return CastByKind<T>(getFlag(name));
  }
  template <class T, class Find>
  T* FindFlagAs(Find&& find) const {
    for (const auto& flag : mFlags) {
      if (T* found = CastByKind<T>(flag.get()); found && find(*found)) return found;
    }
    return nullptr;
  }
  const ArrayList<Ref<InstanceFlag>>& All() const { return mFlags; }

  void Start();
  void Update();
  void DisposeFlags();
  void ReleaseAll();

 private:
  ArrayList<Ref<InstanceFlag>> mFlags;
  HashMap<std::string, InstanceFlag*> by_name_;
  bool mHasArea = false;
};

}  // namespace QuarnCore::Game3D::Host
