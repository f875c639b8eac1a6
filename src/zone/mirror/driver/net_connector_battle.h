#pragma once

#include <mutex>

#include "io/registry/message_factory_generator.h"
#include "net/framed/net_session.h"
#include "zone/data/messages/chat.h"
#include "zone/data/room/room_setup.h"
#include "zone/mirror/driver/abstract_battle.h"

namespace QuarnCore::Game3D::Slave {

// The driver of a zone that runs on a battle server. A derived class opens the session in Start and hands its
// happenings to the callbacks below; the room is entered, and the line measured, here.
class NetConnectorBattle : public AbstractBattle {
 public:
  Ref<IO::MessageFactoryGenerator> MessageFactory;
  Text token;
  Text data_root;

  virtual Net::INetSession& Session() const = 0;
  virtual void Start() = 0;
  virtual void Stop() = 0;

  const Text& PlayerUUID() const { return room->PlayerUUID; }
  int32_t PingIntervalMS() const { return ping_.IntervalTimeMS(); }
  // At least a second; the next ping leaves at once.
  void SetPingIntervalMS(int32_t value) { ping_.Reset(std::max(1000, value)); }

  bool IsNet() const override { return true; }
  int64_t RecvPackages() const override { return Session().TotalRecvPackages(); }
  int64_t SendPackages() const override { return Session().TotalSentPackages(); }
  Ref<ZoneServer::KickedByServerNotifyB2C> KickMessage() const override;
  void Update() override;

  void SendAction(const Ref<Zone::Action>& action) override { Session().Send(action); }
  void SendLeaveRoom();
  void SendChatMessage(Text message, Zone::ChatMessageType type);

  // All raised inside Update.
  Event<NetConnectorBattle&> Connected;
  Event<NetConnectorBattle&> Disconnectd;
  Event<NetConnectorBattle&, Ref<Protocol::IMessage>> HandleMessage;
  Event<NetConnectorBattle&, std::exception_ptr> HandleError;

 protected:
  NetConnectorBattle(Ref<Editor::EditorTemplates> datas, Ref<IO::MessageFactoryGenerator> msgFactory,
                     Ref<ZoneServer::PlayerWillConnectResponseB2R> room,
                     Ref<ZoneServer::PlayerWillConnectRequestR2B> testToken, Text token);
  void Disposing() override;

  // From any thread. The session lives as long as the driver is updated.
  virtual void callback_sessionOpened(Net::INetSession& session);
  virtual void callback_sessionClosed(Net::INetSession& session);
  virtual void callback_messageReceived(Net::INetSession& session, const Ref<Object>& data);
  virtual void callback_messageSent(Net::INetSession&, const Ref<Object>&) {}
  virtual void callback_onError(Net::INetSession& session, const std::exception_ptr& err);

 private:
  const Ref<ZoneServer::PlayerWillConnectResponseB2R> room;
  const Ref<ZoneServer::PlayerWillConnectRequestR2B> testToken;
  TimeInterval ping_{5000};
  mutable std::mutex kick_lock_;
  Ref<ZoneServer::KickedByServerNotifyB2C> kicked;
};

}  // namespace QuarnCore::Game3D::Slave
