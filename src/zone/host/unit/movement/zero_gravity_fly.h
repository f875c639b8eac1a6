#pragma once

#include "zone/data/records/unit_options.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// Lets a unit fly between two altitudes. While it is started, and the unit is its own master, there is no gravity.
class ZeroGravityFlyComponent : public UnitComponent, public GameData::Instance::IZoneUnitComponent {
 public:
  bool IsStarted() const { return mStarted; }
  float LandOffset() const { return SyncableFields->GetField<float>(kLandOffset); }
  float MinPosZ() const { return SyncableFields->GetField<float>(kMinPosZ); }
  float MaxPosZ() const { return SyncableFields->GetField<float>(kMaxPosZ); }

  void Start(const Zone::ZeroGravityFlyOpt& opt, float landOffset);
  void Start(float landOffset, float minPosZ, float maxPosZ);
  void Stop();

  // What of a rise or descent stays between its altitudes, the floor and the ceiling.
  float FixDistance(float dz) const;
  void ZMove(float speed, int32_t intervalMS);
  void MoveToTargetZ(float z, float speed, int32_t intervalMS);
  // It has arrived only when the altitude is reached too.
  MoveBlockResult MoveBlockTo(const Vector3& target, float speed, int32_t intervalMS);

  QUARN_DESCRIBED(ZeroGravityFlyComponent);

 protected:
  void OnUpdate() override;

 private:
  using enum Zone::ZeroGravityFlyFields::Field;

  InstanceUnit& Flyer() const { return Required(Owner()); }
  void SetStarted(bool started);
  void Float();

  bool mStarted = false;
};

}  // namespace QuarnCore::Game3D::Host
