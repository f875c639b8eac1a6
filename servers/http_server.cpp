#include "servers/http_server.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace Support {

namespace {

bool ReceiveMore(const LoopbackPeer& connection, std::string& bytes) {
  const std::string piece = connection.ReadSome();
  bytes += piece;
  return !piece.empty();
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

bool ReceiveRequest(const LoopbackPeer& connection, HttpServer::Request& request) {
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

HttpServer::HttpServer() : accepting_([this] { Accept(); }) {}

HttpServer::~HttpServer() {
  listener_.Close();
  accepting_.join();
  {
    std::lock_guard guard(lock_);
    for (const LoopbackPeer& connection : open_) connection.HangUp();
  }
  for (std::thread& thread : serving_) thread.join();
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
  while (LoopbackPeer peer = listener_.Accept()) {
    std::lock_guard guard(lock_);
    const auto connection = open_.insert(open_.end(), std::move(peer));
    serving_.emplace_back([this, connection] { Serve(connection); });
  }
}

void HttpServer::Serve(Connection connection) {
  Request request;
  if (ReceiveRequest(*connection, request)) {
    const Reply reply = Answer(request);
    connection->Write(reply.bytes);
    while (reply.stall && !connection->ReadSome().empty()) {
    }
  }
  std::lock_guard guard(lock_);
  open_.erase(connection);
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
