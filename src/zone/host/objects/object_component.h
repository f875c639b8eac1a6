#pragma once

#include "sync/component_collection.h"
#include "zone/host/objects/instance_zone_object.h"

namespace QuarnCore::Game3D::Host {

// An optional behaviour of an object, whose fields travel to the client by themselves.
class InstanceObjectComponent : public Components::IDataSyncComponent {
 public:
  // The lower is updated first.
  int32_t Priority = 0;

  // None before it is added and after it was removed.
  InstanceZoneObject* Owner() const { return owner_; }
  virtual const Type* OwnerType() const;

  void InternalAdded(InstanceZoneObject& owner);
  void InternalRemoved(InstanceZoneObject& owner);
  void InternalUpdate() { OnUpdate(); }
  // Posts the fields that have changed.
  void FlushFieldChange();

  QUARN_DESCRIBED(InstanceObjectComponent);

 protected:
  bool IsOverrideFieldFromRemote(int32_t, const Any&) override { return false; }
  virtual void OnAdded() { FlushFieldChange(); }
  virtual void OnRemoved() {}
  virtual void OnUpdate() { FlushFieldChange(); }

 private:
  friend class ObjectComponents;
  InstanceZoneObject* owner_ = nullptr;
};

// A component for owners of the class T.
template <class T>
class InstanceObjectComponentOf : public InstanceObjectComponent {
 public:
  T* Owner() const { return CastByKind<T>(InstanceObjectComponent::Owner()); }
  const Type* OwnerType() const override { return &TypeOf<T>(); }
};
using UnitComponent = InstanceObjectComponentOf<InstanceUnit>;

// The components of one object.
class ObjectComponents : public Components::ComponentCollection<InstanceObjectComponent> {
 public:
  explicit ObjectComponents(InstanceZoneObject& owner);
  ~ObjectComponents() override;

  void Update();

 protected:
  void Disposing() override;

 private:
  InstanceZoneObject& owner_;
  ArrayList<Ref<InstanceObjectComponent>> disposed_;  // they know their owner for as long as it lives
};

}  // namespace QuarnCore::Game3D::Host
