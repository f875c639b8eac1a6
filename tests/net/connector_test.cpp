#include "net/connector_test.h"

#include "core/errors.h"

using namespace QuarnCore;
using SandrelClient::CloseReason;

ConnectorTest::ConnectorTest() {
  server.OnLogin([](auto&) { return New<Game::LoginAnswer>(); });
  server.OnRequest(TypeOf<Game::Ask>(), [](const GameServer::Message& request) {
    return Numbered<Game::Tell>(2 * As<Game::Ask>(request)->number);
  });
  client.OnConnected.Subscribe([this](auto&, auto& token) { events.push_back(token ? "connected" : "no token"); });
  client.OnDisconnected.Subscribe([this](CloseReason reason, const Text& message) {
    events.push_back("disconnected " + std::string(NameOf(reason)) + (message ? " " + *message : ""));
  });
  client.NetError.Subscribe([this](const std::exception_ptr& error) { errors.Add(MessageOf(error)); });
}

bool ConnectorTest::Start(int32_t timeout) {
  auto login = New<Game::Login>();
  login->token = "s3cret";
  return client.Connect(server.Address(), timeout, login, [this](auto&) { events.push_back("entered"); });
}

void ConnectorTest::Enter() {
  ASSERT_TRUE(Start());
  ASSERT_TRUE(PumpUntilEvents(2));
  events.clear();
  server.TakeReceived();
}

void ConnectorTest::Ask(int32_t number) {
  client.Request<Game::Tell>(Numbered<Game::Ask>(number), [this](auto& error, const Ref<Game::Tell>& response) {
    events.push_back(error ? error->Message() : std::to_string(response->number));
  });
}

bool ConnectorTest::ReceivedBy(size_t count) {
  return PumpUntil([&] {
    for (auto& package : server.TakeReceived()) received.push_back(package);
    return received.size() >= count;
  });
}
