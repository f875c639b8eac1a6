/*
 * Runs web requests in small steps on the main thread. Send puts a request into a queue that other
 * threads may fill too; AdvanceAll moves the queue into its list, advances each request and drops
 * the done ones. Advance starts the transfer and then calls TakePiece, which passes data through
 * Deliver to the receiver or to body_. A request finishes in End, where the first reason stays and
 * later calls do nothing.
 */
#include "engine/web/web_request.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "core/threading/message_queue.h"
#include "core/time/longest_step.h"
#include "engine/assets/asset.h"
#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "engine/not_available.h"
#include "engine/web/transfer.h"

namespace QuarnCore::Engine {

struct WebRequest::Running {
  // Threads that wait for one must not wait for ever.
  ~Running() {
    // Requests still in the queue need the abort too, since no frame will take them from there any
    // more.
    TakeSent();
    for (const Ref<WebRequest>& request : all) request->Abort();
  }
  void TakeSent() {
    sent.ProcessMessages([&](Ref<WebRequest>& request) { all.push_back(std::move(request)); });
  }

  MessageQueue<Ref<WebRequest>> sent;
  std::vector<Ref<WebRequest>> all;
};

namespace {

constexpr size_t kLargestBodyInMemory = 1 << 30;
constexpr int64_t kMostBytesAtOnce = 4 << 20;  // so that a fast line doesn't hold the frame

// The letters before a ":" that no "/" precedes.
std::string_view SchemeOf(std::string_view url) {
  const size_t end = url.find_first_of(":/");
  return end != std::string_view::npos && url[end] == ':' ? url.substr(0, end) : std::string_view();
}

std::unique_ptr<Transfer> StartTransfer(const std::string& url, const Text& body, const Transfer::Pairs& headers) {
  const std::string_view scheme = SchemeOf(url);
  if (CUtils::StringEqualsIgnoreCase(scheme, "http") || CUtils::StringEqualsIgnoreCase(scheme, "https")) {
    return StartHttpTransfer(url, body, headers);
  }
  if (!scheme.empty() && scheme != "file") FailNotAvailable("The scheme " + std::string(scheme));
  if (body) FailNotAvailable("A post to a file");
  return StartFileTransfer(url);
}

}  // namespace

Ref<WebRequest> WebRequest::Get(std::string url) {
  return New<WebRequest>(std::move(url), std::nullopt);
}

Ref<WebRequest> WebRequest::Post(std::string url, std::string body, std::string contentType) {
  auto request = New<WebRequest>(std::move(url), std::move(body));
  request->SetHeader("Content-Type", std::move(contentType));
  return request;
}

Ref<WebRequest> WebRequest::PostForm(std::string url, const Pairs& fields) {
  std::string form;
  for (const auto& [name, value] : fields) {
    if (!form.empty()) form += '&';
    // Both parts are escaped so that a "&" or "=" inside them doesn't split the form: the field a
    // with "1&2" becomes "a=1%262".
    form += EscapeForUrl(name) + '=' + EscapeForUrl(value);
  }
  return Post(std::move(url), std::move(form), "application/x-www-form-urlencoded");
}

WebRequest::WebRequest(std::string url, Text body) : url_(std::move(url)), postBody_(std::move(body)) {}

WebRequest::~WebRequest() = default;

void WebRequest::SetHeader(std::string name, std::string value) {
  // A line break would start another header line in the request.
  if (name.empty() || (name + value).find_first_of("\r\n") != std::string::npos) throw ArgumentError("No header");
  std::erase_if(headers_, [&](const auto& header) { return CUtils::StringEqualsIgnoreCase(header.first, name); });
  headers_.emplace_back(std::move(name), std::move(value));
}

Ref<WebRequest> WebRequest::Send() {
  // One that is done but not sent was aborted before its time.
  if (sent_ || done_) throw InvalidOperationError("A request is sent only once");
  Running& running = PerEngine<Running>();
  // Set before the queue gets the request, since Advance passes over one that isn't sent.
  sent_ = true;
  running.sent.Enqueue(shared_from_this());
  return shared_from_this();
}

bool WebRequest::IsDone() {
  // On other threads this only reads the flag, and the frames move the request on.
  if (!done_ && FrameLoop::IsMainThread()) Advance();
  return done_;
}

Ref<WebRequest> WebRequest::Wait(const std::function<bool()>& givesUp) {
  // The request has to be sent before this: an unsent one doesn't advance, and only an abort would
  // end the loop.
  while (!IsDone()) {
    if (givesUp && givesUp()) Abort();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return shared_from_this();
}

float WebRequest::Progress() const {
  float share = done_ ? 1 : 0;
  // 3 MiB of 4 give 0.75. A length that is unknown or 0 leaves the share at 0 until the end.
  if (!done_ && length_ > 0) share = static_cast<float>(static_cast<double>(received_) / static_cast<double>(length_));
  return Receiver ? Receiver->Progress(share) : share;
}

void WebRequest::Abort() {
  End("Request aborted");
}

void WebRequest::Dispose() {
  Abort();
  Receiver = nullptr;
}

Text WebRequest::ResponseHeader(std::string_view name) const {
  for (const auto& header : responseHeaders_) {
    if (CUtils::StringEqualsIgnoreCase(header.first, name)) return header.second;
  }
  return std::nullopt;
}

Ref<Array<uint8_t>> WebRequest::Bytes() const {
  return ToBytes(body_);
}

std::string WebRequest::BodyText() const {
  return CUtils::DecodeUTF8(body_);
}

void WebRequest::AdvanceAll() {
  Running& running = PerEngine<Running>();
  running.TakeSent();
  // Send only adds to the queue, so a receiver that sends another request doesn't change the list
  // under this loop.
  for (const Ref<WebRequest>& request : running.all) request->Advance();
  std::erase_if(running.all, [](const Ref<WebRequest>& request) { return request->done_.load(); });
}

bool WebRequest::AnyIsRunning() {
  Running& running = PerEngine<Running>();
  // Taken in first, so that a request sent just now counts. A done one still counts until
  // AdvanceAll drops it.
  running.TakeSent();
  return !running.all.empty();
}

void WebRequest::Advance() {
  if (!sent_ || done_ || std::exchange(advancing_, true)) return;  // a receiver may ask IsDone
  try {
    if (!transfer_) {
      // Started inside the try, so a scheme that isn't available ends the request with that reason
      // instead of an exception in the frame.
      transfer_ = StartTransfer(url_, postBody_, headers_);
      // Restarts the clock, so time spent in the queue doesn't count towards the timeout.
      sinceLook_ = {};
    }
    // The limit is looked at between pieces, so the last one may pass it. A file's pieces of 1 MiB
    // make at most four a call.
    for (const int64_t enough = received_ + kMostBytesAtOnce; received_ < enough && TakePiece();) {
    }
    // A long gap between two looks counts as one longest step at most, so a stalled program
    // doesn't use up the timeout at once.
    waitedMS_ += std::min(sinceLook_.Next(), kLongestStepMS);
    if (TimeoutSeconds > 0 && waitedMS_ >= int64_t{1000} * TimeoutSeconds) End("Timeout was reached");
  } catch (...) {
    End(MessageOf(std::current_exception()));
  }
  advancing_ = false;
}

// Whether more may be there at once.
bool WebRequest::TakePiece() {
  transfer_->Poll();
  // Data, end and error are taken out before a receiver is called: it may end the request, and End
  // destroys transfer_.
  const std::string data = std::exchange(transfer_->Data, {});
  const bool ended = transfer_->Ended;
  if (data.empty() && !ended) return false;
  std::string error = transfer_->Error;

  // Holds for the first piece, and also for an answer without a body, which gets its status and
  // headers at its end.
  if (received_ == 0) {
    status_ = transfer_->Status;
    responseHeaders_ = transfer_->Headers;
    length_ = transfer_->Length;
    if (length_ >= 0) Tell([&](BodyReceiver& receiver) { return receiver.OnLength(length_), true; });
  }
  if (!data.empty()) Deliver(data);
  if (!ended) return !done_;

  // When OnComplete raises, Tell has already ended the request with that error, and the End below
  // changes nothing.
  if (error.empty()) Tell([](BodyReceiver& receiver) { return receiver.OnComplete(), true; });
  End(error.empty() ? StatusError() : std::move(error));
  return false;
}

void WebRequest::Deliver(std::string_view data) {
  received_ += static_cast<int64_t>(data.size());
  if (Receiver) {
    return Tell([&](BodyReceiver& receiver) { return receiver.OnData(*this, BytesOfText(data)); });
  }
  if (body_.size() + data.size() > kLargestBodyInMemory) return End("The answer is too large");
  // A receiver that disposed the request in OnLength is gone by now, and done_ keeps the data out
  // of body_.
  if (!done_) body_ += data;
}

void WebRequest::Tell(FunctionRef<bool(BodyReceiver&)> tell) {
  const Ref<BodyReceiver> receiver = Receiver;  // it may dispose the request
  if (!receiver || done_) return;
  try {
    // A refusal of an error page keeps "HTTP 404" as the reason; otherwise it counts as an abort.
    if (!tell(*receiver)) End(status_ >= 400 ? StatusError() : "Request aborted");
  } catch (const std::exception& error) {
    EngineLog::Failure(error);
    End(error.what());
  }
}

std::string WebRequest::StatusError() const {
  return status_ >= 400 ? "HTTP " + std::to_string(status_) : "";
}

void WebRequest::End(std::string error) {
  if (done_) return;
  error_ = std::move(error);
  transfer_ = nullptr;
  // Set last, because other threads read the error and the answer as soon as they see it.
  done_ = true;
}

}  // namespace QuarnCore::Engine
