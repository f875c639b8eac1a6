#pragma once

#include <cstdint>

namespace QuarnCore::GameData::Data {

// The lines of countdowns that every unit has, in the order in which clients are told of them; a game's own follow.
struct UnitTimeLine {
  enum Line : int32_t { NoneBlock, Stun, Invisible, Invincible, Silent, kBuiltIn };
};

}  // namespace QuarnCore::GameData::Data
