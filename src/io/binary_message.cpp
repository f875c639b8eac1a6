/*
 * Builds messages that own a copy of their bytes, and writes and reads them as a route followed by
 * the body.
 */
#include "io/binary_message.h"

#include "core/collections/array.h"
#include "io/input_stream.h"

namespace QuarnCore::IO {

BinaryMessage BinaryMessage::CopyFrom(int32_t route, const ByteSegment& data) {
  // A missing body stays missing and does not become an empty array.
  if (!data.array) return FromRoute(route);
  const auto bytes = data.Bytes();  // fails for a segment that its array does not hold
  auto copy = New<ByteArray>(data.count);
  std::ranges::copy(bytes, copy->begin());
  return {route, {copy, 0, data.count}};
}

BinaryMessage BinaryMessage::FromBuffer(int32_t route, const MemoryStream& buffer) {
  auto copy = buffer.ToArray();
  // Read before the braces below move the reference out of copy.
  const int32_t length = copy->Length();
  return {route, {std::move(copy), 0, length}};
}

BinaryMessage BinaryMessage::FromBuffer(int32_t route, const MemoryStream& buffer, int32_t offset, int32_t length) {
  return CopyFrom(route, {buffer.GetBuffer(), offset, length});
}

Ref<ByteArray> BinaryMessage::ToArray() const {
  // A full view returns the shared array itself, so changes to it show in the message; a partial
  // view returns a fresh copy.
  if (!buffer.array || (buffer.offset == 0 && buffer.count == buffer.array->Length())) return buffer.array;
  return CopyFrom(route, buffer).buffer.array;
}

std::string BinaryMessage::ToString() const {
  return "Route=" + std::to_string(route);
}

void BinaryMessage::WriteExternal(IOutputStream& output) const {
  output.PutS32(route);
  output.PutBytes(buffer);
}

void BinaryMessage::ReadExternal(IInputStream& input) {
  // Must follow the order of WriteExternal: route first, then body.
  route = input.GetS32();
  buffer.array = input.GetBytes();
  // The array read holds just the body, so the view restarts at 0 and covers it whole.
  buffer.offset = 0;
  buffer.count = buffer.array ? buffer.array->Length() : 0;
}

}  // namespace QuarnCore::IO
