/*
 * Takes the client's Lua scripts through a zipped update, a guest login, the choice of a server
 * and the entry into the game, then cuts the line and has it restored. The scripts report their
 * progress with note, and the test waits for those notes in order, so that one expected string
 * checks the whole chain. The game server and the web server belong to the test and must be set up
 * before the scripts are given their addresses.
 */
#include <gtest/gtest.h>

#include "protocol/client/session.h"
#include "protocol/serializer.h"
#include "resources/packing/game_packer.h"
#include "servers/account_service.h"
#include "servers/game_server.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

namespace Session = Tabrine::Core::Protocol::Client;

// PACKAGES is read when the local zip has been unpacked, so the test has to set that global before
// then. The forced update waits for the unpacking, and StartGameContinue is handed on as its
// continuation.
constexpr const char* kRoadUpdate = R"(
  local updates = AssetMgr.HotUpdate.HotUpdateMgr.instance
  hotUpdateCtrl = {Destroy = function() note("update screen gone") end}
  updates:DecompressLocalZip(function()
    updates:DoActionForce(PACKAGES, GameFramework.Lua2Kwend.StartGameContinue, nil, nil, error, error)
  end, error))";

// Each login step starts in the callback of the one before, because it needs that answer: the
// account gives the id and token, the list gives the address and server id. This also fixes the
// order of the notes. In askInVain it is the failed request itself that calls ReConnect.
constexpr const char* kRoadGame = R"(
  local net = VQNetManage.Instance
  function ask(text)
    local body = LuaOutputStream()
    body:PutUTF(text)
    net:RequestBinary(QuarnCore.IO.BinaryMessage.FromSegment(7001, body:ToArray()), function(failure, reply)
      note(failure and failure.Message or LuaInputStream(reply:ToArray()):GetUTF())
    end)
  end
  function askInVain()
    net:Request(QuarnCore.IO.ISerializable.Create("Tabrine.Core.Protocol.Client.ClientGetRoleListRequest"), function(failure)
      note(failure.Message)
      GameSceneMgr.Instance:ReConnect()
    end)
  end
  function OnLuaStarting()
    EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function() note("disconnected") end)
    LoginMgr.login_url, LoginMgr.secretKey = SERVICE, "key"
    LoginMgr.GuestLogin("guest", function(account)
      note("login", account.s2c_code)
      LoginMgr.GetServerUrl(false, function(list)
        local server = list.servers[0]
        note(server.name)
        LoginMgr.EnterServerRequest(server.address, account.s2c_accountUUID, account.s2c_token, 0, function(answer)
          note("session", answer.s2c_sessionId)
          LoginMgr.EnterGameRequest(nil, account.s2c_accountUUID, server.serverid, function(game)
            note("entered", game.s2c_serverId)
            ask("echo")
          end)
        end)
      end)
    end)
  end)";

TEST(WholeRoad, ScriptsTakeTheClientThroughUpdateLoginALostLineAndBack) {
  std::atomic<int> entries = 0;
  Support::GameServer game(New<Tabrine::Core::Serializer>());
  game.OnLogin([](const Support::GameServer::Message& message) {
    const auto login = As<Session::ClientEnterServerRequest>(message);
    const auto answer = New<Session::ClientEnterServerResponse>();
    answer->s2c_sessionId = 5;
    if (login->c2s_token != Support::AccountService::TokenOf("account-guest")) answer->s2c_code = 500;
    return answer;
  });
  game.OnRequest(TypeOf<Session::ClientEnterGameRequest>(), [&](const Support::GameServer::Message& message) {
    const auto answer = New<Session::ClientEnterGameResponse>();
    answer->s2c_serverId = As<Session::ClientEnterGameRequest>(message)->c2s_serverID;
    // The comparison adds 1 for server "1" and 0 for another id, so a wrong id from the server
    // list would leave the count short.
    entries += answer->s2c_serverId == "1";
    return answer;
  });
  game.Echo(7001);
  Support::HttpServer web;
  Support::AccountService::Serve(web, "key", Support::AccountService::ServerList("errcode hills", game.Address()));

  Support::ShellWorld world;
  Support::FileTree sources = world.WithLeastGame(
      {{"lua/HotUpdate/HotUpdateCtrl.lua", kRoadUpdate}, {"lua/Startup/StartupCtrl.lua", "note('the old game')"}});
  world.Load(sources);
  // Only the tree that is packed as version 2 gets the new startup script. If the installed one
  // ran instead, "the old game" would turn up among the notes.
  sources["lua/Startup/StartupCtrl.lua"] = kRoadGame;
  Support::WriteTree(world.Folder + "/next", sources);
  web.ServeFolder("/files/", world.Folder);
  world.Scripts().SetGlobal("PACKAGES",
                            AssetMgr::GamePacker::PackUpdate({world.Folder + "/next", "2"}, world.Folder + "/streaming",
                                                             world.Folder + "/2.zip", web.Url("/files/2.zip")));
  world.Scripts().SetGlobal("SERVICE", web.Url());

  ASSERT_EQ(world.AwaitNotes(6), "update screen gone; login 200; errcode hills; session 5; entered 1; echo");
  EXPECT_EQ(world.Eval("GameFramework.Lua2Kwend.GetResVersion()"), "2");

  world.Run("askInVain()");
  // The request has to be under way when the line is cut, so that it fails with "closed" and its
  // callback reconnects. One entry from the login and one from the reconnection make the two that
  // are expected below.
  game.Cut();
  EXPECT_EQ(world.AwaitNotes(), "closed");
  EXPECT_TRUE(world.StepUntil([&] { return world.Eval("GameSceneMgr.Instance.Reconnecting") == "false"; }, 0));
  EXPECT_EQ(entries, 2);  // no game time has passed, so the drop was not taken for a failed attempt
  world.Run("ask('again')");
  EXPECT_EQ(world.AwaitNotes(), "again");
  EXPECT_EQ(world.WholeLog().find("token-of"), std::string::npos);
}

}  // namespace
}  // namespace QuarnCore::Client
