/*
 * Runs one download as a small state machine that OnUpdate advances frame by frame. Load only sets
 * the state to Loading; the next update raises startHandler and sends the request, and later ones
 * report progress until the attempt fails or ends. AttemptFailed goes back through Load for
 * another try, while AttemptEnded verifies the data and, for a resumable download, moves the
 * partial file to its real path. Both outcomes end in Engine::Destroy, and OnDestroy drops the
 * request, the data and the handlers.
 */
#include "resources/hotupdate/downloads/download_loader.h"

#include "core/text/text_arg.h"
#include "core/text/text_utils.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "io/files/cfiles.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/hotupdate/downloads/download_handler_resume_broken_transfer.h"

namespace AssetMgr::HotUpdate {

QUARN_DESCRIBE(DownloadLoader) {
  d.Class("AssetMgr.HotUpdate.DownloadLoader", Base<Engine::Component>);
}

void DownloadLoader::Init(Ref<DownloadLoaderData> loaderData) {
  downloadLoaderData = std::move(loaderData);
  _tryLoadNum = 0;
  _state = ELoaderState::Ready;
}

void DownloadLoader::Load() {
  if (!downloadLoaderData || downloadLoaderData->subPath.empty()) {
    throw InvalidOperationError("DownloadLoader:: you must call Init() before load");
  }
  if (_state != ELoaderState::Ready) throw InvalidOperationError("DownloadLoader:: is loading, you can not reload it");
  _state = ELoaderState::Loading;
  currentProgress = 0;
}

// A handler may kill the download, so each step ends when it finds the loader destroyed.
void DownloadLoader::OnUpdate() {
  if (_state != ELoaderState::Loading) return;
  // Keeps the loader alive while handlers run, whatever they release.
  const Ref<DownloadLoader> self = Engine::RefTo(this);
  if (!_request) {
    startHandler(*this);
    if (!IsDestroyed()) SendRequest();
  } else if (!_request->IsDone()) {
    ReportProgress(_request->Progress());
  } else if (_request->Failed()) {
    AttemptFailed();
  } else {
    AttemptEnded();
  }
}

void DownloadLoader::SendRequest() {
  try {
    const Ref<Engine::WebRequest> request =
        Engine::WebRequest::Get(AssetConfig::GetRemoteFullPath(downloadLoaderData->subPath));
    if (downloadLoaderData->isResumeBrokenTransfer) {
      _resumeBrokenTransferRealPath = AssetConfig::GetLocalFullPath(downloadLoaderData->subPath);
      _resumeBrokenTransferTempPath = _resumeBrokenTransferRealPath + AssetConfig::TEMP_FILE_SUFFIX;
      request->Receiver = New<DownloadHandlerResumeBrokenTransfer>(_resumeBrokenTransferTempPath, *request);
    }
    request->TimeoutSeconds = downloadLoaderData->timeout;
    _request = request->Send();
  } catch (const Exception& error) {
    // A request that cannot even be set up ends the download without another attempt.
    ErrorMe(error.Message());
  }
}

void DownloadLoader::AttemptFailed() {
  // Kept past ReleaseRequest, which clears the member, because status, address and error are still
  // read.
  const Ref<Engine::WebRequest> failed = _request;
  ReleaseRequest();
  constexpr int32_t kRangeNotSatisfiable = 416;
  // The server has nothing from that offset on, so asking again with the same file would fail the
  // same way; without it the next attempt starts at byte 0.
  if (failed->Status() == kRangeNotSatisfiable) DeletePartialFile();
  ++_tryLoadNum;
  if (Engine::Device::Settings().Network == Engine::Reachability::None) return ErrorMe("net not reachable");
  // With a maximum of 3, failures 1 to 3 are repeated and the fourth is final, four attempts in
  // all.
  if (_tryLoadNum > downloadLoaderData->maxTryLoadNum) return ErrorMe(failed->Error());
  Engine::EngineLog::Error(
      FormatText("下载失败，第{0}次重试，url={1},原因：{2}", _tryLoadNum, failed->Url(), failed->Error()));
  // Load throws in any other state.
  _state = ELoaderState::Ready;
  Load();
}

void DownloadLoader::AttemptEnded() {
  const bool resumable = downloadLoaderData->isResumeBrokenTransfer;
  // Taken before the request is disposed of.
  if (!resumable) bytes = _request->Bytes();
  ReleaseRequest();
  ReportProgress(1);
  if (IsDestroyed()) return;

  const std::string refusal = Verify();
  if (!refusal.empty()) {
    // A later download would only append to the wrong bytes.
    DeletePartialFile();
    return ErrorMe(refusal);
  }
  if (resumable && !AssetUtil::MoveFile(_resumeBrokenTransferTempPath, _resumeBrokenTransferRealPath)) {
    return ErrorMe("Unable to write data: failed to save downloaded ZIP");
  }
  _state = ELoaderState::Complete;
  // Guarded, so that a handler that throws cannot keep the loader from being destroyed.
  Engine::Guarded([&] { completeHandler(*this); });
  Engine::Destroy(Engine::RefTo(this));
}

std::string DownloadLoader::Verify() const {
  const DownloadLoaderData& wanted = *downloadLoaderData;
  // A resumable download leaves `bytes` null, so its whole partial file is measured, earlier
  // attempts included.
  const int64_t length = bytes ? bytes->Length() : IO::CFiles::FileLength(_resumeBrokenTransferTempPath);
  if (wanted.size > 0 && wanted.size != length) return "size not match";
  if (wanted.md5Hash.empty()) {
    Engine::EngineLog::Warning("不用对比md5值吗？subPath=" + wanted.subPath);
    return {};
  }
  const std::string md5 = bytes ? AssetUtil::GetMD5(bytes) : AssetUtil::GetMD5FromFile(_resumeBrokenTransferTempPath);
  if (CUtils::StringEqualsIgnoreCase(md5, wanted.md5Hash)) return {};
  Engine::EngineLog::Error(
      FormatText("下载失败，第{0}次重试，原因：MD5第次验证失败 subPath={1}, 配置中的md5={2},下载到的md5={3}",
                 _tryLoadNum, wanted.subPath, wanted.md5Hash, md5));
  return "md5 not match";
}

void DownloadLoader::ReportProgress(float progress) {
  if (progress == currentProgress) return;
  currentProgress = progress;
  // Whatever a display of progress does, the download goes on.
  Engine::Guarded([&] { progressHandler(*this, progress); });
}

void DownloadLoader::ErrorMe(const std::string& errorMsg) {
  // Set before the handler runs, so that a further OnUpdate does nothing.
  _state = ELoaderState::Error;
  Engine::Guarded([&] { errorHandler(*this, errorMsg); });
  Engine::Destroy(Engine::RefTo(this));
}

void DownloadLoader::ReleaseRequest() {
  if (_request) std::exchange(_request, nullptr)->Dispose();
}

void DownloadLoader::DeletePartialFile() const {
  Engine::Guarded([&] { IO::CFiles::DeleteFile(_resumeBrokenTransferTempPath); });
}

void DownloadLoader::OnDestroy() {
  ReleaseRequest();
  bytes = nullptr;
  // Code that runs on after a handler must therefore test IsDestroyed before it touches the data.
  downloadLoaderData = nullptr;
  startHandler.Clear();
  progressHandler.Clear();
  completeHandler.Clear();
  errorHandler.Clear();
}

}  // namespace AssetMgr::HotUpdate
