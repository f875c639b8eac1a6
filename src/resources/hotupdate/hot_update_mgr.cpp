/*
 * Connects the update script with the saved plan, the two kinds of run and the worker thread. A
 * package list goes through PlanAndRun: it is read, checked and saved as the pending plan, and
 * then an ActionForce carries it out. DecompressLocalZip starts from the plan on the disk instead
 * and hands its packages to a DecompressZip. While a package is being extracted, a new list waits
 * behind it on the worker, and `_runs` tells whether it still counts when its turn comes. A plan
 * that fails leaves a closure in `_retryPendingPlan`, which ContinueErrorDecompress takes out and
 * runs.
 */
#include "resources/hotupdate/hot_update_mgr.h"

#include "engine/assets/packaged_resources.h"
#include "engine/assets/texture.h"
#include "engine/canvas/canvas.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/local_file_list.h"
#include "resources/hotupdate/android_base_resource_plan.h"
#include "resources/hotupdate/pending_plan.h"
#include "resources/hotupdate/thread_helper.h"
#include "resources/hotupdate/zip_extraction.h"

namespace AssetMgr::HotUpdate {

QUARN_DESCRIBE(HotUpdateMgr) {
  d.Class("AssetMgr.HotUpdate.HotUpdateMgr", Base<Engine::Component>);
  QUARN_FIELD(_splashRoot);
  QUARN_FIELD(_splashImage);
}

void HotUpdateMgr::OnStart() {
  // Root and version are read here on the main thread and captured by value, so the job uses
  // nothing of this component.
  const auto cleanUp = [root = AssetConfig::localVersionPathRoot(), version = AssetMgrBridge::appVersion()] {
    // Without a root this would be the working directory; without a version, this version's cache would go too.
    if (!root.empty() && !version.empty()) AssetUtil::DeleteOldVersionAssets(root, version);
  };
  ThreadHelper::instance()->DoAction(New<ThreadAction>(cleanUp, nullptr));
}

void HotUpdateMgr::OnDestroy() {
  DestroySplash();
  CeaseToBeInstance();
  GiveUpEarlierRuns();
  _retryPendingPlan = nullptr;
}

void HotUpdateMgr::DoActionForce(const std::string& jsonString, OnComplete onComplete, OnProgress onProgress,
                                 OnDecompressStart onDecompressStart, OnDecompressError onDecompressError,
                                 OnOneError onOneError) {
  const auto parse = [jsonString] {
    try {
      return PendingPlan::ParsePackageList(jsonString);
    } catch (const Exception&) {
      Engine::EngineLog::Error("jsonString=" + jsonString + " error=" + AssetUtil::ErrorText(std::current_exception()));
      throw;
    }
  };
  PlanAndRun(parse, {onComplete, onProgress, onDecompressStart, onDecompressError, onOneError}, true);
}

void HotUpdateMgr::DoActionForce(const std::vector<AssetData>& assetDataList, OnComplete onComplete,
                                 OnProgress onProgress, OnDecompressStart onDecompressStart,
                                 OnDecompressError onDecompressError, OnOneError onOneError) {
  PlanAndRun([assetDataList] { return assetDataList; },
             {onComplete, onProgress, onDecompressStart, onDecompressError, onOneError}, true);
}

// The order matters: a list that can't be read or fails the check throws before GiveUpEarlierRuns,
// so the run in progress goes on undisturbed. `isGivenNow` is true just for a list fresh from the
// script; retries and waiting lists pass false and are refused once the game has started.
void HotUpdateMgr::PlanAndRun(const ReadList& readList, const UpdateCallbacks& callbacks, bool isGivenNow) {
  std::vector<AssetData> packages;
  try {
    packages = readList();
    if (!packages.empty()) {
      PendingPlan::Check(packages);
      if (!isGivenNow && PendingPlan::IsLeft()) throw InvalidOperationError(PendingPlan::kIsLeft);
      GiveUpEarlierRuns();
      if (AssetUtil::IsExtracting()) return PlanAfterExtraction(readList, callbacks);
      PendingPlan::Save(packages);  // what the earlier runs have left goes now
    }
  } catch (const Exception& error) {
    // Keeps the reader, not the packages, so a retry repeats every step from the parsing on.
    _retryPendingPlan = [this, readList, callbacks] { PlanAndRun(readList, callbacks, false); };
    if (callbacks.onDecompressError) callbacks.onDecompressError(error.Message());
    return;
  }
  if (packages.empty()) {
    if (callbacks.onComplete) callbacks.onComplete();
    return;
  }
  _retryPendingPlan = nullptr;
  _actionForce = New<ActionForce>(std::move(packages), callbacks);
  _actionForce->Start();
}

// A package that is being put in place can't be given up, and it may bring another release than the list is for.
void HotUpdateMgr::PlanAfterExtraction(const ReadList& readList, const UpdateCallbacks& callbacks) {
  // The version is the one at the time of the call. Say the list came at version 5 and the
  // extraction brings 6: it is then refused, unless it equals the saved plan, to which the
  // extracted package belongs.
  const ReadList readIfItFits = [readList, version = AssetUtil::GetResVersion()] {
    std::vector<AssetData> packages = readList();
    const std::string now = AssetUtil::GetResVersion();
    if (now == version || packages == PendingPlan::Packages()) return packages;
    throw InvalidOperationError("The update is for resources " + version + ", not for " + now);
  };
  // GiveUpEarlierRuns raises `_runs`, so a newer list or OnDestroy makes this one void. `self`
  // keeps the component alive until then.
  const auto goOn = [=, self = Engine::RefTo(this), run = _runs](const std::exception_ptr&) {
    if (run == self->_runs) self->PlanAndRun(readIfItFits, callbacks, false);
  };
  ThreadHelper::instance()->DoAction(New<ThreadAction>(nullptr, goOn));  // the worker's next
}

void HotUpdateMgr::GiveUpEarlierRuns() {
  ++_runs;
  if (_decompressZip) std::exchange(_decompressZip, nullptr)->Abandon();
  if (_actionForce) std::exchange(_actionForce, nullptr)->Abandon();
}

void HotUpdateMgr::ContinueErrorDownload() {
  if (_actionForce) _actionForce->ContinueErrorDownload();
}

void HotUpdateMgr::ContinueErrorDecompress() {
  // Taken out before the calls below, so a retry that they set waits for the next request instead
  // of running in this one.
  const auto retry = std::exchange(_retryPendingPlan, nullptr);
  if (_decompressZip) _decompressZip->ContinueErrorDecompress();
  if (_actionForce) _actionForce->ContinueErrorDecompress();
  if (retry) retry();
}

void HotUpdateMgr::DecompressLocalZip(DecompressZip::OnSucc onSucc, DecompressZip::OnFail onFail) {
  if (_decompressZip) _decompressZip->Abandon();
  // A lost list first: a package that is put on top would make the mixture look whole.
  const LocalFileList::Names listed = LocalFileList::ReadIfPresent(AssetConfig::localFileListPath());
  if (!listed.contains(AssetConfig::VERSION_FILE_NAME)) AssetUtil::EmptyUnlessWhole();
  std::vector<std::string> zips = PendingPlan::PackagesOnDisk();
  // Without a complete set of packages nothing can finish a half-updated cache, so it has to be
  // whole by itself. With one, only the leftovers of a killed extraction go.
  zips.empty() ? void(AssetUtil::EmptyUnlessWhole()) : AssetUtil::DeleteHalfExtractedFiles();
  const auto failed = [this, onSucc, onFail](const std::string& errorText) {
    // Its packages go along, so there is nothing to extract again.
    if (AssetUtil::EmptyUnlessWhole()) {
      _decompressZip = nullptr;
      _retryPendingPlan = [=, this] { DecompressLocalZip(onSucc, onFail); };
    }
    if (onFail) onFail(errorText);
  };
  const auto recovery = New<DecompressZip>(std::move(zips), onSucc, failed);
  // Stored before Start, because `failed` may come inside it and clear the member; the local
  // reference keeps the object alive meanwhile.
  _decompressZip = recovery;
  recovery->Start();
}

std::string HotUpdateMgr::GetAndroidBasePlan() const {
  if (Engine::Device::Settings().Platform != Engine::PlatformKind::Android) return "[]";
  Ref<Engine::TextFile> resource = Engine::PackagedResources::Load<Engine::TextFile>("AndroidBaseResources");
  if (!resource) return "[]";
  // The exchange drops the last reference held here once the text is copied, so that UnloadUnused
  // can free the resource.
  const std::string json = std::exchange(resource, nullptr)->Content();
  Engine::PackagedResources::UnloadUnused();
  return AndroidBaseResourcePlan::Pending(json, AssetConfig::localRootPath());
}

void HotUpdateMgr::DestroySplash() {
  // The members are emptied as they are used, so OnDestroy hands over no object a second time
  // after the script's own call.
  if (_splashImage) Engine::DestroyNow(std::exchange(std::exchange(_splashImage, nullptr)->Picture, nullptr));
  Engine::Destroy(std::exchange(_splashRoot, nullptr));
}

}  // namespace AssetMgr::HotUpdate
