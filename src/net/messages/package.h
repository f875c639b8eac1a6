#pragma once

#include <memory>
#include <string>
#include <variant>

#include "io/binary_message.h"
#include "io/memory_streams.h"
#include "net/messages/system_message.h"

// Everything that travels between the client and the game server is a package: 4 bytes of head, then a body.
//
//   0  4 bits  type       0  4 bits  mask        1  24 bits  length of the rest
//
// A message package has a head of its own behind that: kind (1 byte), send id (4, not for a notification), route (4).
// The other types carry one system message. All numbers are little-endian.
namespace QuarnCore::Sandrel {

enum class PackageType : uint8_t {
  PKG_HANDSHAKE = 1,
  PKG_HANDSHAKE_ACK = 2,
  PKG_HEARTBEAT = 3,
  PKG_MESSAGE = 4,
  PKG_KICK = 5
};

// Flags.
enum class PackageMask : uint8_t { None = 0, Compressed = 1, Dummy1 = 2, Dummy2 = 4, Dummy3 = 8 };

enum class MessageType : uint8_t {
  MSG_NOTIFY = 0,
  MSG_REQUEST_C2S = 1,
  MSG_RESPONSE_S2C = 2,
  MSG_RPC_REQUEST_S2C = 3,
  MSG_RPC_RESPONSE_C2S = 4
};

// A package whose body is longer than may be sent.
QUARN_ERROR(PackageLengthError, IOError);
[[noreturn]] void FailAtLength(int32_t length, int32_t limit);

// The head fields of one package.
class IProtocol {
 public:
  static constexpr int32_t FIXED_HEAD_SIZE = 4;
  // The length field ends below it.
  static constexpr int32_t kLengthLimit = 1 << 24;

  PackageType PkgType{};
  PackageMask PkgMask{};
  int32_t PkgLength = 0;  // of what follows the package head

  // Of message packages only.
  MessageType MsgType{};
  uint32_t MsgSendID = 0;
  int32_t MsgRoute = 0;

  IProtocol() = default;
  IProtocol(const IProtocol&) = delete;
  IProtocol& operator=(const IProtocol&) = delete;
  virtual ~IProtocol() = default;

  int32_t BodyStartPistion() const { return FIXED_HEAD_SIZE + MessageHeadSize(); }
  int32_t BodyLength() const { return PkgLength - MessageHeadSize(); }

  // A length that does not fit its 24 bits is a PackageLengthError.
  void DoEncodeHead(IO::Stream& stream) const;
  void DoDecodeHead(IO::Stream& stream);

  // The message head. The forms with a route or a message set `MsgRoute` first; a message gives its codec too.
  void BeginEncodeBody(IO::IOutputStream& output) const;
  void BeginEncodeBody(IO::IOutputStream& output, int32_t route);
  const IO::TypeCodec& BeginEncodeBody(IO::IOutputStream& output, const IO::ISerializable& message);
  // Does nothing for other packages than messages.
  void BeginDecodeBody(IO::IInputStream& input);

  // Reads the system message that the package type stands for; null, with nothing read, for a message package.
  Ref<SystemMessage> DoDecodeSystemMessage(IO::IInputStream& input) const;

  virtual std::string ToString() const;

 protected:
  virtual std::string_view ClassName() const { return "IProtocol"; }

 private:
  int32_t MessageHeadSize() const { return MsgType == MessageType::MSG_NOTIFY ? 5 : 9; }
};

// A package with its bytes, head included. It is used by one thread at a time and made to be used again.
class IProtocolMessage : public IProtocol {
 public:
  IO::MemoryStream& Buffer() { return buffer; }
  std::span<uint8_t> Bytes() const { return buffer.Bytes(); }
  int32_t BufferPosition() const { return static_cast<int32_t>(buffer.Position()); }
  void SetBufferPosition(int32_t value) { buffer.SetPosition(value); }
  int32_t BufferLength() const { return static_cast<int32_t>(buffer.Length()); }
  void SetBufferLength(int32_t value);
  // Writes at the buffer's position.
  void FillBuffer(std::span<const uint8_t> data) { buffer.Write(data); }

  // Empties the package for its next use.
  virtual void Disposing() = 0;

 protected:
  void ResetBuffer();

  IO::MemoryStream buffer;
};

// A package to send. The `InitWith...` operations encode it whole, except where they say otherwise.
class ISendMessage : public IProtocolMessage {
 public:
  // What is being sent: nothing, a message, a system message, or a message whose body is bytes.
  using Source = std::variant<std::monostate, Ref<IO::ISerializable>, Ref<SystemMessage>, IO::BinaryMessage>;

  IO::MemoryOutputStream& BufferStream() { return *buffer_stream; }
  const Source& SendingObject() const { return sending_; }

  // A message package that has no body yet.
  void InitWithMessage(MessageType msgType, uint32_t sendID);
  void InitWithMessage(MessageType msgType, uint32_t sendID, Ref<IO::ISerializable> message);
  void InitWithMessage(MessageType msgType, uint32_t sendID, const IO::BinaryMessage& message);
  void InitWithSystemMessage(Ref<SystemMessage> message);
  // The head of a package with an empty body.
  void InitWithHead(PackageType type);
  // Encodes what is being sent.
  void BeginSend();

  void Disposing() override;

 protected:
  explicit ISendMessage(const IO::IExternalizableFactory& codec);

 private:
  std::unique_ptr<IO::MemoryOutputStream> buffer_stream;
  Source sending_;
};

// A received package. Its body is decoded on demand and kept, so that all its readers share one object; a body that
// can't be decoded is not kept. The readers leave the buffer's position as it was.
class IRecvMessage : public IProtocolMessage {
 public:
  IO::MemoryInputStream& BufferStream() { return *buffer_stream; }
  // Whether the message head has been read.
  bool IsBufferFinish() const { return finished_; }

  // Reads the package head and makes room for the rest.
  void ReadHead();
  // Reads the message head, once the package is complete.
  void BeginBody();

  // The decoded message. Null when its type is none that travels by itself.
  Ref<IO::ISerializable> ReadBody();
  // The route with a copy of the body's bytes, which outlives the package.
  IO::BinaryMessage ReadBodyBinary();
  // Null for a message package.
  Ref<SystemMessage> ReadBodySystemMessage();

  void Disposing() override;

 protected:
  explicit IRecvMessage(const IO::IExternalizableFactory& codec);

 private:
  void BeginRead(int32_t position);

  std::unique_ptr<IO::MemoryInputStream> buffer_stream;
  Ref<IO::ISerializable> readed_msg;
  Ref<SystemMessage> readed_sys;
  IO::BinaryMessage readed_bin;
  bool finished_ = false;
};

}  // namespace QuarnCore::Sandrel
