#pragma once

#include <deque>
#include <functional>
#include <string>

#include "core/collections/array.h"
#include "core/collections/hash_map.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/routine.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {
class WebRequest;
}

namespace QuarnCore::Client {

// Performs HTTP requests one at a time. One that is made while another runs waits in a queue, from which one starts a
// frame; one that is made while none runs overtakes the queue. Each gets exactly one result, on the main thread, unless
// the component is destroyed first. A server's certificate must pass the standard validation.
class HttpRequest final : public Engine::Component {
 public:
  enum class ResultType : int32_t { Success = 0, TimeOut = 1, Error = 2 };
  // Message ids for callers; the component only carries them.
  enum class UserCenterMsgID : int32_t { Login = 2, Register = 3 };
  enum class GameCenterMsgID : int32_t { Init = 1, ServerList = 2, CloudImage = 3, Activation = 4 };

  struct ResponseData {
    int32_t MsgId = 0;
    ResultType Result = ResultType::Success;
    // The body; for a failed POST the error's text, and nothing after a time-out.
    std::string Content;
    bool IsWaiting = false;
  };

  struct RequestData;
  using Form = HashMap<std::string, std::string>;
  using Request = std::function<Engine::Routine(const Ref<RequestData>& request)>;
  using Response = std::function<void(const ResponseData& response)>;

  struct RequestData {
    int32_t MsgId = 0;
    std::string ReqUrl;
    Form PostData;
    Text RawData;  // JSON in the place of the form
    bool IsWaiting = false;
    Request ReqFunc;
    Response RspFunc;  // may be empty
  };

  // Of game time. The transfer itself goes on, and its end is dropped.
  float TimeOutSEC = 10;
  Text RequestUrl;  // only kept

  void RequestGet(std::string url, int32_t msgId, Response response, bool isWaiting);
  void RequestPost(std::string url, Form arg, int32_t msgId, Response response, bool isWaiting);
  void RequestPost(std::string url, std::string data, int32_t msgId, Response response, bool isWaiting);
  void ReadyToRequest(const Ref<RequestData>& reqData);

  // Past the queue and the time-out, through the framework's own client, whose thread calls the handler.
  static void PostWithSocket(const std::string& url, std::function<void(const Text& body)> handler);
  // Also from inside a callback.
  void Destroy();
  void ShowLoading(bool /*isWaiting*/) {}

  QUARN_DESCRIBED(HttpRequest);

 private:
  void OnUpdate() override;
  Request Performing(bool isPost);
  Engine::Routine Perform(Ref<RequestData> request, bool isPost);

  std::deque<Ref<RequestData>> RequestQueue;
  Ref<RequestData> mCurRequest;
  Engine::Countdown mTimeOutCur{0};
};

// A sent web request that is aborted, if it still runs, when the routine that waits for it ends.
class RunningTransfer {
 public:
  explicit RunningTransfer(const Ref<Engine::WebRequest>& request);
  RunningTransfer(const RunningTransfer&) = delete;
  RunningTransfer& operator=(const RunningTransfer&) = delete;
  ~RunningTransfer();

  const Ref<Engine::WebRequest> Sent;
};

}  // namespace QuarnCore::Client
