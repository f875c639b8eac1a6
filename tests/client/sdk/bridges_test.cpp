/*
 * Runs the native SDK bridges on a simulated Android device and checks both directions of traffic.
 * Outgoing calls land in the fixture's recording bridge, and TakeCalls empties that record, so a
 * bare TakeCalls discards calls made during set-up. Answers come back through Post, which
 * addresses a scene object by name, and world.Step runs before the callbacks' output is compared.
 * Several tests send a marker text as payload and then search the whole log for it, because
 * payloads may be logged by length but not by content.
 */
#include <algorithm>

#include "client/sdk/device/android_interfaces.h"
#include "client/sdk/device/android_plugin.h"
#include "client/sdk/device/pc_platform.h"
#include "client/sdk/device/platform_mgr.h"
#include "client/sdk/lumo_sdk.h"
#include "client/sdk/publisher/platform_sdk.h"
#include "client/sdk/sdk_fixture.h"
#include "client/sdk/sdk_helper.h"
#include "engine/assets/texture.h"
#include "engine/view/screen.h"
#include "io/files/cfiles.h"

namespace QuarnCore::Client {
namespace {

using SdkBridges = SdkTest;
using Engine::SceneObject;
using HBSdk::HollenExtension;

TEST_F(SdkBridges, TheStoreIsAskedOnlyOutsideTestMode) {
  const char* requests = R"(local store = sdkHelper.SdkHelper.getInstance()
    local function noting(word) return function(text) note(word .. ":" .. text) end end
    store:Login(noting("in"), noting("error"))
    store:QueryWithProducts({"a"}, noting("products"))
    store:PayWithProductID("gems", "o1", noting("paid"), noting("failed"), noting("cancelled"))
    store:BugReport(3, "r1", "Ann", 9, "1.0"))";
  LoginMgr::SetIsDebug(true);
  world.Run(requests);
  // In test mode login ends in the error callback, the product query answers with an empty table
  // and the payment counts as cancelled. The bug report has no callback, so the empty call record
  // is its only check.
  EXPECT_EQ(world.TakeNotes(), "error:测试模式已禁用SDK; products:{}; cancelled:");
  EXPECT_EQ(bridge->TakeCalls(), Calls{});

  LoginMgr::SetIsDebug(false);
  world.Run(requests);
  EXPECT_EQ(bridge->TakeCalls(),
            (Calls{"sdk.sdkHelper.loginIn()", "sdk.sdkHelper.queryWithProducts()",
                   "sdk.sdkHelper.payWithProductID(gems, o1)", "sdk.sdkHelper.bugReport(3, r1, Ann, 9, 1.0)"}));
  // This component is added after the script has handed its callbacks to getInstance, yet messages
  // sent to it reach them, so the callbacks are not bound to one instance.
  SceneObject::Create("Store")->Add<sdkHelper::SdkHelper>();
  for (const char* message : {"loginBack", "logOutBack", "paySucBack", "payFailBack", "QueryWithProductsBack"}) {
    Engine::Bridge::Post("Store", message, "SECRET");
  }
  world.Step();
  // logOutBack adds no note because the script gave no logout callback. A failed payment passes on
  // empty text instead of the message.
  EXPECT_EQ(world.TakeNotes(), "in:SECRET; paid:SECRET; failed:; products:SECRET");
  EXPECT_TRUE(Logged("loginBack:<6 characters>"));
  EXPECT_FALSE(Logged("SECRET"));
}

TEST_F(SdkBridges, APublisherResultKeepsItsPaddingOnTheWayToItsCallback) {
  const auto lumo = LumoSdk::Instance();
  lumo->loginCallback = Noting("in");
  lumo->payErrCallback = Noting("failed");
  HBSdk::PlatformSdk::getInstance()->setListener(lumo);
  HBSdk::PlatformSdk::getInstance()->init();
  const std::string ours = "class==com.hobrana.platform.HBPlatformExecutor&&";
  // Pairs are joined by && and a value may itself contain ==, so massage keeps its trailing == as
  // padding. Code 102 hands massage to loginCallback, and code 206 hands msg to payErrCallback.
  for (const std::string& message : {ours + "code==102&&msg==no&&massage==SECRET==", ours + "code==206&&msg==SECRET",
                                     ours + "code==103", ours + "code==102&&code==102", std::string("code==102")}) {
    // No HollenExtension was placed in the scene, so the message goes to the object name of the
    // instance made on demand.
    Engine::Bridge::Post("Temp Instance of HollenExtension", "CCCallback", message);
  }
  world.Step();
  EXPECT_EQ(Heard(), "in(SECRET==) failed(SECRET) ");
  EXPECT_FALSE(Logged("SECRET"));
  // The last three messages reach neither callback, and the whole batch of five records a single
  // failure.
  EXPECT_EQ(world.TakeFailures().size(), 1u);
  EXPECT_EQ(HollenExtension::dictionaryToString(HollenExtension::stringToDictionary("a==1&&b==2")), "a==1&&b==2");
}

TEST_F(SdkBridges, APublisherCallPacksItsArguments) {
  const auto extension = HollenExtension::Instance();
  // A proxy has to be set before a call can go out. The record is emptied afterwards so that the
  // count below covers the login call alone.
  EXPECT_THROW(extension->CsHollenCallAndroid("c", "m", {}), NullReferenceError);
  bridge->TakeCalls();
  extension->proxy = "Proxy";
  extension->CsHollenCallAndroidCallFunction("login", {New<TextMap>(TextMap{{"session", "SECRET"}})});
  const Calls calls = bridge->TakeCalls();
  // The map's value is turned into one Java string before the invoke, while the log shows its key
  // and the length 6.
  EXPECT_EQ(std::ranges::count(calls, "new java/lang/String(SECRET)"), 1);
  EXPECT_EQ(calls.back(), "Proxy.invoke(com.hobrana.platform.HBPlatformExecutor, callFunction, <java.util.ArrayList>)");
  EXPECT_TRUE(Logged("key:session value:<6 characters>"));
  EXPECT_FALSE(Logged("SECRET"));
}

TEST_F(SdkBridges, ASecondSingletonIsDestroyed) {
  const auto placed = SceneObject::Create("first")->Add<HollenExtension>();
  const auto second = SceneObject::Create("second")->Add<HollenExtension>();
  // No Step is needed: the duplicate is already dead here, and the single init line in the log
  // belongs to the first component.
  EXPECT_EQ(HollenExtension::Instance(), placed);
  EXPECT_FALSE(HollenExtension::isTemporaryInstance());
  EXPECT_FALSE(Alive(second));
  EXPECT_EQ(world.TakeFailures(), Calls{"Another instance of HollenExtension is already exist! Destroying self..."});
  EXPECT_EQ(world.TakeLog(Engine::LogKind::Log), Calls{"HollenExtension Init"});
}

TEST_F(SdkBridges, TheNotchIsFixedOnTallScreens) {
  Engine::Screen::Settings().SafeArea = {0, 10, 1080, 1870};
  LumoSdk::Instance()->getNotchScreenRect(Noting(""));
  // The safe area stays as it was, so the change of bottom from 40 to 88 comes from the new screen
  // size alone.
  Engine::Screen::Resize(1080, 2340);
  LumoSdk::Instance()->getNotchScreenRect(Noting(""));
  EXPECT_EQ(Heard(), R"(({"left":0,"right":0,"top":0,"bottom":40}) ({"left":0,"right":0,"top":0,"bottom":88}) )");
}

TEST_F(SdkBridges, TheDeviceIsReadOnceAndKeepsItsDefaultsAfterAFailure) {
  // Until a PlatformMgr has been added, the getters return these defaults.
  EXPECT_EQ(PlatformMgr::PluginGetUUID(), "000000");
  EXPECT_EQ(PlatformMgr::PluginGetNetworkStatus(), "");
  bridge->Answer("com.corvata.NetWorkUtil.getNetWorkType", 4);
  bridge->Answer("com.corvata.SystemUtils.getStoragePath", "/card");
  bridge->Answer("com.corvata.SystemUtils.getDirFreeMemory", int64_t{5000});
  bridge->Fail("com.corvata.SystemUtils.getBatteryLeftQuantity", "no battery");
  // Adding the component reads the device, and the storage path answered above becomes the
  // argument of the memory queries. The battery failure is recorded without undoing the other
  // values.
  SceneObject::Create("platform")->Add<PlatformMgr>();
  EXPECT_EQ(std::ranges::count(bridge->TakeCalls(), "com.corvata.SystemUtils.getDirTotalMemory(/card)"), 1);
  EXPECT_EQ(world.TakeFailures(), Calls{"no battery"});

  EXPECT_EQ(PlatformMgr::PluginGetNetworkStatus(), "4G");
  // The path given here does not matter: the answer is the number read for /card.
  EXPECT_EQ(PlatformMgr::GetFreeSpace("/any/where"), 5000);
  EXPECT_EQ(PlatformMgr::GetHardDiskSpace("/"), IPlatform::Unlimited);
  EXPECT_EQ(PlatformMgr::GetBatteryLeftQuantity(), 100);
  // The getters above were served from stored values, so the bridge saw nothing.
  EXPECT_EQ(bridge->TakeCalls(), Calls{});
  world.Step();
  EXPECT_TRUE(SceneObject::Find("AndroidPlugin")->Send("AndroidReceive", "news"));
}

TEST_F(SdkBridges, ScreenshotsAreWrittenAtOnceAndOnAndroidGoToTheAlbum) {
  Engine::Screen::Resize(30, 40);
  const auto android = SceneObject::Create("android")->Add<AndroidPlugin>();
  // Drops whatever adding the plugin sent, leaving the album call as the one expected record.
  bridge->TakeCalls();
  android->CaptureScreenshot(world.Folder + "/a.png");
  New<PcPlatform>()->CaptureScreenshot(world.Folder + "/b.png");
  // The album call takes file name and folder apart, the folder keeping its final slash. The PC
  // variant adds no call.
  EXPECT_EQ(bridge->TakeCalls(),
            Calls{"com.corvata.AlbumManager.saveScreenToAlbums(a.png, " + world.Folder + "/, <Activity>)"});
  for (const char* name : {"/a.png", "/b.png"}) {
    Engine::Texture picture(1, 1);
    // No Step runs between capture and reading, so the files must be complete when
    // CaptureScreenshot returns. Loading replaces the 1 by 1 size with that of the picture.
    EXPECT_TRUE(picture.LoadPng(Engine::AsSpan(*IO::CFiles::ReadAllBytes(world.Folder + name))));
    EXPECT_EQ(picture.Height(), 40);
  }
}

TEST_F(SdkBridges, ActivityCallsCarryJavaMaps) {
  AndroidInterfaces::callLogEvent("level", TextMap{{"n", "3"}}, true);
  EXPECT_EQ(bridge->TakeCalls().back(), "Activity.logEvent(level, <java.util.HashMap>, True)");
  // A Java failure is not swallowed here but reaches the caller as IOError.
  bridge->Fail("Activity.quitGame", "refused");
  EXPECT_THROW(AndroidInterfaces::callQuitGame(), IOError);
}

}  // namespace
}  // namespace QuarnCore::Client
