/*
 * Checks what becomes of the line to the game server when it falls silent, drops or is replaced,
 * and when a reconnect goes on or ends. Scripts defined by the fixture connect, ask and note what
 * they are told. Two times are kept apart: Step passes game time, which delayed attempts wait for,
 * and ManualClock drives the time-outs of requests.
 */
#include <gtest/gtest.h>

#include "client/account/data_mgr.h"
#include "client/network/game_scene_mgr.h"
#include "core/time/clock.h"
#include "protocol/client/session.h"
#include "protocol/serializer.h"
#include "servers/game_server.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

class Reconnect : public testing::Test {
 protected:
  Reconnect() {
    server.OnLogin([](auto&) { return New<Tabrine::Core::Protocol::Client::ClientEnterServerResponse>(); });
    world.Launch();
    world.Scripts().SetGlobal("ADDRESS", server.Address());
    // No test lets the server answer route 7009, so askInVain ends by time-out or with the line.
    world.Run(R"(net, scenes = VQNetManage.Instance, GameSceneMgr.Instance
      EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function() note("disconnected") end)
      function connect() LoginMgr.EnterServerRequest(ADDRESS, "a", "t", 0, function() note("in") end) end
      function askInVain(callback) net:RequestBinary(QuarnCore.IO.BinaryMessage.FromRoute(7009), callback) end)");
  }

  // No game time passes, so no delayed attempt begins.
  bool AwaitLine(bool up) {
    return world.StepUntil([up] { return VQNetManage::Instance().IsGateSocketConnected() == up; }, 0);
  }

  Support::GameServer server{New<Tabrine::Core::Serializer>()};
  Support::ShellWorld world;
};

TEST_F(Reconnect, ALineWhoseServerAnswersIsKeptAndASilentOneIsNone) {
  ManualClock clock;
  world.Run("connect()");
  ASSERT_EQ(world.AwaitNotes(), "in");
  const auto reconnectOnceARequestIsLate = [&](bool answersOthers) {
    world.Run("askInVain(function(failure) note(failure.Timeout, net.NetClient.IsConnected) scenes:ReConnect() end)");
    if (answersOthers) {
      server.Echo(7010);
      world.Run("net:RequestBinary(QuarnCore.IO.BinaryMessage.FromRoute(7010), function() note('answered') end)");
      EXPECT_EQ(world.AwaitNotes(), "answered");
    }
    // 21 s pass in steps of 3 s, as one long leap is not counted as waiting; the request times out
    // while the line is still up.
    for (int check = 0; check < 7; ++check) {
      clock.AdvanceMS(3000);
      world.Step(1, 0);
    }
    EXPECT_EQ(world.TakeNotes(), "true true");
  };
  // An answer to another request shows that the server lives, so ReConnect keeps the line; without
  // one it begins again.
  reconnectOnceARequestIsLate(true);
  EXPECT_EQ(world.Eval("scenes.Reconnecting, net.NetClient.IsConnected"), "false true");
  reconnectOnceARequestIsLate(false);
  EXPECT_EQ(world.Eval("scenes.Reconnecting"), "true");
}

TEST_F(Reconnect, AnAttemptThatLosesItsLineCountsAlsoWhenAScriptAsksAgain) {
  DataMgr::Instance().AccountData()->ServerAddress = server.Address();
  world.Run("scenes:ReConnect()");
  ASSERT_TRUE(AwaitLine(true));
  world.Run("askInVain(function() scenes:ReConnect() end)");
  server.Cut();
  ASSERT_TRUE(AwaitLine(false));
  // The lost request calls ReConnect while an attempt is under way. With no game time passed the
  // next attempt has not begun; the 1.25 s below let it start.
  world.Step(5, 0);
  EXPECT_EQ(world.Eval("scenes.Reconnecting, net.server_connecting"), "true false");
  world.Step(5, 0.25f);
  EXPECT_TRUE(AwaitLine(true));
}

TEST_F(Reconnect, AnEntryDuringAnAttemptHasItsOwnEndAndEndsTheReconnect) {
  // Without a handshake the connector is up while the line is not ready, so the entry below falls
  // into a running attempt.
  server.AnswerHandshakes = false;
  DataMgr::Instance().AccountData()->ServerAddress = server.Address();
  world.Run("scenes:ReConnect()");
  ASSERT_TRUE(world.StepUntil([&] { return server.ClientCount() > 0 && VQNetManage::Instance().IsConnectorUp(); }, 0));
  world.Run("LoginMgr.EnterGameRequest(nil, 'a', '1', error)");
  server.Cut();
  EXPECT_EQ(world.AwaitNotes(), "disconnected");
  EXPECT_EQ(world.Eval("scenes.Reconnecting"), "false");
}

TEST_F(Reconnect, TheEndOfTheOldLineIsNoFailureOfTheConnectThatFollowsIt) {
  world.Run("connect()");
  ASSERT_EQ(world.AwaitNotes(), "in");
  ASSERT_TRUE(AwaitLine(true));
  // Both calls run in one script, so the old line's end may be told after the new connect was
  // asked for.
  world.Run("LoginMgr.DisConnertor() connect()");
  EXPECT_EQ(world.AwaitNotes(), "in");

  ASSERT_TRUE(AwaitLine(true));
  // Nothing is expected to listen on port 1, so this connect really fails and must say so.
  world.Run("LoginMgr.DisConnertor() ADDRESS = '127.0.0.1:1' connect()");
  EXPECT_EQ(world.AwaitNotes(), "disconnected");
}

TEST_F(Reconnect, TheEngineMayEndWhileRequestsWait) {
  world.Run("connect()");
  ASSERT_EQ(world.AwaitNotes(), "in");
  // A binary request, an entry, a web login and a countdown are left open when the engine
  // restarts; afterwards the server must see no client.
  world.Run(R"(askInVain(function() scenes:ReConnect() end)
    LoginMgr.EnterGameRequest(nil, "a", "1", error)
    LoginMgr.login_url = "http://" .. ADDRESS
    LoginMgr.GuestLogin("u", error)
    GameFramework.TimeManager.SetCountDown(9, error, error))");
  world.Restart();
  EXPECT_TRUE(world.StepUntil([&] { return server.ClientCount() == 0; }));
}

}  // namespace
}  // namespace QuarnCore::Client
