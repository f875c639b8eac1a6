#pragma once

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "geometry/vectors/vector3.h"
#include "net/framed/net_message.h"

// What passes between a zone's simulation and its mirrors: actions go in, events come out. In one process they pass as
// objects; BattleCodec gives their bytes. A message is built whole, handed over, and not changed afterwards.
namespace QuarnCore::GameData::Zone {

class TemplateManager;

// The sub-records of templates travel as their serial numbers. The codec calls these around a message's body.
struct BattleMessage {
  virtual ~BattleMessage() = default;
  virtual void BeforeWrite(const TemplateManager&) {}
  virtual void EndRead(const TemplateManager&) {}
};

// Concerns only the player whose actor has that id.
struct ActorMessage {
  virtual ~ActorMessage() = default;
  virtual uint32_t ObjectID() const = 0;
};

// Happens at a point, and reaches those whose view covers it.
struct PositionMessage {
  virtual ~PositionMessage() = default;
  virtual float X() const = 0;
  virtual float Y() const = 0;
  virtual float Z() const = 0;
};

// Concerns the connection, and no object of the zone.
struct SystemMessage {
  virtual ~SystemMessage() = default;
};

struct Action : Protocol::NetMessage, BattleMessage {
  Ref<Object> sender;  // the simulated unit that issues it; never encoded

  QUARN_DESCRIBED(Action);
};

struct Event : Protocol::NetMessage, BattleMessage {
  Ref<Object> sender;  // the zone object that posted it; never encoded
  Text ErrorMessage;   // encoded only by the events that say so

  QUARN_DESCRIBED(Event);
};

struct ObjectAction : Action {
  uint32_t object_id = 0;  // not encoded: the receiver knows who sent the action

  ObjectAction() = default;
  explicit ObjectAction(uint32_t unit_id) : object_id(unit_id) {}
  QUARN_DESCRIBED(ObjectAction);
};

struct ObjectEvent : Event {
  uint32_t object_id = 0;

  ObjectEvent() = default;
  explicit ObjectEvent(uint32_t id) : object_id(id) {}
  virtual uint32_t ObjectID() const { return object_id; }
  QUARN_STREAMED(ObjectEvent);
};

// Its MessageID pairs it with its response.
struct ActorRequest : ObjectAction {
  using ObjectAction::ObjectAction;
  QUARN_STREAMED(ActorRequest);
};

struct ActorResponse : ObjectEvent, ActorMessage {
  using ObjectEvent::ObjectEvent;
  uint32_t ObjectID() const override { return object_id; }
  QUARN_STREAMED(ActorResponse);
};

// About the zone as a whole.
struct ZoneEvent : Event {
  QUARN_DESCRIBED(ZoneEvent);
};

// Directs the view of a client.
struct ClientEvent : ZoneEvent {
  QUARN_DESCRIBED(ClientEvent);
};

// Only for the player whose unit it names.
struct PlayerEvent : ObjectEvent {
  using ObjectEvent::ObjectEvent;
  QUARN_STREAMED(PlayerEvent);
};

}  // namespace QuarnCore::GameData::Zone
