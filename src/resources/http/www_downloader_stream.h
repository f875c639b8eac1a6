#pragma once

#include <memory>

#include "resources/http/downloader.h"
#include "resources/http/web_client.h"

namespace QuarnCore::Http {

// A downloader stream over the body of a reply.
class WWWDownloaderStream final : public IO::DownloaderStream {
 public:
  // `src` is the body that `www` has given.
  WWWDownloaderStream(Ref<WebClient> www, IO::Stream& src, int32_t bufferSize, bool leaveOpen,
                      int32_t downloadTrunkSize)
      : DownloaderStream(Ref<IO::Stream>(www, &src), bufferSize, leaveOpen, downloadTrunkSize), www(std::move(www)) {}

  // Connects, and raises the error of that. The stream is not started yet.
  static std::unique_ptr<WWWDownloaderStream> CreateDownlader(const Uri& uri, bool leaveOpen, int32_t bufferSize,
                                                              int32_t downloadTrunkSize) {
    const auto www = New<WebClient>(uri);
    IO::Stream* body = www->Connect();
    if (!body) std::rethrow_exception(www->Error());
    return std::make_unique<WWWDownloaderStream>(www, *body, bufferSize, leaveOpen, downloadTrunkSize);
  }

  const HttpResponse* Response() const { return www->Response(); }
  const HttpRequest& Request() const { return www->Request; }
  const std::exception_ptr& WWWError() const { return www->Error(); }

  void Dispose() override {
    DownloaderStream::Dispose();
    if (!leaveOpen) www->Dispose();
  }

 private:
  const Ref<WebClient> www;
};

}  // namespace QuarnCore::Http
