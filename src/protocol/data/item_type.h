#pragma once

#include <cstdint>

#include "reflection/type.h"

namespace Tabrine::Core::Data {

// The kinds of items, as `ItemInstanceData.ItemType` holds them. They are variables, not constants.
struct ItemType {
  inline static int32_t Tool = 1;
  inline static int32_t Hero = 2;
  inline static int32_t Weapon = 3;
  inline static int32_t Relic = 4;
  inline static int32_t Artifact = 5;

  QUARN_DESCRIBED(ItemType);
};

}  // namespace Tabrine::Core::Data
