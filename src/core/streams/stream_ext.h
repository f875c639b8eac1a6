#pragma once

#include "core/streams/memory_stream.h"

namespace QuarnCore::IO {

struct StreamExt {
  // One read of at most the range's length; gives the bytes read, 0 at the end of the stream. A stream that reports
  // more than was asked for fails with an IOError.
  static int32_t Read(Stream& stream, std::span<uint8_t> buffer) {
    const int32_t count = stream.Read(buffer);
    if (count < 0 || static_cast<size_t>(count) > buffer.size()) throw IOError("SR.IO_StreamTooLong");
    return count;
  }
  static void Write(Stream& stream, std::span<const uint8_t> buffer) { stream.Write(buffer); }
};

}  // namespace QuarnCore::IO
