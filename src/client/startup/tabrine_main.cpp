/*
 * Takes the client from a freshly created object to a running game. `OnCreate` does the set-up
 * that needs no waiting; `WaitForAssets` then gives way frame by frame until the assets are ready,
 * and hands over to the update script. Control comes back through `StartGameContinue`, whose
 * routine swaps in new resources if there are any, then starts the SDKs, the language, the
 * client's events and the shared UI packages. Both routines end in a catch that passes the error
 * to `StartFailure`. Pause, focus and quit are turned into events for `EventManager`.
 */
#include "client/startup/tabrine_main.h"

#include "client/account/login_mgr.h"
#include "client/config/app_version.h"
#include "client/config/data_path_helper.h"
#include "client/config/language_managers.h"
#include "client/event_script/client_event_manager.h"
#include "client/events/event_manager.h"
#include "client/network/vq_net_manage.h"
#include "client/scripting/lua_mgr.h"
#include "client/scripting/script_services.h"
#include "client/sdk/channel/tolva_game.h"
#include "client/sdk/channel/tolva_sdk_mgr.h"
#include "client/sdk/lumo_sdk.h"
#include "client/sdk/service_sdks.h"
#include "client/startup/start_failure.h"
#include "client/ui/pavo_ui_manager.h"
#include "client/ui/window_assets.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "engine/not_available.h"
#include "engine/platform/preferences.h"
#include "engine/ui/packages/language.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/root.h"
#include "engine/view/screen.h"
#include "reflection/type.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_mask_util.h"
#include "resources/assets/loaders/loader_pool.h"
#include "resources/hotupdate/pending_plan.h"
#include "resources/hotupdate/zip_extraction.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(TabrineMain) {
  d.Class("TabrineMain", Base<Engine::Component>);
  QUARN_FIELD(logLevel);
  QUARN_FIELD(writeLog2File);
  QUARN_FIELD(_buildParams);
}

namespace {

using AssetMgr::LoaderMaskUtil;
using Engine::EngineLog;
using Engine::Ui::Language;

// Lua's `require` returns what `package.loaded` holds, so clearing the two entries makes the next
// `require` run those scripts afresh from the updated files. The test in front lets the text run
// even when there is no `hotUpdateCtrl`.
constexpr const char* kForgetUpdateScreens = R"(
if hotUpdateCtrl then hotUpdateCtrl.Destroy() end
package.loaded['HotUpdate/ConfirmView'] = nil
package.loaded['HotUpdate/HotUpdateView'] = nil
)";

struct RunningMain {
  Ref<TabrineMain> instance;
};

void ClearDownloadCacheOnce() {
  constexpr const char* kCleared = "firstClear";
  if (Engine::Preferences::GetInt(kCleared) != 0) return;
  Engine::Application::ClearDownloadCache();
  // Written after the clearing, so a run that breaks off in between clears again at the next
  // start.
  Engine::Preferences::SetInt(kCleared, 1);
}

void SetUpScreen() {
  Engine::FrameLoop::Current().TargetFrameRate = 30;
  Engine::Screen::Settings().VerticalSync = 0;
  Engine::Screen::Settings().SleepSeconds = Engine::ScreenSettings::NeverSleep;
}

template <class Kind>
Ref<Kind> LoadAssetOf(const std::string& path, uint16_t mask) {
  return As<Kind>(AssetMgr::AssetMgr::instance()->LoadAsset(path, TypeOf<Kind>(), mask));
}

void LoadStringTable(const std::string& langCode) {
  const std::string path = "lang/" + langCode + ".xml";
  const auto table = LoadAssetOf<Engine::TextFile>(path, LoaderMaskUtil::SCRIPT);
  if (!table) return EngineLog::Error("加载语言失败 languageConfigPath=" + path);
  try {
    Language::Current().SetStrings(table->Content());
  } catch (const FormatError& error) {
    // Thrown again with the path in front, because the parser was given only the content. Unlike a
    // missing table, which is logged, a malformed one stops the start: the error leaves
    // `ChangeLang` and ends in the catch of `StartGameWithUpdatedResources`.
    throw FormatError(path + ": " + error.Message());
  }
}

void LoadLanguageFont(const std::string& langCode) {
  const std::string path = AssetMgr::KUMAssetUtil::GetFontPath(langCode);
  // Has to come before the load: the new font is loaded under the same mask and would otherwise be
  // unloaded with the old one.
  AssetMgr::AssetMgr::instance()->UnLoad(LoaderMaskUtil::FONT);
  const auto font = LoadAssetOf<Engine::Font>(path, LoaderMaskUtil::FONT);
  font ? Language::Current().RegisterFont(langCode, font) : EngineLog::Error("加载字体失败 fontPath=" + path);
}

// Only a missing native library is forgiven. Any other error from `start` passes through to the
// caller.
template <class Start>
void StartIfAvailable(const std::string& sdk, Start&& start) {
  try {
    start();
  } catch (const Engine::NotAvailableError& error) {
    EngineLog::Warning(sdk + " disabled because its native library is missing: " + error.Message());
  }
}

}  // namespace

Ref<TabrineMain> TabrineMain::Instance() {
  return Engine::PerEngine<RunningMain>().instance;
}

void TabrineMain::OnCreate() {
  // Set before the other steps, so that code they run, the scripts' host included, can already
  // reach this object through `Instance`.
  Engine::PerEngine<RunningMain>().instance = RefTo(this);
  // Asked when the function is called, not now. While the SDK mode is not configured it answers
  // nullopt, so "not known yet" stays distinct from false.
  AttributionSdk::Instance().IsProjectTest = [] {
    return LoginMgr::SdkModeConfigured() ? std::optional(LoginMgr::isDebug()) : std::nullopt;
  };
  GameLog::Init(logLevel, writeLog2File);
  ClearDownloadCacheOnce();

  if (!_buildParams)
    throw InvalidOperationError("The first scene's TabrineMain has no _buildParams: BuildParams.asset");
  // Both values are set over whatever was there before, and ahead of `AssetMgrBridge::Init`, which
  // is given them.
  _buildParams->isABMode = true;
  DataPathHelper::Current().ProductLine = ProductLineDefine::PRODUCT_LINE_DEV;
  AssetMgrBridge::Init(DataPathHelper::Current().ProductLine, _buildParams->isABMode, App::GetAppVersion());
  SetUpScreen();
  DataPathHelper::Init();

  StartScriptServices();
  LuaMgr::Instance().Init();
}

Engine::Routine TabrineMain::WaitForAssets() {
  // `OnStart` returns while this routine is still waiting, so no caller is left to take a later
  // error; it has to be caught here.
  try {
    while (!AssetMgr::AssetMgr::instance()->initComplete()) co_await Engine::Wait::NextFrame();
    StartGame();
  } catch (...) {
    StartFailure::Report(std::current_exception());
  }
}

void TabrineMain::StartGame() {
  Language::Current().StrongOutlines = true;
  Engine::Ui::Root::Current()->SetDesignSize({1080, 1920});
  CheckAssetUpdate();
}

void TabrineMain::CheckAssetUpdate() {
  HotUpdateLanguageManager::Instance().InitLanguage(GetLanguageCode());
  LuaMgr::Instance().RunStartScript("HotUpdate/HotUpdateCtrl.lua");
}

void TabrineMain::StartGameContinue() {
  // The flag is set before the routine starts, so a call made from within the routine is refused
  // as well. Nothing sets it back: a start that failed is not tried again on this object.
  if (!std::exchange(_gameStartRequested, true)) StartRoutine(StartGameWithUpdatedResources());
}

Engine::Routine TabrineMain::StartGameWithUpdatedResources() {
  try {
    // A release that is being put in place is none yet.
    while (AssetMgr::AssetUtil::IsExtracting()) co_await Engine::Wait::NextFrame();
    AssetMgr::HotUpdate::PendingPlan::LeaveForNextStart();
    const Ref<AssetMgr::AssetMgr> assets = AssetMgr::AssetMgr::instance();
    // The order matters. Loads under way must end before the assets are replaced; the update
    // screens and UI packages built on the old files go next; the packages are loaded again only
    // once the assets have been reloaded.
    if (assets->resourcesUpdated()) {
      while (!AssetMgr::LoaderPool::instance()->isIdle()) co_await Engine::Wait::NextFrame();
      LuaMgr::Instance().LuaSystem->DoString(kForgetUpdateScreens);
      Engine::Ui::Package::RemoveAll();
      assets->ReloadAfterHotUpdate();
      PavoUIManager::Instance().ReloadPackages();
    }
    InitializeProjectSdks();
    EventManager::Fire(GameEvent::SYS_GAME_START, {EventManager::defaultParam()});
    ChangeLang(GetLanguageCode());
    LuaMgr::Instance().NotifyStarting();
    mEventManager = StartClientEventManager();
    PavoUIManager::Instance().LoadPublicPkgRes();
  } catch (...) {
    StartFailure::Report(std::current_exception());
  }
}

void TabrineMain::InitializeProjectSdks() {
  if (LoginMgr::isDebug()) return;
  // With this channel the SDKs further down are not started at all. Its listener is set before
  // `init`, so it is in place for whatever `init` reports.
  if (TolvaSDKMgr::isTolvaSDK()) {
    const auto channel = tolvaGame::TolvaGame::getInstance();
    channel->setListener();
    channel->init();
    return;
  }
  // Two separate guards, so a missing voice library does not keep the crash reporter from
  // starting. Within the first, `LumoSdk` is skipped when `VoiceSdk::Start` finds its library
  // missing.
  StartIfAvailable("Voice SDK", [] {
    VoiceSdk::Start(2);
    LumoSdk::Instance()->init();
  });
  StartIfAvailable("Crash reporter", &CrashReportSdk::Start);
}

void TabrineMain::ChangeLang(const std::string& langCode) {
  XJLanguageManager::Instance().InitLanguage(langCode);
  // The language code doubles as the font's name: `LoadLanguageFont` registers the font under the
  // same code.
  Language::Current().DefaultFont = langCode;
  LoadStringTable(langCode);
  LoadLanguageFont(langCode);
  // Not reached when the string table is malformed, so the stored language and the branch then
  // keep their former values.
  Engine::Preferences::SetText(PLAYERPREFS_LANGUAGE_VALUE, langCode);
  Language::Current().Branch = langCode;
}

void TabrineMain::OnUpdate() {
  VQNetManage::Instance().Update(Engine::FrameTime::Seconds());
}

// Its scripts' state is still open.
void TabrineMain::OnDestroy() {
  // The field is emptied before the disposal, so code that runs during it finds no manager. There
  // is none when the start did not get that far.
  if (const auto manager = std::exchange(mEventManager, nullptr)) manager->Dispose();
}

void TabrineMain::OnPause(bool paused) {
  EventManager::Fire(GameEvent::SYS_ON_APPLICATION_PAUSE, {EventManager::SimpleParam("pause", Any(paused))});
}

void TabrineMain::OnFocus(bool focused) {
  EventManager::Fire(GameEvent::SYS_ON_APPLICATION_FOCUS, {EventManager::SimpleParam("focus", Any(focused))});
}

void TabrineMain::OnQuit() {
  EventManager::Fire(GameEvent::SYS_ON_APPLICATION_QUIT, {EventManager::defaultParam()});
}

}  // namespace QuarnCore::Client
