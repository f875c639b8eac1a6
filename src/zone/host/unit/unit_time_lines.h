#pragma once

#include "core/time/time_expire.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The lines of countdowns that hold a unit stunned, silent and the like. A line is on while any of its countdowns runs.
class UnitTimeLines {
 public:
  explicit UnitTimeLines(InstanceUnit& unit) : unit_(unit) {}

  MultiTimeLine::Countdown SetNoneBlockTimeMS(int32_t timeMS);
  // Also offers the stun state.
  MultiTimeLine::Countdown SetStunTimeMS(int32_t timeMS);
  MultiTimeLine::Countdown SetInvisibleTimeMS(int32_t timeMS);
  MultiTimeLine::Countdown SetInvincibleTimeMS(int32_t timeMS);
  MultiTimeLine::Countdown SetSilentTimeMS(int32_t timeMS);

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
