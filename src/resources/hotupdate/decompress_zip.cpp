/*
 * Extracts a list of zips in turn, with current_ as the place in the list. DecompressCurrent
 * begins an asynchronous extraction whose callback, OneDecompressComplete, moves on to the next
 * zip or reports success. A failure leaves current_ alone and sets waits_, and
 * ContinueErrorDecompress then tries the same zip again.
 */
#include "resources/hotupdate/decompress_zip.h"

#include "io/files/cfiles.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/asset_util.h"
#include "resources/hotupdate/pending_plan.h"
#include "resources/hotupdate/thread_helper.h"
#include "resources/hotupdate/zip_extraction.h"

namespace AssetMgr::HotUpdate {

void DecompressZip::ContinueErrorDecompress() {
  // Taking the flag lets one call through per wait: while a zip is being extracted, or after
  // success, another call does nothing.
  if (!std::exchange(waits_, false) || abandoned_) return;
  if (!_zipFullPathList.empty()) return DecompressCurrent();
  if (_onSucc) _onSucc();
}

void DecompressZip::DecompressCurrent() {
  const Ref<DecompressZip> self = shared_from_this();
  if (PendingPlan::IsLeft()) {
    // In a later frame, as each extraction fails: the script may ask again in its callback, for ever.
    const auto refuse = [self](const std::exception_ptr&) { self->Fail(PendingPlan::kIsLeft); };
    return ThreadHelper::instance()->DoAction(New<ThreadAction>(nullptr, refuse));
  }
  const std::string& zip = _zipFullPathList[current_];
  if (!IO::CFiles::FileExists(zip)) {
    const std::string vanished = "下载好的文件不存在 _currentDecompressZipPath=" + zip;
    Engine::EngineLog::Error(vanished);
    return Fail(vanished);
  }
  AssetUtil::DecompressZipAsync(zip, AssetUtil::ExtractionFolder(),
                                [self](const std::exception_ptr& error) { self->OneDecompressComplete(error); });
}

void DecompressZip::OneDecompressComplete(const std::exception_ptr& exception) {
  const bool last = current_ + 1 == _zipFullPathList.size();
  try {
    if (exception) std::rethrow_exception(exception);
    if (const Ref<AssetMgr> assets = AssetMgr::instance()) assets->MarkResourcesUpdated();
    AssetUtil::UpdateResVersion();
    if (last && !abandoned_) PendingPlan::Discard();
  } catch (...) {
    const std::string errorText = AssetUtil::ErrorText(std::current_exception());
    Engine::EngineLog::Error("OneDecompressComplete exception=" + errorText);
    // Only after a failed extraction; with no exception passed in, one of the steps above has
    // thrown.
    if (exception) Engine::Guarded(&AssetUtil::UpdateResVersion);  // the version may have left
    return Fail(errorText);
  }
  if (abandoned_) return;
  if (!last) {
    ++current_;
    DecompressCurrent();
  } else if (_onSucc) {
    // Outside the try, so that an exception from the callback is not taken for a failed
    // extraction.
    _onSucc();
  }
}

void DecompressZip::Fail(const std::string& errorText) {
  // Set first, since the callback may ask to go on at once.
  waits_ = true;
  if (_onFail && !abandoned_) _onFail(errorText);
}

}  // namespace AssetMgr::HotUpdate
