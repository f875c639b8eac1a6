/*
 * Declares a membership map with searches and counts over it, a channel of its own, and events for
 * joining and leaving. Membership changes through the private AddObject and RemoveObject, which
 * InstanceZoneObject reaches as a friend. The typed counts all go through GetObjectCount, which
 * filters the members by kind before it asks the caller's test.
 */
#pragma once

#include <memory>

#include "core/collections/hash_map.h"
#include "core/disposable.h"
#include "zone/host/objects/object_kind.h"
#include "zone/host/zone/post_channel.h"

namespace QuarnCore::Game3D::Host {

// An area-of-interest group: one player's private layer of a zone. Its members block and push only each other, and
// their events go to its channel. An object joins and leaves with its own SetAoiStatus.
class ObjectAoiStatus : public Object,
                        public Disposable,
                        public IAoiStatus,
                        public std::enable_shared_from_this<ObjectAoiStatus> {
 public:
  // Members are initialised in the order of their declaration, so the channel is created while
  // mCreatorOwner is still empty.
  explicit ObjectAoiStatus(InstancePlayer* owner);
  ~ObjectAoiStatus() override;

  Event<ObjectAoiStatus&, InstanceZoneObject&> OnObjectEnter;
  Event<ObjectAoiStatus&, InstanceZoneObject&> OnObjectLeave;

  IPostChannel& Channel() const { return *mChannel; }
  InstancePlayer* CreatorOwner() const { return mCreatorOwner.get(); }
  // In the order they joined.
  ArrayList<InstanceZoneObject*> Objects() const;
  template <class T, class Select>
  int32_t GetObjectCount(Select&& select) const {
    int32_t count = 0;
    for (InstanceZoneObject* member : Objects()) {
      // A member of another kind casts to null and is skipped before `select` sees it. With three
      // units and one item, counting InstanceUnit with a test that accepts all gives 3.
      if (T* object = CastByKind<T>(member); object && select(*object)) ++count;
    }
    return count;
  }

  Ref<IZonePlayer> Owner() const override;
  int32_t ObjectCount() const override { return mObjects.Count(); }
  int32_t UnitCount() const override { return mObjects.Count(); }
  Ref<IZoneObject> GetObject(uint32_t id) const override;
  using IAoiStatus::FindObject;
  Ref<IZoneObject> FindObject(Visitor<IZoneObject> select) const override;
  int32_t GetUnitCountByName(const Text& name) const override;
  int32_t GetUnitCountByForce(int32_t force) const override;
  int32_t GetUnitCountByTemplateID(int32_t templateID) const override;
  int32_t GetUnitCountByForceTemplateID(int32_t force, int32_t templateID) const override;
  Ref<IZoneUnit> FindUnitByName(const Text& name) const override;
  Ref<IZoneUnit> FindUnitByTemplateID(int32_t templateID) const override;

  QUARN_DESCRIBED(ObjectAoiStatus);

 protected:
  // Both hooks run after the map has changed and before the zone's reports and the event. A
  // derived class can act there ahead of the listeners.
  virtual void onObjectEnter(InstanceZoneObject&) {}
  virtual void onObjectLeave(InstanceZoneObject&) {}
  void Disposing() override;

 private:
  friend class InstanceZoneObject;
  void AddObject(InstanceZoneObject& obj);
  void RemoveObject(InstanceZoneObject& obj);

  // Bare pointers, which keep nobody alive: an object has to be removed before it is destroyed.
  HashMap<uint32_t, InstanceZoneObject*> mObjects;
  std::unique_ptr<IPostChannel> mChannel;
  // A counted reference, so the owner lives at least as long as the group does.
  Ref<InstancePlayer> mCreatorOwner;
};

}  // namespace QuarnCore::Game3D::Host
