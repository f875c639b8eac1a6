/*
 * Offers the game's calls into the Android activity as static functions, and a component for the
 * message coming back. The wrappers only fix a Java method name and its arguments before handing
 * both to Call, so there is no order to keep among them.
 */
#pragma once

#include <string>
#include <vector>

#include "client/sdk/platform_values.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Methods of the Android activity, which is taken at the first call. Errors of the bridge are the caller's.
struct AndroidInterfaces {
  static void callOnGetAchievement(const std::vector<std::string>& list);
  // Uses the same Java name as the list overload but passes a lone text, so the argument's type
  // tells the two apart.
  static void callOnGetAchievement(const std::string& achievementID) { Call("onGetAchievement", {achievementID}); }
  static void callOnUpdateScore(int32_t score) { Call("onUpdateScore", {score}); }
  static void callPostFreeMoneyNotification(int32_t freeMoneyInterval);
  static void callLogEvent(const std::string& eventId) { Call("logEvent", {eventId}); }
  static void callLogEvent(const std::string& eventId, bool timed) { Call("logEvent", {eventId, timed}); }
  static void callLogEvent(const std::string& eventId, const TextMap& parameters);
  static void callLogEvent(const std::string& eventId, const TextMap& parameters, bool timed);
  static void callCheckNetworkStatus(const std::string& objectName, const std::string& callbackMethod,
                                     const std::string& callbackParameter);
  static void callQuitGame() { Call("quitGame"); }
  static void callLogin(const std::string& asGuest) { Call("callLogin", {asGuest}); }
  static void callUpdateMoney() { Call("callUpdateMoney"); }
  // Java names don't follow one pattern: some keep the "call" prefix, as callLogin does, and
  // others drop it, as here. The quoted text is what counts, not the C++ name.
  static void callBuyItem(const std::string& itemId) { Call("buyItem", {itemId}); }
  static void callGetAccount() { Call("GetAccount"); }
  static void callShowCasinoHomePage() { Call("showCasinoHomePage"); }

 private:
  // Returns nothing, so an answer from the activity is dropped and a wrapper that needs one can't
  // be built on this.
  static void Call(const char* method, Engine::Bridge::Arguments arguments = {});
};

// Takes the activity's messages, and drops them.
class AndroidCallbackInterfaces final : public Engine::Component {
 public:
  // The empty body has to stay, because the type's description registers it under this name.
  void callbackOnPressButton() {}

  QUARN_DESCRIBED(AndroidCallbackInterfaces);
};

}  // namespace QuarnCore::Client
