#pragma once

#include "zone/data/records/launch_effect.h"

namespace QuarnCore::GameData::Zone {

// A push along the ground for a time, or a knock-up.
struct StartMove : ISNData {
  float SpeedSEC = 10;        // speed, distance per second
  float SpeedAdd = 0;         // acceleration, distance per second
  float SpeedAcc = 0;         // percent of the speed gained per second; negative slows
  float ZSpeedSEC = 0;        // upward speed of a knock-up
  float OverrideGravity = 0;  // gravity for the knock-up, used when not 0
  float Direction = 0;        // added to the unit's facing; when not 0 the unit also turns there
  bool IsNoneTouch = false;   // no collision while moving
  float RotateSpeedSEC = 0;   // spin speed of the unit
  int32_t KeepTimeMS = 500;   // a knock-up ignores it, and lasts until landing
  float ArgsFactor = 0;       // only carried

  bool HasFly() const { return ZSpeedSEC != 0; }
  std::string ToString() const override;

  QUARN_RECORD(StartMove);
};

// A change of place in no time.
struct BlinkMove : ISNData {
  enum class BlinkMoveType : uint8_t {
    MoveToForward,
    MoveToBackward,
    MoveToTargetPos,
    MoveToTargetUnitFace,
    MoveToTargetUnitBack
  };

  float Distance = 5;
  float DirectionOffset = 0;
  BlinkMoveType MType = BlinkMoveType::MoveToForward;
  bool NoneTouchMap = false;
  bool NoneTouchObj = true;
  Ref<LaunchEffect> BeginEffect;   // effect at the start point
  Ref<LaunchEffect> TargetEffect;  // effect at the end point

  std::string ToString() const override;

  QUARN_RECORD(BlinkMove);
};
QUARN_DESCRIBED_ENUM(BlinkMove::BlinkMoveType);

}  // namespace QuarnCore::GameData::Zone
