#include "resources/http/web_client.h"

#include <thread>

#include "core/collections/array.h"
#include "core/log/exception_ext.h"
#include "core/log/logger.h"
#include "core/text/text_utils.h"
#include "resources/http/http_connection.h"

namespace QuarnCore::Http {

namespace {

Log::Logger& WebLog() {
  static Log::LazyLogger& log = *new Log::LazyLogger("WebClient");  // requests may still run when the process ends
  return log;
}

Ref<WebClient> ClientForGet(const Uri& url) {
  const auto client = New<WebClient>(url);
  client->Request.Referer = url.AbsoluteUri();
  return client;
}

Ref<WebClient> ClientForPost(const Uri& url, const Text& referer) {
  const auto client = ClientForGet(url);
  client->Request.Method = HttpRequest::METHOD_POST;
  client->Request.ContentType = HttpRequest::CONTENT_TYPE_WWW_FORM_URLENCODED;
  if (referer) client->Request.Referer = referer;
  return client;
}

Ref<IO::ByteArray> WholeBody(const Ref<WebClient>& client) {
  if (!client->Connect()) std::rethrow_exception(client->Error());
  return client->Response()->ReadContentToEnd();
}

void WholeBodyAsync(const Ref<WebClient>& client, WebClient::HttpGetHandler handler) {
  client->ConnectAsync([handler = std::move(handler)](WebClient& done) {
    const std::exception_ptr error =
        WebLog().Guarded([&] { handler(done.Response() ? done.Response()->ReadContentToEnd() : nullptr); });
    if (error) handler(nullptr);
  });
}

}  // namespace

WebClient::WebClient(Uri url) : url(std::move(url)) {}
WebClient::~WebClient() = default;

void WebClient::Run() {
  Uri target = url;
  bool ipv6 = false;
  for (int32_t redirects = 0;; ++redirects) {
    if (!target.IsHttpOrHttps()) throw ArgumentError("url must start with HTTP or HTTPS.");
    const std::string request = Request.ToBytes(target, url);
    response_.reset();
    mSocket.reset();
    mSocket = std::make_unique<HttpConnection>(target, Request, ipv6, TimeoutMS);
    WebLog().Trace("send request : " + target.ToString());
    mSocket->Send(request);
    response_ = std::make_unique<HttpResponse>(*mSocket);
    WebLog().Trace("response : " + response_->Status);
    if (response_->Location.empty()) return;

    if (redirects == kMostRedirects) throw IOError("Too many redirects : " + url.ToString());
    target = Uri(response_->Location);
    WebLog().Trace(" redirect to : " + target.ToString());
    ipv6 = ipv6 || mSocket->IsIPv6();
  }
}

IO::Stream* WebClient::Connect() {
  try {
    error_ = nullptr;
    Run();
    return &response_->InputStream();
  } catch (...) {
    error_ = std::current_exception();
    WebLog().Error(error_);
    response_.reset();
    mSocket.reset();
    return nullptr;
  }
}

bool WebClient::Exist() {
  Connect();
  return IsExist();
}

void WebClient::ConnectAsync(HttpConnectHandler handler) {
  std::thread([self = shared_from_this(), handler = std::move(handler)] {
    WebLog().Guarded([&] {
      self->Connect();
      if (handler) handler(*self);
    });
  }).detach();
}

bool WebClient::IsExist() const {
  return response_ && response_->Status.find("200") != std::string::npos;
}

void WebClient::Disposing() {
  if (mSocket) mSocket->Dispose();
}

Ref<IO::ByteArray> WebClient::Get(const Uri& url) {
  return WholeBody(ClientForGet(url));
}

std::string WebClient::DownloadString(const Uri& url, const TextEncoding& enc) {
  return enc.GetString(*Get(url));
}

bool WebClient::Exist(const Uri& url) {
  const Ref<WebClient> client = ClientForGet(url);
  if (!client->Connect()) ExceptionExt::PrintStackTrace(client->Error());
  return client->IsExist();
}

std::string WebClient::Post(const Uri& url, const Text& referer, const TextEncoding& enc) {
  return enc.GetString(*WholeBody(ClientForPost(url, referer)));
}

void WebClient::GetAsync(const Uri& url, HttpGetHandler handler) {
  WholeBodyAsync(ClientForGet(url), std::move(handler));
}

void WebClient::PostAsync(const Uri& url, const Text& referer, const TextEncoding& enc, HttpPostHandler handler) {
  WholeBodyAsync(ClientForPost(url, referer), [enc, handler = std::move(handler)](const Ref<IO::ByteArray>& body) {
    handler(body ? Text(enc.GetString(*body)) : std::nullopt);
  });
}

void WebClient::PostAsync(const Uri& url, const TextEncoding& enc, HttpPostHandler handler) {
  PostAsync(url, std::nullopt, enc, std::move(handler));
}

void WebClient::PostAsync(const Uri& url, HttpPostHandler handler) {
  PostAsync(url, CUtils::UTF8, std::move(handler));
}

std::string WebClient::FormatPath(std::string path) {
  return CUtils::ReplaceAll(std::move(path), '\\', '/');
}

}  // namespace QuarnCore::Http
