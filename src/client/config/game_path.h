#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// The local working folders. They lie under a root that "resroot.txt", beside the data folder, may move. Paths are
// joined as they stand, so under the empty root most of them are relative.
class GamePath {
 public:
  // The packaged data asset "GameSetting".
  struct AppConfigMgr final : Engine::Asset {
    enum class LoadMode : int32_t { Local = 0, ABLoad = 1, Publish = 2 };
    // None when the program has none.
    static Ref<AppConfigMgr> Instance();

    LoadMode CurLoadModel = LoadMode::Local;

    QUARN_DESCRIBED(AppConfigMgr);
  };

  static constexpr const char* PlatformFolder = "Android";

  // Initialised at its first use.
  static GamePath& Instance();

  // Once; an IOError when "resroot.txt" cannot be read.
  void Init();
  void InitStreamingAssetsPath();
  static void CreateDirectory(const std::string& path);
  static std::string UILangFile();

  bool isInit = false;
  std::string RootPath, LogPath, ResourcePath, LangPath, OtherResourcePath, UserDataPath, UserInfoPath;
  std::string ScreenCapturePath, StreamingAssetsPath, AppConfigPath, ConfigPath, PackJsonPath, ChannelJsonPath;
  std::string LastRecordPath, BundleWorkingPath, LuaRootPath;
};
QUARN_DESCRIBED_ENUM(GamePath::AppConfigMgr::LoadMode);

struct ConstPath {
  static constexpr const char* appConfigFileName = "AppConfig.txt";
  static constexpr const char* appConfigFilePath = "appconfig/AppConfig.txt";
  static constexpr const char* resRecordFileName = "ResRecord.record";
  static constexpr const char* resRecordFilePath = "appconfig/ResRecord.record";
  static constexpr const char* appConfigFolderPath = "appconfig/";
  static constexpr const char* updateFileName = "update.json";
  static constexpr const char* resFileName = "res.zip";
  static constexpr const char* exmodelFileName = "exmodel/";
  static constexpr const char* abSuffix = ".assetbundles";
  static constexpr const char* logFileName = "DebugLog.txt";
  static constexpr const char* userFileName = "UserData.txt";

  // A setting of the deployment.
  static std::string encryptKey();
  static std::string insideBundleResPath();
};

}  // namespace QuarnCore::Client
