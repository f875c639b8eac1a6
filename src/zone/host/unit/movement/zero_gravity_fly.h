#pragma once

#include "zone/host/objects/object_component.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// Lets a unit fly between two altitudes.
class ZeroGravityFlyComponent : public UnitComponent {
 public:
  bool IsStarted() const;
  void Start(const Zone::ZeroGravityFlyOpt& opt, float landOffset);
  void Stop();
  MoveBlockResult MoveBlockTo(const Vector3& target, float speed, int32_t intervalMS);

  QUARN_DESCRIBED(ZeroGravityFlyComponent);
};

}  // namespace QuarnCore::Game3D::Host
