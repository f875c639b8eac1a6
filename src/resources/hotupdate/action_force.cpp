/*
 * Drives an update from its package list to the extracted files. Start sorts out what is already
 * in place, Download hands the rest to the DownloadMgr, and OneComplete strikes each path off
 * _subPathList until the list is empty and Decompress can run. A failed path stays on that list,
 * so extraction cannot begin before ContinueErrorDownload has had it fetched. Several methods hold
 * a reference to their own object, as a script callback may drop the last other one.
 */
#include "resources/hotupdate/action_force.h"

#include <algorithm>

#include "io/files/cfiles.h"
#include "resources/assets/asset_util.h"
#include "resources/hotupdate/decompress_zip.h"
#include "resources/hotupdate/downloads/download_mgr.h"
#include "resources/hotupdate/pending_plan.h"
#include "resources/hotupdate/zip_extraction.h"

namespace AssetMgr::HotUpdate {

namespace {

// Whether an earlier run has left the whole package. A wrong one is deleted.
bool PutInPlace(const AssetData& package) {
  const std::string target = AssetConfig::GetLocalFullPath(package.subPath);
  if (AssetUtil::IsInstalled(target)) return true;
  const std::string partial = target + AssetConfig::TEMP_FILE_SUFFIX;
  const bool whole = IO::CFiles::FileExists(partial) && AssetUtil::GetMD5FromFile(partial) == package.md5Hash;
  if ((whole && AssetUtil::MoveFile(partial, target)) || AssetUtil::FileHasMD5(target, package.md5Hash)) return true;
  // Only the target goes; a partial file stays, and the resumed download goes on from its end.
  IO::CFiles::DeleteFile(target);
  return false;
}

}  // namespace

void ActionForce::Start() {
  const Ref<ActionForce> self = shared_from_this();  // a callback may replace this run
  if (_zipAssetDataList.empty()) {
    if (callbacks_.onComplete) callbacks_.onComplete();
    return;
  }
  DownloadRequests requests;
  for (const AssetData& package : _zipAssetDataList) {
    // A path listed twice is downloaded once: of a, b, a with b in place, only the first a is
    // requested, yet Decompress still gets all three.
    if (IsOutstanding(package.subPath) || PutInPlace(package)) continue;
    requests.push_back(New<DownloadLoaderData>(package, true));
    _subPathList.push_back(package.subPath);
  }
  requests.empty() ? Decompress() : Download(requests);
}

bool ActionForce::IsOutstanding(const std::string& subPath) const {
  return std::find(_subPathList.begin(), _subPathList.end(), subPath) != _subPathList.end();
}

void ActionForce::Download(const DownloadRequests& requests) {
  const Ref<DownloadMgr> scheduler = DownloadMgr::instance();
  if (!scheduler) throw InvalidOperationError("The scene has no component AssetMgr.HotUpdate.DownloadMgr");
  // The scheduler reports on everybody's downloads, so both handlers sift by path.
  subscriptions_.push_back(scheduler->oneCompleteAction.Listen(
      [this](const Ref<DownloadLoaderData>& request, const Ref<ByteArray>&) { OneComplete(*request); }));
  subscriptions_.push_back(scheduler->oneErrorAction.Listen(Bind(this, &ActionForce::OneError)));
  if (callbacks_.onProgress) subscriptions_.push_back(scheduler->progressAction.Listen(callbacks_.onProgress));
  // True drops the sizes of earlier finished downloads, so progress starts anew; a retry passes
  // false to keep them counted.
  scheduler->DownLoad(requests, true);
}

void ActionForce::OneComplete(const DownloadLoaderData& request) {
  if (std::erase(_subPathList, request.subPath) == 0 || !_subPathList.empty()) return;
  subscriptions_.clear();
  Decompress();
}

void ActionForce::OneError(const Ref<DownloadLoaderData>& request, const std::string& errorMsg) {
  if (!IsOutstanding(request->subPath)) return;
  const Ref<ActionForce> self = shared_from_this();
  _errorDownloadLoaderDataSet.push_back(request);  // first, as the script may ask for the retry inside its callback
  if (callbacks_.onOneError) callbacks_.onOneError(request->subPath, errorMsg);
}

void ActionForce::ContinueErrorDownload() {
  if (_errorDownloadLoaderDataSet.empty()) return;
  // The list is emptied before the call, so a second request to go on finds nothing to queue
  // twice.
  DownloadMgr::instance()->DownLoad(std::exchange(_errorDownloadLoaderDataSet, {}), false);
}

void ActionForce::Decompress() {
  const Ref<ActionForce> self = shared_from_this();
  std::vector<std::string> zips;
  for (const AssetData& package : _zipAssetDataList) zips.push_back(AssetConfig::GetLocalFullPath(package.subPath));
  _decompressZip = New<DecompressZip>(std::move(zips), callbacks_.onComplete, callbacks_.onDecompressError);
  if (callbacks_.onDecompressStart) callbacks_.onDecompressStart();
  // The callback may have abandoned the run, which clears the member.
  if (_decompressZip && !PendingPlan::IsLeft()) _decompressZip->Start();
}

void ActionForce::ContinueErrorDecompress() {
  if (_decompressZip) _decompressZip->ContinueErrorDecompress();
}

void ActionForce::Abandon() {
  // First, so that nothing the scheduler raises while downloads are being killed reaches the
  // script.
  subscriptions_.clear();
  _errorDownloadLoaderDataSet.clear();
  const Ref<DownloadMgr> scheduler = DownloadMgr::instance();
  for (const std::string& subPath : std::exchange(_subPathList, {})) {
    if (scheduler) scheduler->KillDownload(subPath);
  }
  if (_decompressZip) std::exchange(_decompressZip, nullptr)->Abandon();
}

}  // namespace AssetMgr::HotUpdate
