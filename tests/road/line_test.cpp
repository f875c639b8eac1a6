// The sample game's care for its line to the game server, on a clock that the test moves.

#include <gtest/gtest.h>

#include <atomic>

#include "client/network/vq_net_manage.h"
#include "core/text/encoding.h"
#include "core/time/clock.h"
#include "protocol/client/session.h"
#include "protocol/serializer.h"
#include "servers/sample_servers.h"
#include "support/client/shell_world.h"

namespace Road {
namespace {

using namespace QuarnCore;
using namespace Tabrine::Core::Protocol::Client;

// Each Await holds the flow until its answer callback is called, so the ping goes out only after
// both logins, and the note is written only once the ping is answered. SERVER has to be set before
// this runs.
constexpr const char* kVisit = R"(
  local Flow, Line = require "Game/Flow", require "Game/Line"
  Flow.Start(function()
    Flow.Await(function(answer) LoginMgr.EnterServerRequest(SERVER, "player", "token", 0, answer) end)
    Flow.Await(function(answer) LoginMgr.EnterGameRequest(nil, "player", "1", answer) end)
    Line.KeepUp()
    Line.Request("ClientPing", {})
    note("answered")
  end))";

TEST(LineTest, AsksAgainOnANewLineWhereThisOneHasFallenSilent) {
  ManualClock clock;
  std::atomic<int> logins{0}, pings{0};
  Support::GameServer server(New<Tabrine::Core::Serializer>());
  // The comma counts the login and then returns the response.
  server.OnLogin([&](const auto&) { return ++logins, New<ClientEnterServerResponse>(); });
  server.OnRequest(TypeOf<ClientEnterGameRequest>(), [](const auto&) { return New<ClientEnterGameResponse>(); });
  // On the first login a ping is counted but gets no reply, which makes the line look silent;
  // after a second login it is answered.
  server.OnRequest(TypeOf<ClientPing>(),
                   [&](const auto&) { return ++pings, logins > 1 ? New<ClientPong>() : nullptr; });

  Support::ShellWorld world;
  Support::FileTree scripts;
  // The sample's own scripts are loaded, so the behaviour under test is theirs.
  for (const char* name : {"lua/Game/Flow.lua", "lua/Game/Line.lua", "lua/HotUpdate/Program.lua"}) {
    scripts[name] = CUtils::ReadAllText(Support::SampleFolder() + "/sources/" + name);
  }
  world.Launch(scripts);
  world.Scripts().SetGlobal("SERVER", server.Address());
  world.Run(kVisit);
  // The ping has to arrive before the clock moves, because the loop below stops as soon as no
  // response is awaited.
  ASSERT_TRUE(world.StepUntil([&] { return pings == 1; }, 0));
  while (Client::VQNetManage::Instance().Connector()->AwaitsResponse()) clock.AdvanceMS(1000), world.Step();
  ASSERT_TRUE(world.StepUntil([&] { return pings == 2; }, 0));
  // The second ping came over a new login, and the script's single request was answered without
  // the script asking again.
  ASSERT_EQ(logins, 2);
  EXPECT_EQ(world.AwaitNotes(), "answered");
}

}  // namespace
}  // namespace Road
