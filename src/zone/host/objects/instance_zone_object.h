#pragma once

#include <memory>
#include <optional>

#include "core/time/time_expire.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/host/objects/instance_zone_position.h"

namespace QuarnCore::Game3D::Host {

class InstanceObjectComponent;
class IPostChannel;
class ObjectComponents;

// What the zone lists under an id and steps: a unit, a ground item or a spell.
//
// Its life: constructed; placed by `tryAdd`; `onAdded`; every step `onUpdate`, then `updatePos`; `onRemoved`; disposed.
// One that is removed during a step still gets that step's `onUpdate`.
class InstanceZoneObject : public InstanceZonePosition, public virtual IZoneObject {
 public:
  static constexpr KindOf<InstanceZoneObject> kKind{ObjectKind::ZoneObject};
  ~InstanceZoneObject() override;

  Event<InstanceZoneObject&> OnObjectAdded;
  Event<InstanceZoneObject&> OnObjectRemoved;
  // (object, old area, new area)
  Event<InstanceZoneObject&, ZoneArea*, ZoneArea*> OnObjectAreaChanged;
  // A handler may replace the event that is about to be posted, or set it to none.
  Event<InstanceZoneObject&, Ref<Zone::ObjectEvent>&> OnObjectSendingEvent;
  Text UnitTag = "";

  // 0 until it is placed.
  uint32_t ID() const { return mID; }
  uint32_t ObjectID() const final { return mID; }
  bool IsInZone() const { return mAdded; }
  // False once it was removed.
  bool Enable() const { return !mMarkRemoved; }
  const Ref<Zone::TemplateManager>& Templates() const;

  virtual bool Moveable() const = 0;
  virtual bool ClientVisible() const = 0;
  virtual float Weight() const = 0;
  // The object's one record, brought up to date.
  virtual Ref<Zone::SyncObjectInfo> GenSyncInfo(bool net) = 0;

  // ---- Time ----

  // Its own time, which stands still while it is paused.
  int32_t PassTimeMS() const { return ClampToInt(mCurPassTimeMS); }
  bool IsPaused() const { return mIsPause; }
  // A pause of less than 1 ms lasts until it is lifted. Asking for the present state changes nothing.
  virtual void Pause(bool pause, int32_t timeMS);

  // ---- Place ----

  // False for a removed object, and with `touchMap` for a place that the terrain refuses.
  bool SetPos(Vector3 pos, bool touchMap);
  // Not toward a point that is nearer than the zone's MinStep.
  void FaceTo(float x, float y);
  void FaceTo(Vector2 point) { FaceTo(point.X, point.Y); }
  // Nor in a direction that is no finite number: whoever moves that way would be lost.
  virtual void FaceTo(float direction);
  void Turn(float add) { FaceTo(mDirection + add); }

  ZoneArea* Area() const { return mCurrentTouchedArea; }
  // The one of its present place, which Area follows in the position pass. None once it has left the zone.
  ZoneArea* AreaHere() const;
  Ref<IEditArea> CurrentArea() const final;
  ObjectAoiStatus* Group() const { return mAoiStatus.get(); }
  Ref<IAoiStatus> AoiStatus() const final;
  void SetAoiStatus(const Ref<IAoiStatus>& aoi) final;

  // ---- To the clients ----

  // Dropped while the object is not in its zone.
  void PostEvent(Ref<Zone::ObjectEvent> evt);
  virtual void SendForceSync();
  virtual void SendForceFaceSync();
  IPostChannel* CurrentChannel() const;
  // What the last position pass found changed; null for nothing. The next pass overwrites it.
  const Zone::UnitSyncPos* TryGetSyncPos() const { return m_SyncPosCache.IsDirty() ? &m_SyncPosCache : nullptr; }

  // ---- Components (objects/object_component.h) ----

  ObjectComponents& Components();
  bool HasComponents() const { return _components != nullptr; }

  // ---- For the zone ----

  bool tryAdd(const Vector3& pos, float direction);
  void NotifyAdded();
  void NotifyRemoved();
  void Step();
  // True when anything that the position sync carries has changed.
  bool updatePos();
  void onSwapSpace(ZoneSpaceCellNode* dst) { mCurrentSpace = dst; }
  // Takes over the area of its cell, and reports a change.
  void updateArea();
  void ReleaseReferences() override;

  QUARN_DESCRIBED(InstanceZoneObject);

 protected:
  InstanceZoneObject(InstanceZone& zone, const Vector3* position);

  virtual void onAdded() = 0;
  virtual void onRemoved() = 0;
  // Also while it is paused.
  virtual void onUpdate() = 0;
  // Lets a kind add what it has changed.
  virtual void updatePos(Zone::UnitSyncPos&) {}
  virtual void onAreaChanged(ZoneArea* /*old*/, ZoneArea* /*now*/) {}
  virtual void EnterWorld(const Vector3& pos) = 0;
  virtual void SetPosInternal(const Vector3& pos) = 0;
  virtual void ClearEvents();
  void Disposing() override;

 private:
  void SetPaused(bool pause);
  void FollowInGrid();
  void LeaveGrid();
  void DropGroup();

  uint32_t mID = 0;
  bool mAdded = false;
  bool mMarkRemoved = false;
  bool mIsPause = false;
  std::optional<TimeExpire> mPauseTime;
  int64_t mCurPassTimeMS = 0;
  Vector3 mPrevFramePos;
  float mPrevFrameDirection = 0;
  Zone::UnitSyncPos m_SyncPosCache;
  Ref<ObjectAoiStatus> mAoiStatus;
  ZoneSpaceCellNode* mCurrentSpace = nullptr;
  ZoneArea* mCurrentTouchedArea = nullptr;
  std::unique_ptr<ObjectComponents> _components;
};

}  // namespace QuarnCore::Game3D::Host
