#pragma once

#include "core/time/time_expire.h"
#include "zone/host/unit/movement/falling_down.h"

namespace QuarnCore::Game3D::Host {

// A move that carries a unit along for a time: the recoil of a hit, or the dash of a skill.
class HitMoveSpeed {
 public:
  struct Course {
    float direction = 0;
    float rotateSpeedSEC = 0;
    int32_t timeMS = 0;
    float speedSEC = 0;
    float speedAdd = 0;
    float speedAccPercent = 0;
    bool noneTouch = false;
  };

  HitMoveSpeed(InstanceUnit& owner, const Course& course);

  bool IsNoneTouch;  // it passes other bodies

  int32_t TotalTimeMS() const { return hitMoveTime.TotalTimeMS(); }
  bool IsFly() const { return hasFly != nullptr; }
  bool IsEnd() const { return is_end_; }
  // Where the last step began.
  const Vector3& PrevPos() const { return prev_pos_; }

  // Adds a jump, for whose end the move then waits too. A gravity of 0 is the zone's.
  void SetFly(float speedZ, float overrideGravity);
  // Heads for the target instead; with `body`, only until the bodies are `keepRange` apart.
  void SetMoveTarget(InstanceZonePosition& target, bool body, float keepRange);
  // True once it has ended.
  bool Update(int32_t intervalMS);
  void Stop() { is_end_ = true; }

 private:
  void Move(int32_t intervalMS);

  InstanceUnit& mOwner;
  const Course course_;
  float mMoveSpeedSEC;
  TimeExpire hitMoveTime;
  Ref<FallingDown> hasFly;
  Ref<InstanceZonePosition> moveTarget;
  bool moveTargetBody = false;
  float moveTargetKeepRange = 0;
  Vector3 prev_pos_;
  bool is_end_ = false;
};

}  // namespace QuarnCore::Game3D::Host
