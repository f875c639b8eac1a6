#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>

#include "core/disposable.h"
#include "core/text/encoding.h"
#include "resources/http/http_request.h"
#include "resources/http/http_response.h"
#include "resources/http/uri.h"

namespace QuarnCore::Http {

// An HTTP/1.1 client for one request: set up `Request`, connect, read the body, dispose. It belongs to one thread at a
// time. Any reply counts as an answer, also one with an error status; one with a "Location" is followed.
//
// The asynchronous forms run on a thread of their own and call their handler there.
class WebClient final : public Disposable, public std::enable_shared_from_this<WebClient> {
 public:
  using HttpConnectHandler = std::function<void(WebClient& client)>;
  // Null or none when the request failed.
  using HttpGetHandler = std::function<void(const Ref<IO::ByteArray>& body)>;
  using HttpPostHandler = std::function<void(const Text& body)>;

  static constexpr int32_t kMostRedirects = 10;

  explicit WebClient(Uri url);
  ~WebClient() override;

  // The body of the last reply, which can be read until the client is disposed. Null after an error, which is logged
  // and kept in `Error`.
  IO::Stream* Connect();
  // Connects, and tells `IsExist`.
  bool Exist();
  // For a client that is held by a Ref.
  void ConnectAsync(HttpConnectHandler handler);

  const Uri& Url() const { return url; }
  // Null until there is one.
  const HttpResponse* Response() const { return response_.get(); }
  const std::exception_ptr& Error() const { return error_; }
  // The status line holds "200".
  bool IsExist() const;

  HttpRequest Request;
  int32_t TimeoutMS = 30000;

  // These raise the error of the run, except `Exist`. A POST sends the URL's query as a form.
  static Ref<IO::ByteArray> Get(const Uri& url);
  static std::string DownloadString(const Uri& url, const TextEncoding& enc = CUtils::UTF8);
  static bool Exist(const Uri& url);
  static std::string Post(const Uri& url, const Text& referer = {}, const TextEncoding& enc = CUtils::UTF8);

  // A handler that raises an error is called once more, without a body.
  static void GetAsync(const Uri& url, HttpGetHandler handler);
  static void PostAsync(const Uri& url, const Text& referer, const TextEncoding& enc, HttpPostHandler handler);
  static void PostAsync(const Uri& url, const TextEncoding& enc, HttpPostHandler handler);
  static void PostAsync(const Uri& url, HttpPostHandler handler);

  static std::string FormatPath(std::string path);

 private:
  void Disposing() override;
  void Run();

  const Uri url;
  std::unique_ptr<HttpConnection> mSocket;
  std::unique_ptr<HttpResponse> response_;
  std::exception_ptr error_;
};

}  // namespace QuarnCore::Http
