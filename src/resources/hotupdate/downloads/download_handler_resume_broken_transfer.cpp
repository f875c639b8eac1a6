/*
 * Writes a response body to the end of a partial file. The constructor measures the file and asks
 * for the rest, OnData lets Accept judge the answer before the first block is written, and
 * Progress counts the old bytes along with the new.
 */
#include "resources/hotupdate/downloads/download_handler_resume_broken_transfer.h"

#include "core/text/text_arg.h"
#include "core/text/text_utils.h"
#include "engine/log/engine_log.h"
#include "io/files/cfiles.h"

namespace AssetMgr::HotUpdate {

namespace {

const std::string& InExistingFolder(const std::string& file) {
  IO::CFiles::CreateFile(file);
  return file;
}

}  // namespace

DownloadHandlerResumeBrokenTransfer::DownloadHandlerResumeBrokenTransfer(const std::string& savePath,
                                                                         Engine::WebRequest& request)
    : _file(InExistingFolder(savePath), IO::FileStream::Access::Write),
      _localSize(_file.Length()),
      _loadedSize(_localSize) {
  _file.SetPosition(_localSize);
  // With 400 bytes on disk this asks for "bytes=400-".
  request.SetHeader("Range", FormatText("bytes={0}-", _localSize));
}

bool DownloadHandlerResumeBrokenTransfer::OnData(Engine::WebRequest& request, std::span<const uint8_t> data) {
  if (data.empty() || request.Status() >= 400) {
    Engine::EngineLog::Error(FormatText("ReceiveData return false1: data={0} length={1} responseCode={2}",
                                        data.empty() ? "" : "bytes", data.size(), request.Status()));
    return false;
  }
  // Once per attempt: a second call on a 200 would cut off the blocks already written.
  if (!_responseChecked && !Accept(request)) return false;
  _responseChecked = true;
  _file.Write(data);
  _loadedSize += std::ssize(data);
  return true;
}

bool DownloadHandlerResumeBrokenTransfer::Accept(const Engine::WebRequest& request) {
  if (request.Status() == 200) {
    _file.SetLength(0);
    // OnLength added the old bytes: 1000 announced and 400 on disk gave 1400, which becomes 1000
    // again.
    _totalSize -= _localSize;
    _localSize = _loadedSize = 0;
    return true;
  }
  // A part that starts elsewhere would spoil the file. The dash ends the number, so 40 does not
  // match 400.
  return request.Status() == 206 &&
         CUtils::StringStartWithIgnoreCase(request.ResponseHeader("Content-Range").value_or(""),
                                           FormatText("bytes {0}-", _localSize));
}

float DownloadHandlerResumeBrokenTransfer::Progress(float) const {
  return _totalSize > 0 ? static_cast<float>(_loadedSize) / static_cast<float>(_totalSize) : 0;
}

}  // namespace AssetMgr::HotUpdate
