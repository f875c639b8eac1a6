#pragma once

#include <string>

#include "engine/web/web_request.h"
#include "io/files/file_stream.h"
#include "resources/assets/names.h"

namespace AssetMgr::HotUpdate {

// Appends the body of one attempt to a partial file, having asked the server for the missing bytes alone. A server that
// sends all of them anyway starts the file anew; one that sends others aborts the attempt.
class DownloadHandlerResumeBrokenTransfer final : public Engine::BodyReceiver {
 public:
  // Before the request is sent.
  DownloadHandlerResumeBrokenTransfer(const std::string& savePath, Engine::WebRequest& request);

  void OnLength(int64_t bytes) override { _totalSize = bytes + _localSize; }
  bool OnData(Engine::WebRequest& request, std::span<const uint8_t> data) override;
  void OnComplete() override { _file.Dispose(); }
  // Of the whole file.
  float Progress(float ofThisTransfer) const override;

 private:
  bool Accept(const Engine::WebRequest& request);

  IO::FileStream _file;
  int64_t _localSize;  // before this attempt
  int64_t _loadedSize;
  int64_t _totalSize = 0;
  bool _responseChecked = false;
};

}  // namespace AssetMgr::HotUpdate
