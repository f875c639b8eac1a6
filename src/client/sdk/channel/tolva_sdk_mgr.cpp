/*
 * Decides whether the channel SDK is active, which channel code accounts use, and how a role
 * report is passed on. The build configuration, the initialization result and the last reported
 * role share one per-engine state. ReportRole compares each role with the last one to choose the
 * SDK call, and a successful login resets that memory.
 */
#include "client/sdk/channel/tolva_sdk_mgr.h"

#include "client/account/login_mgr.h"
#include "client/sdk/channel/tolva_game.h"
#include "client/sdk/channel/tolva_sdk_contract.h"
#include "engine/assets/asset.h"
#include "engine/assets/packaged_resources.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/device.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

struct ChannelState {
  std::optional<tolvaGame::PackageConfig> config;
  bool isInitSuccess = false;
  tolvaGame::GameRoleInfo reported;
};

ChannelState& ChannelSdk() {
  return Engine::PerEngine<ChannelState>();
}

const tolvaGame::PackageConfig& BuildConfig() {
  auto& config = ChannelSdk().config;
  if (!config) {
    // Parsed into a local first, so a FormatError leaves nothing stored and the next call reads
    // the resource again. If the resource is absent, the defaults are stored, and enabled stays
    // false.
    tolvaGame::PackageConfig read;
    if (const auto file = Engine::PackagedResources::Load<Engine::TextFile>("TolvaSdkBuild")) {
      FillFromJson(read, file->Content());
    }
    config = read;
  }
  return *config;
}

// Works only while all of GameRoleInfo's own fields are texts, since each empty one is given "".
void FillMissingTexts(tolvaGame::GameRoleInfo& role) {
  Object* const owner = &role;
  for (const FieldInfo& field : role.RuntimeType().OwnFields()) {
    if (!field.GetValue(owner)) field.SetValue(owner, "");
  }
}

}  // namespace

// Holds no state of its own; the static methods work on the per-engine state.
TolvaSDKMgr& TolvaSDKMgr::Instance() {
  static TolvaSDKMgr instance;
  return instance;
}

bool TolvaSDKMgr::isTolvaSDK() {
  return BuildConfig().enabled && Engine::Device::Settings().Platform == Engine::PlatformKind::Android;
}

bool TolvaSDKMgr::isInitSuccess() {
  return ChannelSdk().isInitSuccess;
}

void TolvaSDKMgr::SetIsInitSuccess(bool success) {
  ChannelSdk().isInitSuccess = success;
}

std::string TolvaSDKMgr::ChannelCode(const std::string& fromLogin) {
  if (!isTolvaSDK()) return fromLogin;
  if (BuildConfig().testPackage) return TolvaSdkContract::TestChannel;
  const auto sdk = tolvaGame::TolvaGame::getInstance();
  std::string configured = sdk->getExtrasConfig("channel");
  // The SDK's extras come first, then the login's code, then the plug-in's "channelCode". If all
  // are empty, Channel falls back on the channel type, so type 12 gives "12" and type 0 gives
  // "pilotch".
  if (configured.empty()) configured = fromLogin.empty() ? sdk->getConfigValue("channelCode").value_or("") : fromLogin;
  return TolvaSdkContract::Channel(configured, std::to_string(sdk->channelType()), false);
}

void TolvaSDKMgr::ReportRole(const Text& json, bool created) {
  if (!json || !isTolvaSDK() || LoginMgr::isDebug()) return;
  tolvaGame::GameRoleInfo role;
  if (!FillFromJson(role, *json) || role.gameRoleID.value_or("").empty()) return;
  // Done before the comparison and the store, so that a field absent from the JSON reaches the SDK
  // as an empty text and compares equal to one sent empty.
  FillMissingTexts(role);

  const auto sdk = tolvaGame::TolvaGame::getInstance();
  if (created) sdk->createRole(role);
  auto& last = ChannelSdk().reported;
  // The same role and server going from level 10 to 11 is an update. A repeated report at level 11
  // is an entry again, as is the first report after a reset.
  if (role.gameRoleID == last.gameRoleID && role.serverID == last.serverID &&
      role.gameRoleLevel != last.gameRoleLevel) {
    sdk->updateRole(role);
  } else {
    sdk->enterGame(role);
  }
  // Stored last, so a bridge error above leaves the previous report as the one to compare with.
  last = role;
}

void TolvaSDKMgr::ResetReportedRole() {
  ChannelSdk().reported = {};
}

}  // namespace QuarnCore::Client
