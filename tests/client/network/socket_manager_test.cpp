/*
 * Checks the network manager that scripts and client share: who is told of its states, how open
 * requests end, how failed responses get their texts, and how pushes reach scripts. The fixture
 * starts a game server and a shell and notes events in script; enter(option) sends one request and
 * notes the failure's message, or the response's text in angle brackets, so the two can be told
 * apart. Server handlers may run beside the test, so flags they share with it are atomic.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "client/account/data_mgr.h"
#include "client/network/game_scene_mgr.h"
#include "client/network/http/text_download.h"
#include "core/time/clock.h"
#include "engine/scene/scene_object.h"
#include "protocol/client/session.h"
#include "protocol/serializer.h"
#include "servers/game_server.h"
#include "servers/http_server.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

namespace Session = Tabrine::Core::Protocol::Client;

// It writes down the state with both connection flags and then throws, so a test in which it is
// told something also checks that a failing observer stops nothing.
struct FailingObserver final : IOrvelNetObserver {
  void OnNetStateChanged(const VQNetManage::NetEventData& data) override {
    const VQNetManage& net = VQNetManage::Instance();
    heard += FormatText("{0}:{1},{2} ", static_cast<int>(data.State), net.IsGameSocketConnected(),
                        net.IsGateSocketConnected());
    throw IOError("observer");
  }
  std::string heard;
};

class SocketManager : public testing::Test {
 protected:
  SocketManager() {
    server.OnLogin([](auto&) { return New<Session::ClientEnterServerResponse>(); });
    world.Launch();
    world.Scripts().SetGlobal("ADDRESS", server.Address());
    world.Run(R"(net = VQNetManage.Instance
      EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function(_, data) note("disconnected", data[1].reason) end)
      EventManager.Subscribe(GameEvent.EVENT_SYS_NOTWORK_KICKED, function() note("kicked") end)
      EventManager.Subscribe("Event.Floating.ShowErrorTips", function(_, data) note(data[1].code, data[1].msg) end)
      function enter(option)
        local request = QuarnCore.IO.ISerializable.Create("Tabrine.Core.Protocol.Client.ClientEnterGameRequest")
        request.c2s_serverID = "7"
        net:Request(request, function(failure, response) note(failure and failure.Message or "<" .. response.s2c_msg .. ">") end, option)
      end)");
  }

  void Connect() {
    world.Run("LoginMgr.EnterServerRequest(ADDRESS, 'a', 't', 0)");
    ASSERT_TRUE(world.StepUntil([] { return Net().IsGateSocketConnected(); }));
  }
  static VQNetManage& Net() { return VQNetManage::Instance(); }

  Support::GameServer server{New<Tabrine::Core::Serializer>()};
  Support::ShellWorld world;
};

TEST_F(SocketManager, ObserversHearFirstMayFailAndALaterDropFiresNoDisconnect) {
  const auto observer = New<FailingObserver>();
  Net().AttachObserverGame(observer);
  Net().AttachObserverGame(observer);
  Connect();
  EXPECT_FALSE(Net().server_connecting);
  server.Kick("enough");
  EXPECT_EQ(world.AwaitNotes(), "kicked");
  // Though attached twice, the observer hears each state once: 0 while the gate is not yet
  // connected, 1 when it is. The kick adds no entry and no "disconnected" note.
  EXPECT_EQ(observer->heard, "0:True,False 1:False,True ");
  EXPECT_FALSE(Net().IsGateSocketConnected());
}

TEST_F(SocketManager, AnErrorOnALiveConnectionLosesNothing) {
  Connect();
  // Both a task that throws and a push with an unknown route go to the log, and the connection
  // stays.
  Net().Connector()->QueueTask([] { throw FormatError("no such answer"); });
  world.Step(2);
  EXPECT_NE(world.WholeLog().find("no such answer"), std::string::npos);
  server.Push(IO::BinaryMessage::FromRoute(999'999));
  EXPECT_TRUE(world.StepUntil([&] { return world.WholeLog().find("Msg ID: 999999") != std::string::npos; }));
  EXPECT_TRUE(Net().IsGateSocketConnected());
}

TEST_F(SocketManager, ANewClientClosesTheOldOneAndHearsNoMoreOfIt) {
  const auto observer = New<FailingObserver>();
  Connect();
  Net().AttachObserverGame(observer);
  // Holding the old client keeps its address in use, so the comparison below cannot match a new
  // client in the same place.
  const auto old = Net().NetClient();
  // The request is still open when the client is replaced, so it ends with "closed"; the observer
  // hears nothing of the old line's end.
  world.Run("enter() net:InitNetWork()");
  EXPECT_TRUE(world.StepUntil([&] { return server.ClientCount() == 0; }));
  world.Step();
  EXPECT_EQ(world.TakeNotes(), "closed");
  EXPECT_EQ(observer->heard, "");
  EXPECT_NE(Net().NetClient(), old);
  Connect();
}

// The line has ended, which no frame has told yet. So leaving ends inside the call what was asked since.
TEST_F(SocketManager, AClientOutlastsTheCallInWhichItIsReplaced) {
  // It waits without stepping a frame, at most 50,000 times 100 microseconds, or about 5 s.
  const auto awaitLine = [&](bool isUp) {
    for (int wait = 0; Net().IsConnectorUp() != isUp && wait < 50'000; ++wait) {
      if (!isUp) server.Cut();  // again, as it may not have seen the line yet
      usleep(100);
    }
  };
  server.AnswerHandshakes = false;
  world.Run("LoginMgr.EnterServerRequest(ADDRESS, 'a', 't', 0)");
  awaitLine(true);
  awaitLine(false);
  const WeakRef<VQNetManage::NetworkClient> client = Net().NetClient();
  bool outlasts = false;
  // Disconnect runs this callback from within its own call. InitNetWork replaces the client there,
  // and freeing it at once would leave that call on a dead object. outlasts begins false, so a
  // callback that does not run fails the test too.
  Net().Request(New<Session::ClientPing>(), [&](auto&, auto&) {
    Net().InitNetWork();
    outlasts = !client.expired();
  });
  Net().Disconnect();
  EXPECT_TRUE(outlasts);
}

TEST_F(SocketManager, FailedResponsesGetTheirTextsFromTheScriptsAndBecomeTips) {
  std::atomic<int32_t> code = 555;
  server.OnRequest(TypeOf<Session::ClientEnterGameRequest>(), [&](auto&) {
    const auto answer = New<Session::ClientEnterGameResponse>();
    answer->s2c_code = code;
    answer->s2c_msg = "";
    return answer;
  });
  GameSceneMgr::Instance().InitNetWork();
  Connect();
  world.Run("enter()");
  EXPECT_EQ(world.AwaitNotes(), "<>");

  // Texts are looked up by response type and code: 555 has its own, and 556 falls back to entry
  // 500 of the general response type. Before the table exists the text stays empty.
  world.Run(R"(MessageCodeAttribute = {["QuarnMMO.Protocol.Response"] = {[500] = "default"},
                                       ["Tabrine.Core.Protocol.Client.ClientEnterGameResponse"] = {[555] = "listed"}}
    enter({}))");
  EXPECT_EQ(world.AwaitNotes(2), "555 listed; <listed>");
  code = 556;
  world.Run("enter(VQNetManage.PackExtData(true, false))");
  EXPECT_EQ(world.AwaitNotes(), "<default>");
}

TEST_F(SocketManager, WhoLooksAwayForAMinuteStillGetsHisAnswers) {
  std::atomic<bool> asked, answers;
  // It runs in the server's handlers: asked tells the test that the request has arrived, and the
  // reply is held until answers is set.
  const auto holdBack = [&] {
    for (asked = true; !answers;) std::this_thread::yield();
  };
  server.OnRequest(TypeOf<Session::ClientEnterGameRequest>(), [&](auto&) {
    holdBack();
    return New<Session::ClientEnterGameResponse>();
  });
  Support::HttpServer web;
  web.Handle("/news", [&](auto&) { return holdBack(), Support::HttpServer::Reply::Ok("news"); });
  world.Scripts().SetGlobal("NEWS", web.Url("/news"));
  Engine::SceneObject::Create("texts")->Add<BattleData>();
  ManualClock clock;
  Connect();
  const std::pair<const char*, const char*> kWaits[] = {
      {"enter()", "<成功>"},
      {"BattleData.Inst:DownObject(NEWS, note, note)", "news"},
  };
  for (const auto& [script, answer] : kWaits) {
    asked = answers = false;
    world.Run(script);
    EXPECT_TRUE(world.StepUntil([&] { return asked.load(); }));
    // One leap of a minute within a single frame must not time the request out, unlike the same
    // wait spread over several frames.
    clock.AdvanceMS(60'000);
    world.Step();
    EXPECT_EQ(world.TakeNotes(), "") << script;
    answers = true;
    EXPECT_EQ(world.AwaitNotes(), answer);
  }
}

TEST_F(SocketManager, ScriptsAddAndRemoveHandlersOfRequests) {
  // heard is global so that the later Run hands over the very same function for removal.
  world.Run(R"(function heard(route) note(route) end
    for _, event in ipairs{"OnBeforeRequest", "OnRequestStart", "OnRequestEnd"} do net["add_" .. event](net, heard) end)");
  const auto raise = [] {
    Net().OnBeforeRequest("before", Any());
    Net().OnRequestStart("start", Any());
    Net().OnRequestEnd("end", 0, "", nullptr, Any());
  };
  raise();
  world.Run("net:remove_OnRequestStart(heard)");
  raise();
  EXPECT_EQ(world.TakeNotes(), "before; start; end; before; end");
}

TEST_F(SocketManager, PushesReachScriptsAsBytesAndAsFields) {
  Connect();
  world.Run(R"(net:ListenBinary(7002, function(push) note(push.Route, push:ToArray()) end)
    net:Listen("Tabrine.Core.Protocol.Client.ClientRedDotNotify", function(push) note(push.s2c_reddotId, push.other) end))");
  server.Push(IO::BinaryMessage::FromSegment(7002, {New<IO::ByteArray>(IO::ByteArray{'h', 'i'}), 0, 2}));
  EXPECT_EQ(world.AwaitNotes(), "7002 hi");
  // An unknown field reads as nil but cannot be set, and a known one refuses a value of the wrong
  // type.
  world.Run(R"(push = QuarnCore.IO.ISerializable.Create("Tabrine.Core.Protocol.Client.ClientRedDotNotify")
    push.s2c_reddotId = "bag"
    assert(not pcall(function() push.other = 1 end))
    note(select(2, pcall(function() push.s2c_reddotId = {} end)):match("bad argument.*")))");
  EXPECT_EQ(world.TakeNotes(), "bad argument #1 to 's2c_reddotId' (text expected, got table)");
  server.Push(world.Scripts().GetGlobal("push").As<Support::GameServer::Message>());
  EXPECT_EQ(world.AwaitNotes(), "bag nil");
}

TEST_F(SocketManager, AReconnectGivesUpAfterSevenFailures) {
  // Three ways to fail: no address, one without a port and one where nothing is expected to
  // listen. An attempt must count even if no line could be opened.
  for (const Text& address : {Text(), Text("no port"), Text("127.0.0.1:1")}) {
    DataMgr::Instance().AccountData()->ServerAddress = address;
    world.Run("GameSceneMgr.Instance:ReConnect()");
    EXPECT_TRUE(GameSceneMgr::Instance().Reconnecting());
    // Steps of 0.25 s let the delays between attempts pass.
    EXPECT_TRUE(world.StepUntil([] { return !GameSceneMgr::Instance().Reconnecting(); }, 0.25f));
    EXPECT_EQ(world.Eval("#notes"), "8") << address.value_or("none");  // each attempt, and the end
    world.TakeNotes();
  }
}

}  // namespace
}  // namespace QuarnCore::Client
