#pragma once

#include "io/memory_streams.h"

// With these scripts write and read the bodies of messages. They have no registry, so what would be of variable length
// has its full width: `PutVS32` writes four bytes.
namespace QuarnCore::Client {

struct LuaInputStream {
  // It reads the array itself. None is an ArgumentNullError.
  explicit LuaInputStream(const Ref<IO::ByteArray>& bytes);

  IO::MemoryStream memStream;
  IO::InputStream stream{&memStream, nullptr};
};

struct LuaOutputStream {
  IO::MemoryStream memStream;
  IO::OutputStream stream{&memStream, nullptr};
};

}  // namespace QuarnCore::Client
