/*
 * Carries what happens on a network session into the frame. The callbacks only queue tasks for the
 * events, so these are raised when the base Update drains the queue, while a received message also
 * goes into the mirror's own queue. Once the session opens, the room is asked for with the room,
 * token and test token given at construction. Update finishes the base step before it thinks of a
 * ping.
 */
#include "zone/mirror/driver/net_connector_battle.h"

#include "core/log/logger.h"

namespace QuarnCore::Game3D::Slave {
namespace {

Log::Logger& BattleLog() {
  static Log::LazyLogger log("BattleClient");
  return log;
}

}  // namespace

NetConnectorBattle::NetConnectorBattle(Ref<Editor::EditorTemplates> datas, Ref<IO::MessageFactoryGenerator> msgFactory,
                                       Ref<ZoneServer::PlayerWillConnectResponseB2R> room,
                                       Ref<ZoneServer::PlayerWillConnectRequestR2B> testToken, Text token)
    : AbstractBattle(std::move(datas)),
      MessageFactory(std::move(msgFactory)),
      token(std::move(token)),
      room(std::move(room)),
      testToken(std::move(testToken)) {
  Layer().ActorSyncMode = Zone::SyncMode::MoveByClient_PreSkillByClient;
}

void NetConnectorBattle::Disposing() {
  AbstractBattle::Disposing();
  Connected.Clear();
  Disconnectd.Clear();
  HandleMessage.Clear();
  HandleError.Clear();
}

Ref<ZoneServer::KickedByServerNotifyB2C> NetConnectorBattle::KickMessage() const {
  // The callback writes this from the session's thread while the view may read it.
  const std::lock_guard guard(kick_lock_);
  return kicked;
}

void NetConnectorBattle::Update() {
  AbstractBattle::Update();
  // A task or subscriber in the base step may have disposed the driver, so this is asked again
  // before the session is used.
  if (!IsDisposed() && ping_.Update(Layer().CurrentIntervalMS())) Session().Send(New<Zone::Ping>());
}

void NetConnectorBattle::SendLeaveRoom() {
  Session().Send(New<ZoneServer::LeaveRoomRequestC2B>());
}

void NetConnectorBattle::SendChatMessage(Text message, Zone::ChatMessageType type) {
  const auto chat = New<Zone::ChatAction>();
  chat->Message = std::move(message);
  chat->To = type;
  Session().Send(chat);
}

void NetConnectorBattle::callback_sessionOpened(Net::INetSession& session) {
  QueueTask([this, &session](AbstractBattle&) {
    BattleLog().Info("sessionOpened : " + session.ToString());
    // Raised before the enter request is sent, so whatever a subscriber sends here goes out ahead
    // of it.
    Connected(*this);
    const auto enter = New<ZoneServer::EnterRoomRequestC2B>();
    enter->RoomID = room->Room->RoomID;
    enter->PlayerUUID = room->PlayerUUID;
    enter->Token = token;
    enter->TestToken = testToken;
    session.Send(enter);
  });
}

void NetConnectorBattle::callback_sessionClosed(Net::INetSession& session) {
  // The name is taken now, so the task needs no session when it runs.
  QueueTask([this, name = session.ToString()](AbstractBattle&) {
    BattleLog().Info("sessionClosed : " + name);
    Disconnectd(*this);
  });
}

void NetConnectorBattle::callback_messageReceived(Net::INetSession&, const Ref<Object>& data) {
  if (const auto kick = As<ZoneServer::KickedByServerNotifyB2C>(data)) {
    const std::lock_guard guard(kick_lock_);
    // Kept at once and not through the queue, so KickMessage knows of it before the next Update.
    kicked = kick;
  }
  const auto message = As<Protocol::IMessage>(data);
  // If one frame finds both entries, HandleMessage comes first, as the base Update runs its tasks
  // before the mirror applies messages.
  if (message) Layer().ProcessMessage(message);
  QueueTask([this, message](AbstractBattle&) { HandleMessage(*this, message); });
}

void NetConnectorBattle::callback_onError(Net::INetSession&, const std::exception_ptr& err) {
  BattleLog().Error("onError : " + MessageOf(err), err);
  QueueTask([this, err](AbstractBattle&) { HandleError(*this, err); });
}

}  // namespace QuarnCore::Game3D::Slave
