/*
 * Turns messages into length-prefixed frames and back, with no state kept between calls. A
 * receiver reads a head, has MakeRoom size and rewind the body's buffer, fills it and passes it to
 * Decode.
 */
#include "net/framed/framing.h"

#include "io/byte_order.h"
#include "reflection/type.h"

namespace QuarnCore::Net {

bool Framing::Append(Protocol::INetPackageCodec& codec, IO::Stream& output, const Ref<Object>& message) {
  const int64_t start = output.Position();
  const auto cut = [&] {
    output.SetPosition(start);
    output.SetLength(start);
  };
  try {
    // Keeps the head's place, as the length is known only after encoding. With start 100 and a
    // body of 10 bytes the end is 114, and 114 - 100 - 4 = 10 is written back at 100.
    IO::LittleEdian::PutS32(output, 0);
    if (!codec.doEncode(output, message)) return cut(), false;
  } catch (...) {
    cut();
    throw;
  }
  const int64_t end = output.Position();
  output.SetPosition(start);
  IO::LittleEdian::PutS32(output, static_cast<int32_t>(end - start - kHeadSize));
  output.SetPosition(end);
  return true;
}

std::span<uint8_t> Framing::MakeRoom(IO::MemoryStream& body, int32_t length) {
  if (length < 1) throw IOError("received negative trunk size=" + std::to_string(length));
  if (length > kMaxBodyLength) {
    throw IOError("received trunk size=" + std::to_string(length) + " out of limit=" + std::to_string(kMaxBodyLength));
  }
  body.SetPosition(0);
  body.SetLength(length);
  return body.Bytes();
}

bool Framing::Decode(Protocol::INetPackageCodec& codec, IO::Stream& body, Ref<Object>& message) {
  if (!codec.doDecode(body, message)) return false;
  if (body.BytesLeft() == 0) return true;
  throw IOError("can not decode full trunk size=" + std::to_string(body.Length()) +
                " type=" + (message ? message->RuntimeType().FullName() : ""));
}

}  // namespace QuarnCore::Net
