/*
 * Builds the working folders by joining strings onto one root, and loads the packaged settings
 * asset. `Instance` calls `Init` at every access, and `isInit` lets just the first successful run
 * do the work. `ResRoot` is read in that run, so a later change to it reaches no path here.
 */
#include "client/config/game_path.h"

#include "client/config/data_path_helper.h"
#include "client/config/language_managers.h"
#include "core/text/encoding.h"
#include "core/text/text_utils.h"
#include "engine/assets/packaged_resources.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/platform/application.h"
#include "io/files/cfiles.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(GamePath::AppConfigMgr) {
  d.Class("GamePath+AppConfigMgr", Base<Engine::Asset>);
  QUARN_FIELD(CurLoadModel);
}

QUARN_DESCRIBE_ENUM(GamePath::AppConfigMgr::LoadMode) {
  d.Enum("GamePath+AppConfigMgr+LoadMode");
  QUARN_VALUE(Local);
  QUARN_VALUE(ABLoad);
  QUARN_VALUE(Publish);
}

Ref<GamePath::AppConfigMgr> GamePath::AppConfigMgr::Instance() {
  return Engine::PackagedResources::Load<AppConfigMgr>("GameSetting");
}

GamePath& GamePath::Instance() {
  GamePath& paths = Engine::PerEngine<GamePath>();
  paths.Init();
  return paths;
}

void GamePath::Init() {
  if (isInit) return;
  const std::string besideData = Engine::Application::Settings().DataFolder + "/..";
  RootPath = DataPathHelper::Current().ResRoot.value_or("");
  if (const std::string file = besideData + "/resroot.txt"; IO::CFiles::FileExists(file)) {
    // The text follows "/.." directly and so brings its own leading slash: "/res/" beside
    // "/app/data" gives "/app/data/../res/".
    RootPath = besideData + std::string(CUtils::Trim(CUtils::ReadAllText(file)));
  }

  // The root should end in a slash, because most names are added without one: "/r/" gives
  // "/r/Log/", but "/r" gives "/rLog/". The two that bring a slash merely double it, as in
  // "/r//ResourceData/".
  ResourcePath = RootPath;
  OtherResourcePath = ResourcePath + "/ResourceData/";
  LangPath = OtherResourcePath + "lang/";
  LuaRootPath = ResourcePath + "/ClientScript/";
  Engine::EngineLog::Info("LuaRootPath" + LuaRootPath);
  BundleWorkingPath = RootPath + "BundleWorking/";
  AppConfigPath = ResourcePath + "appconfig/";
  ConfigPath = ResourcePath + "config/";
  Engine::EngineLog::Warning("rootPath" + RootPath);
  LogPath = RootPath + "Log/";
  PackJsonPath = RootPath + "PackJson/";
  ChannelJsonPath = RootPath + "ChannelJson/";
  LastRecordPath = RootPath + "LastRecord/";
  UserDataPath = RootPath + "UserData/";
  UserInfoPath = RootPath + "UserInfo/";
  ScreenCapturePath = RootPath + "ScreenCapture/";
  InitStreamingAssetsPath();
  // Set last, so that after an IOError the next access tries again.
  isInit = true;
}

void GamePath::InitStreamingAssetsPath() {
  // A URL into an archive: the part before "!" names the package, the part after it the folder
  // inside.
  StreamingAssetsPath = "jar:file://" + Engine::Application::Settings().DataFolder + "!/assets";
}

void GamePath::CreateDirectory(const std::string& path) {
  IO::CFiles::CreateDir(path);
}

std::string GamePath::UILangFile() {
  return Instance().LangPath + XJLanguageManager::Instance().LangCode.value_or("") + ".xml";
}

std::string ConstPath::encryptKey() {
  return DeploymentSetting("ENCRYPT_KEY");
}

std::string ConstPath::insideBundleResPath() {
  return Engine::Application::Settings().DataFolder + "/BundleRes/";
}

}  // namespace QuarnCore::Client
