#pragma once

#include <string>
#include <vector>

#include "core/event.h"
#include "reflection/described.h"
#include "resources/assets/scene_singleton.h"
#include "resources/hotupdate/downloads/download_loader_data.h"

namespace AssetMgr::HotUpdate {

class DownloadLoader;

// Runs downloads into the local cache, NUM_DOWNLOAD_MAX at a time, higher priorities first. Each request ends in
// `oneCompleteAction` or `oneErrorAction`, once, unless it is killed. Main thread only.
class DownloadMgr final : public SceneSingleton<DownloadMgr> {
 public:
  static constexpr float CALC_DOWNLOAD_SPEED_INTERVAL = 1;

  // A request whose sub path is waiting or running already is ignored with a warning. `clearLoaded` takes the
  // downloads that have completed out of the totals of `progressAction`.
  void DownLoad(const Ref<DownloadLoaderData>& downloadLoaderData, bool clearLoaded = true);
  void DownLoad(const DownloadRequests& downloadLoaderDataSet, bool clearLoaded = true);
  // False when there is none.
  bool KillDownload(const std::string& subPath);
  void KillAllDownload();

  bool IsLoading() const { return !_loadingList.empty(); }
  // In bytes a second.
  int64_t downloadSpeed() const { return downloadSpeed_; }
  bool calcDownloadSpeed = true;

  // With the bytes of a download into memory; its file is in place in either case.
  Event<Ref<DownloadLoaderData>, Ref<ByteArray>> oneCompleteAction;
  Event<Ref<DownloadLoaderData>, std::string> oneErrorAction;
  Event<Ref<DownloadLoaderData>, float> oneProgressAction;
  // Loaded bytes, total bytes and speed: some 30 times a second at most, and at the end of each download.
  Event<int64_t, int64_t, int64_t> progressAction;

  QUARN_DESCRIBED(DownloadMgr);

 private:
  void OnCreate() override;
  void OnDestroy() override;

  void Enqueue(const Ref<DownloadLoaderData>& request);
  void TryDownload();
  // Takes a loader that has ended off the list, and gives its request.
  Ref<DownloadLoaderData> Finish(DownloadLoader& loader);
  void OneProgress(DownloadLoader& loader, float progress);
  void OneComplete(DownloadLoader& loader);
  void OneError(DownloadLoader& loader, const std::string& errorMsg);
  void ReportProgress(float now);

  Ref<Engine::SceneObject> _loaderRoot;
  DownloadRequests _waitingList;
  std::vector<Ref<DownloadLoader>> _loadingList;
  DownloadRequests _loadedList;

  int64_t downloadSpeed_ = 0;
  float sampleTime_ = 0;
  int64_t sampleLoaded_ = 0;
  float reportTime_ = 0;
};

}  // namespace AssetMgr::HotUpdate
