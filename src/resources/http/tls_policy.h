#pragma once

#include <openssl/types.h>

#include <exception>
#include <string>

#include "resources/http/http_request.h"

namespace QuarnCore::Http {

// What a request asks of one TLS handshake: the versions, the certificate to offer, and the decision on the server's.
// Unless the request decides that itself, the chain must end in the system's trust store and name the host.
class TlsPolicy {
 public:
  TlsPolicy(const HttpRequest& request, std::string host) : request_(request), host_(std::move(host)) {}
  TlsPolicy(const TlsPolicy&) = delete;
  TlsPolicy& operator=(const TlsPolicy&) = delete;

  // The policy outlives the handshake.
  void Apply(SSL_CTX* context);
  void NameServer(SSL* session) const;
  // After a failed handshake: raises why the server's certificate was refused, if that was the cause.
  void RaiseRefusal() const;

 private:
  void OfferCertificate(SSL_CTX* context) const;
  static int Verify(X509_STORE_CTX* chain, void* policy);
  void Decide(X509_STORE_CTX* chain) const;

  const HttpRequest& request_;
  const std::string host_;
  std::exception_ptr refusal_;
};

}  // namespace QuarnCore::Http
