#pragma once

#include <memory>

#include "core/disposable.h"
#include "core/event.h"
#include "reflection/statistics/type_alloc_recorder.h"
#include "sync/component_collection.h"
#include "zone/data/messages/message.h"
#include "zone/mirror/objects/object_component.h"
#include "zone/mirror/vocabulary.h"

namespace QuarnCore {
class IRandom;
class SingleThreadCollectionPool;
}  // namespace QuarnCore

namespace QuarnCore::GameData::Zone {
struct LaunchEffect;
struct ObjectForceSyncFaceEvent;
struct ObjectForceSyncPosEvent;
class UnitSyncPos;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::Game3D::Slave {

// Anything that a mirror keeps: the objects of the simulation, and the flags of the scene.
class LayerObject : public Disposable, public std::enable_shared_from_this<LayerObject> {
 public:
  // Of the whole process: those not yet disposed, and those not yet destroyed.
  static int32_t ActiveObjectCount() { return Counted::Recorder().ActiveCount(); }
  static int32_t AllocObjectCount() { return Counted::Recorder().AllocCount(); }

  LayerZone& Parent() const { return *parent_; }
  Zone::TemplateManager& Templates() const;
  SingleThreadCollectionPool& ObjectPool() const;
  IRandom& RandomN() const;

  // Where it is shown, which may lag behind where the simulation has it. Z is the height of its base.
  virtual Vector3 Position() const { return mPos; }
  float X() const { return Position().X; }
  float Y() const { return Position().Y; }
  float Z() const { return Position().Z; }
  float WaistZ() const { return Z() + BodyHeight() * 0.5f; }
  float TopZ() const { return Z() + BodyHeight(); }
  Vector3 WaistPosition() const { return {X(), Y(), WaistZ()}; }
  virtual void ForceSyncPos(const Vector3& pos) { mPos = pos; }

  virtual float BodyBlockSize() const = 0;
  virtual float BodyHeight() const = 0;
  virtual float RadiusSize() const { return BodyBlockSize(); }
  virtual Text DisplayName() const = 0;

 protected:
  explicit LayerObject(LayerZone& parent);
  void Disposing() override { counted_.Dispose(); }

  Vector3 mPos;  // as the simulation last told it

 private:
  using Counted = CountedAs<"LayerObject">;

  const Ref<LayerZone> parent_;
  const Counted counted_;
};

// A counted reference to an object, for keeping it beyond the present call. None for none.
template <std::derived_from<LayerObject> T>
Ref<T> Hold(T* object) {
  return object ? Ref<T>(object->shared_from_this(), object) : nullptr;
}

// The copy of an object that the simulation owns. Each tick the mirror calls the three Internal steps, each of them for
// all objects before the next.
class LayerZoneObject : public LayerObject {
 public:
  uint32_t ObjectID() const { return id_; }
  bool IsEnable() const { return !IsDisposed(); }
  virtual int32_t TemplateID() const = 0;
  virtual Text Name() const = 0;
  // Whether it collides with other objects, and with the terrain.
  virtual bool TouchObj() const { return false; }
  virtual bool TouchMap() const { return false; }
  // The simulation has stopped its time, and so the mirror does. It may still be placed and turned.
  bool IsPaused() const { return paused_; }
  float Direction() const { return mDirection; }
  virtual void SetDirection(float direction) { mDirection = direction; }
  // "[17]Guard".
  std::string ToString() const;

  Components::ComponentCollection<LayerObjectComponent> Components;
  // In one process, the simulation's object that posted the add event.
  Ref<Object> EventSender;
  // After an event was applied to it.
  Event<LayerZoneObject&, Ref<Zone::ObjectEvent>> OnDoEvent;

  // ---- What the mirror calls ----

  virtual void OnAdded() {}
  virtual void DoEvent(const Ref<Zone::ObjectEvent>& e) = 0;
  void SetPaused(bool paused) { paused_ = paused; }
  virtual void SyncPos(const Zone::UnitSyncPos& pos);
  void InternalBeginUpdate() { UpdateAI(); }
  void InternalUpdate();
  // True when it has a body that moved in this tick.
  virtual bool InternalEndUpdate() { return false; }

  // Shows an effect on it at once, as if the zone had sent that. None shows nothing.
  void PlayEffect(const Ref<Zone::LaunchEffect>& effect);

 protected:
  LayerZoneObject(uint32_t objectID, LayerZone& parent);
  void Disposing() override;

  virtual void UpdateAI() {}
  virtual void Update() = 0;
  void UpdateComponents(int32_t intervalMS);
  virtual void DoForceSyncFaceEvent(const Zone::ObjectForceSyncFaceEvent& e);
  virtual void DoForceSyncPosEvent(const Zone::ObjectForceSyncPosEvent& e);

  float mDirection = 0;

 private:
  const uint32_t id_;
  bool paused_ = false;
};

}  // namespace QuarnCore::Game3D::Slave
