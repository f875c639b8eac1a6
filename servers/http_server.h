#pragma once

#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "servers/loopback.h"

namespace Support {

// A small HTTP server on a free port of the loopback address, for replies that its user decides, down to the byte. It
// answers one request a connection, each on a thread of its own.
class HttpServer {
 public:
  struct Request {
    // By its name in any letter case; empty when there is none.
    std::string Header(std::string_view name) const;

    std::string method;
    std::string path;   // with its escapes undone
    std::string query;  // without the "?"
    std::string head;   // as it came, with the empty line
    std::string body;
  };

  struct Reply {
    static Reply Ok(std::string_view body) { return Status(200, body); }
    // `headers` are whole lines, each with its CR LF.
    static Reply Status(int status, std::string_view body = {}, std::string_view headers = {});
    // The part of the content that the request's "Range: bytes=N-" asks for: 200, 206 or 416.
    static Reply Ranged(const Request& request, std::string_view content);

    std::string bytes;
    bool stall = false;  // the connection then stays open and silent
  };

  // Runs on the connection's thread; handlers take turns. An error in one is answered with 500.
  using Handler = std::function<Reply(const Request& request)>;

  HttpServer();
  ~HttpServer();

  // A path that ends with "/" also serves all below it; the longest one wins. Others are answered with 404.
  void Handle(const std::string& path, Handler handler);
  // The files of a folder below such a path, with ranges.
  void ServeFolder(const std::string& path, const std::string& folder);

  int Port() const { return listener_.Port(); }
  std::string Url(const std::string& path = "") const { return "http://" + listener_.Address() + path; }
  // All so far, in the order they came.
  std::vector<Request> Requests() const;

 private:
  using Connection = std::list<LoopbackPeer>::iterator;

  void Accept();
  void Serve(Connection connection);
  Reply Answer(const Request& request);

  const LoopbackListener listener_{0};
  mutable std::recursive_mutex lock_;
  std::map<std::string, Handler> handlers_;
  std::vector<Request> requests_;
  std::list<LoopbackPeer> open_;
  std::vector<std::thread> serving_;
  std::thread accepting_;
};

}  // namespace Support
