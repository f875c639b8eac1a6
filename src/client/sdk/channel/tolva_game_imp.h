#pragma once

#include <string>

#include "client/sdk/channel/records.h"

namespace QuarnCore::Client::tolvaGame {

// The channel SDK's plug-in as the bridge reaches it: static methods of one Java class, with records as JSON texts.
// Errors of the bridge are the caller's. The listener derives from this, and so offers what needs no state as its own.
class TolvaGameImp {
 public:
  static constexpr const char* PluginClass = "com.tolvasdk.Plugin";

  static void init() { Ask("init"); }
  static void reInit() { init(); }
  static void logout() { Ask("logout"); }
  static void exit() { Ask("exit"); }
  static void exitGame() { Ask("exitGame"); }
  static void updateRoleInfoWith(const GameRoleInfo& info, bool isCreateRole);

  static Text userId() { return Ask("userId").As<Text>(); }
  static Text getDeviceId() { return Ask("getDeviceId").As<Text>(); }
  static Text channelName() { return Ask("channelName").As<Text>(); }
  static Text channelVersion() { return Ask("channelVersion").As<Text>(); }
  static int32_t channelType() { return Ask("channelType").As<int32_t>(); }
  static Text SDKVersion() { return Ask("SDKVersion").As<Text>(); }
  static Text getConfigValue(const std::string& key) { return Ask("getConfigValue", {key}).As<Text>(); }
  // Empty for an empty key, and for one that the channel doesn't have.
  static std::string getExtrasConfig(const std::string& key);
  static bool isChannelHasExitDialog() { return Ask("isChannelHasExitDialog").As<bool>(); }

  static bool isFunctionSupported(FuncType type);
  static void callFunction(FuncType type) { Ask("callFunction", {static_cast<int32_t>(type)}); }
  static void showToolBar(ToolbarPlace) { callFunction(FuncType::TOLVA_SDK_FUNC_TYPE_SHOW_TOOLBAR); }
  static void hideToolBar() { callFunction(FuncType::TOLVA_SDK_FUNC_TYPE_HIDE_TOOLBAR); }
  static void enterUserCenter() { callFunction(FuncType::TOLVA_SDK_FUNC_TYPE_ENTER_USER_CENTER); }
  // The plug-in has neither.
  static void enterYunKeFuCenter(const GameRoleInfo&) {}
  static void callSDKShare(const ShareInfo&) {}

 protected:
  static Any Ask(const char* method, std::initializer_list<Any> arguments = {});
};

}  // namespace QuarnCore::Client::tolvaGame
