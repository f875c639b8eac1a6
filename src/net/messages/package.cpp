/*
 * Encodes and decodes packages in a reusable buffer whose first 4 bytes are the head. A sender
 * leaves room for the head, encodes the body behind it, may compress it, and writes the head last,
 * when length and mask are known. A receiver works in steps: ReadHead sizes the buffer, BeginBody
 * reads the message head once all bytes are in, and the ReadBody methods decode on demand and keep
 * the result. Disposing clears the leftovers before the object is used again.
 */
#include "net/messages/package.h"

#include "core/text/text_arg.h"
#include "net/connector/gate_factory.h"

namespace QuarnCore::Sandrel {
namespace {

// Puts the buffer back where it stood, also when a read fails.
class PositionKeeper {
 public:
  explicit PositionKeeper(IO::MemoryStream& buffer) : buffer_(buffer), position_(buffer.Position()) {}
  ~PositionKeeper() { buffer_.SetPosition(position_); }

 private:
  IO::MemoryStream& buffer_;
  const int64_t position_;
};

std::string_view NameOf(PackageType type) {
  switch (type) {
    case PackageType::PKG_HANDSHAKE:
      return "PKG_HANDSHAKE";
    case PackageType::PKG_HANDSHAKE_ACK:
      return "PKG_HANDSHAKE_ACK";
    case PackageType::PKG_HEARTBEAT:
      return "PKG_HEARTBEAT";
    case PackageType::PKG_MESSAGE:
      return "PKG_MESSAGE";
    case PackageType::PKG_KICK:
      return "PKG_KICK";
  }
  // A head read from a stream can hold any type from 0 to 15, and those outside the enum get an
  // empty name here.
  return {};
}

PackageType TypeOfPackage(const SystemMessage* message) {
  if (dynamic_cast<const SystemHeartbeat*>(message)) return PackageType::PKG_HEARTBEAT;
  if (dynamic_cast<const SystemHandshake*>(message)) return PackageType::PKG_HANDSHAKE;
  if (dynamic_cast<const SystemHandshakeAck*>(message)) return PackageType::PKG_HANDSHAKE_ACK;
  if (dynamic_cast<const SystemKick*>(message)) return PackageType::PKG_KICK;
  throw Exception("Unknown System Message : " + (message ? message->ToString() : ""));
}

}  // namespace

void FailAtLength(int32_t length, int32_t limit) {
  throw PackageLengthError(FormatText("PkgLength:{0} out of limit:{1} ", length, limit));
}

// ---- Heads ----

void IProtocol::DoEncodeHead(IO::Stream& stream) const {
  // Checked before anything is written. The largest length that passes is 16,777,215, which fills
  // the three bytes as FF FF FF.
  if (PkgLength < 0 || PkgLength >= kLengthLimit) FailAtLength(PkgLength, kLengthLimit);
  // A compressed message package gives 1 << 4 | 4 = 0x14, and a length of 300 (0x12C) follows as
  // 2C 01 00.
  const auto type = static_cast<uint8_t>(static_cast<uint8_t>(PkgMask) << 4 | static_cast<uint8_t>(PkgType));
  const uint8_t head[FIXED_HEAD_SIZE] = {type, static_cast<uint8_t>(PkgLength), static_cast<uint8_t>(PkgLength >> 8),
                                         static_cast<uint8_t>(PkgLength >> 16)};
  stream.Write(head);
}

void IProtocol::DoDecodeHead(IO::Stream& stream) {
  uint8_t head[FIXED_HEAD_SIZE];
  IO::IOUtil::ReadToEnd(stream, head);
  PkgType = static_cast<PackageType>(head[0] & 0x0f);
  PkgMask = static_cast<PackageMask>(head[0] >> 4);
  PkgLength = head[1] | head[2] << 8 | head[3] << 16;
}

void IProtocol::BeginEncodeBody(IO::IOutputStream& output) const {
  if (PkgType != PackageType::PKG_MESSAGE) throw Exception("Only PKG_MESSAGE Can be encode !");
  output.PutU8(static_cast<uint8_t>(MsgType));
  // The message head takes 5 bytes for a notification and 9 otherwise. MessageHeadSize must match
  // this, since the receiver finds the body by it.
  if (MsgType != MessageType::MSG_NOTIFY) output.PutU32(MsgSendID);
  output.PutS32(MsgRoute);
}

void IProtocol::BeginEncodeBody(IO::IOutputStream& output, int32_t route) {
  MsgRoute = route;
  BeginEncodeBody(output);
}

const IO::TypeCodec& IProtocol::BeginEncodeBody(IO::IOutputStream& output, const IO::ISerializable& message) {
  // Looked up before anything is written, so an unregistered type leaves the output and MsgRoute
  // alone.
  const IO::TypeCodec* codec = output.Factory()->GetCodec(message.RuntimeType());
  if (!codec) throw Exception("Can not find object codec : Type=" + TextOf(&message));
  BeginEncodeBody(output, codec->MessageID);
  return *codec;
}

void IProtocol::BeginDecodeBody(IO::IInputStream& input) {
  if (PkgType != PackageType::PKG_MESSAGE) return;
  MsgType = static_cast<MessageType>(input.GetU8());
  if (MsgType != MessageType::MSG_NOTIFY) MsgSendID = input.GetU32();
  MsgRoute = input.GetS32();
}

Ref<SystemMessage> IProtocol::DoDecodeSystemMessage(IO::IInputStream& input) const {
  Ref<SystemMessage> message;
  switch (PkgType) {
    case PackageType::PKG_HANDSHAKE:
      message = New<SystemHandshake>();
      break;
    case PackageType::PKG_HANDSHAKE_ACK:
      message = New<SystemHandshakeAck>();
      break;
    case PackageType::PKG_HEARTBEAT:
      message = New<SystemHeartbeat>();
      break;
    case PackageType::PKG_KICK:
      message = New<SystemKick>();
      break;
    default:
      return nullptr;
  }
  message->DoDecode(input);
  return message;
}

std::string IProtocol::ToString() const {
  return FormatText("{0}:PkgType={1} PkgLength={2} MsgRoute={3}", ClassName(), NameOf(PkgType), PkgLength, MsgRoute);
}

// ---- The buffer ----

void IProtocolMessage::SetBufferLength(int32_t value) {
  if (value < FIXED_HEAD_SIZE) throw ArgumentError("缓冲区不能小于固定长度 " + std::to_string(FIXED_HEAD_SIZE));
  buffer.SetLength(value);
}

void IProtocolMessage::ResetBuffer() {
  buffer.SetPosition(0);
  buffer.SetLength(FIXED_HEAD_SIZE);
}

// ---- Sending ----

ISendMessage::ISendMessage(const IO::IExternalizableFactory& codec)
    : buffer_stream(GateFactory::Instance().CreateOutputStream(buffer, codec)) {
  ResetBuffer();
}

void ISendMessage::InitWithMessage(MessageType msgType, uint32_t sendID) {
  PkgType = PackageType::PKG_MESSAGE;
  MsgType = msgType;
  MsgSendID = sendID;
  PkgLength = 0;
  SetBufferLength(FIXED_HEAD_SIZE);
  SetBufferPosition(FIXED_HEAD_SIZE);
}

void ISendMessage::InitWithMessage(MessageType msgType, uint32_t sendID, Ref<IO::ISerializable> message) {
  InitWithMessage(msgType, sendID);
  sending_ = std::move(message);
  BeginSend();
}

void ISendMessage::InitWithMessage(MessageType msgType, uint32_t sendID, const IO::BinaryMessage& message) {
  InitWithMessage(msgType, sendID);
  sending_ = message;
  BeginSend();
}

void ISendMessage::InitWithSystemMessage(Ref<SystemMessage> message) {
  // Throws for a null or unknown message before the package is touched. The head written here is
  // provisional, and BeginSend overwrites it.
  InitWithHead(TypeOfPackage(message.get()));
  sending_ = std::move(message);
  BeginSend();
}

void ISendMessage::InitWithHead(PackageType type) {
  PkgType = type;
  PkgLength = 0;
  ResetBuffer();
  DoEncodeHead(buffer);
}

// Encodes from sending_, so that must be set first. A null serializable message, or a binary one
// without a route, matches no branch and throws.
void ISendMessage::BeginSend() {
  SetBufferPosition(FIXED_HEAD_SIZE);
  bool has_body = true;
  if (auto* message = std::get_if<Ref<IO::ISerializable>>(&sending_); message && *message) {
    const IO::TypeCodec& codec = BeginEncodeBody(*buffer_stream, **message);
    buffer_stream->EncodeSerializable(codec, **message);
  } else if (auto* binary = std::get_if<IO::BinaryMessage>(&sending_); binary && binary->HasRoute()) {
    BeginEncodeBody(*buffer_stream, binary->Route());
    // A route alone makes a complete package without a body, so there is nothing to compress.
    has_body = binary->HasData();
    if (has_body) buffer_stream->EncodeBinaryMessage(*binary);
  } else if (auto* system = std::get_if<Ref<SystemMessage>>(&sending_)) {
    (*system)->DoEncode(*buffer_stream);
  } else {
    throw Exception("Sending Body Is Empty");
  }
  if (has_body && GateFactory::Instance().CompressStream(buffer, *this)) PkgMask = PackageMask::Compressed;
  // Measured from where the body ended: a notification with 20 uncompressed body bytes stops at 4
  // + 5 + 20 = 29 and gets 25.
  PkgLength = BufferPosition() - FIXED_HEAD_SIZE;
  SetBufferPosition(0);
  DoEncodeHead(buffer);
}

void ISendMessage::Disposing() {
  ResetBuffer();
  // Encoding sets this flag but doesn't clear it, so without this line an uncompressed package
  // from the reused object would be marked as compressed.
  PkgMask = PackageMask::None;
  sending_ = {};
}

// ---- Receiving ----

IRecvMessage::IRecvMessage(const IO::IExternalizableFactory& codec)
    : buffer_stream(GateFactory::Instance().CreateInputStream(buffer, codec)) {
  ResetBuffer();
}

void IRecvMessage::ReadHead() {
  // The decoder fills on from the current position, so it has to be back behind the head
  // afterwards.
  const PositionKeeper keeper(buffer);
  buffer.SetPosition(0);
  DoDecodeHead(buffer);
  // The new length tells the decoder how much to wait for: a PkgLength of 25 makes 29, of which 4
  // are there.
  SetBufferLength(PkgLength + FIXED_HEAD_SIZE);
}

void IRecvMessage::BeginBody() {
  const PositionKeeper keeper(buffer);
  buffer.SetPosition(FIXED_HEAD_SIZE);
  BeginDecodeBody(*buffer_stream);
  finished_ = true;
}

void IRecvMessage::BeginRead(int32_t position) {
  buffer.SetPosition(position);
  // Tested as one bit, so other flags may be set too. Decompression may move the position, hence
  // the second SetPosition.
  if (static_cast<uint8_t>(PkgMask) & static_cast<uint8_t>(PackageMask::Compressed)) {
    GateFactory::Instance().DecompressStream(buffer, *this);
    buffer.SetPosition(position);
  }
}

Ref<IO::ISerializable> IRecvMessage::ReadBody() {
  if (readed_msg) return readed_msg;
  const PositionKeeper keeper(buffer);
  // Needs BeginBody first, as the offset comes from MsgType and the codec from MsgRoute. The body
  // starts at 4 + 5 = 9 for a notification and at 4 + 9 = 13 otherwise.
  BeginRead(BodyStartPistion());
  const IO::TypeCodec* codec = buffer_stream->Factory()->GetCodec(MsgRoute);
  if (!codec) throw Exception("Can not find object codec : ID=" + std::to_string(MsgRoute));
  auto message = As<IO::ISerializable>(codec->CreateToFill());
  try {
    if (message) buffer_stream->DecodeSerializable(*codec, *message);
  } catch (const Exception& error) {
    throw Exception(codec->MessageType.FullName() + " can't be read : " + error.Message(), std::current_exception());
  }
  // Stored only after decoding succeeded, so a later call tries a failed body again.
  return readed_msg = std::move(message);
}

IO::BinaryMessage IRecvMessage::ReadBodyBinary() {
  if (readed_bin.HasRoute()) return readed_bin;
  const PositionKeeper keeper(buffer);
  BeginRead(BodyStartPistion());
  return readed_bin = buffer_stream->DecodeBinaryMessage(MsgRoute, BodyStartPistion(), BodyLength());
}

Ref<SystemMessage> IRecvMessage::ReadBodySystemMessage() {
  if (readed_sys) return readed_sys;
  const PositionKeeper keeper(buffer);
  // System packages have no message head, so their body starts right behind the package head.
  BeginRead(FIXED_HEAD_SIZE);
  return readed_sys = DoDecodeSystemMessage(*buffer_stream);
}

void IRecvMessage::Disposing() {
  ResetBuffer();
  // The readers look at these kept results first, so any left here would be returned for the next
  // package.
  readed_msg = nullptr;
  readed_sys = nullptr;
  readed_bin = IO::BinaryMessage::Null();
  finished_ = false;
}

}  // namespace QuarnCore::Sandrel
