#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/collections/array.h"
#include "core/function_ref.h"
#include "core/time/elapsed_clock.h"
#include "core/values.h"
#include "engine/frame/pending.h"

namespace QuarnCore::Engine {

class Transfer;
class WebRequest;

// Takes a body piece by piece, on the main thread, in the place of the request's memory. It also gets the body of an
// answer with a failing status. An error that it raises is logged and ends the request, as the reason that it gives.
class BodyReceiver {
 public:
  virtual ~BodyReceiver() = default;
  // Before the first piece, when the length is known.
  virtual void OnLength(int64_t /*bytes*/) {}
  // False aborts the request; of an answer with a failing status, the status stays the reason.
  virtual bool OnData(WebRequest& request, std::span<const uint8_t> data) = 0;
  // After the last piece of a body that came whole.
  virtual void OnComplete() {}
  // What the request reports as its progress, given what it would say by itself.
  virtual float Progress(float ofThisTransfer) const { return ofThisTransfer; }
};

// One GET or POST over HTTP or HTTPS (with checked certificates), or the read of a "file://" address or a plain path.
// Redirects are followed, but never to a file. It moves on at the start of each frame, and the engine keeps it until it
// is done. Any thread may make and send one, ask `IsDone`, and from then on read the answer.
class WebRequest final : public Pending, public std::enable_shared_from_this<WebRequest> {
 public:
  using Pairs = std::vector<std::pair<std::string, std::string>>;

  static Ref<WebRequest> Get(std::string url);
  static Ref<WebRequest> Post(std::string url, std::string body, std::string contentType = "application/octet-stream");
  // URL-encoded, in order.
  static Ref<WebRequest> PostForm(std::string url, const Pairs& fields);

  WebRequest(std::string url, Text body);
  ~WebRequest() override;

  // ---- Before it is sent ----

  // Replaces one of the same name. An ArgumentError for a line break in either.
  void SetHeader(std::string name, std::string value);
  // For the whole transfer; 0 is none. It adds up the looks at it, each of which reads first.
  int32_t TimeoutSeconds = 0;
  Ref<BodyReceiver> Receiver;
  // Once; gives the request itself, for a routine to wait on.
  Ref<WebRequest> Send();

  // ---- While it runs ----

  // On the main thread this also moves the transfer on, so that a caller may wait in a loop.
  bool IsDone() override;
  // Returns when it is done, with the request itself. It is aborted once `givesUp` says so, which needs the main
  // thread.
  Ref<WebRequest> Wait(const std::function<bool()>& givesUp = nullptr);
  // Of the download, from 0 to 1.
  float Progress() const;
  // Ends a running one with the error "Request aborted". Main thread.
  void Abort();
  // The same, and lets go of the receiver.
  void Dispose();

  // ---- The answer ----

  const std::string& Url() const { return url_; }
  // Empty, or why it failed: the transport's reason, an abort, or "HTTP 404" for a status of 400 and up, whose headers
  // and body stay readable.
  const std::string& Error() const { return error_; }
  bool Failed() const { return !error_.empty(); }
  // 0 until an answer has begun.
  int32_t Status() const { return status_; }
  // The name's letter case doesn't count.
  Text ResponseHeader(std::string_view name) const;
  // Empty when a receiver took it.
  Ref<Array<uint8_t>> Bytes() const;
  // Read as UTF-8, without a byte-order mark.
  std::string BodyText() const;

  // ---- For the frame ----
  static void AdvanceAll();
  static bool AnyIsRunning();

 private:
  struct Running;
  void Advance();
  bool TakePiece();
  void Deliver(std::string_view data);
  void Tell(FunctionRef<bool(BodyReceiver&)> tell);
  std::string StatusError() const;
  void End(std::string error);

  const std::string url_;
  const Text postBody_;
  Pairs headers_;
  std::unique_ptr<Transfer> transfer_;
  ElapsedClock sinceLook_;
  int64_t waitedMS_ = 0;

  int32_t status_ = 0;
  Pairs responseHeaders_;
  int64_t length_ = -1;
  int64_t received_ = 0;
  std::string body_;
  std::string error_;
  bool sent_ = false;
  bool advancing_ = false;
  std::atomic<bool> done_{false};
};

}  // namespace QuarnCore::Engine
