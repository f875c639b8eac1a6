#pragma once

#include "support/zone_host/test_zone.h"

namespace QuarnCore::Game3D::Host {

// A hundred guards on one spot, for tests and benchmarks.
class TestHeap : public TestZone {
 public:
  enum class Cause {
    Placed,
    Pulled  // together from all sides, by hits
  };
  explicit TestHeap(Cause cause);

  // A step in which each guard makes for a place of its own. A walk that is blocked ends, so they are told to again and
  // again.
  void Leave(int32_t intervalMS = kStepMS);
  // The pairs of bodies that are in each other.
  int32_t Overlaps();

 private:
  void PullTogether();

  std::vector<InstanceUnit*> guards_;
  int32_t steps_ = 0;
};

}  // namespace QuarnCore::Game3D::Host
