#pragma once

#include <string>

#include "core/values.h"

namespace QuarnCore::Client {

// Whether the channel SDK is in use, under which channel, and what it has been told of the player's role.
struct TolvaSDKMgr {
  static TolvaSDKMgr& Instance();

  // On Android, when the packaged resource "TolvaSdkBuild" enables it. The resource is read once.
  static bool isTolvaSDK();
  // As the SDK last reported.
  static bool isInitSuccess();
  static void SetIsInitSuccess(bool success);

  // The code for account ids; `fromLogin` itself without the SDK. An ArgumentError for one that is invalid.
  static std::string ChannelCode(const std::string& fromLogin);

  // Takes a GameRoleInfo as JSON. The same role at a new level is an update, anything else an entry into the game, and
  // so is what follows a creation. Nothing happens without the SDK, in test mode, or without a role id.
  static void ReportRole(const Text& json, bool created);
  static void ResetReportedRole();
};

}  // namespace QuarnCore::Client
