#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// A jump or a fall, which lasts until the unit is on the ground again or jumps anew.
class FallingDown {
 public:
  FallingDown(InstanceUnit& unit, float speedZ, float gravity);

  const float startZ;

  float Gravity() const;
  bool IsEnd() const { return is_end_; }
  // True once it has ended.
  bool Update();
  // Gives the unit the zone's gravity back.
  void End();

 private:
  InstanceUnit& unit_;
  bool is_end_ = false;
};

}  // namespace QuarnCore::Game3D::Host
