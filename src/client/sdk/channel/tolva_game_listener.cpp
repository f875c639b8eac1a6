/*
 * Turns the SDK's named messages into typed virtual calls. OnMessage looks the name up in a fixed
 * table, whose entry parses the JSON text into the record its hook expects and calls the hook on
 * the listener. Names outside the table go on to Component.
 */
#include "client/sdk/channel/tolva_game_listener.h"

#include "reflection/type.h"

namespace QuarnCore::Client::tolvaGame {

QUARN_DESCRIBE(TolvaGameListener) {
  d.Class("tolvaGame.TolvaGameListener", Base<Engine::Component>, Mark::Abstract);
}

namespace {

struct ResultHook {
  std::string_view name;
  void (*deliver)(TolvaGameListener& listener, const std::string& text);
};

// A new hook needs an entry here as well as its virtual method, or its message never reaches it.
// The lambdas capture nothing, so they convert to plain function pointers and the table can be
// constexpr.
constexpr ResultHook kResultHooks[] = {
    {"onInitSuccess", [](auto& to, auto&) { to.onInitSuccess(); }},
    {"onInitFailed", [](auto& to, auto& text) { to.onInitFailed(FromJson<ErrorMsg>(text)); }},
    {"onLoginSuccess", [](auto& to, auto& text) { to.onLoginSuccess(FromJson<UserInfo>(text)); }},
    {"onSwitchAccountSuccess", [](auto& to, auto& text) { to.onSwitchAccountSuccess(FromJson<UserInfo>(text)); }},
    {"onLoginFailed", [](auto& to, auto& text) { to.onLoginFailed(FromJson<ErrorMsg>(text)); }},
    {"onLogoutSuccess", [](auto& to, auto&) { to.onLogoutSuccess(); }},
    {"onSucceed", [](auto& to, auto& text) { to.onSucceed(text); }},
    {"onFailed", [](auto& to, auto& text) { to.onFailed(text); }},
    {"onPaySuccess", [](auto& to, auto& text) { to.onPaySuccess(FromJson<PayResult>(text)); }},
    {"onPayFailed", [](auto& to, auto& text) { to.onPayFailed(FromJson<PayResult>(text)); }},
    {"onPayCancel", [](auto& to, auto& text) { to.onPayCancel(FromJson<PayResult>(text)); }},
    {"onExitSuccess", [](auto& to, auto&) { to.onExitSuccess(); }},
};

}  // namespace

bool TolvaGameListener::OnMessage(std::string_view name, const Any& argument) {
  for (const ResultHook& hook : kResultHooks) {
    if (hook.name != name) continue;
    // A missing text becomes an empty one, for which FromJson gives a null record. Text that is no
    // JSON object throws a FormatError here, before the hook is called.
    hook.deliver(*this, argument.As<Text>().value_or(""));
    return true;
  }
  return Component::OnMessage(name, argument);
}

}  // namespace QuarnCore::Client::tolvaGame
