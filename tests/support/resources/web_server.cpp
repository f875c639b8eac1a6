/*
 * Runs nginx as a child process on two loopback ports, one plain and one with TLS. The constructor
 * has openssl make a certificate, then tries up to five times to choose ports, write the settings
 * and start the server. The destructor kills the child and reaps it.
 */
#include "support/resources/web_server.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "servers/http_server.h"

namespace Support {

WebServer::WebServer(const std::string& folder, const std::string& work) : work_(work) {
  // The shell sees both paths in single quotes, so `work` must not contain one.
  const std::string certify =
      "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -days 2 -subj /CN=localhost"
      " -addext subjectAltName=DNS:localhost -keyout '" +
      KeyFile() + "' -out '" + CertificateFile() + "' 2>/dev/null";
  if (std::system(certify.c_str()) != 0) throw std::runtime_error("openssl made no certificate");
  // Another process may take a port between its choice and the server's start.
  for (int attempt = 0; attempt < 5; ++attempt) {
    if (TryStart(folder)) return;
  }
  throw std::runtime_error("nginx did not start");
}

bool WebServer::TryStart(const std::string& folder) {
  {
    // Both servers exist at the same time, which makes their ports differ. The block ends before
    // nginx starts, to give the ports back.
    const HttpServer first, second;
    port_ = first.Port();
    secure_port_ = second.Port();
  }
  const std::string settings = work_ + "/nginx.conf";
  const std::string started = work_ + "/nginx.pid";  // written once the ports are open
  // The stream is a temporary, so the file is complete and closed at the end of this statement,
  // before the fork. Without daemon and master process, nginx stays the very process that was
  // forked, which `Stop` relies on. The temporary paths are relative to the prefix given with -p,
  // the work folder.
  std::ofstream(settings) << "daemon off; master_process off; error_log stderr crit; pid " << started << ";\n"
                          << "events {}\n"
                          << "http { access_log off; sendfile on;\n"
                          << "  client_body_temp_path t; proxy_temp_path t; fastcgi_temp_path t;\n"
                          << "  uwsgi_temp_path t; scgi_temp_path t;\n"
                          << "  server { root " << folder << ";\n"
                          << "    listen 127.0.0.1:" << port_ << "; listen 127.0.0.1:" << secure_port_ << " ssl;\n"
                          << "    ssl_protocols TLSv1.2 TLSv1.3; ssl_verify_client optional_no_ca;\n"
                          << "    ssl_certificate " << CertificateFile() << ";\n"
                          << "    ssl_certificate_key " << KeyFile() << ";\n"
                          << "    location = /client { return 200 $ssl_client_s_dn; } } }\n";
  // The child asks to be killed when its parent thread ends, so the thread that makes the server
  // has to outlive its use.
  process_ = ::fork();
  if (process_ < 0) throw std::runtime_error("No process for nginx");
  if (process_ == 0) {
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    ::execl("/usr/sbin/nginx", "nginx", "-e", "stderr", "-p", work_.c_str(), "-c", settings.c_str(), nullptr);
    ::_exit(127);
  }
  // Waits up to 30 seconds, 6000 times 5 ms. If waitpid returns something other than 0, the child
  // has already ended and been reaped, so there is nothing to stop.
  for (int wait = 0; wait < 6000; ++wait) {
    if (std::filesystem::exists(started)) return true;
    if (::waitpid(process_, nullptr, WNOHANG) != 0) return false;
    ::usleep(5000);
  }
  // The child still runs without being ready. It has to go before another attempt overwrites
  // `process_`.
  Stop();
  return false;
}

void WebServer::Stop() const {
  ::kill(process_, SIGKILL);
  ::waitpid(process_, nullptr, 0);
}

}  // namespace Support
