#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// A jump or a fall, which lasts until the unit is on the ground again.
class FallingDown {
 public:
  FallingDown(InstanceUnit& unit, float speedZ, float gravity);

  bool IsEnd() const;
  // Gives the unit the zone's gravity back.
  void End();
};

}  // namespace QuarnCore::Game3D::Host
