#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/event.h"
#include "resources/hotupdate/downloads/download_loader_data.h"

namespace AssetMgr::HotUpdate {

class DecompressZip;

// What the update script is told, on the main thread. Each may be empty.
struct UpdateCallbacks {
  // Once, when every package is extracted and the downloads are removed.
  using OnComplete = std::function<void()>;
  // In bytes, and bytes a second.
  using OnProgress = std::function<void(int64_t loadedSize, int64_t totalSize, int64_t downloadSpeed)>;
  // Once, when no download remains.
  using OnDecompressStart = std::function<void()>;
  using OnDecompressError = std::function<void(const std::string& errorMsg)>;
  // For each download that has failed, after its own further attempts.
  using OnOneError = std::function<void(const std::string& subPath, const std::string& errorMsg)>;

  OnComplete onComplete;
  OnProgress onProgress;
  OnDecompressStart onDecompressStart;
  OnDecompressError onDecompressError;
  OnOneError onOneError;
};

// One forced update: keeps the packages that are in place, downloads the others, and extracts all in the order of the
// list. After a failure it waits to be told to go on.
class ActionForce : public std::enable_shared_from_this<ActionForce> {
 public:
  ActionForce(std::vector<AssetData> zipAssetDataList, UpdateCallbacks callbacks)
      : _zipAssetDataList(std::move(zipAssetDataList)), callbacks_(std::move(callbacks)) {}

  // Once, when the owner holds the run: its callbacks may come inside this call.
  void Start();
  void ContinueErrorDownload();
  void ContinueErrorDecompress();
  // For a run that another one replaces: its downloads stop, keeping their partial files, and nobody is called again.
  void Abandon();

 private:
  bool IsOutstanding(const std::string& subPath) const;
  void Download(const DownloadRequests& requests);
  void OneComplete(const DownloadLoaderData& request);
  void OneError(const Ref<DownloadLoaderData>& request, const std::string& errorMsg);
  void Decompress();

  const std::vector<AssetData> _zipAssetDataList;
  const UpdateCallbacks callbacks_;
  std::vector<std::string> _subPathList;  // of the downloads that have not completed
  DownloadRequests _errorDownloadLoaderDataSet;
  std::vector<Subscription> subscriptions_;
  Ref<DecompressZip> _decompressZip;
};

}  // namespace AssetMgr::HotUpdate
