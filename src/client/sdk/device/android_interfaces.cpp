/*
 * Sends game events to the Android activity by method name. The longer wrappers convert their
 * arguments here, lists into a reflected array and maps into Java maps, and then share Call, which
 * holds the activity.
 */
#include "client/sdk/device/android_interfaces.h"

#include "core/collections/array.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(AndroidCallbackInterfaces) {
  d.Class("AndroidCallbackInterfaces", Base<Engine::Component>);
  d.Method("callbackOnPressButton", &AndroidCallbackInterfaces::callbackOnPressButton);
}

void AndroidInterfaces::callOnGetAchievement(const std::vector<std::string>& list) {
  // The whole list travels as one array argument, not as one argument for each achievement.
  const auto texts = New<Array<std::string>>(static_cast<int32_t>(list.size()));
  std::ranges::copy(list, texts->begin());
  Call("onGetAchievement", {texts});
}

void AndroidInterfaces::callPostFreeMoneyNotification(int32_t freeMoneyInterval) {
  Engine::EngineLog::Info("PostFreeMoneyNotification: " + std::to_string(freeMoneyInterval));
  Call("PostFreeMoneyNotification", {freeMoneyInterval});
}

void AndroidInterfaces::callLogEvent(const std::string& eventId, const TextMap& parameters) {
  Call("logEvent", {eventId, ToJavaMap(parameters)});
}

void AndroidInterfaces::callLogEvent(const std::string& eventId, const TextMap& parameters, bool timed) {
  // The flag makes a third argument, so this reaches a different Java signature from the overload
  // without it.
  Call("logEvent", {eventId, ToJavaMap(parameters), timed});
}

void AndroidInterfaces::callCheckNetworkStatus(const std::string& objectName, const std::string& callbackMethod,
                                               const std::string& callbackParameter) {
  Call("checkNetWorkStatus", {objectName, callbackMethod, callbackParameter});
}

void AndroidInterfaces::Call(const char* method, Engine::Bridge::Arguments arguments) {
  struct Activity {
    Ref<Engine::BridgeObject> activity;
  };
  auto& activity = Engine::PerEngine<Activity>().activity;
  // The activity is fetched once per engine and kept, so later calls go to the same one. If
  // fetching throws, nothing is kept and the next call tries again.
  if (!activity) activity = Engine::Bridge::CurrentActivity();
  Engine::Bridge::Call(activity, method, std::move(arguments));
}

}  // namespace QuarnCore::Client
