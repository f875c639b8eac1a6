#pragma once

#include <array>
#include <vector>

#include "core/numbers/random_utils.h"
#include "core/pools/collection_pool.h"
#include "zone/host/objects/object_kind.h"
#include "zone/host/zone/add_records.h"
#include "zone/host/zone/dirty_list.h"

namespace QuarnCore::Game3D::Host {

// The units, spells and ground items of a zone: adds, finds and removes them. Lists are in the order of adding, except
// that a newcomer takes the place most recently left. Lookups answer null for an id of 0 and an empty name.
class ObjectRegistry {
 public:
  explicit ObjectRegistry(InstanceZone& zone);
  ~ObjectRegistry();

  // ---- Adding ----
  // Null when it is refused, or a handler has ended the zone. Any error of a handler passes to the caller, and the
  // object stays.

  // A full zone is an error.
  InstanceUnit* AddUnit(Host::AddUnit& add);
  // A full zone is a refusal.
  InstanceUnit* TryAddUnit(Host::AddUnit& add) { return IsFull() ? nullptr : AddUnit(add); }
  InstanceUnit* AddUnit(int32_t unitTemplateID, const Text& name, uint8_t force, int32_t level, const Vector3& pos,
                        float direction);
  // The name is also the player's identity.
  static Host::AddUnit UnitRecord(Ref<UnitInfo> info, const Text& name, uint8_t force, int32_t level,
                                  const Vector3& pos, float direction, InstanceUnit* summoner = nullptr);
  InstanceItem* AddItem(Host::AddItem& add);
  InstanceItem* AddItem(Ref<ItemTemplate> info, const Text& name, const Vector3& pos, float direction, uint8_t force,
                        InstanceUnit* creater);
  InstanceSpell* AddSpell(Host::AddSpell add);
  bool IsFull() const;

  // ---- Removing. The object is disposed at once, and stays in memory until the step ends. ----

  bool RemoveObject(InstanceZoneObject& obj);
  Ref<InstanceZoneObject> RemoveObjectByID(uint32_t oid);

  // ---- Finding ----

  template <class T = InstanceZoneObject>
  T* GetObject(uint32_t id) const {
    return CastByKind<T>(mObjects.Get(id));
  }
  InstanceUnit* GetUnit(uint32_t id) const { return mObjects_MirrorUnits.Get(id); }
  InstanceUnit* GetUnitByTemplate(int32_t templateID) const;
  InstanceUnit* GetUnitByName(const Text& name) const;
  InstanceItem* GetItemByName(const Text& name) const;
  InstancePlayer* GetPlayerByUUID(const Text& uuid) const;

  Snapshot<InstanceZoneObject> AllObjects() const { return mObjects.Refresh(); }
  Snapshot<InstanceUnit> AllUnits() const { return mObjects_MirrorUnits.Refresh(); }
  Snapshot<InstanceSpell> AllSpells() const { return mObjects_MirrorSpells.Refresh(); }
  Snapshot<InstanceItem> AllItems() const { return mObjects_MirrorItems.Refresh(); }
  Snapshot<InstancePlayer> AllPlayers() const { return mObjects_MirrorPlayers.Refresh(); }
  int32_t AllObjectsCount() const { return mObjects.Count(); }
  int32_t AllUnitsCount() const { return mObjects_MirrorUnits.Count(); }
  int32_t AllSpellsCount() const { return mObjects_MirrorSpells.Count(); }
  int32_t AllItemsCount() const { return mObjects_MirrorItems.Count(); }
  int32_t AllPlayersCount() const { return mObjects_MirrorPlayers.Count(); }

  // Among the units that are a T and for which `select(T&)` holds: the first, all, and one by a draw.
  template <class T = InstanceUnit, class Select>
  T* SelectUnit(Select&& select) const {
    for (InstanceUnit* unit : AllUnits()) {
      if (T* found = CastByKind<T>(unit); found && select(*found)) return found;
    }
    return nullptr;
  }
  template <class T, class Select>
  void SelectUnits(Select&& select, ArrayList<T*>& list) const {
    SelectUnit<T>([&](T& unit) {
      if (select(unit)) list.Add(&unit);
      return false;
    });
  }
  template <class T = InstanceUnit, class Select>
  T* SelectRandomUnit(Select&& select) const {
    const auto accepted = Pool().template AllocList<T*>();
    SelectUnits<T>(select, *accepted);
    return CUtils::GetRandomInArray(Random(), *accepted);
  }

  // ---- Forces ----

  void GetForceUnits(uint8_t force, UnitList& list) const;
  int32_t GetForceUnitsCount(uint8_t force) const;
  void StatisticForceDead(const InstanceUnit& unit);
  int32_t GetTotalForceDead(uint8_t force) const { return mForceTotalDead[force]; }

  // ---- For the zone ----

  uint32_t genObjectID() { return ++mObjectIDIndexer; }
  // Lets go of the objects that were removed; none of their code may be running.
  void ReleaseRemoved();
  // Disposes all objects, without the events of a removal.
  void DisposeObjects();
  // Breaks the cycles of every object that ever was in the zone and that something still holds.
  void ReleaseAll();

 private:
  template <class T>
  Ref<T> Adopt(Ref<T> object);
  template <class T>
  T* OrNoneAtEnd(const Ref<T>& added) const;
  bool Place(InstanceZoneObject& object, const Vector3& pos, float direction);
  void Retire(InstanceZoneObject& object);
  void Register(InstanceZoneObject& object);
  bool Unregister(InstanceZoneObject& object);
  bool AimSpell(Host::AddSpell& add, InstanceUnit*& target);
  AbstractCollectionPool& Pool() const;
  IRandom& Random() const;

  InstanceZone& zone_;
  uint32_t mObjectIDIndexer = 0;
  DirtyList<uint32_t, InstanceZoneObject> mObjects;
  DirtyList<uint32_t, InstanceUnit> mObjects_MirrorUnits;
  DirtyList<uint32_t, InstanceSpell> mObjects_MirrorSpells;
  DirtyList<uint32_t, InstanceItem> mObjects_MirrorItems;
  DirtyList<std::string, InstancePlayer> mObjects_MirrorPlayers;
  std::array<int32_t, 256> mForceTotalDead{};

  HashMap<const InstanceZoneObject*, Ref<InstanceZoneObject>> owned_;  // its order is never seen
  std::vector<Ref<InstanceZoneObject>> removed_;
  std::vector<WeakRef<InstanceZoneObject>> released_;  // which may still be given references by those who hold them
  size_t next_pruning_ = 0;
};

}  // namespace QuarnCore::Game3D::Host
