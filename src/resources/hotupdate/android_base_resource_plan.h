#pragma once

#include <string>
#include <string_view>

namespace AssetMgr::HotUpdate {

// An Android package may be shipped without some of its resources, which then come as the parts of a first update. A
// part is installed when its marker, a file below ".base/", lies in the cache and is on the local file list.
struct AndroidBaseResourcePlan {
  // The parts of {"schema": 1, "parts": [{"path", "md5Hash", "size", "marker"}, ...]} that are not installed, as a list
  // for DoActionForce. An InvalidDataError for another schema, no parts, or a part that is not sound.
  static std::string Pending(std::string_view json, const std::string& cacheRoot);
};

}  // namespace AssetMgr::HotUpdate
