#include "resources/http/http_source.h"

#include "core/streams/forward_stream.h"
#include "files/default_resource_loader.h"
#include "resources/http/web_client.h"

namespace QuarnCore::Http {

namespace {

// A body that keeps its connection open.
class OpenBody final : public IO::ForwardStream {
 public:
  explicit OpenBody(Ref<WebClient> client) : client_(std::move(client)) {}

  int32_t Read(std::span<uint8_t> data) override { return client_->Response()->InputStream().Read(data); }
  void Dispose() override { client_->Dispose(); }

 private:
  const Ref<WebClient> client_;
};

class HttpSource final : public IO::IResourceSource {
 public:
  bool Exist(const std::string& url) override { return WebClient::Exist(url); }

  bool TryLoad(const std::string& url, Ref<IO::ByteArray>& data) override {
    WebClient client(url);
    if (!client.Connect() || !client.Response()->IsSuccess()) return false;
    data = client.Response()->ReadContentToEnd();
    return true;
  }

  bool TryOpen(const std::string& url, IO::OpenStream& stream) override {
    const auto client = New<WebClient>(url);
    if (!client->Exist()) return false;
    stream = std::make_unique<OpenBody>(client);
    return true;
  }

  bool TryList(const std::string&, Ref<Array<std::string>>&) override { return false; }
};

}  // namespace

void InstallHttpSource() {
  IO::DefaultResourceLoader::SetHttp(New<HttpSource>());
}

}  // namespace QuarnCore::Http
