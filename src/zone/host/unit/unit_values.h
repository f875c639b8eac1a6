#pragma once

#include <array>
#include <cstdint>
#include <type_traits>

#include "core/numbers/range_value.h"

namespace QuarnCore::Game3D::Host {

// The numbers of a unit that its client follows, and the mask of those that have changed since it was last told.
struct UnitValues {
  RangeValue HP, MP, SP;
  int32_t Level;
  float MoveSpeedSEC;
  int32_t Money = 0;
  float SkillActionSpeedRate = 0;
  float FastCastRate = 0;
  uint32_t CurrentTarget = 0;
  std::array<int32_t, 8> Dummies{};

  uint32_t Changed = 0;

  void Mark(bool changed, uint32_t mask) { Changed |= changed ? mask : 0; }
  // True when the value is another one.
  template <class T>
  bool Set(T& field, std::type_identity_t<T> value, uint32_t mask) {
    const bool changed = field != value;
    field = value;
    Mark(changed, mask);
    return changed;
  }
};

}  // namespace QuarnCore::Game3D::Host
