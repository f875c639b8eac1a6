#pragma once

#include <string>

#include "client/sdk/channel/records.h"
#include "engine/scene/component.h"

namespace QuarnCore::Client::tolvaGame {

// Receives the channel SDK's results: messages named after these hooks, each with one JSON text. A record is none when
// its text is empty.
class TolvaGameListener : public Engine::Component {
 public:
  virtual void onInitSuccess() {}
  virtual void onInitFailed(const Ref<ErrorMsg>&) {}
  virtual void onLoginSuccess(const Ref<UserInfo>&) {}
  virtual void onSwitchAccountSuccess(const Ref<UserInfo>&) {}
  virtual void onLoginFailed(const Ref<ErrorMsg>&) {}
  virtual void onLogoutSuccess() {}
  virtual void onSucceed(const std::string&) {}
  virtual void onFailed(const std::string&) {}
  virtual void onPaySuccess(const Ref<PayResult>&) {}
  virtual void onPayFailed(const Ref<PayResult>&) {}
  virtual void onPayCancel(const Ref<PayResult>&) {}
  virtual void onExitSuccess() {}

  QUARN_DESCRIBED(TolvaGameListener);

 private:
  bool OnMessage(std::string_view name, const Any& argument) override;
};

}  // namespace QuarnCore::Client::tolvaGame
