#pragma once

#include <string>

#include "client/config/deployment.h"
#include "core/values.h"

namespace QuarnCore::Client {

enum class UseSourceState : int32_t;

// The roots of the client's data, its product line, and the addresses and ids that scripts ask for. Scripts see the
// members of `Current` as those of the class. They last as long as the engine.
struct DataPathHelper {
  static DataPathHelper& Current();

  // Fills the roots for the running platform, and installs the engine driver.
  static void Init();
  // An ArgumentOutOfRangeError when the application's version has no point.
  static void SetStorageRootURL(const std::string& value);
  // With the platform's image suffix in the place of its extension, if it has one.
  static std::string RedirectImage(const std::string& resource);
  static Text GetPlatformForAssetBundles();

  static bool IsChineseChannal();
  static UseSourceState embedUserSourceState();
  static std::string UPDATE_FILE_NAME();
  static std::string MPQ_SAVE_PATH();
  static std::string MPQ_LOCAL_PATH();

  const std::string VERSION_SERVER_URL = DeploymentSetting("VERSION_SERVER_URL");
  Text ResRoot;
  bool IsUseMPQ = false;
  bool IsUseAddressable = false;
  std::string ProductLine = "dev";
  std::string server_list = DeploymentSetting("SERVER_LIST_URL");
  std::string thinkAppid = DeploymentSetting("ANALYTICS_APP_ID");
  std::string imAppKey = DeploymentSetting("VOICE_APP_KEY");
  std::string imSecretKey = DeploymentSetting("VOICE_SECRET_KEY");
  Text StorageRootURL = DeploymentSetting("STORAGE_ROOT_URL");
  Text StorageRootURLWithVersion;
  Text GAME_EDITOR_DATA_ROOT;
  Text GAME_EDITOR_ROOT;
  Text STREAMING_ASSETS_ROOT;
  Text STREAMING_ASSETS_RELATIVE_ROOT;
  Text UI_EDITOR_ROOT;
  Text UI_EDITOR_RES_ROOT;
  Text UI_EDITOR_XML_ROOT;
  Text CLIENT_RESOURCEDATA_ROOT;
  Text HTTP_DOWNLOAD_MPQ_SUFFIX;
  Text REDIRECT_IMAGE_SUFFIX;
};

}  // namespace QuarnCore::Client
