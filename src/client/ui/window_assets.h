#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>

#include "core/collections/hash_map.h"
#include "resources/assets/names.h"

// What windows add to the asset manager. Main thread only.
namespace AssetMgr {

struct KUMAssetUtil {
  // The asset of the widgets' default font; the argument decides only its extension.
  static std::string GetFontPath(std::string_view fontName);
};

// One owner mask for each open window, so that what was loaded for it goes when it closes.
class PavoUIMask {
 public:
  void OnOpenUI(const std::string& uiName);
  void OnCloseUI(const std::string& uiName);
  // Also by the name with "_res" behind it. An unknown one is logged, and gives PERSISTENT.
  uint16_t GetUIMask(std::string_view uiName) const;

 private:
  HashMap<std::string, uint16_t> _maskDic;
  const std::set<std::string> _persistentUIHashSet{"loading"};
};

}  // namespace AssetMgr
