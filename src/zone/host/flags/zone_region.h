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

  // Every step while it is enabled.
  Event<ZoneRegion&> OnZoneUpdate;
  // When all its spawners are over and one of them has lost its last object.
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
  // Counts the unit as inside without reporting it, unless the region does not look.
  void addInRegionViewed(InstanceUnit& unit);
  // Two draws; a point behind a wall ends at the wall.
  Vector3 GetRandomMovablePos() override;
  void KeepInRegion(Vector3& pos) const;

  // ---- Its spawners, which it owns as its abilities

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
  void OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) override { ReportEnter(unit); }
  void OnObjectLeaveView(ViewTrigger&, InstanceUnit& unit) override { ReportLeave(unit); }
  // Switched on or off, as it should be now.
  ViewTrigger& View();
  int32_t SumOfSpawners(int32_t (AbstractSpawnAbility::*count)() const) const;
  void GetSpawnedObjects(ArrayList<InstanceZoneObject*>& list) const;

  const bool is_round_;
  const float W, H;
  BoundingBox box_;
  const VoxelLayer* mOrginLayer = nullptr;
  std::unique_ptr<ViewTrigger> mViewTrigger;
  ArrayList<AbstractSpawnAbility*> mSpawnTriggers;
  bool mAllTriggerOver = false;
  bool mAllTriggerNoneAlive = false;
};

}  // namespace QuarnCore::Game3D::Host
