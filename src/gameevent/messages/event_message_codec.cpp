/*
 * Turns messages into bytes and back by writing a registered type id and then letting the message
 * write its own body. The stream and segment overloads end in the two virtual ones on IInputStream
 * and IOutputStream, so an override of those changes every form. The segment overloads add
 * compression for large messages and recognize it by a marker when decoding.
 */
#include "gameevent/messages/event_message_codec.h"

#include <algorithm>

#include "core/collections/array.h"
#include "data/union_value/union_value_serializer.h"
#include "io/files/gzip.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::GameEvent {

EventMessageCodec::EventMessageCodec() : IOStreamPool(registry, false) {
  registry.SetEnableNoTypeID(true);
}

// The message must not be null, since it is dereferenced at once. The id is looked up before
// anything is written, so an unregistered class leaves the output untouched.
bool EventMessageCodec::doEncode(IO::IOutputStream& output, const Ref<Object>& message) {
  const auto* body = dynamic_cast<const IO::IExternalizable*>(&*message);
  if (!body) FailInvalidCast();
  const int32_t id = registry.GetTypeID(message->RuntimeType());
  if (id == 0) {
    log_.Error("Unknow Protocol : >>>0<<< - " + message->RuntimeType().FullName());
    return false;
  }
  output.PutS32(id);
  body->WriteExternal(output);
  return true;
}

bool EventMessageCodec::doDecode(IO::IInputStream& input, Ref<Object>& message) {
  // Cleared first and set again after the whole body has been read, so a failed decode leaves no
  // half-read message behind.
  message = nullptr;
  const int32_t id = input.GetS32();
  const Type* type = registry.GetType(id);
  if (!type) {
    log_.Error(FormatText("Unknow Protocol : >>>{0}<<<", id));
    return false;
  }
  const auto body = Reflection::ReflectionUtil::CreateInterface<IO::IExternalizable>(*type);
  body->ReadExternal(input);
  message = body;
  return true;
}

bool EventMessageCodec::doEncode(IO::Stream& output, const Ref<Object>& message) {
  IO::OutputStream writer(&output, &registry);
  return doEncode(writer, message);
}

bool EventMessageCodec::doDecode(IO::Stream& input, Ref<Object>& message) {
  IO::InputStream reader(&input, &registry);
  return doDecode(reader, message);
}

bool EventMessageCodec::doEncode(const Ref<Object>& message, IO::ByteSegment& output) {
  auto bytes = AllocStream();
  if (!doEncode(*bytes, message)) {
    output = {New<IO::ByteArray>(), 0, 0};
    return false;
  }
  // The limit itself stays plain: 102400 bytes go out as they are, 102401 are zipped. The position
  // is at the end after encoding, hence the rewind before zipping.
  if (bytes->Length() > ZipMinByte) {
    auto zipped = AllocStream();
    zipped->Write(GZIP_HEADER);
    bytes->SetPosition(0);
    IO::IOUtil::Zip(*bytes, *zipped);
    bytes = std::move(zipped);
  }
  output = {bytes->ToArray(), 0, static_cast<int32_t>(bytes->Length())};
  return true;
}

bool EventMessageCodec::doDecode(const IO::ByteSegment& input, Ref<Object>& message) {
  constexpr size_t kMarkerSize = sizeof GZIP_HEADER;
  auto bytes = AllocStream(input);
  // A plain segment starts with its type id, so no registered id may be written as the bytes 1, 3,
  // 5, 7.
  if (input.Bytes().size() >= kMarkerSize && std::ranges::equal(input.Bytes().first(kMarkerSize), GZIP_HEADER)) {
    auto plain = AllocStream();
    bytes->SetPosition(kMarkerSize);
    IO::IOUtil::Unzip(*bytes, *plain);
    // Unzipping has left the position at the end, while decoding must start at the type id.
    plain->SetPosition(0);
    bytes = std::move(plain);
  }
  return doDecode(*bytes, message);
}

Ref<IO::ByteArray> EventMessageCodec::DoEncodeUnionValue(const UnionValue& v) {
  const auto bytes = AllocStream();
  // The pooled output is a temporary that is given back at the end of this statement, before the
  // bytes are taken.
  UnionValueSerializer::WriteToStream(*AllocOutputAutoRelease(*bytes), v);
  return bytes->ToArray();
}

UnionValue EventMessageCodec::DoDecodeUnionValue(const Ref<IO::ByteArray>& data) {
  const auto bytes = AllocStream(data);
  return UnionValueSerializer::ReadFromStream(*AllocInputAutoRelease(*bytes));
}

}  // namespace QuarnCore::GameEvent
