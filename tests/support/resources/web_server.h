#pragma once

#include <string>

namespace Support {

// A real web server (nginx) on free ports of the loopback address, for as long as this object lives. It serves the
// files of a folder, with ranges, plainly and over TLS with a certificate of its own for "localhost".
class WebServer {
 public:
  // It keeps its own files in `work`. Both folders exist.
  WebServer(const std::string& folder, const std::string& work);
  ~WebServer() { Stop(); }
  WebServer(const WebServer&) = delete;
  WebServer& operator=(const WebServer&) = delete;

  std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port_) + path; }
  // "/client" is answered with the subject of the certificate that the client has offered.
  std::string SecureUrl(const std::string& path, const std::string& host = "localhost") const {
    return "https://" + host + ":" + std::to_string(secure_port_) + path;
  }
  std::string CertificateFile() const { return work_ + "/certificate.pem"; }
  std::string KeyFile() const { return work_ + "/key.pem"; }

 private:
  bool TryStart(const std::string& folder);
  void Stop() const;

  const std::string work_;
  int port_ = 0;
  int secure_port_ = 0;
  int process_ = 0;
};

}  // namespace Support
