#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "resources/assets/asset_config.h"

namespace AssetMgr::HotUpdate {

// A package of an update.
struct AssetData {
  AssetData(std::string subPath, int64_t size, std::string md5Hash, uint8_t prior)
      : subPath(std::move(subPath)), md5Hash(std::move(md5Hash)), size(size), prior(prior) {}

  // The priority does not count.
  bool operator==(const AssetData& other) const {
    return subPath == other.subPath && md5Hash == other.md5Hash && size == other.size;
  }
  std::string ToString() const;

  std::string subPath;  // a URL, or a path below the remote root
  std::string md5Hash;  // not tested when empty
  int64_t size;         // not tested when below 1
  uint8_t prior;        // higher ones first
};

// One download, as it is asked for.
struct DownloadLoaderData {
  DownloadLoaderData(std::string subPath, std::string md5Hash, int64_t size, uint8_t prior = 0,
                     uint8_t maxTryLoadNum = AssetConfig::MAX_TRY_LOAD_NUM_DEFAULT,
                     int32_t timeout = AssetConfig::TIME_OUT_DEFAULT, bool isResumeBrokenTransfer = false);
  explicit DownloadLoaderData(const AssetData& assetData, bool isResumeBrokenTransfer = false);
  DownloadLoaderData(const AssetData& assetData, uint8_t maxTryLoadNum, int32_t timeout, bool isResumeBrokenTransfer);

  std::string ToString() const;

  const std::string subPath;
  const std::string md5Hash;
  const int64_t size;
  const uint8_t prior;
  const uint8_t maxTryLoadNum;        // further attempts after the first
  const int32_t timeout;              // in seconds; 0 is none
  const bool isResumeBrokenTransfer;  // into a partial file that later attempts go on with, not into memory
};

using DownloadRequests = std::vector<Ref<DownloadLoaderData>>;

}  // namespace AssetMgr::HotUpdate
