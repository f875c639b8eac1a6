#include "net/connector/dovrant_client.h"

#include "core/errors.h"
#include "net/net_test.h"

using namespace QuarnCore;
using Tabrine::Client::Core::DovrantClient;

namespace {

struct DovrantClientTest : NetTest {
  DovrantClientTest() {
    client.OnError.Subscribe([this](const std::exception_ptr& error) { events.push_back(MessageOf(error)); });
  }
  void Pump() override { client.Update(1); }

  DovrantClient client{Game::Codec()};
};

TEST_F(DovrantClientTest, UpdatesInAFixedOrder) {
  client.Connector().QueueTask([this] { events.push_back("connector"); });
  client.AddTimeDelayMS(10, [this](auto&) { events.push_back("timed"); });
  client.QueueTask([this] {
    events.push_back("session");
    client.QueueTask([this] { events.push_back("next frame"); });
  });
  client.Update(10);
  EXPECT_EQ(events, (Lines{"session", "timed", "connector"}));
  client.Update(10);
  EXPECT_EQ(events.back(), "next frame");
}

TEST_F(DovrantClientTest, BringsErrorsToTheMainThreadAndGoesOn) {
  const auto fail = [](const char* text) { return [text] { throw Exception(text); }; };
  client.Connector().QueueTask(fail("of the connector"));
  client.Connector().QueueTask([this] { events.push_back("goes on"); });
  client.QueueTask(fail("of the session"));
  client.AddTimeDelayMS(1, [&](auto&) { throw Exception("of a timed task"); });
  client.AddTimeDelayMS(1, [this](auto&) { events.push_back("timed"); });
  client.Update(1);
  EXPECT_EQ(events, (Lines{"of the session", "of a timed task", "timed", "goes on"}));
  client.Update(1);
  EXPECT_EQ(events.back(), "of the connector");
  EXPECT_TRUE(log.Contains("of the connector"));
}

TEST_F(DovrantClientTest, CompletesTheTextsOfResponsesButNotOfTheToken) {
  EXPECT_TRUE(client.ToString().starts_with("DovrantClient : Connect=False : Account="));
  const auto failure = [](auto&) {
    auto response = New<Game::Tell>();
    response->s2c_code = 500;
    return response;
  };
  const auto hear = [this](const Ref<Protocol::Response>& response) {
    events.push_back(response->s2c_msg.value_or("no text"));
  };
  server.OnLogin(failure);
  server.OnRequest(TypeOf<Game::Ask>(), failure);
  client.Connector().Connect(server.Address(), 30000, nullptr,
                             [=](auto& token) { hear(As<Protocol::Response>(token)); });
  ASSERT_TRUE(PumpUntilEvents(1));
  client.Connector().Request<Game::Tell>(New<Game::Ask>(), [=](auto&, auto& response) { hear(response); });
  ASSERT_TRUE(PumpUntilEvents(2));
  EXPECT_EQ(events, (Lines{"no text", "未知错误"}));
}

TEST_F(DovrantClientTest, MayEndInsideItsOwnDisconnect) {
  for (const bool by_dispose : {false, true}) {
    auto session = std::make_unique<DovrantClient>(Game::Codec());
    session->Connector().OnDisconnected.Subscribe([&](auto&...) { session = nullptr; });
    session->Connector().ConnectSync(server.Address(), 30000, nullptr);
    if (by_dispose) {
      session->Connector().Dispose();
    } else {
      session->Connector().Disconnect();
      session->Connector().QueueTask([] { FAIL(); });
      session->Update(1);
    }
    EXPECT_EQ(session, nullptr);
  }
}

TEST_F(DovrantClientTest, TheCallbackOfAFailedConnectEndsOnTheMainThread) {
  auto session = New<DovrantClient>(Game::Codec());
  const WeakRef<DovrantClient> weak = session;
  DovrantClient& pumped = *session;
  server.AnswerHandshakes = false;
  pumped.Connector().Connect(server.Address(), 20, nullptr, [kept = std::move(session)](auto&) {});
  EXPECT_TRUE(PumpUntil([&] {
    if (!weak.expired()) pumped.Update(1);
    return weak.expired();
  }));
}

}  // namespace
