#pragma once

#include <cstdint>
#include <string_view>

namespace Tabrine::Core::Data {

// What ranks are sorted by, and where their entries come from.
struct RankingSortField {
  static constexpr int32_t SOURCE_FROM_ROLE = 0;
  static constexpr int32_t SOURCE_FROM_GUILD = 1;
  static constexpr std::string_view PLAYER_BATTLE = "pbattle";
  static constexpr std::string_view PLAYER_LEVEL = "plevel";
  static constexpr std::string_view SORT_TIMESTAMP = "ptimestamp";
};

}  // namespace Tabrine::Core::Data
