#pragma once

#include <string>

namespace AssetMgr {

// Keeps resources that were built for another platform out of an iOS installation, by the "platform" of "version.json".
struct IosHotUpdatePlatform {
  // An InvalidDataError for a package that is not for iOS.
  static void ValidateZip(const std::string& path);
  // Moves a cache that is not for iOS aside, under a new name beside it, and tells whether it has.
  static bool QuarantineIncompatibleCache(const std::string& root);
};

}  // namespace AssetMgr
