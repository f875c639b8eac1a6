#pragma once

#include <string>

#include "core/event.h"
#include "engine/scene/component.h"
#include "reflection/described.h"
#include "resources/hotupdate/downloads/download_loader_data.h"

namespace QuarnCore::Engine {
class WebRequest;
}

namespace AssetMgr::HotUpdate {

enum class ELoaderState : int32_t { Ready = 0, Loading = 1, Complete = 2, Error = 3 };

// One running download. It repeats attempts that break, checks size and digest, raises either `completeHandler` or
// `errorHandler` once, and destroys itself. Destroyed before that, it raises neither, and its partial file stays.
class DownloadLoader final : public Engine::Component {
 public:
  void Init(Ref<DownloadLoaderData> loaderData);
  // The transfer begins in the next frame.
  void Load();

  Ref<DownloadLoaderData> downloadLoaderData;
  Ref<ByteArray> bytes;  // of a download into memory, once it is complete
  float currentProgress = 0;

  Event<DownloadLoader&> startHandler;  // for each attempt
  Event<DownloadLoader&, float> progressHandler;
  Event<DownloadLoader&> completeHandler;
  Event<DownloadLoader&, std::string> errorHandler;

  QUARN_DESCRIBED(DownloadLoader);

 private:
  void OnUpdate() override;
  void OnDestroy() override;

  void SendRequest();
  void AttemptFailed();
  void AttemptEnded();
  // Why what has come is refused; empty when it is accepted.
  std::string Verify() const;
  void ReportProgress(float progress);
  void ErrorMe(const std::string& errorMsg);
  void ReleaseRequest();
  void DeletePartialFile() const;

  std::string _resumeBrokenTransferRealPath;
  std::string _resumeBrokenTransferTempPath;  // empty for a download into memory
  Ref<Engine::WebRequest> _request;
  int32_t _tryLoadNum = 0;  // attempts that have failed
  ELoaderState _state = ELoaderState::Ready;
};

}  // namespace AssetMgr::HotUpdate
