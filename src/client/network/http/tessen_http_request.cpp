/*
 * Sends one request and repeats it as long as the caller asks for it. Request stores the arguments
 * on a new component and starts Run, a loop steered by m_eState: START sends, STOP waits, CLOSE
 * ends the loop and destroys the scene object. Report sets the state from each result, and the
 * caller changes it through ReSend and Close.
 */
#include "client/network/http/tessen_http_request.h"

#include "client/network/http/http_request.h"
#include "core/text/encoding.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(TessenHttpRequest) {
  d.Class("Common.Http.TessenHttpRequest", Base<Engine::Component>);
}

Ref<TessenHttpRequest> TessenHttpRequest::Request(std::string url, Pairs form, Text byteData, Pairs headers,
                                                  Callback callback, ErrorCallback error_callback) {
  const auto request = Engine::SceneObject::Create("TessenHttpRequest")->Add<TessenHttpRequest>();
  request->url_ = CUtils::EscapeAsUri(url);
  request->form_ = std::move(form);
  request->byteData_ = std::move(byteData);
  request->headers_ = std::move(headers);
  request->callback_ = std::move(callback);
  request->errorCallback_ = std::move(error_callback);
  // Started last, because Run reads the fields set above.
  request->StartRoutine(request->Run());
  return request;
}

Engine::Routine TessenHttpRequest::Run() {
  while (m_eState != STATE::CLOSE) {
    // Nothing wakes the routine, so it looks again at each fixed step until ReSend or Close has
    // changed the state.
    if (m_eState == STATE::STOP) {
      co_await Engine::Wait::FixedStep();
      continue;
    }
    const RunningTransfer transfer(MakeRequest());
    co_await Engine::Wait::NextFrame();  // or one that fails at once, and is sent again, would hold the frame
    co_await transfer.Sent;
    Report(transfer.Sent);
  }
  Engine::Destroy(Owner());
}

Ref<Engine::WebRequest> TessenHttpRequest::MakeRequest() const {
  using Engine::WebRequest;
  // Presence decides, not content: empty bytes or an empty form still make a POST. Headers are set
  // on whichever request results.
  const Ref<WebRequest> request = byteData_  ? WebRequest::Post(url_, *byteData_)
                                  : form_    ? WebRequest::PostForm(url_, *form_)
                                  : headers_ ? WebRequest::Post(url_, std::string(1, '\0'))
                                             : WebRequest::Get(url_);
  for (const auto& [name, value] : headers_.value_or(WebRequest::Pairs())) request->SetHeader(name, value);
  return request;
}

void TessenHttpRequest::Report(const Ref<Engine::WebRequest>& finished) {
  try {
    if (finished->Failed()) {
      // A query may hold a token.
      Hollen3D::Debugger::LogError("ERROR HTTP : " + finished->Error() + url_.substr(0, url_.find('?')));
      Stop(finished->Error());
    } else {
      // Closed before the callback, so that a ReSend from inside it still counts and the loop
      // sends once more.
      Close();
      if (callback_) callback_(finished);
    }
  } catch (const std::exception& error) {
    // An exception from either callback ends here. It goes to the error callback, guarded against
    // a second one; with no such callback the request is closed.
    errorCallback_ ? Engine::Guarded([&] { Stop(Engine::EngineLog::StackTraceOf(error)); }) : Close();
  }
}

void TessenHttpRequest::Stop(const std::string& error) {
  // Set before the callback, which may call reSend or close at once; set afterwards, it would undo
  // their choice. With no error callback the request waits until a holder of the component calls
  // one of the two.
  m_eState = STATE::STOP;
  const auto self = RefTo(this);
  if (errorCallback_)
    errorCallback_(error, Bind(self, &TessenHttpRequest::ReSend), Bind(self, &TessenHttpRequest::Close));
}

}  // namespace QuarnCore::Client
