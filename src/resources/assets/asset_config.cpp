#include "resources/assets/asset_config.h"

#include <algorithm>
#include <cstdlib>
#include <mutex>

#include "core/text/text_utils.h"
#include "engine/bundles/bundle_format.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/platform/application.h"
#include "engine/platform/device.h"
#include "files/join_inside.h"
#include "io/files/cfiles.h"

namespace AssetMgr {

namespace {

struct AssetSettings {
  std::string productLineName = AssetMgrBridge::PRODUCT_LINE_NAME_ERROR;
  std::string appVersion;
  bool isABMode = false;
  std::string remoteRootPath;
  std::once_flag localRootFixed;
  std::string localRootPath;
};

AssetSettings& CurrentSettings() {
  return Engine::PerEngine<AssetSettings>();
}

}  // namespace

std::string AssetConfig::ENCRYPT_KEY() {
  const char* set = std::getenv("TABRINE_SCRIPT_KEY");
  return set ? set : "岚q7Vd#2mKx!9rTb$4wLe&6nZs";
}

bool AssetConfig::isABMode() {
  return CurrentSettings().isABMode;
}

bool AssetConfig::IsABMode(std::string_view subPath) {
  constexpr size_t kEnoughToTell = 32;
  if (IsHotUpdateScript(CUtils::ReplaceAll(std::string(subPath.substr(0, kEnoughToTell)), '\\', '/'))) return false;
  return isABMode() || !IsClientProjectAsset(subPath);
}

bool AssetConfig::IsClientProjectAsset(std::string_view subPath) {
  return std::any_of(clientProjectMark.begin(), clientProjectMark.end(),
                     [&](std::string_view mark) { return subPath.starts_with(mark); });
}

bool AssetConfig::IsHotUpdateScript(std::string_view subPath) {
  return CUtils::StringStartWithIgnoreCase(subPath, "lua/hotupdate/");
}

const std::string& AssetConfig::localVersionPathRoot() {
  return Engine::Application::Settings().PersistentFolder;
}

const std::string& AssetConfig::localRootPath() {
  AssetSettings& settings = CurrentSettings();
  bool first = false;
  std::call_once(settings.localRootFixed, [&] {
    first = true;
    settings.localRootPath =
        localVersionPathRoot() + "/" + settings.appVersion + "/" + Engine::BundleKey(settings.productLineName) + "/ab";
  });
  if (first) {  // outside the call above, as whoever listens to the log may ask for a path
    if (settings.productLineName == AssetMgrBridge::PRODUCT_LINE_NAME_ERROR) {
      Engine::EngineLog::Error("请设置好productLineName后再来调用这个方法");
    }
    Engine::EngineLog::Info("AssetLocator localRootPath" + settings.productLineName +
                            "|appVersion==" + settings.appVersion);
  }
  return settings.localRootPath;
}

std::string AssetConfig::GetLocalFullPath(std::string_view subPath) {
  if (subPath.starts_with(FULL_PATH_PREFIX)) subPath.remove_prefix(subPath.find_last_of("/\\") + 1);
  return IO::JoinInside(localRootPath(), subPath);
}

std::string AssetConfig::streamingAssetRootPath() {
  return Engine::Application::Settings().StreamingFolder + "/ab";
}

std::string AssetConfig::GetStreamingAssetsFullPath(const std::string& subPath) {
  return streamingAssetRootPath() + "/" + subPath;
}

const std::string& AssetConfig::remoteRootPath() {
  const std::string& root = CurrentSettings().remoteRootPath;
  if (root.empty()) Engine::EngineLog::Error("_remoteRootPath=请先配置她");
  return root;
}

void AssetConfig::SetRemoteRootPath(std::string value) {
  CurrentSettings().remoteRootPath = value.erase(value.find_last_not_of("/\\") + 1);
}

std::string AssetConfig::GetRemoteFullPath(const std::string& subPath) {
  return subPath.starts_with(FULL_PATH_PREFIX) ? subPath : remoteRootPath() + "/" + subPath;
}

std::string AssetConfig::GetEditorFullPath(const std::string& subPath) {
  const Engine::ApplicationSettings& application = Engine::Application::Settings();
  const std::string below =
      subPath.starts_with("lua/") ? "ClientScript/" + subPath.substr(4) : "ResourceData/" + subPath;
  const std::string packaged = application.StreamingFolder + "/" + below;
  switch (Engine::Device::Settings().Platform) {
    case Engine::PlatformKind::WindowsEditor:
      return application.DataFolder + "/../../data/" + below;
    case Engine::PlatformKind::WindowsPlayer: {
      const std::string source = application.DataFolder + "/../../../data/" + below;
      const bool mayBePackaged = subPath.starts_with("lua/") && IsHotUpdateScript(subPath);
      return mayBePackaged && !IO::CFiles::FileExists(source) ? packaged : source;
    }
    default:
      return packaged;
  }
}

}  // namespace AssetMgr

void AssetMgrBridge::Init(std::string productLineName, bool isABMode, std::string appVersion) {
  auto& settings = AssetMgr::CurrentSettings();
  settings.productLineName = std::move(productLineName);
  settings.isABMode = isABMode;
  settings.appVersion = std::move(appVersion);
}

const std::string& AssetMgrBridge::productLineName() {
  return AssetMgr::CurrentSettings().productLineName;
}

const std::string& AssetMgrBridge::appVersion() {
  return AssetMgr::CurrentSettings().appVersion;
}
