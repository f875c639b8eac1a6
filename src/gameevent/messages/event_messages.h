#pragma once

#include "data/union_value/union_value.h"
#include "gameevent/events/event_state.h"
#include "io/serializable.h"

// What managers and their events tell one another. Inside the process messages travel as objects, which nobody changes
// once they are sent; the byte form is for hosts that carry them further.
namespace QuarnCore::GameEvent {

class EventMessageCodec;

struct EventMessage : IO::IExternalizable {
  Text From;  // the address of a manager
  int32_t FromEvent = 0;
  Text To;

  static EventMessageCodec& Codec();
  // None for a class, or a type id, that the codec does not know. Damaged bytes are an IOError.
  Ref<Array<uint8_t>> ToBytes() const;
  static Ref<EventMessage> FromBytes(const Ref<Array<uint8_t>>& bin);

  virtual std::string ToString() const;
  QUARN_STREAMED(EventMessage);
};

struct TargetEventMessage : EventMessage {
  int32_t ToEvent = 0;

  QUARN_STREAMED(TargetEventMessage);
};

struct NamedEventMessage : EventMessage {
  Text Name;
  UnionValue Content;

  std::string ToString() const override;
  QUARN_STREAMED(NamedEventMessage);
};

// Keeps a remote event and its caller sure of each other.
struct PingPongMessage : TargetEventMessage {
  std::string ToString() const override;
  QUARN_DESCRIBED(PingPongMessage);
};

// Asks a manager to run an event.
struct StartEventMessage : EventMessage {
  StartEventMessage();

  Text EventDesc;             // the name that the receiver makes the event of
  bool IsStartEvent = false;  // the sender does not follow the event
  Text MessageID;             // a random UUID
  UnionValue Argument;

  std::string ToString() const override;
  QUARN_STREAMED(StartEventMessage);
};

// Takes back a request that has not been answered.
struct ExceptionStopEventMessage : EventMessage {
  Text MessageID;
  Text ResultReason;

  QUARN_STREAMED(ExceptionStopEventMessage);
};

// The sender's state, and its output or a trigger value.
struct SyncEventStateMessage : TargetEventMessage {
  EventState State = EventState::None;
  bool IsTrigger = false;
  Text ResultReason;
  UnionValue Content;

  std::string ToString() const override;
  QUARN_STREAMED(SyncEventStateMessage);
};

// A message's type id is its position in this list, from 1.
const Module& EventMessageTypes();

template <class Message>
Ref<Message> NewMessage(Text from, int32_t fromEvent, Text to) {
  Ref<Message> message = New<Message>();
  message->From = std::move(from);
  message->FromEvent = fromEvent;
  message->To = std::move(to);
  return message;
}
template <class Message>
Ref<Message> NewMessage(Text from, int32_t fromEvent, Text to, int32_t toEvent) {
  Ref<Message> message = NewMessage<Message>(std::move(from), fromEvent, std::move(to));
  message->ToEvent = toEvent;
  return message;
}

}  // namespace QuarnCore::GameEvent
