#pragma once

#include "net/connector/gate_client.h"
#include "net/net_test.h"

template <class T>
QuarnCore::Ref<T> Numbered(int32_t number) {
  auto message = QuarnCore::New<T>();
  message->number = number;
  return message;
}

// A connector, and a server that lets it in and doubles the numbers it is asked about.
class ConnectorTest : public NetTest {
 protected:
  ConnectorTest();
  void Pump() override { client.Update(); }

  // Connecting ends with the events "connected" and "entered".
  bool Start(int32_t timeout = 30000);
  // Connects, and forgets what came until then.
  void Enter();
  // The answer becomes an event, or the error's message does.
  void Ask(int32_t number);
  // Waits until the server has read as many packages; heartbeats don't count.
  bool ReceivedBy(size_t count);

  std::vector<GameServer::Package> received;
  QuarnCore::SandrelClient::GateClient client{Game::Codec()};
};
