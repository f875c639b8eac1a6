/*
 * Sends web requests for scripts and callers, one after another. Each public call packs its
 * arguments and a routine into a RequestData and passes it to ReadyToRequest, which starts it or
 * queues it. mCurRequest marks the one in progress: Perform sets it, and whoever clears it, the
 * end of the transfer or the time-out in OnUpdate, has given the answer.
 */
#include "client/network/http/http_request.h"

#include "engine/log/engine_log.h"
#include "engine/web/web_request.h"
#include "reflection/type.h"
#include "resources/http/web_client.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(HttpRequest) {
  d.Class("Common.Http.HttpRequest", Base<Engine::Component>);
  QUARN_FIELD(TimeOutSEC);
}

namespace {

Ref<Engine::WebRequest> PostOf(const HttpRequest::RequestData& request) {
  // Raw data wins over the form, even when it is an empty string, since its presence alone is
  // tested.
  if (request.RawData) return Engine::WebRequest::Post(request.ReqUrl, *request.RawData, "application/json");
  Engine::WebRequest::Pairs fields;
  for (const auto& [name, value] : request.PostData) fields.emplace_back(name, value);
  return Engine::WebRequest::PostForm(request.ReqUrl, fields);
}

// An error of the callback is logged.
void Answer(const HttpRequest::RequestData& request, HttpRequest::ResultType result, std::string content) {
  if (!request.RspFunc) return;
  Engine::Guarded([&] { request.RspFunc({request.MsgId, result, std::move(content), request.IsWaiting}); });
}

}  // namespace

void HttpRequest::RequestGet(std::string url, int32_t msgId, Response response, bool isWaiting) {
  ReadyToRequest(New<RequestData>(msgId, std::move(url), Form(), Text(), isWaiting, Performing(false), response));
}

void HttpRequest::RequestPost(std::string url, Form arg, int32_t msgId, Response response, bool isWaiting) {
  ReadyToRequest(New<RequestData>(msgId, std::move(url), arg, Text(), isWaiting, Performing(true), response));
}

void HttpRequest::RequestPost(std::string url, std::string data, int32_t msgId, Response response, bool isWaiting) {
  ReadyToRequest(New<RequestData>(msgId, std::move(url), Form(), data, isWaiting, Performing(true), response));
}

void HttpRequest::ReadyToRequest(const Ref<RequestData>& reqData) {
  if (!reqData) return;
  // The queue is emptied by OnUpdate, one request a frame and only while none is current.
  if (mCurRequest) return RequestQueue.push_back(reqData);
  StartRoutine(reqData->ReqFunc(reqData));
}

void HttpRequest::PostWithSocket(const std::string& url, std::function<void(const Text& body)> handler) {
  Http::WebClient::PostAsync(url, CUtils::UTF8, std::move(handler));
}

void HttpRequest::Destroy() {
  // Requests that run or wait are dropped without an answer.
  StopRoutines();
  RequestQueue.clear();
  mCurRequest = nullptr;
  Engine::Destroy(RefTo(this));
}

void HttpRequest::OnUpdate() {
  if (mCurRequest) {
    // The current request is cleared before its callback runs, so a new one made there starts at
    // once, and Perform finds a mismatch when the late transfer ends.
    if (mTimeOutCur.Advance()) Answer(*std::exchange(mCurRequest, nullptr), ResultType::TimeOut, "");
  } else if (!RequestQueue.empty()) {
    const Ref<RequestData> next = RequestQueue.front();
    RequestQueue.pop_front();
    ReadyToRequest(next);
  }
}

HttpRequest::Request HttpRequest::Performing(bool isPost) {
  return [this, isPost](const Ref<RequestData>& request) { return Perform(request, isPost); };
}

Engine::Routine HttpRequest::Perform(Ref<RequestData> request, bool isPost) {
  mCurRequest = request;
  // Counted from the start of the transfer, so time spent in the queue is free.
  mTimeOutCur = Engine::Countdown(TimeOutSEC);
  const RunningTransfer transfer(isPost ? PostOf(*request) : Engine::WebRequest::Get(request->ReqUrl));
  co_await Engine::Wait::NextFrame();  // no result comes inside the call that asked for it
  co_await transfer.Sent;
  // After a time-out mCurRequest is empty or already a later request; either way this result is no
  // longer wanted.
  if (mCurRequest != request) co_return;

  const Engine::WebRequest& web = *transfer.Sent;
  const ResultType result = web.Failed() ? ResultType::Error : ResultType::Success;
  Answer(*request, result, web.Failed() && isPost ? web.Error() : web.BodyText());
  // During the callback the request is still current, so one made there is queued. Destroy may
  // have cleared the field meanwhile, hence the comparison.
  if (mCurRequest == request) mCurRequest = nullptr;
}

RunningTransfer::RunningTransfer(const Ref<Engine::WebRequest>& request) : Sent(request->Send()) {}

RunningTransfer::~RunningTransfer() {
  // Runs however the routine ends, by return, by exception or by being stopped.
  Sent->Dispose();
}

}  // namespace QuarnCore::Client
