#include "client/config/data_path_helper.h"

#include <algorithm>

#include "client/config/app_version.h"
#include "client/config/build_params.h"
#include "client/startup/tabrine_main.h"
#include "core/errors.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/application.h"
#include "engine/platform/device.h"
#include "resources/driver/hollen_driver.h"

namespace QuarnCore::Client {

DataPathHelper& DataPathHelper::Current() {
  return Engine::PerEngine<DataPathHelper>();
}

void DataPathHelper::Init() {
  const bool isIPhone = Engine::Device::Settings().Platform == Engine::PlatformKind::IPhone;
  const std::string root;
  DataPathHelper& paths = Current();
  paths.IsUseMPQ = false;
  paths.ResRoot = root;
  paths.GAME_EDITOR_ROOT = root + "/ResourceData";
  paths.GAME_EDITOR_DATA_ROOT = root + "/ResourceData/data";
  paths.CLIENT_RESOURCEDATA_ROOT = root + "/ResourceData";
  paths.STREAMING_ASSETS_RELATIVE_ROOT = isIPhone ? "/StreamingAssets/iOS" : "/StreamingAssets/Android";
  paths.STREAMING_ASSETS_ROOT = root + *paths.STREAMING_ASSETS_RELATIVE_ROOT;
  paths.HTTP_DOWNLOAD_MPQ_SUFFIX = isIPhone ? "updates_pvr/" : "updates_etc/";
  paths.REDIRECT_IMAGE_SUFFIX = isIPhone ? ".pvr.m3z" : ".etc.m3z";
  Hollen3D::Impl::HollenDriver::SetDirver();
}

void DataPathHelper::SetStorageRootURL(const std::string& value) {
  Current().StorageRootURL = value;
  const std::string version = App::GetAppVersion();
  const size_t lastPoint = version.rfind('.');
  if (lastPoint == std::string::npos) throw ArgumentOutOfRangeError("The version has no point: " + version);
  const char* separator = value.empty() || value.ends_with('/') ? "" : "/";
  Current().StorageRootURLWithVersion = value + separator + version.substr(0, lastPoint);
}

std::string DataPathHelper::RedirectImage(const std::string& resource) {
  const size_t point = resource.rfind('.');
  if (point == std::string::npos) return resource;
  return resource.substr(0, point) + Current().REDIRECT_IMAGE_SUFFIX.value_or("");
}

Text DataPathHelper::GetPlatformForAssetBundles() {
  switch (Engine::Device::Settings().Platform) {
    using enum Engine::PlatformKind;
    case MacEditor:
    case WindowsPlayer:
      return "standalonewindows";
    case MacPlayer:
      return "osx";
    case WindowsEditor:
    case Android:
      return "android";
    case IPhone:
      return "ios";
    case WebPlayer:
      return "webgl";
    default:
      return std::nullopt;
  }
}

bool DataPathHelper::IsChineseChannal() {
  using Lines = ProductLineDefine;
  constexpr std::string_view kChinese[] = {Lines::PRODUCT_LINE_200000, Lines::PRODUCT_LINE_200000TEST,
                                           Lines::PRODUCT_LINE_60000,  Lines::PRODUCT_LINE_60001,
                                           Lines::PRODUCT_LINE_70000,  Lines::PRODUCT_LINE_DEV};
  return std::ranges::count(kChinese, std::string_view(Current().ProductLine)) > 0;
}

UseSourceState DataPathHelper::embedUserSourceState() {
  return TabrineMain::Instance()->BuildParams()->userSourceState;
}

std::string DataPathHelper::UPDATE_FILE_NAME() {
  return Current().HTTP_DOWNLOAD_MPQ_SUFFIX.value_or("") + "update_version.txt";
}

std::string DataPathHelper::MPQ_SAVE_PATH() {
  return Engine::Application::Settings().PersistentFolder + "/MPQ/";
}

std::string DataPathHelper::MPQ_LOCAL_PATH() {
  return Engine::Application::Settings().StreamingFolder;
}

}  // namespace QuarnCore::Client
