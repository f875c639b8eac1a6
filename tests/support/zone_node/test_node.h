#pragma once

#include "core/time/clock.h"
#include "support/zone_host/test_zone.h"
#include "zone/node/zone_node.h"

namespace QuarnCore::Game3D::Host {

// The game server's side of a host, which only keeps the handlers.
template <class Interface = IZoneNodeServer>
struct QuietServer : Interface {
  void GameServerRpcInvoke(const Ref<Object>&) override {}
  void GameServerRpcCall(const Ref<Object>&, IZoneNodeServer::RpcCallback) override {}
  void ListenGameServerRpcInvoke(IZoneNodeServer::InvokeHandler handler) override { invoke = std::move(handler); }
  void ListenGameServerRpcCall(IZoneNodeServer::CallHandler handler) override { call = std::move(handler); }

  IZoneNodeServer::InvokeHandler invoke;
  IZoneNodeServer::CallHandler call;
};

// A host's player that gathers the frames of a step; a derived one decides where they go.
struct HostPlayer : QuietServer<IZoneNodePlayer> {
  explicit HostPlayer(std::string uuid) : uuid(std::move(uuid)) {}

  Text PlayerUUID() const override { return uuid; }
  Text DisplayName() const override { return "Sir " + uuid; }
  // The player holds its client weakly, so this is null once the client is gone.
  Ref<PlayerClient> BindingPlayer() const override { return binding.lock(); }
  void SetBindingPlayer(WeakRef<PlayerClient> client) override { binding = std::move(client); }
  bool IsAttribute(const std::string& key) const override { return attributes.ContainsKey(key); }
  void SetAttribute(const std::string& key, const Any& value) override { attributes.Put(key, value); }
  Any GetAttribute(const std::string& key) const override { return attributes.Get(key); }
  void OnPlayerConnected(PlayerClient&) override { life += "connected "; }
  void OnPlayerDisconnect(PlayerClient&) override { life += "disconnected "; }
  void OnPlayerDisposed() override { life += "disposed "; }
  void ListenClient(ClientHandler handler) override { from_client = std::move(handler); }
  void ClientSend(const PlayerMessageEntry& entry) override { pending.push_back(entry); }
  void ClientFlush(GameData::BattleCodec& codec) override;

  virtual void Deliver(std::span<const uint8_t> /*frames*/) {}

  const std::string uuid;
  WeakRef<PlayerClient> binding;
  HashMap<std::string, Any> attributes;
  // One word for each life event, in the order of the calls, so a test can check the sequence with
  // a single comparison.
  std::string life;
  ClientHandler from_client;
  std::vector<PlayerMessageEntry> pending;
  IO::MemoryStream frames;
};

// A node that steps only when it is told to.
struct SteppedNode : ZoneNode {
  using ZoneNode::QueueTask, ZoneNode::Update, ZoneNode::UpdateZone, ZoneNode::ZoneNode;

  // Left empty so that steps come from a test's own calls to the updates made public above.
  void timer_start() override {}
  // Gathered instead of thrown, so a test has to look at the list to notice a failed step.
  void OnError(const std::exception_ptr& err) override { errors.push_back(MessageOf(err)); }

  std::vector<std::string> errors;
};

}  // namespace QuarnCore::Game3D::Host
