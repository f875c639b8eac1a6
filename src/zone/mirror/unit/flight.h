#pragma once

#include "zone/data/records/unit_options.h"
#include "zone/mirror/objects/object_component.h"

namespace QuarnCore::Game3D::Slave {

// A jump or a fall of a unit's shown body, until it stands again.
struct FallingDown {
  bool IsEnd = false;

  void End() { IsEnd = true; }
};

// While the simulation has it switched on, the unit hangs in the air, within a band of heights.
class ZeroGravityFlyComponent : public LayerObjectComponentOf<LayerUnit> {
 public:
  bool IsStarted() const { return SyncableFields->GetField<bool>(kIsStarted); }
  // The least height above the floor.
  float LandOffset() const { return SyncableFields->GetField<float>(kLandOffset); }
  float MinPosZ() const { return SyncableFields->GetField<float>(kMinPosZ); }
  float MaxPosZ() const { return SyncableFields->GetField<float>(kMaxPosZ); }

  // Rises or sinks, as far as the bounds allow.
  void ZMove(float speed, int32_t intervalMS);
  // Where the bounds disagree, floor and ceiling win over the band.
  void FixDistance(float& distance) const;
  // Whether flight rests: the unit can't be steered, or is still rising from a jump.
  bool TryAutoPause() const;

  QUARN_DESCRIBED(ZeroGravityFlyComponent);

 protected:
  // What can't be read as its field is refused and logged: it would fail in every tick.
  bool IsOverrideFieldFromRemote(int32_t index, const Any& value) override;
  void OnUpdate(int32_t intervalMS) override;

 private:
  using enum Zone::ZeroGravityFlyFields::Field;

  bool mLastStarted = false;
};

}  // namespace QuarnCore::Game3D::Slave
