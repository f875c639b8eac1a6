/*
 * Builds the descriptions of downloads and renders them as text. The shorter package constructor
 * fills in the default retries and timeout and passes on to the longer one, which unpacks the
 * AssetData for the constructor that sets the fields. As those fields are const, a request keeps
 * its values from then on.
 */
#include "resources/hotupdate/downloads/download_loader_data.h"

#include "core/text/text_arg.h"

namespace AssetMgr::HotUpdate {

std::string AssetData::ToString() const {
  return FormatText("[AssetData:subPath:{0},size:{1},md5Hash:{2},prior:{3}]", subPath, size, md5Hash, prior);
}

DownloadLoaderData::DownloadLoaderData(std::string subPath, std::string md5Hash, int64_t size, uint8_t prior,
                                       uint8_t maxTryLoadNum, int32_t timeout, bool isResumeBrokenTransfer)
    : subPath(std::move(subPath)),
      md5Hash(std::move(md5Hash)),
      size(size),
      prior(prior),
      maxTryLoadNum(maxTryLoadNum),
      timeout(timeout),
      isResumeBrokenTransfer(isResumeBrokenTransfer) {}

DownloadLoaderData::DownloadLoaderData(const AssetData& assetData, bool isResumeBrokenTransfer)
    : DownloadLoaderData(assetData, AssetConfig::MAX_TRY_LOAD_NUM_DEFAULT, AssetConfig::TIME_OUT_DEFAULT,
                         isResumeBrokenTransfer) {}

// The order here is path, digest, size, unlike AssetData's own constructor; priority and number of
// attempts have the same type, so the compiler would not notice them swapped.
DownloadLoaderData::DownloadLoaderData(const AssetData& assetData, uint8_t maxTryLoadNum, int32_t timeout,
                                       bool isResumeBrokenTransfer)
    : DownloadLoaderData(assetData.subPath, assetData.md5Hash, assetData.size, assetData.prior, maxTryLoadNum, timeout,
                         isResumeBrokenTransfer) {}

std::string DownloadLoaderData::ToString() const {
  // Doubled braces print as single ones.
  return FormatText(
      "DownloadLoaderData:{{subPath:{0},md5Hash:{1},size:{2},prior:{3},maxTryLoadNum:{4},timeout:{5},"
      "isResumeBrokenTransfer:{6}}}",
      subPath, md5Hash, size, prior, maxTryLoadNum, timeout, isResumeBrokenTransfer);
}

}  // namespace AssetMgr::HotUpdate
