/*
 * Starts the whole client in a shell world whose files are given as a tree, and follows it from
 * the update script to the start script. Launch brings the world up at once, whereas after Load a
 * test can still change the cache, globals or resources before frames run. Scripts report through
 * notes, whose order shows which step came first. Other tests cover what start-up does with
 * half-finished downloads, optional SDKs and a change of language.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>

#include "client/account/login_mgr.h"
#include "client/config/language_managers.h"
#include "client/sdk/service_sdks.h"
#include "client/startup/tabrine_main.h"
#include "engine/not_available.h"
#include "engine/platform/preferences.h"
#include "engine/ui/packages/language.h"
#include "engine/ui/packages/package.h"
#include "io/files/cfiles.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_mgr.h"
#include "resources/hotupdate/downloads/download_mgr.h"
#include "servers/http_server.h"
#include "support/client/shell_world.h"
#include "support/engine/recording_bridge.h"

namespace QuarnCore::Client {
namespace {

using Lines = std::vector<std::string>;
constexpr const char* kUpdateScript = "lua/HotUpdate/HotUpdateCtrl.lua";
constexpr const char* kStartScript = "lua/Startup/StartupCtrl.lua";

TEST(Startup, WithoutNewResourcesTheGameStartsOnceInsideTheScriptsCall) {
  Support::ShellWorld world;
  world.Launch({{kUpdateScript, R"(
      note(HotUpdateLanguageManager.Instance:GetString("wait"))
      EventManager.Subscribe(GameEvent.SYS_GAME_START, function(name, data) note(name, #data[1]) end)
      EventManager.Subscribe("EVENT.UPDATE.ADAPTER_EFFECT", function() note("effect") end)
      GameFramework.Lua2Kwend.StartGameContinue()
      GameFramework.Lua2Kwend.StartGameContinue()
      note("back"))"},
                {kStartScript, R"(
      note(XJLanguageManager.Instance:GetFormatString("hello", "you"))
      DataCenter = {InitNetWork = function(first) note("net", first, VQNetManage.Instance.IsNet) end}
      function OnLuaStarting(reason) note(reason) end
      function OnFrameUpdate() note("frame") OnFrameUpdate = nil end)"},
                {"lua/data/lang/zh_CN/lang_hotupdate.properties", "wait=Wait"},
                {"lua/data/lang/zh_CN/lang.properties", "hello=Hello {0}"}});
  // Everything up to effect happens inside the first StartGameContinue, since back is noted
  // afterwards, and the second call adds nothing. The network and frame notes follow later. Two
  // frame notes appear although the function clears its own global, so the function is held rather
  // than looked up by name again.
  EXPECT_EQ(world.TakeNotes(),
            "Wait; EVENT_SYS_GAME_START 0; Hello you; LuaMgr.New; effect; back; net true true; frame; frame");
  EXPECT_EQ(world.TakeFailures(), Lines());
  EXPECT_EQ(Engine::Preferences::GetInt("firstClear"), 1);
  EXPECT_EQ(Engine::Preferences::GetText("languageValue"), "zh_CN");
  EXPECT_TRUE(TabrineMain::Instance()->mEventManager);
  EXPECT_TRUE(Engine::Ui::Package::Find("_public_icon"));
  EXPECT_EQ(world.Eval("GameFramework.Lua2Kwend.GetGameVersionMessage()"), "dev_cd_nomg App:1.0.0 Res:1");
}

TEST(Startup, TheInstalledReleasePlaysInPlaceOfAnUpdateThatNobodyHasFinished) {
  Support::ShellWorld world;
  // The start script notes the resource version, which must be that of the installed release and
  // not of the leftovers.
  world.Load({{kStartScript, "note(GameFramework.Lua2Kwend.GetResVersion())"}});
  const std::string cache = AssetMgr::AssetConfig::localRootPath();
  // These leftovers have no pending-update.json beside them, so start-up clears the cache
  // completely. With that file present, as in the next test, partial downloads are kept.
  Support::WriteTree(cache, {{"ab.ab", "half"}, {"local_list.bin", "ab.ab\nversion.json\n"}, {"2.zip", "package"}});
  EXPECT_EQ(world.AwaitNotes(1), "1");
  EXPECT_EQ(Support::ReadTree(cache), Support::FileTree());
}

TEST(Startup, WhoPlaysOnWithoutAnUpdateKeepsWhatHeHasLoadedOfIt) {
  using Reply = Support::HttpServer::Reply;
  Support::HttpServer server;
  server.Handle("/2.zip", [](const auto& request) {
    // The first request asks for everything and gets a cut reply. A request that resumes at a
    // later byte gets 503, so the download cannot finish.
    if (request.Header("Range") != "bytes=0-") return Reply::Status(503);
    Reply cut = Reply::Ranged(request, "0123456789");
    // The headers still promise ten bytes, but the last six are removed, so 0123 arrives before
    // the connection ends.
    cut.bytes.resize(cut.bytes.size() - 6);
    return cut;
  });
  Support::ShellWorld world;
  world.Load({{kUpdateScript, R"(
      local function play() GameFramework.Lua2Kwend.StartGameContinue() end
      AssetMgr.HotUpdate.HotUpdateMgr.instance:DoActionForce(PACKAGES, play, nil, nil, play, play))"},
              {kStartScript, "note('plays')"}});
  const std::string packages =
      R"([{"path":")" + server.Url("/2.zip") + R"(","md5Hash":"781e5e245d69b566979b86e28d23f2c7","size":10}])";
  // The update script reads this global, so it has to be set before AwaitNotes runs the frames.
  world.Scripts().SetGlobal("PACKAGES", packages);
  EXPECT_EQ(world.AwaitNotes(1), "plays");
  // The four loaded bytes and the package list survive the start, so a later update can continue
  // from them.
  EXPECT_EQ(Support::ReadTree(AssetMgr::AssetConfig::localRootPath()),
            (Support::FileTree{{"2.zip.kumtemp", "0123"}, {"pending-update.json", packages}}));
}

TEST(Startup, LeavesAloneWhatAScriptIsStillLoading) {
  constexpr char kContent[] = "0123456789";
  // The handler runs on the server's thread, hence the atomic. It is declared before the server so
  // that it outlives the handler.
  std::atomic<bool> answers = false;
  Support::HttpServer server;
  server.Handle("/film", [&](const auto& request) {
    while (!answers) usleep(100);
    return Support::HttpServer::Reply::Ranged(request, kContent);
  });
  Support::ShellWorld world;
  world.Launch({{kUpdateScript, "note('update')"}});
  EXPECT_EQ(world.TakeNotes(), "update");
  const std::string film = AssetMgr::AssetConfig::GetLocalFullPath("film");
  // Imitates a download that has already stored four of its ten bytes, the kind of file the start
  // clears away when nobody is loading it.
  Support::WriteTree(AssetMgr::AssetConfig::localRootPath(), {{"film.kumtemp", "0123"}});
  using namespace AssetMgr::HotUpdate;
  AssetMgr::AssetConfig::SetRemoteRootPath(server.Url());
  // The hash is in upper case here and in lower case in the package list above; either spelling
  // has to be accepted.
  DownloadMgr::instance()->DownLoad(
      New<DownloadLoaderData>(AssetData("film", 10, "781E5E245D69B566979B86E28D23F2C7", 0), true));
  // Gives the request time to go out before the game starts, while the server still holds back its
  // reply.
  world.Step(2);
  world.Run("GameFramework.Lua2Kwend.StartGameContinue()");
  answers = true;
  EXPECT_TRUE(world.StepUntil([&] { return IO::CFiles::FileExists(film); }));
  // A single request shows that the start neither cancelled nor repeated the download.
  EXPECT_EQ(server.Requests().size(), 1u);
}

TEST(Startup, NoScriptRunsPerFrameDuringTheUpdateAndTheApplicationsNewsAreFired) {
  Support::ShellWorld world;
  // The frame updater is registered during the update and must stay silent, because this script
  // never continues to the game.
  world.Launch({{kUpdateScript, R"(
      AddFrameUpdater(function() note("frame") end)
      for _, name in ipairs{"PAUSE", "FOCUS", "QUIT"} do
        EventManager.Subscribe("SYS_ON_APPLICATION_" .. name, function(_, data) note(name, data[1].pause, data[1].focus) end)
      end)"}});
  Engine::Application::SetPaused(true);
  Engine::Application::SetFocused(false);
  // Finishing the loop fires QUIT. Its data still holds a table, with neither pause nor focus set,
  // so reading the fields gives nil.
  world.Loop().Finish();
  EXPECT_EQ(world.TakeNotes(), "PAUSE true nil; FOCUS nil false; QUIT nil nil");
}

TEST(Startup, AScriptsTimerWaitsForAnotherFrameHoweverSlowTheStartIs) {
  Support::ShellWorld world;
  world.Load({{kStartScript, R"(
      local time = QuarnCore.Engine.FrameTime
      local began = time.Frame
      Ui.Timer.After(0.1, function() note(time.Frame - began) end))"}});
  // A frame of 0.25 s is longer than the 0.1 s delay. The timer still fires one frame later
  // instead of in the frame that created it.
  world.Step(4, 0.25f);
  EXPECT_EQ(world.TakeNotes(), "1");
}

TEST(Startup, SdksStartOnlyOutsideTestMode) {
  Support::ShellWorld world;
  const auto bridge = Engine::RecordingBridge::Install();
  // The lambda needs its return type spelled out, since its body throws and returns nothing from
  // which Any could be deduced.
  bridge->AnswerWith("com.quarncore.voice.Voice.start", [](auto&) -> Any { Engine::FailNotAvailable("voice"); });
  world.Launch();
  EXPECT_EQ(bridge->TakeCalls(), Lines());
  // In test mode there is no answer at all, which differs from the false given outside it.
  EXPECT_EQ(AttributionSdk::Instance().IsProjectTest(), std::nullopt);

  world.Run("LoginMgr.isDebug = false");
  EXPECT_EQ(AttributionSdk::Instance().IsProjectTest(), false);
  TabrineMain::Instance()->InitializeProjectSdks();
  // The crash reporter is still set up although the voice SDK has failed, and that failure shows
  // up as a warning only.
  EXPECT_EQ(bridge->TakeCalls().back(), "com.quarncore.crash.CrashReport.enableExceptionHandler()");
  EXPECT_EQ(world.TakeLog(Engine::LogKind::Warning),
            Lines{"Voice SDK disabled because its native library is missing: voice: not available"});
  bridge->AnswerWith("com.quarncore.crash.CrashReport.start", [](auto&) -> Any { Engine::FailNotAvailable("crash"); });
  TabrineMain::Instance()->InitializeProjectSdks();
  EXPECT_EQ(world.TakeLog(Engine::LogKind::Warning).back(),
            "Crash reporter disabled because its native library is missing: crash: not available");
}

TEST(Startup, ALanguageAddsToTheTextsAndGoesOnWithoutItsTableAndFont) {
  Support::ShellWorld world;
  world.Launch({{"lua/data/lang/zh_CN/lang.properties", "a=1\nb=2"}, {"lua/data/lang/en_US/lang.properties", "a=one"}});
  world.Run("GameFramework.Lua2Kwend.ChangeLang('en_US')");
  // The new language lies over the old one: a is replaced by one, while b, absent from en_US,
  // keeps its 2.
  EXPECT_EQ(XJLanguageManager::Instance().GetString("a") + XJLanguageManager::Instance().GetString("b"), "one2");
  EXPECT_EQ(Engine::Ui::Language::Current().Branch, "en_US");
  // The string table and the font are missing here, and both are logged by path while the switch
  // still takes effect.
  EXPECT_NE(world.WholeLog().find("加载语言失败 languageConfigPath=lang/en_US.xml"), std::string::npos);
  EXPECT_NE(world.WholeLog().find("加载字体失败 fontPath=font/en_US.ttf"), std::string::npos);
}

TEST(Startup, AWindowThatIsOpenDuringAnUpdateCanStillBeFilled) {
  Support::ShellWorld world;
  world.Load({{"pavui/loading/loading_fui.bytes", R"(<package name="loading"><label name="Row" text="tip"/>
                <group name="Main"><list name="tips" item="ui://loading/Row"/></group></package>)"},
              {kUpdateScript, R"(loading = GameFramework.Lua2Kwend.OpenFUI("loading", "Main", PavoUIType.WINDOWS)
                GameFramework.Lua2Kwend.StartGameContinue())"},
              {kStartScript, "tips = loading.inst:Find('tips') tips.ItemCount = 1 note(tips:Child(0).Text)"}});
  // Marks the resources as changed before the start. The window opened by the update script must
  // still be able to create rows from its package afterwards.
  AssetMgr::AssetMgr::instance()->MarkResourcesUpdated();
  EXPECT_EQ(world.AwaitNotes(), "tip");
}

TEST(Startup, ANewLanguageReachesWhatIsFilledOpenedOrTakenAgain) {
  Support::ShellWorld world;
  world.Launch({{"pavui/shop/shop_fui.bytes", R"(<package name="shop"><label name="Row" text="old"/>
    <label name="Row" branch="en_US" text="new"/><group name="Main"><list name="goods" item="ui://shop/Row"/></group></package>)"}});
  // The first window is opened in zh_CN but filled after the switch, so its row shows new. After
  // switching back, opening gives a different window with the old text. Without another switch,
  // closing and opening returns the same window. The row given to the pool before the last switch
  // is not handed out again with its old text.
  world.Run(R"(pages = GameFramework.Lua2Kwend
    function text(page) goods = page.inst:Find("goods") goods.ItemCount = 1 return goods:Child(0).Text end
    shop = pages.OpenFUI("shop", "Main", PavoUIType.WINDOWS) pages.ChangeLang("en_US") note(text(shop))
    pages.CloseFUI() pages.ChangeLang("zh_CN")
    again = pages.OpenFUI("shop", "Main", PavoUIType.WINDOWS) note(text(again), again == shop)
    pages.CloseFUI() note(pages.OpenFUI("shop", "Main", PavoUIType.WINDOWS) == again)
    pool = Ui.Pool() pool:Give(pool:Take("ui://shop/Row")) pages.ChangeLang("en_US") note(pool:Take("ui://shop/Row").Text))");
  EXPECT_EQ(world.TakeNotes(), "new; old false; true; new");
}

TEST(Startup, ADamagedStringTableOrPackageIsNamed) {
  Support::ShellWorld world;
  // Both files exist but have the wrong root element, unlike the absent table of the earlier
  // language test, which start-up tolerates.
  world.Launch({{"lang/en_US.xml", "<texts/>"}, {"pavui/shop/shop_fui.bytes", "<texts/>"}});
  // pcall returns the error as its second value, so the script itself can see which file is
  // damaged.
  world.Run("note(select(2, pcall(GameFramework.Lua2Kwend.ChangeLang, 'en_US')))");
  EXPECT_NE(world.TakeNotes().find("lang/en_US.xml: <texts> is no string table"), std::string::npos);
  world.Run("pcall(GameFramework.Lua2Kwend.OpenFUI, 'shop', 'Main', PavoUIType.WINDOWS)");
  // The damaged package is looked up in the log by its path, not in the error handed to the
  // script.
  EXPECT_NE(world.WholeLog().find("LoadPackage error realPath=pavui/shop/shop_fui.bytes"), std::string::npos);
}

}  // namespace
}  // namespace QuarnCore::Client
