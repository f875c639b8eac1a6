#include "servers/http_server.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace Support {

namespace {

bool ReceiveMore(int connection, std::string& bytes) {
  char piece[16384];
  const ssize_t count = ::recv(connection, piece, sizeof piece, 0);
  if (count > 0) bytes.append(piece, static_cast<size_t>(count));
  return count > 0;
}

std::string Unescaped(const std::string& text) {
  std::string plain;
  for (size_t at = 0; at < text.size(); ++at) {
    const bool escape = text[at] == '%' && at + 2 < text.size();
    plain += escape ? static_cast<char>(std::strtol(text.substr(at + 1, 2).c_str(), nullptr, 16)) : text[at];
    if (escape) at += 2;
  }
  return plain;
}

bool ReceiveRequest(int connection, HttpServer::Request& request) {
  std::string bytes;
  while (bytes.find("\r\n\r\n") == std::string::npos) {
    if (!ReceiveMore(connection, bytes)) return false;
  }
  request.head = bytes.substr(0, bytes.find("\r\n\r\n") + 4);
  request.body = bytes.substr(request.head.size());
  std::string target;
  std::istringstream(request.head) >> request.method >> target;
  const size_t query = target.find('?');
  request.path = Unescaped(target.substr(0, query));
  if (query != std::string::npos) request.query = target.substr(query + 1);
  const size_t length = std::strtoull(request.Header("Content-Length").c_str(), nullptr, 10);
  while (request.body.size() < length) {
    if (!ReceiveMore(connection, request.body)) return false;
  }
  return true;
}

}  // namespace

std::string HttpServer::Request::Header(std::string_view name) const {
  const std::string start = "\r\n" + std::string(name) + ": ";
  const char* found = ::strcasestr(head.c_str(), start.c_str());
  if (!found) return {};
  const size_t value = static_cast<size_t>(found - head.c_str()) + start.size();
  return head.substr(value, head.find("\r\n", value) - value);
}

HttpServer::Reply HttpServer::Reply::Status(int status, std::string_view body, std::string_view headers) {
  std::string bytes = "HTTP/1.1 " + std::to_string(status) + (status < 400 ? " OK" : " Error");
  bytes += "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n";
  return {std::move(bytes.append(headers).append("\r\n").append(body))};
}

HttpServer::Reply HttpServer::Reply::Ranged(const Request& request, std::string_view content) {
  const std::string range = request.Header("Range");
  if (!range.starts_with("bytes=")) return Ok(content);
  const size_t start = std::stoull(range.substr(6));
  if (start >= content.size()) return Status(416);
  return Status(206, content.substr(start),
                "Content-Range: bytes " + std::to_string(start) + "-" + std::to_string(content.size() - 1) + "/" +
                    std::to_string(content.size()) + "\r\n");
}

HttpServer::HttpServer() : listener_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  auto* any = reinterpret_cast<sockaddr*>(&address);
  if (::bind(listener_, any, size) != 0 || ::listen(listener_, 64) != 0 || ::getsockname(listener_, any, &size) != 0) {
    throw std::runtime_error("The HTTP server can not listen");
  }
  port_ = ntohs(address.sin_port);
  accepting_ = std::thread([this] { Accept(); });
}

HttpServer::~HttpServer() {
  ::shutdown(listener_, SHUT_RDWR);
  accepting_.join();
  {
    std::lock_guard guard(lock_);
    for (const int connection : open_) ::shutdown(connection, SHUT_RDWR);
  }
  for (std::thread& thread : serving_) thread.join();
  ::close(listener_);
}

void HttpServer::Handle(const std::string& path, Handler handler) {
  std::lock_guard guard(lock_);
  handlers_[path] = std::move(handler);
}

void HttpServer::ServeFolder(const std::string& path, const std::string& folder) {
  Handle(path, [path, folder](const Request& request) {
    const std::string file = folder + "/" + request.path.substr(path.size());
    if (request.path.find("..") != std::string::npos || !std::filesystem::is_regular_file(file)) {
      return Reply::Status(404);
    }
    std::ostringstream content;
    content << std::ifstream(file, std::ios::binary).rdbuf();
    return Reply::Ranged(request, content.view());
  });
}

std::vector<HttpServer::Request> HttpServer::Requests() const {
  std::lock_guard guard(lock_);
  return requests_;
}

void HttpServer::Accept() {
  while (true) {
    const int connection = ::accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
    if (connection < 0 && (errno == EINTR || errno == ECONNABORTED)) continue;
    if (connection < 0) return;
    std::lock_guard guard(lock_);
    open_.push_back(connection);
    serving_.emplace_back([this, connection] { Serve(connection); });
  }
}

void HttpServer::Serve(int connection) {
  Request request;
  if (ReceiveRequest(connection, request)) {
    const Reply reply = Answer(request);
    ::send(connection, reply.bytes.data(), reply.bytes.size(), MSG_NOSIGNAL);
    for (std::string ignored; reply.stall && ReceiveMore(connection, ignored);) ignored.clear();
  }
  std::lock_guard guard(lock_);
  std::erase(open_, connection);
  ::close(connection);
}

HttpServer::Reply HttpServer::Answer(const Request& request) {
  std::lock_guard guard(lock_);
  requests_.push_back(request);
  const Handler* handler = nullptr;
  for (const auto& [path, candidate] : handlers_) {  // a path sorts before those that begin with it
    if (path.ends_with('/') ? request.path.starts_with(path) : request.path == path) handler = &candidate;
  }
  try {
    return handler ? (*handler)(request) : Reply::Status(404, "not found");
  } catch (const std::exception& error) {
    return Reply::Status(500, error.what());
  }
}

}  // namespace Support
