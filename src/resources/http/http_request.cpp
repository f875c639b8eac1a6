#include "resources/http/http_request.h"

#include "core/collections/array.h"
#include "core/text/encoding.h"

namespace QuarnCore::Http {

namespace {

class HeadWriter {
 public:
  explicit HeadWriter(const std::string& request) : text_(request + " HTTP/1.1\r\n") {}

  void Line(const std::string& name, const std::string& value) {
    const std::string line = name + ": " + value;
    // Neither is shown: a value may be a secret, and a broken name may hold one.
    if (line.find_first_of("\r\n") != std::string::npos) throw ArgumentError("A header holds a line break");
    (text_ += line) += "\r\n";
  }
  std::string End(const Properties& params) {
    for (const auto& param : params) Line(param.Key, param.Value.value_or(""));
    return CUtils::UTF8.GetBytes(text_ + "\r\n");
  }

 private:
  std::string text_;
};

std::string GetRequestBytes(const HttpRequest& request, const Uri& url) {
  HeadWriter head("GET " + url.PathAndQuery());
  head.Line("Accept", request.Accept);
  head.Line("Referer", request.Referer.value_or(""));
  head.Line("Accept-Language", request.AcceptLanguage);
  head.Line("Accept-Encoding", request.AcceptEncoding);
  head.Line("User-Agent", request.UserAgent);
  head.Line("Host", url.Host());
  head.Line("Connection", request.Connection);
  head.Line("Cache-Control", request.CacheControl);
  return head.End(request.Params);
}

std::string PostRequestBytes(const HttpRequest& request, const Uri& url, const Uri& asked) {
  const std::string body = request.Content ? std::string(request.Content->begin(), request.Content->end())
                                           : std::string(asked.Query()).erase(0, 1);
  HeadWriter head("POST " + url.AbsolutePath());
  head.Line("Host", url.Host());
  head.Line("Referer", request.Referer.value_or(""));
  head.Line("Content-Length", std::to_string(body.size()));
  head.Line("Content-Type", request.ContentType);
  head.Line("User-Agent", request.UserAgent);
  head.Line("Connection", request.Connection);
  head.Line("Cache-Control", request.CacheControl);
  head.Line("Accept", request.Accept);
  return head.End(request.Params) + body;
}

}  // namespace

std::string HttpRequest::ToBytes(const Uri& url, const Uri& asked) const {
  if (Method == METHOD_GET) return GetRequestBytes(*this, url);
  if (Method == METHOD_POST) return PostRequestBytes(*this, url, asked);
  return {};
}

}  // namespace QuarnCore::Http
