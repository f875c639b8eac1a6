#pragma once

#include "sync/bit_set.h"
#include "zone/data/messages/events/unit_field_events.h"
#include "zone/data/messages/sync/client_struct.h"

// All that a client needs of a zone object when it first sees it. Each kind has a mask of flags in front of its body.
// Writing settles those that say what is present; an empty name travels as none.
namespace QuarnCore::GameData::Zone {

// What a game shows of a unit beyond its template.
struct IUnitVisibleData : IO::IExternalizable {
  QUARN_DESCRIBED(IUnitVisibleData);
};

struct SyncObjectInfo : IO::IExternalizable {
  uint32_t ObjectID = 0;
  int32_t TemplateID = 0;
  Geometry::Vector3 pos;
  float direction = 0;
  Ref<IO::IExternalizable> ExtData;

  virtual bool HasExtData() const = 0;
  virtual void SetHasExtData(bool value) = 0;
  QUARN_STREAMED(SyncObjectInfo);
};

struct SyncUnitInfo : SyncObjectInfo {
  enum Bit { kExtData = 1, kName, kPlayerUUID, kAlias, kTouchObj, kTouchMap, kStaticBlockable };

  Text Name;
  Text Alias;
  uint8_t Force = 0;
  int32_t Level = 0;
  Text PlayerUUID;
  uint8_t status = 0;  // a UnitActionStatus
  Text sub_status;
  float speed_z = 0;
  Ref<UnitFieldChangedEvent> fields = New<UnitFieldChangedEvent>();
  Ref<Array<ClientStruct::UnitBuffStatus>> CurrentBuffStatus;
  Ref<Array<ClientStruct::UnitAuraStatus>> CurrentAuraStatus;
  Ref<IUnitVisibleData> VisibleInfo;
  mutable BitSet8 mask;

  bool HasExtData() const override { return mask.Get(kExtData); }
  void SetHasExtData(bool value) override { mask.Set(kExtData, value); }
  bool HasName() const { return mask.Get(kName); }
  bool HasPlayerUUID() const { return mask.Get(kPlayerUUID); }
  bool HasAlias() const { return mask.Get(kAlias); }
  bool IsTouchObj() const { return mask.Get(kTouchObj); }
  void SetIsTouchObj(bool value) { mask.Set(kTouchObj, value); }
  bool IsTouchMap() const { return mask.Get(kTouchMap); }
  void SetIsTouchMap(bool value) { mask.Set(kTouchMap, value); }
  bool StaticBlockable() const { return mask.Get(kStaticBlockable); }
  void SetStaticBlockable(bool value) { mask.Set(kStaticBlockable, value); }
  QUARN_STREAMED(SyncUnitInfo);
};

struct SyncItemInfo : SyncObjectInfo {
  enum Bit { kName = 1, kAlias = 3, kExtData = 4 };

  Text Name;
  Text Alias;
  uint8_t Force = 0;
  int32_t ItemTotalTimeMS = 0;   // 0 for one that does not expire
  int32_t ItemExpireTimeMS = 0;  // what is left of it
  int32_t PickTimes = 0;
  mutable BitSet8 mask;

  bool HasExtData() const override { return mask.Get(kExtData); }
  void SetHasExtData(bool value) override { mask.Set(kExtData, value); }
  bool HasName() const { return mask.Get(kName); }
  bool HasAlias() const { return mask.Get(kAlias); }
  QUARN_STREAMED(SyncItemInfo);
};

struct SyncSpellInfo : SyncObjectInfo {
  enum Bit { kExtData = 4, kSpeed = 5 };

  uint8_t Force = 0;
  float CurSpeed = 0;  // counts with HasSpeed; else the spell has its template's
  mutable BitSet8 mask;

  bool HasExtData() const override { return mask.Get(kExtData); }
  void SetHasExtData(bool value) override { mask.Set(kExtData, value); }
  bool HasSpeed() const { return mask.Get(kSpeed); }
  void SetHasSpeed(bool value) { mask.Set(kSpeed, value); }
  QUARN_STREAMED(SyncSpellInfo);
};

struct SyncObjectsEvent : ZoneEvent {
  Ref<ArrayList<Ref<SyncObjectInfo>>> Objects;  // a record of a foreign kind is read as none

  SyncObjectsEvent() : SyncObjectsEvent(0) {}
  explicit SyncObjectsEvent(int32_t count) : Objects(New<ArrayList<Ref<SyncObjectInfo>>>(count)) {}
  QUARN_STREAMED(SyncObjectsEvent);
};

}  // namespace QuarnCore::GameData::Zone
