#pragma once

#include <cstring>

#include "core/streams/memory_stream.h"

namespace QuarnCore::Net {

namespace Utils {

// Bytes that are put at one end and read from the other. The stream's position is where reading goes on.
class ReceiveBuffer {
 public:
  explicit ReceiveBuffer(int32_t capacity) : stream(capacity) {}

  IO::MemoryStream& Stream() { return stream; }
  int64_t Remaining() const { return stream.BytesLeft(); }

  void Put(std::span<const uint8_t> data) {
    const int64_t end = stream.Length();
    stream.SetLength(end + std::ssize(data));
    std::ranges::copy(data, stream.Bytes().begin() + end);
  }
  void Begin() { stream.SetPosition(0); }
  // Drops what has been read.
  void Over() {
    const int64_t unread = Remaining();
    if (stream.Position() == 0 || unread < 0) return;
    std::memmove(stream.Bytes().data(), stream.Bytes().data() + stream.Position(), unread);
    stream.SetPosition(0);
    stream.SetLength(unread);
  }

 private:
  IO::MemoryStream stream;
};

}  // namespace Utils

}  // namespace QuarnCore::Net
