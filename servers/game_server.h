#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "core/collections/hash_map.h"
#include "net/messages/message_pool.h"
#include "servers/loopback.h"

namespace Support {

// A small game server on a free port of this machine. It answers the handshake, heartbeats and requests, and does on
// demand what servers and networks do to clients. Any thread may use it.
class GameServer {
 public:
  using Message = QuarnCore::Ref<QuarnCore::IO::ISerializable>;
  // Gives the response to a request, or none to stay silent.
  using Answer = std::function<Message(const Message& request)>;

  explicit GameServer(QuarnCore::Ref<QuarnCore::IO::IExternalizableFactory> codec);
  ~GameServer();
  GameServer(const GameServer&) = delete;
  GameServer& operator=(const GameServer&) = delete;

  int Port() const { return listener_.Port(); }
  std::string Address() const { return listener_.Address(); }

  // ---- How it behaves, for all that comes from now on ----

  std::atomic<bool> AnswerHandshakes{true};
  std::atomic<bool> HangUpAfterHandshake{false};
  std::atomic<bool> AnswerHeartbeats{true};
  std::atomic<int> HeartbeatIntervalMS{0};  // what the handshake answer says; 0 for none
  std::atomic<bool> ByteByByte{false};      // every byte is written by itself
  // The answer to the login object; null without one.
  void OnLogin(Answer answer);
  // The answer to the requests of a type, or to all requests of a route with their own bytes.
  void OnRequest(const QuarnCore::Type& type, Answer answer);
  void Echo(int route);

  // ---- What it does to all connected clients ----

  void Push(const Message& message);
  void Push(const QuarnCore::IO::BinaryMessage& message);
  void Call(uint32_t send_id, const Message& request);
  void Respond(uint32_t send_id, const Message& response);
  void Kick(const std::string& reason);
  void SendBytes(const std::vector<uint8_t>& bytes);
  // Closes the connections without a word.
  void Cut();

  // ---- What it has seen ----

  struct Package {
    QuarnCore::Sandrel::PackageType type;
    QuarnCore::Sandrel::MessageType kind;
    uint32_t send_id;
    int route;
    std::vector<uint8_t> bytes;  // the whole package
  };
  // Every package since the last call, heartbeats left out.
  std::vector<Package> TakeReceived();
  int ClientCount();

 private:
  using SendMessage = QuarnCore::SandrelClient::MessagePool::SendMessage;
  using RecvMessage = QuarnCore::SandrelClient::MessagePool::RecvMessage;

  struct Client {
    explicit Client(LoopbackPeer line) : line(std::move(line)) {}
    const LoopbackPeer line;
    std::mutex write_lock;
    bool ended = false;
    std::thread thread;
  };

  void Accept();
  void LetGo();  // of the connections that have ended
  void Serve(Client& client);
  void Handle(Client& client, RecvMessage& package);
  void Write(Client& client, std::span<const uint8_t> bytes);
  template <class Fill>
  void Send(Client& client, Fill fill);
  template <class Fill>
  void SendAll(Fill fill);

  const QuarnCore::Ref<QuarnCore::IO::IExternalizableFactory> codec_;
  const LoopbackListener listener_{0};

  mutable std::mutex lock_;
  Answer login_;
  QuarnCore::HashMap<int, Answer> answers_;  // without one: an echo
  std::vector<Package> received_;
  std::list<Client> clients_;
  std::thread acceptor_;
};

}  // namespace Support
