/*
 * Defines the byte form and the log text of the messages that event managers exchange. Each body
 * begins with the fields of its base, written by calling the base's method first, and each reader
 * takes the fields in exactly the order of its writer. No names or field markers are written, so a
 * change to one side must be made to the other and to every host that exchanges these bytes.
 * ToBytes and FromBytes wrap a body with its type id through one shared codec.
 */
#include "gameevent/messages/event_messages.h"

#include <openssl/rand.h>

#include "data/union_value/union_value_serializer.h"
#include "gameevent/messages/event_message_codec.h"

// The bodies are written by hand: their order is not the declared one, and dynamic values have their own form.
namespace QuarnCore::GameEvent {
namespace {

// Random bytes become 36 characters, lower-case hex with four dashes. Without random bytes it
// throws, and so does the construction of a StartEventMessage.
std::string NewRandomUUID() {
  uint8_t bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw InvalidOperationError("No random bytes are to be had");
  // The low four bits stay random: 0xAB becomes 0x4B. In byte 8 the low six bits stay, so 0xFF
  // becomes 0xBF.
  bytes[6] = 0x40 | (bytes[6] & 0x0F);  // version 4
  bytes[8] = 0x80 | (bytes[8] & 0x3F);  // the variant of RFC 4122
  std::string text;
  for (const uint8_t byte : bytes) {
    // The sizes include the dashes already set, so they fall after 4, 6, 8 and 10 bytes.
    if (text.size() == 8 || text.size() == 13 || text.size() == 18 || text.size() == 23) text += '-';
    text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  }
  return text;
}

}  // namespace

// The order is part of the byte form: NamedEventMessage is 1 and SyncEventStateMessage is 5. A new
// type belongs at the end, because inserting one would shift the ids after it. The two abstract
// bases have no id, as they are never sent themselves.
const Module& EventMessageTypes() {
  static const Module& module =
      *new Module{"QuarnCore.GameEvent.Message",
                  {&TypeOf<NamedEventMessage>, &TypeOf<PingPongMessage>, &TypeOf<StartEventMessage>,
                   &TypeOf<ExceptionStopEventMessage>, &TypeOf<SyncEventStateMessage>}};
  return module;
}

QUARN_DESCRIBE(EventMessage) {
  d.Class("QuarnCore.GameEvent.Message.EventMessage", Base<IO::IExternalizable>, Mark::Abstract);
  QUARN_FIELD(From);
  QUARN_FIELD(FromEvent);
  QUARN_FIELD(To);
}
// `To` comes before `FromEvent` here, unlike in the declaration and the description above.
void EventMessage::WriteExternal(IO::IOutputStream& output) const {
  output.PutUTF(From);
  output.PutUTF(To);
  output.PutS32(FromEvent);
}
void EventMessage::ReadExternal(IO::IInputStream& input) {
  From = input.GetUTF();
  To = input.GetUTF();
  FromEvent = input.GetS32();
}
std::string EventMessage::ToString() const {
  return FormatText("{0}->{1}", From, To);
}

EventMessageCodec& EventMessage::Codec() {
  // Made on first use and never destroyed, so it can still be used while other statics are being
  // torn down. It starts without message types: until they are registered, ToBytes gives null.
  static EventMessageCodec& codec = *new EventMessageCodec;
  return codec;
}

Ref<Array<uint8_t>> EventMessage::ToBytes() const {
  // Built on an empty owner, this reference does not keep the message alive and must not outlast
  // the call. Casting away const is harmless here, because encoding calls the const WriteExternal.
  const Ref<Object> borrowed(Ref<void>(), const_cast<EventMessage*>(this));
  IO::ByteSegment output;
  // A failed encode fills `output` with an empty array, so the result decides, and the caller gets
  // null instead of zero bytes.
  return Codec().doEncode(borrowed, output) ? output.array : nullptr;
}

// `bin` must not be null, as its length is read here. The whole array is taken as one message,
// zipped or plain.
Ref<EventMessage> EventMessage::FromBytes(const Ref<Array<uint8_t>>& bin) {
  Ref<Object> message;
  return Codec().doDecode(IO::ByteSegment{bin, 0, bin->Length()}, message) ? As<EventMessage>(message) : nullptr;
}

QUARN_DESCRIBE(TargetEventMessage) {
  d.Class("QuarnCore.GameEvent.Message.TargetEventMessage", Base<EventMessage>, Mark::Abstract);
  QUARN_FIELD(ToEvent);
}
void TargetEventMessage::WriteExternal(IO::IOutputStream& output) const {
  EventMessage::WriteExternal(output);
  output.PutS32(ToEvent);
}
void TargetEventMessage::ReadExternal(IO::IInputStream& input) {
  EventMessage::ReadExternal(input);
  ToEvent = input.GetS32();
}

QUARN_DESCRIBE(NamedEventMessage) {
  d.Class("QuarnCore.GameEvent.Message.NamedEventMessage", Base<EventMessage>);
  QUARN_FIELD(Name);
  QUARN_FIELD(Content);
}
void NamedEventMessage::WriteExternal(IO::IOutputStream& output) const {
  EventMessage::WriteExternal(output);
  output.PutUTF(Name);
  UnionValueSerializer::WriteToStream(output, Content);
}
void NamedEventMessage::ReadExternal(IO::IInputStream& input) {
  EventMessage::ReadExternal(input);
  Name = input.GetUTF();
  Content = UnionValueSerializer::ReadFromStream(input);
}
std::string NamedEventMessage::ToString() const {
  return FormatText("{0} {1}", EventMessage::ToString(), Name);
}

// Adds no fields and inherits its body from TargetEventMessage, so a ping and a pong look alike
// and differ in their direction alone.
QUARN_DESCRIBE(PingPongMessage) {
  d.Class("QuarnCore.GameEvent.Message.PingPongMessage", Base<TargetEventMessage>);
}
std::string PingPongMessage::ToString() const {
  return EventMessage::ToString() + " PingPong";
}

QUARN_DESCRIBE(StartEventMessage) {
  d.Class("QuarnCore.GameEvent.Message.StartEventMessage", Base<EventMessage>);
  QUARN_FIELD(EventDesc);
  QUARN_FIELD(IsStartEvent);
  QUARN_FIELD(MessageID);
  QUARN_FIELD(Argument);
}
// Each new request gets its own id, by which it can be withdrawn before the sender knows the
// remote event's ID. Reading a message replaces this id with the sender's.
StartEventMessage::StartEventMessage() : MessageID(NewRandomUUID()) {}
void StartEventMessage::WriteExternal(IO::IOutputStream& output) const {
  EventMessage::WriteExternal(output);
  output.PutUTF(MessageID);
  output.PutUTF(EventDesc);
  output.PutBool(IsStartEvent);
  UnionValueSerializer::WriteToStream(output, Argument);
}
void StartEventMessage::ReadExternal(IO::IInputStream& input) {
  EventMessage::ReadExternal(input);
  MessageID = input.GetUTF();
  EventDesc = input.GetUTF();
  IsStartEvent = input.GetBool();
  Argument = UnionValueSerializer::ReadFromStream(input);
}
std::string StartEventMessage::ToString() const {
  return FormatText("{0} {1} {2}", EventMessage::ToString(), EventDesc, Argument);
}

QUARN_DESCRIBE(ExceptionStopEventMessage) {
  d.Class("QuarnCore.GameEvent.Message.ExceptionStopEventMessage", Base<EventMessage>);
  QUARN_FIELD(MessageID);
  QUARN_FIELD(ResultReason);
}
// `MessageID` is that of the StartEventMessage being withdrawn. There is no target event ID,
// because the sender has not learned one.
void ExceptionStopEventMessage::WriteExternal(IO::IOutputStream& output) const {
  EventMessage::WriteExternal(output);
  output.PutUTF(MessageID);
  output.PutUTF(ResultReason);
}
void ExceptionStopEventMessage::ReadExternal(IO::IInputStream& input) {
  EventMessage::ReadExternal(input);
  MessageID = input.GetUTF();
  ResultReason = input.GetUTF();
}

QUARN_DESCRIBE(SyncEventStateMessage) {
  d.Class("QuarnCore.GameEvent.Message.SyncEventStateMessage", Base<TargetEventMessage>);
  QUARN_FIELD(State);
  QUARN_FIELD(IsTrigger);
  QUARN_FIELD(ResultReason);
  QUARN_FIELD(Content);
}
// `ToEvent` is written by the base, ahead of the state. `Content` comes last and has to be read
// even when it is null, since it is written in every case.
void SyncEventStateMessage::WriteExternal(IO::IOutputStream& output) const {
  TargetEventMessage::WriteExternal(output);
  output.PutEnum8(State);
  output.PutBool(IsTrigger);
  output.PutUTF(ResultReason);
  UnionValueSerializer::WriteToStream(output, Content);
}
void SyncEventStateMessage::ReadExternal(IO::IInputStream& input) {
  TargetEventMessage::ReadExternal(input);
  State = input.GetEnum8<EventState>();
  IsTrigger = input.GetBool();
  ResultReason = input.GetUTF();
  Content = UnionValueSerializer::ReadFromStream(input);
}
std::string SyncEventStateMessage::ToString() const {
  return FormatText("{0} IsTrigger:{1} {2}-{3} {4}", EventMessage::ToString(), IsTrigger, State, ResultReason, Content);
}

}  // namespace QuarnCore::GameEvent
