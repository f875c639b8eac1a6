#pragma once

#include <limits>

#include "core/time/time_expire.h"
#include "zone/host/unit/movement/move_result.h"

namespace QuarnCore::Game3D::Host {

class MoveTarget;

// Tells when bodies have shut a walker in: for 20 s it has met nobody new, and the way that is left has not become
// shorter. So whoever waits his turn in a crowd goes on waiting, and long detours are no matter.
class WalkersPatience {
 public:
  explicit WalkersPatience(const InstanceUnit& walker) : walker_(walker) {}

  // For a new way.
  void Reset();
  // After each step.
  bool IsOver(const MoveBlockResult& step, const MoveTarget& target);

 private:
  static constexpr int32_t kFirstLookMS = 2'000;
  static constexpr float kNone = std::numeric_limits<float>::infinity();

  int32_t PatienceMS() const;
  bool IsNew(InstanceZonePosition& body);
  bool GetsNearer(const MoveTarget& target);
  float WayTo(const MoveTarget& target) const;

  const InstanceUnit& walker_;
  TimeExpire next_look_{kFirstLookMS};
  ArrayList<Ref<InstanceZonePosition>> met_;
  // As it last looked.
  float way_ = kNone;
  Vector3 target_;
};

}  // namespace QuarnCore::Game3D::Host
