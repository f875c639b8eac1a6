#pragma once

#include "sync/data_sync_component.h"
#include "zone/mirror/vocabulary.h"

namespace QuarnCore::Game3D::Slave {

// An optional behaviour of one mirrored object. With a tag, its changed fields go to the simulation once a tick.
class LayerObjectComponent : public Components::IDataSyncComponent {
 public:
  int32_t Priority = 0;  // the lower steps first

  // None while it is detached.
  Ref<LayerZoneObject> Owner() const { return owner_.lock(); }

  // Both fail, and change nothing, for a component that belongs to another.
  void InternalAdded(LayerZoneObject& owner);
  void InternalRemoved(LayerZoneObject& owner);
  void InternalUpdate(int32_t intervalMS) { OnUpdate(intervalMS); }
  void FlushFieldChange();

  QUARN_DESCRIBED(LayerObjectComponent);

 protected:
  bool IsOverrideFieldFromRemote(int32_t, const Any&) override { return true; }
  virtual void OnAdded() { FlushFieldChange(); }
  virtual void OnRemoved() {}
  virtual void OnUpdate(int32_t /*intervalMS*/) { FlushFieldChange(); }

 private:
  WeakRef<LayerZoneObject> owner_;
};

template <class T>
class LayerObjectComponentOf : public LayerObjectComponent {
 public:
  using OwnerType = T;
  // None also when the owner is no T.
  Ref<T> Owner() const { return As<T>(LayerObjectComponent::Owner()); }
};

}  // namespace QuarnCore::Game3D::Slave
