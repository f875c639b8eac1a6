/*
 * Carries a zone object from its placing through its steps to its removal. tryAdd gives it an id,
 * a place, a grid cell and an area. Step runs its logic and its clock, and updatePos then compares
 * place and direction with those of the previous pass, follows them in grid and area, and gathers
 * the difference for the clients. The area is derived from the cell, so the cell has to be brought
 * up to date first. Removal sets mMarkRemoved, which is not taken back and stops further moves and
 * position passes.
 */
#include "zone/host/objects/instance_zone_object.h"

#include <cmath>

#include "geometry/cmath.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/objects/instance_zone_entity.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/space/object_aoi_status.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceZoneObject) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceZoneObject", Base<InstanceZonePosition>, Mark::Abstract,
          Implements<IZoneObject>);
  QUARN_FIELD(UnitTag);
  d.Property("ID", &InstanceZoneObject::ID);
  d.Property("ObjectID", &InstanceZoneObject::ObjectID);
  d.Property("IsInZone", &InstanceZoneObject::IsInZone);
  d.Property("Enable", &InstanceZoneObject::Enable);
  d.Property("IsPaused", &InstanceZoneObject::IsPaused);
  d.Property("PassTimeMS", &InstanceZoneObject::PassTimeMS);
  d.Property("Moveable", &InstanceZoneObject::Moveable);
  d.Property("ClientVisible", &InstanceZoneObject::ClientVisible);
  d.Property("Weight", &InstanceZoneObject::Weight);
}

InstanceZoneObject::InstanceZoneObject(InstanceZone& zone, const Vector3* position)
    : InstanceZonePosition(zone, position) {
  MarkKind(kKind.bit);
}

InstanceZoneObject::~InstanceZoneObject() {
  DropGroup();
}

const Ref<Zone::TemplateManager>& InstanceZoneObject::Templates() const {
  return Parent().Templates();
}

ObjectComponents& InstanceZoneObject::Components() {
  // Made on first use. Step tests the pointer instead of calling this, so an object without
  // components stays without the collection.
  if (!_components) _components = std::make_unique<ObjectComponents>(*this);
  return *_components;
}

// ---- Entering and leaving ----

bool InstanceZoneObject::tryAdd(const Vector3& pos, float direction) {
  // The id is not reset on removal, so an object can be placed only once.
  if (mID != 0) return false;
  m_SyncPosCache.AddModifer(Zone::UnitSyncModifer::All);
  mAdded = true;
  mID = Parent().Objects().genObjectID();
  mPrevFramePos = pos;
  // The qualified call bypasses the override of a derived kind. A direction that is not finite
  // leaves mDirection as it was.
  InstanceZoneObject::FaceTo(direction);
  mPrevFrameDirection = mDirection;
  if (mAoiStatus) mAoiStatus->AddObject(*this);  // a group lists its members by id
  EnterWorld(pos);
  FollowInGrid();
  updateArea();
  return true;
}

void InstanceZoneObject::NotifyAdded() {
  onAdded();
  OnObjectAdded(*this);
}

void InstanceZoneObject::NotifyRemoved() {
  // Comes before the group and the handlers, which therefore already find Enable and IsInZone
  // false.
  LeaveGrid();
  SetAoiStatus(nullptr);
  onRemoved();
  OnObjectRemoved(*this);
}

// Runs on removal and again on disposal, so clearSpace can meet a tag that it has already cleared.
void InstanceZoneObject::LeaveGrid() {
  mAdded = false;
  mMarkRemoved = true;
  if (auto* entity = AsKind<InstanceZoneEntity>()) Parent().Space().clearSpace(entity->SpaceUserTag());
}

void InstanceZoneObject::ClearEvents() {
  ClearAll(OnObjectAdded, OnObjectRemoved, OnObjectAreaChanged, OnObjectSendingEvent);
}

void InstanceZoneObject::Disposing() {
  if (_components) _components->Dispose();
  LeaveGrid();
  ClearEvents();
  InstanceZonePosition::Disposing();
}

void InstanceZoneObject::ReleaseReferences() {
  ClearEvents();
  DropGroup();
  _components.reset();
  // While the zone lives, a holder of this object can still read its last area. The plain pointer
  // does not keep that area alive, so it goes once the zone is disposed.
  if (Parent().IsDisposed()) mCurrentTouchedArea = nullptr;
  InstanceZonePosition::ReleaseReferences();
}

// ---- The step ----

void InstanceZoneObject::Step() {
  onUpdate();
  if (_components) _components->Update();
  const int32_t intervalMS = Parent().UpdateIntervalMS();
  if (!mIsPause) {
    // The step in which a timed pause runs out adds nothing to the clock, which counts again from
    // the next step.
    mCurPassTimeMS += intervalMS;
  } else if (mPauseTime && mPauseTime->Update(intervalMS)) {
    mPauseTime.reset();
    SetPaused(false);
  }
}

void InstanceZoneObject::Pause(bool pause, int32_t timeMS) {
  // A second pause during a pause ends here, so it neither lengthens nor shortens the one that is
  // running.
  if (pause == mIsPause) return;
  SetPaused(pause);
  mPauseTime.reset();
  if (pause && timeMS > 0) mPauseTime.emplace(timeMS);
}

void InstanceZoneObject::SetPaused(bool pause) {
  auto evt = New<Zone::PauseStateChangeEvent>();
  evt->Pause = pause;
  // Posted before the flag changes: whoever is called from within PostEvent still reads the old
  // IsPaused.
  PostEvent(std::move(evt));
  mIsPause = pause;
}

bool InstanceZoneObject::updatePos() {
  if (mMarkRemoved) return false;
  m_SyncPosCache.Begin(mID);
  // Catches a body that was moved through Body, which leaves the grid alone.
  if (Position() != mPrevFramePos) FollowInGrid();
  updateArea();
  // Only now: a handler of the cell or the area may have put it elsewhere.
  const bool moved = Position() != mPrevFramePos;
  // If X went from 10 to 12 and a handler put it back to 10, the object counts as unmoved: no
  // position is recorded and its tag is not marked.
  if (moved) m_SyncPosCache.SetPosition(Position());
  if (mDirection != mPrevFrameDirection) m_SyncPosCache.SetDirection(mDirection);
  updatePos(m_SyncPosCache);
  mPrevFramePos = Position();
  mPrevFrameDirection = mDirection;
  if (auto* entity = AsKind<InstanceZoneEntity>(); entity && moved) entity->SpaceUserTag().MarkPosDirty();
  return m_SyncPosCache.IsDirty();
}

// ---- Place ----

bool InstanceZoneObject::SetPos(Vector3 pos, bool touchMap) {
  const VoxelLayer* layer = nullptr;
  if (mMarkRemoved || (touchMap && !Parent().Terrain().TryUpdatePos(pos, layer))) return false;
  SetPosInternal(pos);
  // The cell follows at once, but Area keeps its old value until updateArea runs in the next
  // position pass.
  FollowInGrid();
  return true;
}

void InstanceZoneObject::FaceTo(float x, float y) {
  if (CMath::GetDistance(X(), Y(), x, y) < Parent().MinStep()) return;
  // Seen from (2, 3), the point (2, 8) gives Atan2(5, 0), a quarter turn from the X axis toward Y.
  FaceTo(Atan2(y - Y(), x - X()));
}

void InstanceZoneObject::FaceTo(float direction) {
  if (std::isfinite(direction)) mDirection = direction;
}

void InstanceZoneObject::FollowInGrid() {
  if (auto* entity = AsKind<InstanceZoneEntity>()) Parent().Space().swapSpace(entity->SpaceUserTag());
}

ZoneArea* InstanceZoneObject::AreaHere() const {
  // Null without a cell, for a cell without an area, and, through TouchZ, where the area does not
  // answer for this height.
  ZoneArea* const ofCell = mAdded && mCurrentSpace ? mCurrentSpace->Area : nullptr;
  return ofCell ? ofCell->TouchZ(Z()) : nullptr;
}

void InstanceZoneObject::updateArea() {
  ZoneArea* const now = AreaHere();
  if (now == mCurrentTouchedArea) return;
  // The field is switched before anyone is told, so a handler that leads back into updateArea
  // compares with the new area and does not report the same change again.
  ZoneArea* const old = std::exchange(mCurrentTouchedArea, now);
  Parent().Space().swapArea(*this, old, now);
  onAreaChanged(old, now);
  OnObjectAreaChanged(*this, old, now);
}

Ref<IEditArea> InstanceZoneObject::CurrentArea() const {
  return Hold(mCurrentTouchedArea);
}

// ---- Its group ----

Ref<IAoiStatus> InstanceZoneObject::AoiStatus() const {
  return mAoiStatus;
}

void InstanceZoneObject::SetAoiStatus(const Ref<IAoiStatus>& aoi) {
  const Ref<ObjectAoiStatus> group = As<ObjectAoiStatus>(aoi);
  if (group == mAoiStatus) return;
  // The local reference keeps the old group alive even when a handler of the leaving replaces
  // mAoiStatus.
  if (const Ref<ObjectAoiStatus> old = mAoiStatus) old->RemoveObject(*this);
  DropGroup();  // a handler of the leaving may have put it into a third one
  mAoiStatus = group;
  // Without an id it cannot be listed yet; tryAdd makes up for it once the id is there.
  if (group && mID != 0) group->AddObject(*this);
}

// Only strikes the id from the group's list, without going through RemoveObject. The field is
// emptied first, so a repeated call does nothing.
void InstanceZoneObject::DropGroup() {
  if (const Ref<ObjectAoiStatus> old = std::exchange(mAoiStatus, nullptr)) old->mObjects.Remove(mID);
}

// ---- To the clients ----

void InstanceZoneObject::PostEvent(Ref<Zone::ObjectEvent> evt) {
  Parent().PostObjectEvent(*this, std::move(evt));
}

void InstanceZoneObject::SendForceSync() {
  PostEvent(New<Zone::ObjectForceSyncPosEvent>(mID, Position(), mDirection));
}

void InstanceZoneObject::SendForceFaceSync() {
  PostEvent(New<Zone::ObjectForceSyncFaceEvent>(mID, mDirection));
}

IPostChannel* InstanceZoneObject::CurrentChannel() const {
  // The group's channel goes before that of the cell; with neither, the result is null.
  if (mAoiStatus) return &mAoiStatus->Channel();
  return mCurrentSpace ? &mCurrentSpace->Channel() : nullptr;
}

}  // namespace QuarnCore::Game3D::Host
