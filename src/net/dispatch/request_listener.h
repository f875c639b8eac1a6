#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <string>

#include "core/cutils.h"
#include "core/log/logger.h"
#include "net/dispatch/request_table.h"

namespace QuarnCore::IO::Utils {

// Hands out send ids, and calls each request's callback exactly once: with its response, with a time-out, or with an
// interruption. Any thread; a callback runs on the one that ends the request, and its error is logged.
template <class T>
class RequestListener {
 public:
  using Callback = std::function<void(const T& response, const std::exception_ptr& error)>;

  struct RequestHandler {
    void Invoke(const T& response, const std::exception_ptr& error) const { callback(response, error); }
    bool CheckTimeout(int32_t timeout_ms, int64_t current_time_ms) const {
      return StartTimeMS + timeout_ms < current_time_ms;
    }

    RequestListener* Owner = nullptr;
    int32_t SendID = 0;
    int64_t StartTimeMS = 0;
    Callback callback;
  };

  struct RequestError : Exception {
    RequestError(const std::string& name, const RequestHandler& request)
        : Exception(name + " : " + std::to_string(request.SendID)), Request(request) {}
    RequestHandler Request;
  };
  struct RequestTimeoutException : RequestError {
    explicit RequestTimeoutException(const RequestHandler& request)
        : RequestError("RequestTimeoutException", request) {}
  };
  struct RequestInterruptedException : RequestError {
    explicit RequestInterruptedException(const RequestHandler& request)
        : RequestError("RequestInterruptedException", request) {}
  };

  explicit RequestListener(int32_t timeoutMS) : timeoutMS(timeoutMS) {}

  // Ids count from 1. False, and 0, without a callback.
  bool Listen(Callback cb, int32_t& sendID) {
    sendID = 0;
    if (!cb) return false;
    const int32_t id = req_id_gen++;
    try {
      response_map.Add(id, {this, id, CUtils::TickTimeMS(), std::move(cb)});
    } catch (const DuplicateKeyError&) {
      return false;  // the ids have come round
    }
    sendID = id;
    return true;
  }

  // False when no such request is open.
  bool OnHandleResponse(int32_t sendID, const T& response, const std::exception_ptr& error) {
    RequestHandler request;
    if (!response_map.TryTake(sendID, request)) return false;
    Complete(request, response, error);
    return true;
  }

  // The owner calls it now and then.
  void CheckRequestTimeout() {
    const int64_t now = CUtils::TickTimeMS();
    FailAll<RequestTimeoutException>(
        response_map.TakeIf([&](const RequestHandler& request) { return request.CheckTimeout(timeoutMS, now); }));
  }

  void Dispose() { FailAll<RequestInterruptedException>(response_map.TakeAll()); }

 private:
  template <class Error>
  void FailAll(const AutoReleaseList<RequestHandler>& requests) {
    for (const RequestHandler& request : *requests) Complete(request, T(), std::make_exception_ptr(Error(request)));
  }

  void Complete(const RequestHandler& request, const T& response, const std::exception_ptr& error) {
    log->Guarded([&] { request.Invoke(response, error); });
  }

  const Ref<Log::Logger> log = Log::LoggerFactory::GetLogger("RequestListener");
  Net::RequestTable<int32_t, RequestHandler> response_map;
  std::atomic<int32_t> req_id_gen{1};
  const int32_t timeoutMS;
};

}  // namespace QuarnCore::IO::Utils
