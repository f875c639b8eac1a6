#pragma once

#include <cstdint>

namespace AssetMgr {

// A mask stands for one owner of loaded assets: a fixed one for each lasting service, and dynamic ones from 10 on for
// owners that come and go.
struct LoaderMaskUtil {
  static constexpr uint16_t NONE = 0;  // holds an asset like any other, but cannot be released
  static constexpr uint16_t PERSISTENT = 1;
  static constexpr uint16_t SOUND = 2;
  static constexpr uint16_t SCRIPT = 3;
  static constexpr uint16_t BATTLE = 4;
  static constexpr uint16_t AUTO_BATTLE = 5;
  static constexpr uint16_t FONT = 6;
  static constexpr uint16_t PAVUI_BYTES = 7;
  static constexpr uint16_t MINI_GAME = 8;
  static constexpr uint16_t TEMP = 9;

  // The dynamic mask released last, or a new one. So many that they must be leaking are logged.
  static uint16_t GetMask();
  // AssetMgr::UnLoad calls it. A fixed mask is never handed out.
  static void ReleaseMask(uint16_t mask);
};

}  // namespace AssetMgr
