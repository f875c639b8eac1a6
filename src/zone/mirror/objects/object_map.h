#pragma once

#include "core/collections/hash_map.h"
#include "core/numbers/random_utils.h"
#include "zone/mirror/objects/layer_flags.h"

namespace QuarnCore::Game3D::Slave {

// The objects and flags of one mirror. Walks follow the order of the maps, and must not add or remove objects.
//
// A predicate is called as `bool(T&)`; a walk passes over what is no T, and gives what it stopped at, or null.
class LayerObjectMap {
 public:
  auto Objects() const { return objects_.Values(); }
  auto Units() const { return units_.Values(); }
  auto Spells() const { return spells_.Values(); }
  auto Items() const { return items_.Values(); }
  auto Flags() const { return flags_.Values(); }
  int32_t ObjectsCount() const { return objects_.Count(); }
  int32_t UnitsCount() const { return units_.Count(); }
  int32_t SpellsCount() const { return spells_.Count(); }
  int32_t ItemsCount() const { return items_.Count(); }

  // ---- Objects ----

  bool ContainsObjectByKey(uint32_t id) const { return objects_.ContainsKey(id); }
  template <class T = LayerZoneObject>
  Ref<T> GetObject(uint32_t id) const {
    return As<T>(objects_.Get(id));
  }
  Ref<LayerUnit> GetUnit(uint32_t id) const { return units_.Get(id); }
  Ref<LayerUnit> GetUnitByTemplateID(int32_t templateID) const;
  Ref<LayerUnit> GetPlayerUnit(const std::string& uuid) const { return players_.Get(uuid); }
  template <class T = LayerZoneObject, class Predicate>
  T* ForEachObjects(Predicate&& stop) const {
    return Find<T>(objects_, stop);
  }
  template <class Predicate>
  LayerUnit* ForEachUnits(Predicate&& stop) const {
    return Find<LayerUnit>(units_, stop);
  }

  // ---- Flags ----

  template <class T = LayerFlag>
  Ref<T> GetFlag(const Text& name) const {
    return name ? As<T>(flags_.Get(name)) : nullptr;
  }
  LayerEditorUnit* GetUnitFlagByTemplateID(int32_t templateID) const;
  template <class T = LayerFlag, class Predicate>
  T* FindFlag(Predicate&& stop) const {
    return Find<T>(flags_, stop);
  }
  template <class T = LayerFlag, class Predicate>
  bool TryGetFlag(Predicate&& stop, T*& found) const {
    return (found = FindFlag<T>(stop)) != nullptr;
  }
  template <class T = LayerFlag, class Action>
  void ForEachFlags(Action&& action) const {
    FindFlag<T>([&](T& flag) {
      action(flag);
      return false;
    });
  }
  template <class T = LayerFlag, class Predicate>
  ArrayList<Ref<T>> FindFlags(Predicate&& select) const {
    ArrayList<Ref<T>> found;
    ForEachFlags<T>([&](T& flag) {
      if (select(flag)) found.Add(Hold(&flag));
    });
    return found;
  }
  template <class T = LayerFlag, class Predicate>
  Ref<T> FindRandomFlag(IRandom& random, Predicate&& select) const {
    const auto found = FindFlags<T>(select);
    return found.Count() > 0 ? CUtils::GetRandomInArray(random, found) : nullptr;
  }

  // ---- For the mirror ----

  // A second object of an id, or flag of a name, is a DuplicateKeyError.
  void Add(const Ref<LayerZoneObject>& obj);
  void AddFlag(const Ref<LayerFlag>& flag) { flags_.Add(flag->Name, flag); }
  // The object is not disposed.
  Ref<LayerZoneObject> RemoveObjectByKey(uint32_t id);
  void Dispose();

 private:
  template <class T, class Map, class Predicate>
  static T* Find(const Map& map, Predicate& stop) {
    for (const auto& each : map.Values()) {
      if (T* object = Space::Visits::As<T>(each.get()); object && stop(*object)) return object;
    }
    return nullptr;
  }

  HashMap<uint32_t, Ref<LayerZoneObject>> objects_;
  HashMap<uint32_t, Ref<LayerUnit>> units_;
  HashMap<uint32_t, Ref<LayerSpell>> spells_;
  HashMap<uint32_t, Ref<LayerItem>> items_;
  HashMap<std::string, Ref<LayerUnit>> players_;
  HashMap<Text, Ref<LayerFlag>> flags_;
};

}  // namespace QuarnCore::Game3D::Slave
