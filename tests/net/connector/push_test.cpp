#include "core/collections/array.h"
#include "core/errors.h"
#include "net/connector/gate_client.h"
#include "net/net_test.h"

using namespace QuarnCore;
using namespace QuarnCore::SandrelClient;
using IO::BinaryMessage;
using IO::ISerializable;
using Sandrel::MessageType;

namespace {

struct PushTest : NetTest {
  PushTest() {
    client.NetHandleNoListeningPush.Subscribe([this](Sandrel::IRecvMessage&) { ++unheard; });
    client.NetHandleBodyImmediately.Subscribe([this](auto&) { ++decoded; });
    client.NetError.Subscribe([this](const std::exception_ptr& error) { errors.Add(MessageOf(error)); });
    client.Connect(server.Address(), 30000, nullptr, [this](auto&) { events.push_back("entered"); });
    PumpUntilEvents(1);
    events.clear();
  }

  auto Hear(const std::string& name) {
    return [this, name](const Ref<Game::News>& news) { events.push_back(name + " " + news->text.value_or("")); };
  }
  template <class T>
  void Push(const char* text) {
    auto news = New<T>();
    news->text = text;
    server.Push(news);
  }
  // Waits for all that was sent before.
  void Flush() {
    const size_t heard = events.size();
    const auto last = client.ListenBinary(1000, [this](auto&) { events.push_back("last"); });
    server.Push(BinaryMessage::FromRoute(1000));
    ASSERT_TRUE(PumpUntil([&] { return events.size() > heard && events.back() == "last"; }));
    events.pop_back();
    last->Clear();
  }

  void Pump() override { client.Update(); }

  std::atomic<int> unheard{0};
  std::atomic<int> decoded{0};
  GateClient client{Game::Codec()};
};

TEST_F(PushTest, ReachesTheListenersOfItsTypeAndOfItsBases) {
  const auto all = client.Listen<Game::News>(Hear("all"), true);
  client.Listen<Game::News>(Hear("news"));
  client.Listen<Game::LocalNews>(Hear("local"), true);
  client.ListenOnce<Game::Gossip>(Hear("once"));
  EXPECT_EQ(client.Listen<Game::Unknown>([](auto&) {}), nullptr);
  Push<Game::News>("a");
  Push<Game::Gossip>("b");
  Push<Game::Gossip>("c");
  Flush();
  EXPECT_EQ(events, (Lines{"all a", "news a", "all b", "local b", "once b", "all c", "local c"}));

  all->Clear();
  events.clear();
  Push<Game::LocalNews>("d");
  Flush();
  EXPECT_EQ(events, Lines{"local d"});
  EXPECT_EQ(unheard, 0);
  server.Push(New<Game::Login>());
  Flush();
  EXPECT_EQ(unheard, 1);
}

TEST_F(PushTest, GivesAllListenersOneBodyAndOneCopyOfItsBytes) {
  std::vector<Ref<ISerializable>> bodies;
  std::vector<Ref<IO::ByteArray>> bytes;
  for (int i = 0; i < 2; ++i) {
    client.ListenBinary(Game::kNews, [&](const BinaryMessage& message) { bytes.push_back(message.Buffer()); });
    client.Listen(TypeOf<Game::News>(), [&](auto& message) { bodies.push_back(message); });
  }
  Push<Game::News>("a");
  Flush();
  ASSERT_EQ(bodies.size() + bytes.size(), 4u);
  EXPECT_EQ(bodies[0], bodies[1]);
  EXPECT_EQ(bytes[0], bytes[1]);
  EXPECT_EQ(*bytes[0], (IO::ByteArray{1, 0, 'a', 0}));
  EXPECT_EQ(decoded, 2);
}

TEST_F(PushTest, GoesOnAfterAListenerFails) {
  const auto hear_bytes = [this](auto&) { events.push_back("bytes"); };
  client.Listen<Game::News>(Hear("typed"));
  client.ListenBinary(Game::kNews, hear_bytes);
  client.Listen<Game::News>(Hear("typed too"));
  server.SendBytes({0x04, 6, 0, 0, 0, Game::kNews, 0, 0, 0, 5});  // a text cut short
  Flush();
  EXPECT_EQ(events, Lines{"bytes"});
  EXPECT_EQ(errors.Count(), 1u);

  client.ListenBinary(7000, [](auto&) { throw Exception("a listener fails"); });
  client.ListenBinary(7000, hear_bytes);
  server.Push(BinaryMessage::FromRoute(7000));
  Flush();
  EXPECT_EQ(events.size(), 2u);
  EXPECT_EQ(errors.Count(), 2u);
}

TEST_F(PushTest, DisarmedListenersHearNothingButCountAsListeners) {
  const auto listener = client.Listen<Game::News>(Hear("disarmed"));
  listener->Dispose();
  Push<Game::News>("a");
  Flush();
  EXPECT_EQ(events, Lines{});
  EXPECT_EQ(unheard, 0);
  EXPECT_EQ(decoded, 1);

  // Disarmed after the push was read, by the listener before it.
  Ref<PushHandler> second;
  client.Listen<Game::News>([&](auto&) { second->Clear(); });
  second = client.Listen<Game::News>(Hear("second"));
  Push<Game::News>("b");
  Flush();
  EXPECT_EQ(events, Lines{});
}

TEST_F(PushTest, AnswersTheServersCalls) {
  const auto reply_with = [](int32_t number) {
    auto answer = New<Game::Tell>();
    answer->number = number;
    return answer;
  };
  RpcReply later;
  client.HandleRpcRequest<Game::Ask>([](auto&, auto&) { return true; })->Dispose();
  client.HandleRpcRequest<Game::News>([](auto&, auto&) { return true; });
  client.HandleRpcRequest([](const Ref<ISerializable>&, const RpcReply&) -> bool { throw Exception("it fails"); });
  client.HandleRpcRequest([this](const BinaryMessage& request, const BinaryRpcReply&) {
    events.push_back("offered " + std::to_string(request.BufferLength()));
    return false;
  });
  client.HandleRpcRequest<Game::Ask>([&](const Ref<Game::Ask>& request, const RpcReply& reply) {
    reply(reply_with(request->number));
    later = reply;
    return true;
  });
  client.HandleRpcRequest<Game::Ask>([this](auto&, auto&) {
    events.push_back("too late");
    return true;
  });
  auto call = New<Game::Ask>();
  call->number = 5;
  server.TakeReceived();
  server.Call(77, call);
  ASSERT_TRUE(PumpUntil([&] { return later != nullptr; }));
  later(reply_with(6));
  EXPECT_EQ(events, Lines{"offered 4"});
  EXPECT_EQ(errors.Count(), 1u);

  std::vector<GameServer::Package> replies;
  ASSERT_TRUE(PumpUntil([&] {
    for (auto& package : server.TakeReceived()) replies.push_back(package);
    return replies.size() == 2;
  }));
  for (const auto& reply : replies) {
    EXPECT_EQ(reply.kind, MessageType::MSG_RPC_RESPONSE_C2S);
    EXPECT_EQ(reply.send_id, 77u);
    EXPECT_EQ(reply.route, Game::kTell);
  }
}

TEST_F(PushTest, ListenersOutliveTheirConnector) {
  Ref<PushHandler> listener;
  Ref<RpcRequestHandler> handler;
  {
    GateClient other(Game::Codec());
    listener = other.ListenBinary(1, [](auto&) {});
    handler = other.HandleRpcRequest([](const BinaryMessage&, const BinaryRpcReply&) { return true; });
    EXPECT_EQ(listener->Client(), &other);
  }
  EXPECT_EQ(listener->Client(), nullptr);
  listener->Clear();
  handler->Clear();
  EXPECT_TRUE(listener->IsClear());
  EXPECT_FALSE(handler->IsClear());
}

}  // namespace
