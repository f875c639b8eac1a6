#pragma once

#include <memory>

#include "zone/host/flags/instance_flag.h"
#include "zone/host/flags/once_listeners.h"
#include "zone/host/space/view_trigger.h"

namespace QuarnCore::Game3D::Host {

class AbstractSpawnAbility;

// A box or a cylinder that reports the units who enter and leave it, and owns spawners and transports. It looks only
// while it is enabled and somebody listens.
class ZoneRegion : public InstanceFlag, public UnitTraffic<ZoneRegion, IEditRegion>, private IViewTriggerListener {
 public:
  static constexpr KindOf<ZoneRegion> kKind{ObjectKind::Region};
  // A centre without ground under it is an error.
  ZoneRegion(InstanceZone& zone, const Ref<Editor::RegionData>& data);

  // Before OnUnitEnter, but not for those whom a transport brings: what listens may carry the unit away.
  Event<ZoneRegion&, InstanceUnit&> OnUnitSeen;
  // Every step while it is enabled.
  Event<ZoneRegion&> OnZoneUpdate;
  // When the last unit of a side is gone, and no spawner will bring another one of that side. Items count only in a
  // region that brings no units.
  Event<ZoneRegion&> OnSpawnOver;

  Ref<Editor::RegionData> Data() const final;
  float Radius() const { return BodySize(); }
  bool IsRound() const { return is_round_; }

  bool IsInRegion(const Vector3& pos) const final;
  bool IsInRegion(const IZoneObject& object) const final;
  // The units and ground items whose bodies touch it.
  void GetObjectsInRegion(ArrayList<InstanceZoneEntity*>& list) const;
  int32_t GetObjectsCountInRegion(FunctionRef<bool(InstanceZoneEntity&)> select) const;
  int32_t InRegionUnitCount() const final;
  using IEditRegion::ForEachObjectsInRegion;
  Ref<IZoneObject> ForEachObjectsInRegion(Visitor<IZoneObject> visitor) final;
  // For whoever brings a unit here: it enters, unless the region does not look, but is not seen coming.
  void addInRegionViewed(InstanceUnit& unit);
  // Two draws; a point behind a wall ends at the wall.
  Vector3 GetRandomMovablePos() override;
  void KeepInRegion(Vector3& pos) const;

  // ---- Its spawners, which it owns as its abilities ----

  void OnAddSpawnTrigger(AbstractSpawnAbility& ability);
  const ArrayList<AbstractSpawnAbility*>& GetSpawnTriggers() const { return mSpawnTriggers; }
  AbstractSpawnAbility* GetSpawnTrigger(const Text& name) const;
  bool IsSpawnOver() final;
  bool IsSpawnNoneAlive() final;
  int32_t SpawnAliveCount() const final;
  int32_t TotalSpawnCount() const final;
  int32_t SpawnOnceCount() const final;
  int32_t SpawnLimitedCount() const final;
  int32_t SpawnAliveLimitedCount() const final;
  using IEditRegion::ForEachSpawnedObjectsInRegion;
  Ref<IZoneObject> ForEachSpawnedObjectsInRegion(Visitor<IZoneObject> visitor) final;

  void update() override;
  void ReleaseReferences() override;
  QUARN_DESCRIBED(ZoneRegion);

 protected:
  void clearEvents() override;
  void Disposing() override;

 private:
  void OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) override;
  void OnObjectLeaveView(ViewTrigger&, InstanceUnit& unit) override { ReportLeave(unit); }
  // A handler may switch it off in the middle of a look.
  bool Select(ViewTrigger&, InstanceUnit&) override { return Enable(); }
  // Switched on or off, as it should be now.
  ViewTrigger& View();
  void OnSpawnerDone(const AbstractSpawnAbility& done);
  int32_t SumOfSpawners(int32_t (AbstractSpawnAbility::*count)() const) const;
  void GetSpawnedObjects(ArrayList<InstanceZoneObject*>& list) const;

  const bool is_round_;
  const float W, H;
  BoundingBox box_;
  const VoxelLayer* mOrginLayer = nullptr;
  std::unique_ptr<ViewTrigger> mViewTrigger;
  ArrayList<AbstractSpawnAbility*> mSpawnTriggers;
  bool mAllTriggerOver = false;
};

}  // namespace QuarnCore::Game3D::Host
