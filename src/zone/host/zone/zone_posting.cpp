/*
 * Turns calls on the zone into messages, by two routes. Messages for clients are posted as events
 * and wait in the outbox for the end of the step. Messages to and from the game server skip the
 * outbox and raise the zone's events at once, inside the call.
 */
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/messages/system_messages.h"
#include "zone/data/room/room_results.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void InstanceZone::PostEffect(uint32_t senderID, const Vector3& pos, float direction,
                              const Ref<Zone::LaunchEffect>& effect) {
  if (effect) PostEvent(New<Zone::AddEffectEvent>(senderID, pos, direction, effect));
}

void InstanceZone::BroadcastMessageBox(const Text& msg) {
  PostEvent(New<Zone::TestMessageBox>(msg));
}

void InstanceZone::DoClientScript(const Text& filename) {
  PostEvent(New<Zone::DoScriptEvent>(filename));
}

bool InstanceZone::SendScriptCommand(const Text& reason) {
  PostEvent(New<Zone::ScriptCommandEvent>(reason));
  return true;
}

bool InstanceZone::GameOver(uint8_t force, const Text& reason, Ref<IO::IExternalizable> ext) {
  // This only queues the event. OnGameOver is raised when the outbox drains, once for each such
  // event, so two calls in one step raise it twice.
  PostEvent(New<Zone::GameOverEvent>(force, reason, std::move(ext)));
  return true;
}

// ---- The game server ----

void InstanceZone::RecvMessageFromGameServer(const Ref<ZoneServer::SendMessageR2B>& msg) {
  // A null message leaves the register as it was, but is still passed to the handlers, which have
  // to allow for it.
  if (msg) reports_.Registers.LastRecvMessageR2B = msg->Message;
  OnRecvMessageFromGS(*this, msg);
}

void InstanceZone::SendMessageToGameServer(const Text& message) {
  const auto msg = New<ZoneServer::SendMessageB2R>();
  msg->Message = message;
  // The register is set before the event is raised, so a handler that reads it finds this message
  // and not the one before.
  reports_.Registers.LastSentMessageB2R = message;
  OnSendMessageToGS(*this, msg);
}

void InstanceZone::SendEventToGameServer(Ref<IO::IExternalizable> evt) {
  const auto msg = New<ZoneServer::SendEventB2R>();
  msg->evt = std::move(evt);
  OnSendEventB2R(*this, msg);
}

}  // namespace QuarnCore::Game3D::Host
