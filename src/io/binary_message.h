#pragma once

#include "core/streams/memory_stream.h"

namespace QuarnCore::IO {

class IOutputStream;
class IInputStream;

// A message whose body stays as bytes: the type id it travels under, and a view of the body. No body is not an empty
// one. Copies share the bytes; `CopyFrom` and `FromBuffer` give a message its own.
struct BinaryMessage {
  int32_t route = 0;  // 0 for none
  ByteSegment buffer;

  // No route and no body.
  static BinaryMessage Null() { return {}; }
  static BinaryMessage FromRoute(int32_t route) { return {route, {}}; }
  static BinaryMessage FromSegment(int32_t route, const ByteSegment& data) { return {route, data}; }
  static BinaryMessage CopyFrom(int32_t route, const ByteSegment& data);
  static BinaryMessage FromBuffer(int32_t route, const MemoryStream& buffer);
  static BinaryMessage FromBuffer(int32_t route, const MemoryStream& buffer, int32_t offset, int32_t length);

  int32_t Route() const { return route; }
  const Ref<ByteArray>& Buffer() const { return buffer.array; }
  int32_t BufferOffset() const { return buffer.offset; }
  int32_t BufferLength() const { return buffer.count; }
  const ByteSegment& DataSegment() const { return buffer; }
  bool IsNoRoute() const { return route == 0; }
  bool HasRoute() const { return route != 0; }
  bool IsNull() const { return !buffer.array; }
  bool HasData() const { return buffer.array != nullptr; }

  // The view's own array when the view covers it whole, else a copy of the viewed bytes.
  Ref<ByteArray> ToArray() const;
  std::string ToString() const;

  void WriteExternal(IOutputStream& output) const;
  void ReadExternal(IInputStream& input);
};

}  // namespace QuarnCore::IO
