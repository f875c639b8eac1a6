/*
 * Checks the red-dot cores on their own and then from scripts joined to a test server. In the
 * first half a core is built from lambdas of the fixture, fed through the notify functions it
 * hands out, and judged by a text to which its subscribers append. In the second half a push goes
 * from the server through the client's Update to both cores and comes back as notes of the Lua
 * world. Reading either record empties it, so an expectation covers what has happened since the
 * one before, and the order of calls matters.
 */
#include <gtest/gtest.h>

#include "client/network/vq_net_manage.h"
#include "client/red_dots/red_dot_manager.h"
#include "engine/platform/preferences.h"
#include "net/connector/dovrant_client.h"
#include "protocol/client/chat.h"
#include "protocol/serializer.h"
#include "servers/game_server.h"
#include "support/client/screen_world.h"

namespace QuarnCore::Client::RedDot {
namespace {

namespace Messages = Tabrine::Core::Protocol::Client;

// Its sources know that "asked" is lit; the remote one answers only when the test says so.
class RedDotCores : public testing::Test {
 protected:
  RedPointCoreConfig Config(RelateType relate = RelateType::PARENTS) {
    return RedPointCoreConfig::RedPointCoreConfigBuilder()
        .SetRelateType(relate)
        .SetListenerRemoteStatusChange([] {})
        .SetLocalModuleCoreRequestEntity(
            [](auto& answer) {
              // Only the query for the whole list reports "asked" as lit; the query for one id
              // answers false whatever the id, even for "asked".
              answer(New<States>(States{{"asked", true}}));
            },
            [](auto& id, auto& answer) { answer(id, false); })
        .SetRemoteModuleCoreRequestEntity([](auto&) {}, [this](auto&, auto& answer) { remoteAnswer = answer; })
        .Build();
  }
  template <class Core>
  Ref<Core> Make(RelateType relate = RelateType::PARENTS) {
    const auto core = New<Core>();
    core->InitConfig(Config(relate));
    return core;
  }
  std::string Told() { return std::exchange(told, ""); }

  Engine::TestEngine engine;
  std::string told;
  StatusAction remoteAnswer;
  const StatusAction tell = [this](const std::string& id, bool lit) { told += id + (lit ? "+ " : "- "); };
  // The text of an action id is not known beforehand, so a non-empty one is written as "id" and an
  // empty one leaves the bare sign. The same object serves to subscribe and to look its action id
  // up.
  const Subscriber watcher{[this](const std::string& id, bool lit) { tell(id.empty() ? "" : "id", lit); }};
};

// The digit before the dash is the link to the parent. Lighting "01:1-01:1-01" tells the parent
// "01:1-01" first and then "01", both lit; with a 0 in the last link both are told that they are
// unlit. "0100" merely begins with "01" and is no child of it, and malformed ids such as "-1" or
// "01:" are passed over in silence.
TEST_F(RedDotCores, AChildLightsItsAncestorsUnlessALinkIsCut) {
  const std::pair<const char*, const char*> cases[] = {{"01:1-01:1-01", "01:1-01+ 01+ "},
                                                       {"01:1-01:0-01", "01:1-01- 01- "},
                                                       {"01:0-02", "01- "},
                                                       {"0100", ""},
                                                       {"-1", ""},
                                                       {"a-b", ""},
                                                       {"01:", ""}};
  for (const auto& [lit, expected] : cases) {
    const auto core = Make<RedDotModule>();
    core->Subscrible(std::vector<std::string>{"01", "01:1-01"}, tell);
    // Subscribing tells the current state at once, in the order of the list; taking it here leaves
    // only the effect of the notification for the next check.
    EXPECT_EQ(Told(), "01- 01:1-01- ");
    core->RemoteRedDotNotify()(lit, true);
    EXPECT_EQ(Told(), expected) << lit;
  }
}

TEST_F(RedDotCores, ChangesComeFromOneHandlerAndQueriesFromBoth) {
  const auto core = Make<RedDotModule>();
  const auto list = New<States>(States{{"0100", true}, {"02", true}});
  core->Subscrible("02", tell);
  core->SetRemoteReddotData(list);
  // The same list again brings no second "02+ ".
  core->SetRemoteReddotData(list);
  core->Subscrible("01", tell);
  core->LocalRedDotNotify()("01", false);
  EXPECT_EQ(Told(), "02- 02+ 01+ 01- ");

  core->QueryRedDotStatus("09", tell);
  EXPECT_EQ(Told(), "");
  // Nothing was told while only the local source could have answered false; the remote true then
  // settles "09" as lit.
  remoteAnswer("09", true);
  core->Subscrible("asked", tell);
  core->QueryAllReddotStatus();
  EXPECT_EQ(Told(), "09+ asked- asked+ ");
}

TEST_F(RedDotCores, AWrongConfigurationIsRefusedAndLogged) {
  const std::pair<void (*)(RedPointCoreConfig&), const char*> cases[] = {
      {[](auto& c) { c.ListenerRemoteStatusChange = nullptr; }, "Please set up remote push logic first."},
      {[](auto& c) { c.LocalModuleCoreRequestEntity.reset(); }, "Please set up local request configuration first."},
      {[](auto& c) { c.IdSeparateSign = "--"; }, "id separator is invalid !"},
      {[](auto& c) { c.IdSeparateSign = ":"; }, "Separator cannot be the same !"}};
  for (const auto& [spoil, message] : cases) {
    // Each case spoils a fresh configuration, so the faults do not add up and exactly one message
    // is logged.
    RedPointCoreConfig config = Config();
    spoil(config);
    EXPECT_THROW(New<RedDotModule>()->InitConfig(config), RedDotExceptions);
    EXPECT_EQ(engine.TakeLog(Engine::LogKind::Log), std::vector<std::string>{message});
  }
  EXPECT_THROW(New<NewReddotModule>()->Subscrible("a", watcher), NewRedDotExceptions);
  EXPECT_THROW(Make<RedDotModule>()->Subscrible(" ", tell), RedDotExceptions);
}

// A placeholder takes more than digits: "any" fits "%d", and "EVENT_1001_20004" fits "EVENT_%d"
// with "1001_20004" left over. An empty remainder, one with a space, or a literal that turns up
// twice, as "A_" does in "A_A_1", gives no match.
TEST(RedDotPlaceholders, AreFilledFromWhatTheLiteralsLeave) {
  const std::tuple<const char*, const char*, bool> cases[] = {{"EVENT_1001_20004", "EVENT_%d", true},
                                                              {"A_1_B_2", "A_%d_B_%d", true},
                                                              {"EVENT_", "EVENT_%d", false},
                                                              {"EVENT_1", "EVENT_2", false},
                                                              {"any", "%d", true},
                                                              {"a b", "%d", false},
                                                              {"A_A_1", "A_%d", false},
                                                              {" ", " ", false}};
  for (const auto& [id, entry, matches] : cases) EXPECT_EQ(NewReddotModule::IsStringEqual(id, entry), matches) << id;
}

TEST_F(RedDotCores, EventSubscriptionsOutliveTheCoreAndTheirActionId) {
  auto core = Make<NewReddotModule>();
  core->RemoteRedDotNotify()("B_7", true);
  // "B_7" is already lit and fits "B_%d", so the subscriber hears "id+ " at once. When "A" then
  // goes out, "B_7" still lights the list and the second call says lit again; "C" fits no entry.
  core->Subscrible(EventIds{"A", "B_%d"}, watcher);
  core->RemoteRedDotNotify()("A", false);
  core->RemoteRedDotNotify()("C", true);
  EXPECT_EQ(Told(), "id+ id+ ");

  Make<NewReddotModule>(RelateType::SINGLE)->RemoteRedDotNotify()("A", true);
  core = Make<NewReddotModule>();
  // Subscriptions are kept in a singleton beside the cores, which is why one made through the
  // first core can be taken back through another.
  core->UnSubscribleByActionId(NewReddotDataConfig::INSTANCE().GetActionIdByAction(watcher));
  core->RemoteRedDotNotify()("A", false);
  // The order of the list differs from that at subscribing and the entry is still found: lighting
  // "A" afterwards adds no "+ " to the expected text.
  core->UnSubscrible(EventIds{"B_%d", "A"});
  core->RemoteRedDotNotify()("A", true);
  core->Subscrible(EventIds{"A", " "}, watcher);
  EXPECT_EQ(Told(), "- ");
}

class ScriptedRedDots : public testing::Test {
 protected:
  ScriptedRedDots() {
    client.Connector()->Connect(server.Address(), 10000, nullptr, [](auto&) {});
    PumpUntil([&] { return client.Connector()->Connected.load(); });
    // Only the length of the action id is noted, 36 characters, because its text differs from run
    // to run.
    world.Run(R"(dots = Assets.Scripts.RedDot.RedDotManager.INSTANCE
      function watch(actionId, lit) note(#actionId, lit) end
      dots:InitConfig())");
  }

  void PumpUntil(const std::function<bool()>& done) {
    // The comma runs the client's Update before the condition is tested, so network and world
    // advance together in each step.
    EXPECT_TRUE(world.StepUntil([&] { return client.Update(0.001f), done(); }));
  }
  std::string AwaitNotes() {
    std::string notes;
    PumpUntil([&] { return !(notes += world.TakeNotes()).empty(); });
    return notes;
  }
  void Push(const char* id) {
    const auto push = New<Messages::ClientRedDotNotify>();
    push->s2c_reddotId = id;
    push->s2c_status = true;
    server.Push(push);
  }

  Support::ScreenWorld world;
  // Must be declared before the server, whose initializer takes it.
  const Ref<Tabrine::Core::Serializer> codec = New<Tabrine::Core::Serializer>();
  Support::GameServer server{codec};
  VQNetManage& client = VQNetManage::Instance();
};

TEST_F(ScriptedRedDots, APushReachesTheSubscribersOfBothCoresTwice) {
  world.Run("dots:Subscrible({'01', '02'}, note) dots:NewSubscribleArray({'', '01:1-%d', ' '}, watch)");
  EXPECT_EQ(world.TakeNotes(), "01 false; 02 false; 36 false");
  Push("01:1-05");
  EXPECT_EQ(AwaitNotes(), "01 true; 36 true; 01 true; 36 true");
  world.Run("dots:NewUnSubscribleByAction(watch)");
  Push("01:1-06");
  EXPECT_EQ(AwaitNotes(), "01 true; 01 true");
}

TEST_F(ScriptedRedDots, AnOddIdFromTheServerDoesNotStopTheList) {
  server.OnRequest(TypeOf<Messages::ClientQueryAlLRedDotInfoRequest>(), [](auto&) {
    const auto answer = New<Messages::ClientQueryAlLRedDotInfoResponse>();
    answer->s2c_info = New<States>(States{{"-x", true}, {"y-", true}, {"02", true}});
    return answer;
  });
  // Subscribing has already noted the unlit state; emptying the notes makes the wait below end
  // with the server's answer instead.
  world.Run("dots:Subscrible('02', note) dots:NewSubscribleStr('02', watch) notes = {} dots:QueryAllReddotStatus()");
  EXPECT_EQ(AwaitNotes(), "02 true; 36 true");
}

// The stored preference decides whether a change is news. Text that is no JSON object, or a value
// of -2, does not count as lit, so the change is told; 1 and the text "3" count as lit already and
// nothing is told.
TEST_F(ScriptedRedDots, ALocalChangeIsToldUnlessThePreferenceSaysTheSame) {
  world.Run("dots:Subscrible('01', note) notes = {}");
  const std::pair<const char*, const char*> cases[] = {{"", "01 true"},     {"{", "01 true"},
                                                       {"[1]", "01 true"},  {R"({"01":-2})", "01 true"},
                                                       {R"({"01":1})", ""}, {R"({"01":"3"})", ""}};
  for (const auto& [preference, told] : cases) {
    Engine::Preferences::SetText("reddot_key", preference);
    world.Run("dots:ChangeLocalRedDotStatus('01', true)");
    EXPECT_EQ(world.TakeNotes(), told) << preference;
  }
  // A JSON true in place of a number is an error that reaches the caller.
  Engine::Preferences::SetText("reddot_key", R"({"01":true})");
  EXPECT_THROW(RedDotManager::INSTANCE()->ChangeLocalRedDotStatus("01", true), FormatError);
}

}  // namespace
}  // namespace QuarnCore::Client::RedDot
