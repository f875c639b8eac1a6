#pragma once

#include "reflection/type.h"

namespace QuarnCore::GameData::Data {

// The area that an attack covers.
enum class AttackShape : uint8_t {
  Round = 0,
  Fan = 1,
  Strip = 2,
  StripRay = 3,
  StripRayTouchEnd = 4,
  LineToTarget = 5,
  Circle = 6,
  LineToStart = 7,
  RectStrip = 12,
  RectStripRay = 13,
  WideStrip = 14,
  Single = 255,
};
QUARN_DESCRIBED_ENUM(AttackShape);

// Why a unit looks for targets.
enum class AttackReason : uint8_t { Attack = 0, Look = 1, Damaged = 2, MoveBlocked = 3, Tracing = 4 };
QUARN_DESCRIBED_ENUM(AttackReason);

}  // namespace QuarnCore::GameData::Data
