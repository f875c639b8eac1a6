/*
 * Holds one maze setting as a mutable static shared program-wide.
 */
#pragma once

#include <cstdint>

namespace Tabrine::Core::Data {

struct MazeConfigData {
  inline static int32_t HelpMazeRewardItem = 300010;
};

}  // namespace Tabrine::Core::Data
