#pragma once

#include "gameevent/messages/event_messages.h"
#include "io/io_stream_pool.h"
#include "io/registry/message_factory_generator.h"
#include "net/messages/binary_package_codec.h"

namespace QuarnCore::GameEvent {

// A base of its own, because the stream pool needs the registry when it is made.
struct EventMessageRegistry {
  IO::MessageFactoryGenerator registry;
};

// A message as its 32-bit type id and its body. Any thread may use it once the types are registered. An unknown class
// or id is logged and answered with false.
class EventMessageCodec : private EventMessageRegistry,
                          public IO::IOStreamPool,
                          public Protocol::INetPackageCodec,
                          public Protocol::IBinaryPackageCodec {
 public:
  // A segment of more bytes is handed out as GZIP_HEADER and its gzip form.
  static constexpr int32_t ZipMinByte = 102400;
  static constexpr uint8_t GZIP_HEADER[] = {1, 3, 5, 7};

  EventMessageCodec();

  IO::MessageFactoryGenerator& Factory() { return registry; }
  void RegisterMessag(const Type& t, int32_t id) { registry.RegistExternalizable(t, id); }
  template <class T>
  void RegisterMessage(int32_t id) {
    RegisterMessag(TypeOf<T>(), id);
  }

  virtual bool doDecode(IO::IInputStream& input, Ref<Object>& message);
  virtual bool doEncode(IO::IOutputStream& output, const Ref<Object>& message);
  // Never compressed.
  bool doDecode(IO::Stream& input, Ref<Object>& message) final;
  bool doEncode(IO::Stream& output, const Ref<Object>& message) final;
  bool doDecode(const IO::ByteSegment& input, Ref<Object>& message) final;
  bool doEncode(const Ref<Object>& message, IO::ByteSegment& output) final;

  // A value alone, never compressed.
  Ref<IO::ByteArray> DoEncodeUnionValue(const UnionValue& v);
  UnionValue DoDecodeUnionValue(const Ref<IO::ByteArray>& data);

 private:
  Log::LazyLogger log_{"EventMessageCodec"};
};

}  // namespace QuarnCore::GameEvent
