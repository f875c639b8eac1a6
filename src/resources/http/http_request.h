#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/streams/memory_stream.h"
#include "files/properties.h"
#include "resources/http/uri.h"

namespace QuarnCore::Http {

// The TLS versions that a handshake offers.
enum class SslProtocols { Tls12OrNewer, Tls12, Tls13 };

// Two PEM files. There is no personal certificate store here, so the caller names what may be offered.
struct ClientCertificate {
  std::string ChainFile;
  std::string KeyFile;
};

struct ServerCertificate {
  std::string Subject;
  // SHA-256 of the certificate, in upper-case hexadecimal digits.
  std::string Fingerprint;
  // Why the standard check of chain and host name refuses it; empty when it passes.
  std::string PolicyError;
};

// The settings of one request.
struct HttpRequest {
  static constexpr char METHOD_GET[] = "GET";
  static constexpr char METHOD_POST[] = "POST";
  static constexpr char CONTENT_TYPE_OCTET_STREAM[] = "application/octet-stream";
  static constexpr char CONTENT_TYPE_WWW_FORM_URLENCODED[] = "application/x-www-form-urlencoded";
  static constexpr char CONTENT_TYPE_TEXT_XML[] = "text/xml";

  // What goes on the wire: head and body; nothing for a method other than the two. `asked` is the address that has led
  // to this one by redirects, or is this one. An ArgumentError for a line break in a header.
  std::string ToBytes(const Uri& url, const Uri& asked) const;

  std::string Method = METHOD_GET;
  std::string ContentType = CONTENT_TYPE_OCTET_STREAM;
  Text Referer;
  std::string Accept = "text/html, image/gif, image/jpeg, *; q=.2, */*; q=.2";
  std::string AcceptLanguage = "zh-CN";
  std::string AcceptEncoding = "identity";
  std::string UserAgent =
      "Mozilla/5.0 (Windows NT 6.1; WOW64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/39.0.2171.95 Safari/537.36";
  std::string Connection = "keep-alive";
  std::string CacheControl = "no-cache";

  SslProtocols SslProtocol = SslProtocols::Tls12OrNewer;
  std::vector<ClientCertificate> Certificates;
  // Decides on the server's certificate in place of the standard check.
  std::function<bool(const ServerCertificate& certificate)> OnRemoteCertificateValidation;
  // Chooses the certificate to offer to a host, or none. Without it the first of `Certificates` is offered.
  std::function<std::optional<ClientCertificate>(const std::string& host, const std::vector<ClientCertificate>& all)>
      OnLocalCertificateValidation;

  // Further header lines, in the map's order.
  Properties Params;
  // The body of a POST. Without one the query of the address that was asked for is sent as the body.
  Ref<IO::ByteArray> Content;
};

}  // namespace QuarnCore::Http
