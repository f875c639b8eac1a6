/*
 * Checks the channel SDK from its input rules up to the script callbacks. The plugin is imitated
 * by bridge answers that post the matching callback message, so a request made through the sdk or
 * the scripts comes back on a later world.Step. Results of login, role report and payment build on
 * one another: the reported role supplies fields of the payment, and an account switch is kept for
 * the next login.
 */
#include "client/sdk/channel/tolva_game.h"
#include "client/sdk/channel/tolva_sdk_contract.h"
#include "client/sdk/channel/tolva_sdk_mgr.h"
#include "client/sdk/sdk_fixture.h"
#include "core/time/clock.h"
#include "engine/input/input.h"
#include "engine/not_available.h"
#include "engine/platform/preferences.h"

namespace QuarnCore::Client {
namespace {

using tolvaGame::TolvaGame;

TEST(ChannelContract, RefusesWrongChannelsUsersAndAmounts) {
  using Contract = TolvaSdkContract;
  EXPECT_EQ(Contract::Account("dev-1", "1"), "dev-1_1");
  // The underscore is refused because it separates channel from user in the account. The reserved
  // dev is caught in either case, and the last entry has 17 characters, one more than the longest
  // accepted channel below.
  for (const char* channel : {"", "dev", "DEV", "a_b", "a b", "ab\n", "abcdefghijklmnopq"}) {
    EXPECT_THROW(Contract::Account(channel, "1"), ArgumentError) << channel;
  }
  // The user's length is counted in UTF-16 units: 127 plus one for the Chinese character makes 128
  // and passes, while the emoji takes two units and makes 129.
  EXPECT_NO_THROW(Contract::Account("abcdefghijklmnop", std::string(127, 'x') + "国"));
  EXPECT_THROW(Contract::Account("a", std::string(127, 'x') + "😀"), ArgumentError);

  // A given code wins over the channel type. Without a code, type 23 is used as it stands and type
  // 0 becomes pilotch, but having neither is an error.
  EXPECT_EQ(Contract::Channel("", "23", true), "23");
  EXPECT_EQ(Contract::Channel("", "0", false), "pilotch");
  EXPECT_EQ(Contract::Channel("abc", "0", false), "abc");
  EXPECT_THROW(Contract::Channel("", "", false), ArgumentError);

  // Zeros at the end do not count as decimals, so 6.000 passes while 0.001 is refused. The result
  // is in its shortest form, with a leading zero where needed.
  for (const auto& [text, value] : {std::pair("6.000", "6"), {".5", "0.5"}, {"0.01", "0.01"}, {"648.", "648"}}) {
    EXPECT_EQ(Contract::Amount(text).ToString(), value);
  }
  for (const char* text : {"", ".", "0.00", "-1", "0.001", " 1", "1,000", "1e2", "1.00000000000000000000000000000001",
                           "100000000000000000000000000000000"}) {
    EXPECT_THROW(Contract::Amount(text), ArgumentError) << text;
  }
}

class ChannelSdk : public SdkTest {
 protected:
  ChannelSdk() {
    world.Put("data/Resources/TolvaSdkBuild.json", R"({"enabled":true})");
    // This type serves as channel when a message carries no channelCode, giving accounts such as
    // 23_2.
    bridge->Answer("com.tolvasdk.Plugin.channelType", 23);
    bridge->Answer("com.tolvasdk.Extend.getInstance", New<Engine::BridgeObject>("Extend"));
    AnswerByMessage("init", "onInitSuccess", "");
    AnswerByMessage("login", "onLoginSuccess", R"({"uid":77,"userName":"Ann","token":"SECRET","channelCode":"shop"})");
    AnswerByMessage("pay", "onPaySuccess", R"({"orderId":"SECRET"})");
  }

  void AnswerByMessage(const std::string& method, const std::string& hook, const std::string& text) {
    // The texts are captured by copy because the answer outlives this call. The plugin method
    // itself returns an empty value, and the outcome travels in the posted message.
    bridge->AnswerWith("com.tolvasdk.Plugin." + method, [=](auto&) { return Post(hook, text), Any(); });
  }
  static void Post(const std::string& hook, const std::string& text) {
    Engine::Bridge::Post("TolvaSDKCallbacks", hook, text);
  }
  void Login() {
    // The login callback receives the token first, but the note puts the account first.
    world.Run(R"(LoginMgr.ThirdPlatformLogin("1", function(token, account, name) note(account, token, name) end,
      function(reason) note("error", reason) end))");
  }
  // The is-create flags of the reports since the last call.
  std::string Reports() {
    std::string flags;
    for (const std::string& call : bridge->TakeCalls()) {
      // The flag is the last argument, so cutting after the last space leaves True) or False) with
      // its bracket.
      if (call.starts_with("com.tolvasdk.Plugin.updateRoleInfo")) flags += call.substr(call.rfind(' ') + 1);
    }
    return flags;
  }

  // Member initialisation comes before the constructor body, so the instance is fetched before the
  // build file and the answers exist.
  const Ref<TolvaGame> sdk = TolvaGame::getInstance();
};

TEST_F(ChannelSdk, LoginReportAndPaymentRunWholeWithNoSecretInTheLog) {
  sdk->setListener();
  sdk->init();
  EXPECT_EQ(bridge->TakeCalls(),
            (Calls{"com.tolvasdk.Plugin.setListener(TolvaSDKCallbacks)", "com.tolvasdk.Plugin.init()"}));
  // Login is requested before a Step has delivered onInitSuccess, and one Step is still enough for
  // both.
  Login();
  world.Step();
  EXPECT_EQ(world.TakeNotes(), "shop_77 SECRET Ann");
  world.Run(R"(note(TolvaSDKMgr.isTolvaSDK, TolvaSDKMgr.isInitSuccess)
    TolvaSDKMgr.ReportRole('{"gameRoleID":"r1","serverID":3}', true)
    TolvaSDKMgr.ReportRole('{"serverID":3}', false) TolvaSDKMgr.ReportRole(nil, true))");
  EXPECT_EQ(world.TakeNotes(), "true true");
  // The report without a gameRoleID is still sent, whereas nil sends nothing.
  EXPECT_EQ(Reports(), "True)False)");

  // The amount is checked before anything leaves, so the record below holds just the second
  // payment.
  EXPECT_THROW(sdk->pay("o0", "gems", "", "Gems", "6.001", nullptr, nullptr, nullptr), ArgumentError);
  sdk->pay("o1", "gems", "http://pay", "Gems", "6.50", Noting("paid"), Noting("failed"), Noting("cancelled"));
  const Calls calls = bridge->TakeCalls();
  ASSERT_EQ(calls.size(), 1u);
  // 6.50 is sent as the number 6.5, the numeric serverID of the reported role becomes text, and
  // the missing vipLevel is filled with an empty string.
  for (const char* part :
       {R"("cpOrderID":"o1")", R"("amount":6.5)", R"("count":1)", R"("serverID":"3")", R"("vipLevel":"")"}) {
    EXPECT_NE(calls[0].find(part), std::string::npos) << part;
  }
  Post("onPayCancel", "");
  Post("onLoginFailed", R"({"errMsg":"no"})");
  // The unquoted token makes this invalid JSON. It is logged as such without its content and
  // reaches no callback.
  Post("onLoginSuccess", R"({"token":SECRET})");
  world.Step();
  EXPECT_EQ(Heard() + world.TakeNotes(), "paid() cancelled() error no");
  EXPECT_TRUE(Logged("is no JSON object"));
  EXPECT_FALSE(Logged("SECRET"));
}

TEST_F(ChannelSdk, AnAccountSwitchSendsTheScriptsBackOnceAndAnswersTheNextLogin) {
  // The replaced module raises an error after its note, which must not lead to a second return.
  world.Run(R"(package.loaded['Logic/SDK/Channels/TolvaGame'] = {ReturnToLogin = function() note('back') error('x') end}
    VessikSdk.requestPermission(function() note('permission') end))");
  ManualClock clock;
  const auto awaitReturn = [&] {
    // Three seconds of frame time do not trigger the return. It waits for the clock, which is
    // moved just past one second.
    world.Step(3, 1);
    world.Run("note('waited')");
    clock.AdvanceMS(1001);
    world.Step(2);
    return world.TakeNotes();
  };
  Post("onSwitchAccountSuccess", R"({"uid":"1","token":"t1"})");
  Post("onSwitchAccountSuccess", R"({"uid":"2","token":"t2"})");
  // Two switches within the wait lead to one return, and the later user is the one kept.
  EXPECT_EQ(awaitReturn(), "waited; back");
  EXPECT_EQ(Engine::Preferences::GetInt("TolvaSDKForceLogin"), 1);
  // The kept account answers at once, without a Step. Its name is nil because the switch message
  // had none.
  Login();
  EXPECT_EQ(world.TakeNotes(), "23_2 t2 nil");

  Post("onSwitchAccountSuccess", R"({"uid":"3","token":"t3"})");
  Post("onLogoutSuccess", "");
  Post("onPermissionResult", "0");
  EXPECT_EQ(awaitReturn(), "permission; waited; back");
  // The logout has dropped the kept account, so nothing is answered immediately.
  Login();
  EXPECT_EQ(world.TakeNotes(), "");
}

TEST_F(ChannelSdk, AUserOfAWrongChannelIsRefused) {
  // Replaces the constructor's answer with a channel containing a space, which the contract
  // rejects.
  AnswerByMessage("login", "onLoginSuccess", R"({"uid":7,"token":"t","channelCode":"No Shop"})");
  Login();
  world.Step();
  EXPECT_TRUE(world.TakeNotes().starts_with("error "));
}

TEST_F(ChannelSdk, NothingLeavesInTestModeOrWithoutTheSdk) {
  LoginMgr::SetIsDebug(true);
  TolvaSDKMgr::ReportRole(R"({"gameRoleID":"r1"})", true);
  Engine::InputQueue::PressKey(Engine::Key::Escape);
  world.Step();
  EXPECT_EQ(bridge->TakeCalls().size(), 2u);  // the activity, and its back key

  Engine::Device::Settings().Platform = Engine::PlatformKind::Linux;
  EXPECT_EQ(TolvaSDKMgr::ChannelCode("as it is"), "as it is");
  Engine::Bridge::Install(nullptr);
  EXPECT_THROW(sdk->login(nullptr, nullptr), Engine::NotAvailableError);
}

}  // namespace
}  // namespace QuarnCore::Client
