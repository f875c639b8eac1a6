/*
 * Drives the login scripts of a launched client shell against an HTTP server inside the test and
 * compares what their callbacks report. The `Login` fixture serves the account service, launches
 * the shell and points LoginMgr at the server. A test then runs script text, lets frames pass
 * until the requests have ended, and reads the collected notes as one string joined with "; ".
 * Tests that reach into the device install a recording bridge and inspect the calls it took. The
 * last test needs no server: it checks role data and its observers in a screen world.
 */
#include <gtest/gtest.h>

#include "client/account/data_mgr.h"
#include "client/account/login_mgr.h"
#include "client/sdk/sdk_helper.h"
#include "client/startup/tabrine_main.h"
#include "core/text/encoding.h"
#include "engine/platform/device.h"
#include "engine/scene/scene_object.h"
#include "engine/web/web_request.h"
#include "servers/account_service.h"
#include "support/client/screen_world.h"
#include "support/client/shell_world.h"
#include "support/engine/recording_bridge.h"

namespace QuarnCore::Client {
namespace {

class Login : public testing::Test {
 protected:
  // The service and LoginMgr are given the same key, without which the signed requests would be
  // refused. The script function `code` notes just the reply's code, so a login that succeeds
  // reads as "200", while a lost connection is noted by the event handler as "disconnected".
  Login() {
    Support::AccountService::Serve(server, "key", "[]");
    world.Launch();
    LoginMgr::SetLoginUrl(server.Url());
    LoginMgr::SetSecretKey("key");
    world.Run(R"(EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function() note("disconnected") end)
      function code(reply) note(reply.s2c_code) end)");
  }

  // The handler copies path, body and status, since it is called long after the arguments are
  // gone.
  void Answer(const std::string& path, const std::string& body, int status = 200) {
    server.Handle(path, [=](const auto&) { return Support::HttpServer::Reply::Status(status, body); });
  }
  // For scripts whose answer arrives in a later frame; a test that expects the notes at once uses
  // Run and TakeNotes instead.
  std::string Result(const std::string& script) {
    world.Run(script);
    return world.AwaitNotes();
  }

  // Declared before the world and so destroyed after it: the shell may still have requests open
  // while it shuts down.
  Support::HttpServer server;
  Support::ShellWorld world;
};

TEST_F(Login, TheBaseEndsInAccount) {
  // A base that already ends in "account", in whatever case, keeps its spelling and has its
  // trailing slashes cut to one; other bases get "account/" appended. A null base counts as empty
  // and gives "/account/".
  const std::pair<Text, const char*> kCases[] = {{"h", "h/account/"},
                                                 {"h/Account///", "h/Account/"},
                                                 {"h/other/", "h/other/account/"},
                                                 {std::nullopt, "/account/"}};
  for (const auto& [given, base] : kCases) {
    LoginMgr::SetLoginUrl(given);
    EXPECT_EQ(LoginMgr::login_url(), base);
  }
}

TEST_F(Login, PostsAreSignedOverTheirExactJson) {
  const std::string device = "\"c2s_deviceID\":\"" + Engine::Device::UniqueId() + "\"";
  EXPECT_EQ(Result("LoginMgr.GuestLogin('é', code, '')"), "200");
  EXPECT_EQ(
      CUtils::FromBase64(server.Requests()[0].body),
      R"({"c2s_platform":"0",)" + device + R"(,"c2s_account":"","c2s_binVersion":"1.0.0","c2s_accountUUID":"\u00e9"})");
  EXPECT_EQ(Result("LoginMgr.BindAccountRequest('u', '1', nil, '', code)"), "200");
  EXPECT_EQ(server.Requests()[1].body,
            R"({"c2s_accountUUID":"u","c2s_platform":"1","c2s_account":null,)" + device + R"(,"c2s_token":""})");
  // Here `note` itself is the callback, so the raw text of the reply is compared, not a parsed
  // code.
  EXPECT_EQ(Result("GameFramework.Lua2Kwend.RequestPost(LoginMgr.login_url .. 'login', {c2s_account = 7}, note)"),
            R"({"s2c_code":200,"s2c_accountUUID":"account-7","s2c_token":"token-of-account-7"})");
  EXPECT_EQ(Result("GameFramework.Lua2Kwend.RequestPost(LoginMgr.login_url .. 'none', {}, note)"), "error:HTTP 404");
  // Only the client's key changes, so the signature no longer matches the one the service
  // computes. The refusal comes back as a code within a reply, unlike the HTTP error above.
  EXPECT_EQ(Result("LoginMgr.secretKey = 'other' LoginMgr.PlatformLoginRequest('1', 'a', 't', code)"), "403");
  // The count would be higher if a finished request left a component of its own on this object.
  EXPECT_EQ(TabrineMain::Instance()->Owner()->Components().size(), 2u);
}

TEST_F(Login, OnlyTheLastLoginIsAnswered) {
  // The second guest login takes the place of the first, whose callback must stay silent. The bind
  // request is no login and is not replaced, and DisConnertor stops neither of the two that
  // remain.
  world.Run(R"(LoginMgr.GuestLogin('u', function() note("replaced") end)
    LoginMgr.GuestLogin('v', function() note("in") end)
    LoginMgr.BindAccountRequest('u', '1', nil, '', function() note("bound") end)
    LoginMgr.DisConnertor())");
  // A request that has stopped running may not have called back yet, hence the extra step. The two
  // answers can come in either order, so the notes are sorted before they are compared.
  EXPECT_TRUE(world.StepUntil([] { return !Engine::WebRequest::AnyIsRunning(); }));
  world.Step();
  world.Run("table.sort(notes)");
  EXPECT_EQ(world.TakeNotes(), "bound; in");

  world.Run("LoginMgr.GuestLogin('u', function() note('replaced') end) LoginMgr.QuickLogin()");
  EXPECT_TRUE(world.StepUntil([] { return !Engine::WebRequest::AnyIsRunning(); }));
  world.Step();
  EXPECT_EQ(world.TakeNotes(), "disconnected") << "of the quick login, which has no address";
}

TEST_F(Login, AReplyThatIsNoObjectCountsAsALostLine) {
  // A leading byte order mark is skipped and the object behind it is read. An array, a broken
  // object and an empty body all end in the disconnect event, and `code` is not called for them.
  const std::pair<const char*, const char*> kCases[] = {
      {"\xEF\xBB\xBF{\"s2c_code\":7}", "7"}, {"[1]", "disconnected"}, {"{", "disconnected"}, {"", "disconnected"}};
  for (const auto& [reply, outcome] : kCases) {
    Answer("/account/login", reply);
    EXPECT_EQ(Result("LoginMgr.GuestLogin('u', code)"), outcome) << reply;
  }
}

TEST_F(Login, TheServerListIsAListAnErrorOrAFailure) {
  // An empty outcome means that the callback was not called, which is what an `errcode` key
  // causes, in an object or in a list's entry; "errcode" as a mere value does not count. "nil"
  // means that the callback was called without a list, because the text is no JSON or an entry is
  // null.
  const std::pair<const char*, const char*> kCases[] = {{"[]", "0"},
                                                        {R"([{"name":"errcode","id":3},{}])", "2"},
                                                        {R"({"errcode":1})", ""},
                                                        {R"([{"errcode":1}])", ""},
                                                        {"<html>", "nil"},
                                                        {"[null]", "nil"}};
  for (const auto& [reply, outcome] : kCases) {
    Answer("/account/getserverlist", reply);
    // No frame is stepped before the notes are taken, so GetServerUrl must have its answer by the
    // time the script returns.
    world.Run("LoginMgr.GetServerUrl(false, function(list) note(list and #list.servers) end)");
    EXPECT_EQ(world.TakeNotes(), outcome) << reply;
  }
}

TEST_F(Login, AnApplicationThatQuitsWaitsForNoServerList) {
  // The reply lacks its last byte and then stalls, so the request cannot complete by itself. After
  // QuitGame it has to be aborted, and the callback gets nil.
  server.Handle("/account/getserverlist", [](const auto&) {
    auto reply = Support::HttpServer::Reply::Ok("[]");
    reply.bytes.pop_back();
    reply.stall = true;
    return reply;
  });
  world.Run("LoginMgr.QuitGame() LoginMgr.GetServerUrl(false, function(list) note(list) end)");
  EXPECT_EQ(world.TakeNotes(), "nil");
  EXPECT_EQ(world.TakeFailures(), std::vector<std::string>{"Request aborted"});
}

TEST_F(Login, TheStoreAnswersAtOnceInTestModeAndElseThroughTheHelper) {
  const auto bridge = Engine::RecordingBridge::Install();
  // Lua's `error` stands in for the callbacks that must not be called, as it would raise a
  // failure. In test mode the login reports failure and the payment reports a cancel with an empty
  // text, both without a single call over the bridge.
  world.Run(R"(LoginMgr.ThirdPlatformLogin("1", error, note)
    LoginMgr.ThirdPlatformPay("o", "p", "", "", "1", error, error, function(text) note("cancel", #text) end)
    LoginMgr.GetGPProductInfo({"a"}, note)
    LoginMgr.appReview("r", 2, "n", "9", "", "", "", "v"))");
  EXPECT_EQ(world.TakeNotes(), "测试模式已禁用SDK; cancel 0; {}");
  EXPECT_TRUE(bridge->TakeCalls().empty());

  world.Run(R"(LoginMgr.isDebug = false
    LoginMgr.ThirdPlatformLogin("1", note, error)
    LoginMgr.ThirdPlatformPay("o", "p")
    LoginMgr.appReview("r", 2, "n", "s9", "", "", "", "v"))");
  EXPECT_NE(bridge->TakeCalls().back().find("(s9, r, n, 2, v)"), std::string::npos);
  // The SDK's answers are played by hand. The login callback gets session, uid and an empty third
  // value; the payment was started without callbacks, so its success must pass without a note or a
  // failure.
  sdkHelper::SdkHelper::getInstance()->loginBack(R"({"uid":"u","session":"s"})");
  sdkHelper::SdkHelper::getInstance()->paySucBack("paid");
  EXPECT_EQ(world.TakeNotes(), "s u ");
  EXPECT_EQ(world.TakeFailures(), std::vector<std::string>());
}

TEST_F(Login, ARestartLaunchesThePackageAndKillsTheProcess) {
  const auto bridge = Engine::RecordingBridge::Install();
  // The answers are named objects, so calls made on them are recorded under "Packages" and
  // "Intent".
  bridge->Answer("Activity.getPackageManager", New<Engine::BridgeObject>("Packages"));
  bridge->Answer("Packages.getLaunchIntentForPackage", New<Engine::BridgeObject>("Intent"));
  bridge->Answer("android.os.Process.myPid", 42);
  world.Run("LoginMgr.RestartGame()");
  const auto calls = bridge->TakeCalls();
  // Only the last five calls are compared. The intent has to be started before the process ends
  // itself, and the 42 answered for myPid must be the process that is killed.
  EXPECT_EQ(
      std::vector(calls.end() - 5, calls.end()),
      (std::vector<std::string>{"Intent.setFlags(268468224)", "Activity.startActivity(<Intent>)", "Activity.finish()",
                                "android.os.Process.myPid()", "android.os.Process.killProcess(42)"}));
}

TEST(RoleData, ObserversMayLeaveWhileTheyAreToldAndANewLoginDropsAll) {
  Support::ScreenWorld world;
  // Both observers detach both keys when first told, yet "b" still hears of level 12, so detaching
  // must not disturb the round in progress. Level 11 is set without notice, and level 13 finds
  // nobody left to tell. The empty second title does not replace "old".
  world.Run(R"(role = DataMgr.Instance.UserData
    local LEVEL = UserData.NotiFyStatus.LEVEL
    for _, key in ipairs{"a", "b"} do
      role:AttachLuaObserver(key, {Notify = function(status, data)
        data:DetachLuaObserver("a") data:DetachLuaObserver("b")
        note(key, data:StatusToKey(status), data.Level)
      end})
    end
    role:SetAttribute(LEVEL, 11, false)
    role:SetAttribute(LEVEL, 12, true)
    role:SetAttribute(LEVEL, 13, true)
    role.FuncOpen:Put("shop", 1)
    role:SetTitleExt(4, "old") role:SetTitleExt(5, "")
    DataMgr.Instance:Clear(false, true))");
  EXPECT_EQ(world.TakeNotes(), "a level 12; b level 12");
  EXPECT_EQ(world.Eval("role:GetAttribute('level'), role:GetAttribute(4), role:IsFuncOpen('shop'), role.TitleNameExt"),
            "13 13 true old");
  // After this, DataMgr hands out another role object, while the script's `role` still refers to
  // the former one, whose level now reads 0. The earlier Clear(false, true) left the values alone.
  world.Run("DataMgr.Instance:Clear(true, false)");
  EXPECT_EQ(world.Eval("role == DataMgr.Instance.UserData, role.Level, DataMgr.AbbreviationUseSourceState(5)"),
            "false 0 errorusersource");
}

}  // namespace
}  // namespace QuarnCore::Client
