#pragma once

#include <exception>
#include <functional>
#include <string>

#include "core/streams/memory_stream.h"
#include "net/framed/net_message.h"
#include "reflection/any.h"

namespace QuarnCore::GameData {
class BattleCodec;
}

namespace QuarnCore::Game3D::Host {

class PlayerClient;

// The way to the game server and back, as a battle-server host offers it to a node. The host may call the handlers from
// any thread, also when the node is gone.
class IZoneNodeServer {
 public:
  using RpcCallback = std::function<void(const Ref<Object>& result, const std::exception_ptr& error)>;
  using InvokeHandler = std::function<void(const Ref<Object>& msg)>;
  using CallHandler = std::function<void(const Ref<Object>& msg, RpcCallback callback)>;

  virtual ~IZoneNodeServer() = default;
  // For derived nodes.
  virtual void GameServerRpcInvoke(const Ref<Object>& msg) = 0;
  virtual void GameServerRpcCall(const Ref<Object>& msg, RpcCallback callback) = 0;
  virtual void ListenGameServerRpcInvoke(InvokeHandler handler) = 0;
  virtual void ListenGameServerRpcCall(CallHandler handler) = 0;
};

// One message for a player. Both parts are good until the step ends: the buffer then goes back to its pool, and the
// message may hold records that the next step changes.
struct PlayerMessageEntry {
  Ref<Protocol::IMessage> message;
  // Its type id and body, shared by all who receive it. Null leaves the encoding to the host.
  IO::MemoryStream* buffer = nullptr;
};

// A player's line: one connection of his as the host knows it, with the same way to the game server. The node calls it
// inside its steps, except for `PlayerUUID`.
//
// Who may enter is the host's to decide, by the token that the game server has granted. The grant that a client sends
// along as `TestToken` is only its own word.
class IZoneNodePlayer : public IZoneNodeServer {
 public:
  using ClientHandler = std::function<void(const Ref<Protocol::IMessage>& message)>;

  virtual Text PlayerUUID() const = 0;
  virtual Text DisplayName() const = 0;
  // The client that was bound to it last, for the host. Weak, because the client holds its player and a stopped node
  // does not unbind them.
  virtual Ref<PlayerClient> BindingPlayer() const = 0;
  virtual void SetBindingPlayer(WeakRef<PlayerClient> binding) = 0;

  // For derived nodes.
  virtual bool IsAttribute(const std::string& key) const = 0;
  virtual void SetAttribute(const std::string& key, const Any& value) = 0;
  virtual Any GetAttribute(const std::string& key) const = 0;

  // When a client is bound to it; and the other two, in this order, when that is disposed.
  virtual void OnPlayerConnected(PlayerClient& binding) = 0;
  virtual void OnPlayerDisconnect(PlayerClient& binding) = 0;
  virtual void OnPlayerDisposed() = 0;

  // In the order in which the client is to get them, also while its line is down.
  virtual void ClientSend(const PlayerMessageEntry& entry) = 0;
  // Once a step, after all its messages, whatever has failed; but not in the step that disposes its client.
  virtual void ClientFlush(GameData::BattleCodec& codec) = 0;
  virtual void ListenClient(ClientHandler handler) = 0;
};

}  // namespace QuarnCore::Game3D::Host
