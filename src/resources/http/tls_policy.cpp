#include "resources/http/tls_policy.h"

#include <openssl/err.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include "core/text/encoding.h"
#include "net/transport/ip_address.h"

namespace QuarnCore::Http {

namespace {

void CheckTls(long result, const std::string& action) {
  if (result == 1) return;
  ERR_clear_error();
  throw IOError("TLS can not " + action);
}

ServerCertificate Examine(X509_STORE_CTX* chain) {
  ServerCertificate seen;
  if (X509_verify_cert(chain) != 1) seen.PolicyError = X509_verify_cert_error_string(X509_STORE_CTX_get_error(chain));
  const X509* certificate = X509_STORE_CTX_get0_cert(chain);
  char subject[512] = "";
  X509_NAME_oneline(X509_get_subject_name(certificate), subject, sizeof subject);
  seen.Subject = subject;
  uint8_t digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  CheckTls(X509_digest(certificate, EVP_sha256(), digest, &size), "digest the certificate");
  seen.Fingerprint = CUtils::BinToHex(std::span(digest, size));
  return seen;
}

}  // namespace

void TlsPolicy::Apply(SSL_CTX* context) {
  const SslProtocols versions = request_.SslProtocol;
  SSL_CTX_set_min_proto_version(context, versions == SslProtocols::Tls13 ? TLS1_3_VERSION : TLS1_2_VERSION);
  SSL_CTX_set_max_proto_version(context, versions == SslProtocols::Tls12 ? TLS1_2_VERSION : 0);
  SSL_CTX_set_options(context, SSL_OP_NO_RENEGOTIATION);
  CheckTls(SSL_CTX_set_default_verify_paths(context), "read the trust store");
  SSL_CTX_set_verify(context, SSL_VERIFY_PEER, nullptr);
  SSL_CTX_set_cert_verify_callback(context, &Verify, this);
  OfferCertificate(context);
}

void TlsPolicy::OfferCertificate(SSL_CTX* context) const {
  std::optional<ClientCertificate> own;
  if (request_.OnLocalCertificateValidation) {
    own = request_.OnLocalCertificateValidation(host_, request_.Certificates);
  } else if (!request_.Certificates.empty()) {
    own = request_.Certificates.front();
  }
  if (!own) return;
  CheckTls(SSL_CTX_use_certificate_chain_file(context, own->ChainFile.c_str()), "read " + own->ChainFile);
  CheckTls(SSL_CTX_use_PrivateKey_file(context, own->KeyFile.c_str(), SSL_FILETYPE_PEM), "read " + own->KeyFile);
}

void TlsPolicy::NameServer(SSL* session) const {
  if (Net::IPAddress::TryParse(host_)) {
    CheckTls(X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(session), host_.c_str()), "expect " + host_);
  } else {
    CheckTls(SSL_set1_host(session, host_.c_str()), "expect " + host_);
    CheckTls(SSL_set_tlsext_host_name(session, host_.c_str()), "ask for " + host_);
  }
}

int TlsPolicy::Verify(X509_STORE_CTX* chain, void* policy) {
  TlsPolicy& self = *static_cast<TlsPolicy*>(policy);
  try {
    self.Decide(chain);
    X509_STORE_CTX_set_error(chain, X509_V_OK);
    return 1;
  } catch (...) {
    self.refusal_ = std::current_exception();
    X509_STORE_CTX_set_error(chain, X509_V_ERR_CERT_REJECTED);
    return 0;
  }
}

void TlsPolicy::Decide(X509_STORE_CTX* chain) const {
  const ServerCertificate certificate = Examine(chain);
  const auto& decide = request_.OnRemoteCertificateValidation;
  if (decide ? decide(certificate) : certificate.PolicyError.empty()) return;
  throw IOError("The certificate of " + host_ +
                " is refused : " + (decide ? "by the caller" : certificate.PolicyError));
}

void TlsPolicy::RaiseRefusal() const {
  if (refusal_) std::rethrow_exception(refusal_);
}

}  // namespace QuarnCore::Http
