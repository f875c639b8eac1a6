/*
 * Schedules downloads through three lists: _waitingList by priority, _loadingList for running
 * loaders and _loadedList for finished requests whose sizes still count in the progress. DownLoad
 * queues requests, TryDownload starts loaders while places are free, and each loader's handlers
 * lead back here. Finish then takes the loader off, starts the next one and hands its request to
 * OneComplete or OneError, which tell the listeners.
 */
#include "resources/hotupdate/downloads/download_mgr.h"

#include <algorithm>
#include <cmath>

#include "core/numbers/numbers.h"
#include "engine/frame/frame_time.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/hotupdate/downloads/download_loader.h"

namespace AssetMgr::HotUpdate {

QUARN_DESCRIBE(DownloadMgr) {
  d.Class("AssetMgr.HotUpdate.DownloadMgr", Base<Engine::Component>);
}

namespace {

auto FindWaiting(const DownloadRequests& requests, const std::string& subPath) {
  return std::find_if(requests.begin(), requests.end(), [&](const auto& it) { return it->subPath == subPath; });
}

// A destroyed loader has no loader data, so it must leave the list before it is destroyed.
auto FindRunning(const std::vector<Ref<DownloadLoader>>& loaders, const std::string& subPath) {
  return std::find_if(loaders.begin(), loaders.end(),
                      [&](const auto& it) { return it->downloadLoaderData->subPath == subPath; });
}

int64_t TotalSize(const DownloadRequests& requests) {
  int64_t total = 0;
  for (const Ref<DownloadLoaderData>& request : requests) total += request->size;
  return total;
}

}  // namespace

void DownloadMgr::OnCreate() {
  BecomeInstance("DownloadMgr");
  _loaderRoot = Engine::SceneObject::Create("_loaderRoot", GetTransform());
}

void DownloadMgr::OnDestroy() {
  CeaseToBeInstance();
  KillAllDownload();
}

void DownloadMgr::DownLoad(const Ref<DownloadLoaderData>& downloadLoaderData, bool clearLoaded) {
  DownLoad(DownloadRequests{downloadLoaderData}, clearLoaded);
}

void DownloadMgr::DownLoad(const DownloadRequests& downloadLoaderDataSet, bool clearLoaded) {
  if (clearLoaded) _loadedList.clear();
  for (const Ref<DownloadLoaderData>& request : downloadLoaderDataSet) Enqueue(request);
  TryDownload();
}

void DownloadMgr::Enqueue(const Ref<DownloadLoaderData>& request) {
  // Finished downloads are not looked at, so a path may be fetched again.
  if (FindWaiting(_waitingList, request->subPath) != _waitingList.end() ||
      FindRunning(_loadingList, request->subPath) != _loadingList.end()) {
    return Engine::EngineLog::Warning("加载重复：在waitingList中已存在 subPath=" + request->subPath);
  }
  // The list runs from high to low priority, and equals keep their order: a 3 put into 5, 3, 3, 1
  // goes just before the 1.
  const auto lower = std::partition_point(_waitingList.begin(), _waitingList.end(),
                                          [&](const auto& it) { return it->prior >= request->prior; });
  _waitingList.insert(lower, request);
}

void DownloadMgr::TryDownload() {
  while (!_waitingList.empty() && std::ssize(_loadingList) < AssetConfig::NUM_DOWNLOAD_MAX) {
    const Ref<DownloadLoader> loader = _loaderRoot->Add<DownloadLoader>();
    loader->Init(_waitingList.front());
    // Off the queue before Load, so a request that throws there is not met again by the next call.
    _waitingList.erase(_waitingList.begin());
    loader->progressHandler.Subscribe(Bind(this, &DownloadMgr::OneProgress));
    loader->completeHandler.Subscribe(Bind(this, &DownloadMgr::OneComplete));
    loader->errorHandler.Subscribe(Bind(this, &DownloadMgr::OneError));
    try {
      loader->Load();
    } catch (...) {
      Engine::DestroyNow(loader);  // it must not take up a place
      throw;
    }
    _loadingList.push_back(loader);
  }
}

bool DownloadMgr::KillDownload(const std::string& subPath) {
  if (const auto waiting = FindWaiting(_waitingList, subPath); waiting != _waitingList.end()) {
    _waitingList.erase(waiting);
    return true;
  }
  const auto running = FindRunning(_loadingList, subPath);
  if (running == _loadingList.end()) return false;
  const Ref<DownloadLoader> loader = *running;
  _loadingList.erase(running);
  // OnDestroy clears the handlers, so listeners hear nothing of a killed download.
  Engine::DestroyNow(loader);
  TryDownload();
  return true;
}

void DownloadMgr::KillAllDownload() {
  _waitingList.clear();
  _loadedList.clear();
  // The list is emptied first, so it never shows a loader that is already destroyed.
  for (const Ref<DownloadLoader>& loader : std::exchange(_loadingList, {})) Engine::DestroyNow(loader);
}

Ref<DownloadLoaderData> DownloadMgr::Finish(DownloadLoader& loader) {
  // Before any listener is told, so that it may queue the same path again without being taken for
  // a duplicate.
  std::erase(_loadingList, Engine::RefTo(&loader));
  TryDownload();
  return loader.downloadLoaderData;
}

void DownloadMgr::OneComplete(DownloadLoader& loader) {
  const Ref<DownloadLoaderData> request = Finish(loader);
  try {
    // A resumable download is already on disk; one in memory is written now, and if that fails it
    // counts as an error, not as loaded.
    if (!request->isResumeBrokenTransfer) AssetUtil::Save2Local(request->subPath, loader.bytes);
  } catch (const Exception&) {
    return oneErrorAction(request, AssetUtil::ErrorText(std::current_exception()));
  }
  _loadedList.push_back(request);
  oneCompleteAction(request, loader.bytes);
}

void DownloadMgr::OneError(DownloadLoader& loader, const std::string& errorMsg) {
  Engine::EngineLog::Error("文件下载出错：errorMsg=" + errorMsg +
                           ", loaderData=" + loader.downloadLoaderData->ToString());
  oneErrorAction(Finish(loader), errorMsg);
}

void DownloadMgr::OneProgress(DownloadLoader& loader, float progress) {
  constexpr float kReportInterval = 0.0333f;
  oneProgressAction(loader.downloadLoaderData, progress);
  const float now = Engine::FrameTime::RealSeconds();
  // The total is held to about 30 reports a second, but a download that reaches 1 gets through
  // regardless.
  if (now - reportTime_ > kReportInterval || std::abs(progress - 1) < 1e-6f) ReportProgress(now);
}

void DownloadMgr::ReportProgress(float now) {
  reportTime_ = now;
  // Finished 100, a running 200 at half and 300 waiting give 200 of 600.
  int64_t loaded = TotalSize(_loadedList);
  int64_t total = loaded + TotalSize(_waitingList);
  for (const Ref<DownloadLoader>& loader : _loadingList) {
    const int64_t size = loader->downloadLoaderData->size;
    total += size;
    loaded += TruncateToLong(loader->currentProgress * static_cast<float>(size));
  }
  if (calcDownloadSpeed && now - sampleTime_ > CALC_DOWNLOAD_SPEED_INTERVAL) {
    const float speed = static_cast<float>(loaded - sampleLoaded_) / (now - sampleTime_);
    // Not below 0, though the loaded sum falls when an attempt starts over. From 3000 to 5000
    // bytes in 2 seconds is 1000 a second.
    downloadSpeed_ = std::max<int64_t>(TruncateToLong(speed), 0);
    sampleTime_ = now;
    sampleLoaded_ = loaded;
  }
  progressAction(loaded, total, downloadSpeed_);
}

}  // namespace AssetMgr::HotUpdate
