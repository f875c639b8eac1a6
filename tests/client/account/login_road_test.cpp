#include "client/account/login_road.h"

#include <gtest/gtest.h>

#include "client/network/vq_net_manage.h"
#include "core/time/clock.h"
#include "protocol/client/session.h"
#include "protocol/serializer.h"
#include "servers/game_server.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

namespace Session = Tabrine::Core::Protocol::Client;

// Each server has its own way with clients, and scripts know its address by that name. Nobody listens at GONE.
class LoginRoadTest : public testing::Test {
 protected:
  struct Server : Support::GameServer {
    explicit Server(int32_t loginCode, int32_t entryCode) : GameServer(New<Tabrine::Core::Serializer>()) {
      OnLogin([=](auto&) { return Answer<Session::ClientEnterServerResponse>(loginCode); });
      OnRequest(TypeOf<Session::ClientEnterGameRequest>(),
                [=](auto&) { return Answer<Session::ClientEnterGameResponse>(entryCode); });
    }
    // Without a code there is none.
    template <class Response>
    static Ref<Response> Answer(int32_t code) {
      const auto answer = code > 0 ? New<Response>() : nullptr;
      if (answer) answer->s2c_code = code;
      return answer;
    }
  };

  LoginRoadTest() {
    closing.HangUpAfterHandshake = true;
    silent.AnswerHandshakes = false;
    world.Launch();
    world.Run("GONE, names = '127.0.0.1:1', {}");
    const std::pair<const char*, Server&> kNames[] = {{"OPEN", open},       {"REFUSING", refusing}, {"FULL", full},
                                                      {"CLOSING", closing}, {"SILENT", silent},     {"MUTE", mute}};
    for (const auto& [name, server] : kNames) {
      world.Run(FormatText("{0} = '{1}' names[{0}] = '{0}'", name, server.Address()));
    }
    world.Run(R"(reconnector, leave = GameSceneMgr.Instance, LoginMgr.DisConnertor
      EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function()
        note("disconnected")
        local react = onEnd
        onEnd = nil
        if react then react() end
      end)
      function login(server, next)
        LoginMgr.EnterServerRequest(server, "a", "t", 0, function(answer)
          note(names[server], answer.s2c_code)
          if next then next() end
        end)
      end
      function enter() LoginMgr.EnterGameRequest(nil, "a", "1", function() note("entered") end) end
      function reconnect() reconnector:ReConnect() end)");
  }

  ManualClock clock;
  Server open{200, 200}, refusing{403, 200}, full{200, 504}, closing{200, 200}, silent{200, 200}, mute{200, 0};
  Support::ShellWorld world;
};

TEST_F(LoginRoadTest, WhateverBeginsEndsOnceAndANewLoginTakesThePlaceOfAll) {
  struct {
    const char *script, *notes;
    const char* later = "";  // once every request is too late
  } const kCases[] = {
      {"login(OPEN, enter)", "OPEN 200; entered"},
      {"login(SILENT)", "disconnected"},
      {"login(FULL, enter)", "FULL 200"},
      {"login(MUTE, enter)", "MUTE 200", "disconnected"},
      {"login(CLOSING, enter)", "CLOSING 200; disconnected"},
      {"enter()", "disconnected"},
      {"login(SILENT) leave()", "disconnected"},
      {"login(SILENT) VQNetManage.Instance:InitNetWork()", "disconnected"},
      {"login(OPEN, function() login(SILENT) VQNetManage.Instance:InitNetWork() end)", "OPEN 200; disconnected"},
      // One after another.
      {"login(REFUSING, function() login(OPEN, enter) end)", "REFUSING 403; OPEN 200; entered"},
      {"login(REFUSING, function() login(GONE) end)", "REFUSING 403; disconnected"},
      {"login(OPEN, function() enter() login(REFUSING) end)", "OPEN 200; REFUSING 403"},
      {"login(SILENT) login(OPEN)", "OPEN 200"},
      {"login(GONE) onEnd = function() login(GONE) end", "disconnected; disconnected"},
      {"login(CLOSING, enter) onEnd = function() login(OPEN) end", "CLOSING 200; disconnected; OPEN 200"},
      // The stored server is that of the last login.
      {"login(OPEN, function() leave() LoginMgr.QuickLogin(function() note('back') end) end)", "OPEN 200; back"},
      {"login(FULL, function() leave() LoginMgr.QuickLogin(error) end)", "FULL 200; disconnected"},
      {"login(REFUSING, function() leave() reconnect() end)", "REFUSING 403; disconnected"},
      {"login(FULL, function() leave() reconnect() end)", "FULL 200; disconnected"},
      {"login(GONE) onEnd = function() reconnect() leave() end", "disconnected; disconnected"},
      {"login(GONE) onEnd = function() reconnect() login(OPEN, leave) end", "disconnected; OPEN 200"},
      {"login(SILENT) reconnect()", "disconnected"},
  };
  for (const auto& [script, notes, later] : kCases) {
    // Only those may run out of it.
    LoginRoad::Instance().TimeoutMS = std::string_view(notes) == "disconnected" ? 100 : 15000;
    world.Run(script);
    const auto count = std::ranges::count(std::string_view(notes), ';') + 1;
    const bool endsLater = *later != 0;
    world.StepUntil(
        [&] {
          const bool waits = !endsLater && VQNetManage::Instance().Connector().AwaitsResponse();
          return !waits && std::stoi(world.Eval("#notes")) >= count;
        },
        0.25f);
    world.Step(10, 0.25f);
    EXPECT_EQ(world.TakeNotes(), notes) << script;
    for (int check = 0; check < 7; ++check) {
      clock.AdvanceMS(3000);
      world.Step(2, 0.25f);
    }
    EXPECT_EQ(world.TakeNotes(), later) << script;
    EXPECT_EQ(world.Eval("reconnector.Reconnecting, VQNetManage.Instance.server_connecting"), "false false") << script;
    world.Run("leave()");
    world.Step(2);
    EXPECT_EQ(world.TakeNotes(), "") << script;
  }
}

}  // namespace
}  // namespace QuarnCore::Client
