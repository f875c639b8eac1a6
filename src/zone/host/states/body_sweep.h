#pragma once

#include <vector>

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// A moving body that strikes what it passes, each unit once.
class BodySweep {
 public:
  void Spare(const InstanceUnit& unit);
  // Attacks the units whose hit bodies touch the stripe between `from` and the mover; true when it struck any.
  bool Strike(const InstanceUnit& mover, const Vector3& from, float radius, InstanceUnit& attacker,
              AttackSource& attack, CastTarget expectTarget);

 private:
  std::vector<uint32_t> body_hited;
};

}  // namespace QuarnCore::Game3D::Host
