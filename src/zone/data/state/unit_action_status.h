#pragma once

#include "reflection/type.h"

namespace QuarnCore::GameData::Data {

// What a unit is doing.
enum class UnitActionStatus : uint8_t {
  Pause = 0,
  Idle = 1,
  Move = 2,
  Skill = 3,
  Damage = 4,
  Dead = 5,
  Stun = 6,
  Pick = 7,
  Chaos = 8,
  Escape = 9,
  Ride = 10,
  Jump = 11,
  Spawn = 100,
  Rebirth = 101,
  ClientCustom = 200,
  NA = 255,
};
QUARN_DESCRIBED_ENUM(UnitActionStatus);

struct StateHelper {
  using enum UnitActionStatus;

  // The unit moves, by its player's will or not.
  static constexpr bool IsMoveable(UnitActionStatus st) {
    return IsControlMoveable(st) || st == Chaos || st == Escape || st == Ride;
  }
  static constexpr bool IsControlMoveable(UnitActionStatus st) { return st == Move || st == Jump; }
  // Its player may steer it.
  static constexpr bool IsControllable(UnitActionStatus st) {
    return IsControlMoveable(st) || st == Idle || st == Pick || st == ClientCustom;
  }
  static constexpr bool NotControllable(UnitActionStatus st) { return !IsControllable(st); }
};

}  // namespace QuarnCore::GameData::Data
