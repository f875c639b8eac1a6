#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/frame/routine.h"
#include "engine/scene/component.h"
#include "engine/web/web_request.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// A request on a scene object of its own, whose caller decides after a failure whether it is sent again or given up.
class TessenHttpRequest final : public Engine::Component {
 public:
  enum class STATE : int32_t { START = 0, STOP = 1, CLOSE = 2 };
  using Pairs = std::optional<Engine::WebRequest::Pairs>;
  using Action = std::function<void()>;
  using Callback = std::function<void(const Ref<Engine::WebRequest>& finished)>;
  // It gets the transfer's error, or the stack trace of one that a callback has raised.
  using ErrorCallback = std::function<void(const std::string& error, const Action& reSend, const Action& close)>;

  // Posts the bytes, else the form, else with headers alone one zero byte; with none of them it is a GET.
  static Ref<TessenHttpRequest> Request(std::string url, Pairs form, Text byteData, Pairs headers, Callback callback,
                                        ErrorCallback error_callback);

  void ReSend() { m_eState = STATE::START; }
  void Close() { m_eState = STATE::CLOSE; }

  QUARN_DESCRIBED(TessenHttpRequest);

 private:
  Engine::Routine Run();
  Ref<Engine::WebRequest> MakeRequest() const;
  void Report(const Ref<Engine::WebRequest>& finished);
  void Stop(const std::string& error);

  STATE m_eState = STATE::START;
  std::string url_;
  Pairs form_;
  Text byteData_;
  Pairs headers_;
  Callback callback_;
  ErrorCallback errorCallback_;
};

}  // namespace QuarnCore::Client
