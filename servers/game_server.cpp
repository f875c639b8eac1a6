#include "servers/game_server.h"

#include <cstdio>

#include "core/text/text_bytes.h"

namespace Support {

using namespace QuarnCore;
using Sandrel::MessageType;
using Sandrel::PackageType;

GameServer::GameServer(Ref<IO::IExternalizableFactory> codec)
    : codec_(std::move(codec)), acceptor_([this] { Accept(); }) {}

GameServer::~GameServer() {
  listener_.Close();
  acceptor_.join();
  Cut();
  for (Client& client : clients_) client.thread.join();
}

void GameServer::OnLogin(Answer answer) {
  std::lock_guard guard(lock_);
  login_ = std::move(answer);
}

void GameServer::OnRequest(const Type& type, Answer answer) {
  std::lock_guard guard(lock_);
  answers_.Put(codec_->GetTypeID(type), std::move(answer));
}

void GameServer::Echo(int route) {
  std::lock_guard guard(lock_);
  answers_.Put(route, nullptr);
}

// ---- Connections ----

void GameServer::Accept() {
  while (LoopbackPeer peer = listener_.Accept()) {
    std::lock_guard guard(lock_);
    LetGo();
    Client& client = clients_.emplace_back(std::move(peer));
    client.thread = std::thread([this, &client] { Serve(client); });
  }
}

void GameServer::Serve(Client& client) {
  RecvMessage package(*codec_);
  try {
    for (;;) {
      package.Disposing();
      if (!client.line.Fill(package.Bytes())) break;
      package.ReadHead();
      if (!client.line.Fill(package.Bytes().subspan(4))) break;
      Handle(client, package);
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "Game server: %s\n", error.what());
  }
  client.line.HangUp();
  std::lock_guard guard(lock_);
  client.ended = true;
}

void GameServer::LetGo() {
  clients_.remove_if([](Client& client) {
    if (!client.ended) return false;
    client.thread.join();
    return true;
  });
}

int GameServer::ClientCount() {
  std::lock_guard guard(lock_);
  LetGo();
  return static_cast<int>(clients_.size());
}

// ---- Packages ----

void GameServer::Handle(Client& client, RecvMessage& package) {
  package.BeginBody();
  Answer answer;
  bool known = false;
  if (package.PkgType != PackageType::PKG_HEARTBEAT) {
    std::lock_guard guard(lock_);
    known = package.PkgType == PackageType::PKG_MESSAGE && answers_.TryGetValue(package.MsgRoute, answer);
    if (!known || answer) {
      const auto bytes = package.Bytes();
      received_.push_back(
          {package.PkgType, package.MsgType, package.MsgSendID, package.MsgRoute, {bytes.begin(), bytes.end()}});
    }
    if (package.PkgType == PackageType::PKG_HANDSHAKE) answer = login_;
  }

  switch (package.PkgType) {
    case PackageType::PKG_HANDSHAKE: {
      if (!AnswerHandshakes) return;
      const auto handshake = StaticCast<Sandrel::SystemHandshake>(package.ReadBodySystemMessage());
      auto ack = New<Sandrel::SystemHandshakeAck>();
      if (answer) ack->token = answer(handshake->user);
      ack->heartbeat_interval_ms = HeartbeatIntervalMS;
      Send(client, [&](SendMessage& message) { message.InitWithSystemMessage(ack); });
      if (HangUpAfterHandshake) client.line.HangUp();
      return;
    }
    case PackageType::PKG_HEARTBEAT:
      if (AnswerHeartbeats) Write(client, package.Bytes());
      return;
    case PackageType::PKG_MESSAGE: {
      if (package.MsgType != MessageType::MSG_REQUEST_C2S || !known) return;
      if (answer) {
        const Message response = answer(package.ReadBody());
        if (!response) return;
        return Send(client, [&](SendMessage& message) {
          message.InitWithMessage(MessageType::MSG_RESPONSE_S2C, package.MsgSendID, response);
        });
      }
      package.Bytes()[4] = static_cast<uint8_t>(MessageType::MSG_RESPONSE_S2C);
      return Write(client, package.Bytes());
    }
    default:
      return;
  }
}

void GameServer::Write(Client& client, std::span<const uint8_t> bytes) {
  std::lock_guard guard(client.write_lock);
  const size_t step = ByteByByte ? 1 : bytes.size();
  while (!bytes.empty() && client.line.Write(TextOfBytes(bytes.first(step)))) bytes = bytes.subspan(step);
}

template <class Fill>
void GameServer::Send(Client& client, Fill fill) {
  SendMessage message(*codec_);
  fill(message);
  Write(client, message.Bytes());
}

template <class Fill>
void GameServer::SendAll(Fill fill) {
  SendMessage message(*codec_);
  fill(message);
  const auto bytes = message.Bytes();
  SendBytes({bytes.begin(), bytes.end()});
}

void GameServer::SendBytes(const std::vector<uint8_t>& bytes) {
  std::lock_guard guard(lock_);
  for (Client& client : clients_) {
    if (!client.ended) Write(client, bytes);
  }
}

void GameServer::Push(const Message& message) {
  SendAll([&](SendMessage& package) { package.InitWithMessage(MessageType::MSG_NOTIFY, 0, message); });
}

void GameServer::Push(const IO::BinaryMessage& message) {
  SendAll([&](SendMessage& package) { package.InitWithMessage(MessageType::MSG_NOTIFY, 0, message); });
}

void GameServer::Call(uint32_t send_id, const Message& request) {
  SendAll([&](SendMessage& package) { package.InitWithMessage(MessageType::MSG_RPC_REQUEST_S2C, send_id, request); });
}

void GameServer::Respond(uint32_t send_id, const Message& response) {
  SendAll([&](SendMessage& package) { package.InitWithMessage(MessageType::MSG_RESPONSE_S2C, send_id, response); });
}

void GameServer::Kick(const std::string& reason) {
  auto kick = New<Sandrel::SystemKick>();
  kick->reason = reason;
  SendAll([&](SendMessage& package) { package.InitWithSystemMessage(kick); });
}

void GameServer::Cut() {
  std::lock_guard guard(lock_);
  for (Client& client : clients_) client.line.HangUp();
}

std::vector<GameServer::Package> GameServer::TakeReceived() {
  std::lock_guard guard(lock_);
  return std::exchange(received_, {});
}

}  // namespace Support
