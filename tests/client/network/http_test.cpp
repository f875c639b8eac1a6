/*
 * Runs the HTTP helpers against a local server: a component that works through a queue of
 * requests, one that can send itself again, and the downloads offered to scripts. The fixture's
 * callbacks note answers as id, result and content in results, and Await steps frames until enough
 * have come, then hands them over and empties the list.
 */
#include <gtest/gtest.h>

#include "client/network/http/http_request.h"
#include "client/network/http/tessen_http_request.h"
#include "client/network/http/text_download.h"
#include "engine/scene/scene_object.h"
#include "servers/http_server.h"
#include "support/client/screen_world.h"
#include "support/engine/probe.h"

namespace QuarnCore::Client {
namespace {

class QueuedHttp : public testing::Test {
 protected:
  using Reply = Support::HttpServer::Reply;

  QueuedHttp() {
    server.Handle("/echo", [](const auto& request) { return Reply::Ok(request.body); });
    server.Handle("/gone", [](const auto&) { return Reply::Status(404, "no such page"); });
    server.Handle("/slow", [](const auto&) { return Reply{"", true}; });
  }

  // In these tests the result reads 0 for an answer, 1 for a time-out and 2 for an error status.
  HttpRequest::Response Noting() {
    return [this](const HttpRequest::ResponseData& it) {
      results.push_back(FormatText("{0} {1} {2}", it.MsgId, static_cast<int>(it.Result), it.Content));
    };
  }
  std::vector<std::string> Await(size_t count) {
    // Frames of zero length let answers come in while no game time runs down.
    world.StepUntil([&] { return results.size() >= count; }, 0);
    return std::exchange(results, {});
  }

  // Members end in reverse order, so server and results are still there while the world ends.
  Support::HttpServer server;
  std::vector<std::string> results;
  Support::ScreenWorld world;
  const Ref<HttpRequest> http = Engine::SceneObject::Create("http")->Add<HttpRequest>();
};

using Results = std::vector<std::string>;

TEST_F(QueuedHttp, RequestsRunInTurnAlsoAfterAFailingCallback) {
  // The comma notes the call before it throws; the queue must still go on to the next request.
  http->RequestGet(
      server.Url("/echo"), 0, [&](auto&) { results.push_back("fails"), throw IOError("callback"); }, false);
  http->RequestPost(server.Url("/echo"), HttpRequest::Form{{"a", "1"}, {"b", "2"}}, 1, Noting(), false);
  http->RequestPost(server.Url("/gone"), std::string("{}"), 2, Noting(), false);
  http->RequestGet(server.Url("/gone"), 3, Noting(), false);
  // A refused POST gives the status and a refused GET the page's text.
  EXPECT_EQ(Await(4), (Results{"fails", "1 0 a=1&b=2", "2 2 HTTP 404", "3 2 no such page"}));
  EXPECT_EQ(server.Requests()[2].Header("Content-Type"), "application/json");
  world.Step(2, 20);
  EXPECT_EQ(results, Results());
}

TEST_F(QueuedHttp, ATimeOutFreesTheSlotAndANewRequestOvertakesTheQueue) {
  http->RequestGet(server.Url("/slow"), 1, Noting(), false);
  http->RequestGet(server.Url("/echo"), 2, Noting(), false);
  // One frame of 10 s times out /slow. Request 3 then takes the free slot, ahead of 2, which has
  // waited longer.
  world.Step(1, 10);
  http->RequestGet(server.Url("/echo"), 3, Noting(), false);
  EXPECT_EQ(Await(3), (Results{"1 1 ", "3 0 ", "2 0 "}));
}

TEST_F(QueuedHttp, ARequestHasItsTimeHoweverLongTheFrameIsThatBeginsIt) {
  Engine::SceneObject::Create("player")->Add<Engine::Probe>([&](auto&, const std::string& call) {
    if (call == "start") http->RequestGet(server.Url("/echo"), 1, Noting(), false);
  });
  // The probe asks inside this 20 s frame, whose length must not be charged to the request.
  world.Step(1, 20);
  EXPECT_EQ(Await(1), Results{"1 0 "});
}

TEST_F(QueuedHttp, DestroyedFromItsCallbackItStartsNoMore) {
  http->RequestGet(
      server.Url("/echo"), 1, [&](auto&) { http->Destroy(); }, false);
  http->RequestGet(server.Url("/echo"), 2, Noting(), false);
  EXPECT_TRUE(world.StepUntil([&] { return http->IsDestroyed(); }, 0));
  EXPECT_EQ(server.Requests().size(), 1u);
}

TEST_F(QueuedHttp, ASelfRunningRequestIsSentAgainUntilItsCallerCloses) {
  const auto request = TessenHttpRequest::Request(server.Url("/gone"), {}, {}, {{{"X-Mark", "1"}}}, nullptr,
                                                  [&](const std::string& error, auto& reSend, auto& close) {
                                                    results.push_back(error);
                                                    // The list holds one entry after the first answer,
                                                    // so the request is sent again, and two after the
                                                    // second, so it closes.
                                                    results.size() < 2 ? reSend() : close();
                                                  });
  EXPECT_TRUE(world.StepUntil([&] { return request->IsDestroyed(); }));
  EXPECT_EQ(results, (Results{"HTTP 404", "HTTP 404"}));
  // Sent with empty arguments, the body is one zero byte; a plain "\0" literal would give an empty
  // string here.
  EXPECT_EQ(server.Requests()[1].body, std::string(1, '\0'));
}

TEST_F(QueuedHttp, ScriptsDownloadTextsAndOpenLinks) {
  server.Handle("/text", [](const auto&) { return Reply::Ok("\xEF\xBB\xBFnews"); });
  http->Owner()->Add<BattleData>();
  world.Run("BattleData.Inst:DownObject('" + server.Url("/text") + "', note, error)");
  EXPECT_EQ(world.AwaitNotes(), "\xEF\xBB\xBFnews");
  world.Run("BattleData.Inst:DownObject('" + server.Url("/gone") + "', error, note)");
  EXPECT_EQ(world.AwaitNotes(), "HTTP 404");
  // Spaces and characters outside ASCII are encoded, %25 stays as it is, and a text that is no
  // link raises an error.
  world.Run(
      "BattleData.Inst:SendEmail('mailto:a@b.test?subject=New hero: 李&body=100%25') "
      "assert(not pcall(BattleData.Inst.SendEmail, BattleData.Inst, 'a'))");
  EXPECT_EQ(world.OpenedUrls, Results{"mailto:a@b.test?subject=New%20hero:%20%E6%9D%8E&body=100%25"});
}

}  // namespace
}  // namespace QuarnCore::Client
