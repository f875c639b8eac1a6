#pragma once

#include <cstdint>

namespace Tabrine::Core::Data {

struct FightUtil {
  // The TowerType that a FightType is fought in; 0 for a fight outside the towers.
  static int32_t GetTowerIDByFightMod(int32_t fightMod);
  // The SyncClientFormationType whose team fights; most fight modes are their own.
  static int32_t GetFormationTypeByFightType(int32_t fightMode);
};

}  // namespace Tabrine::Core::Data
