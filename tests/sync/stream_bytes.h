#pragma once

#include <string>

#include "io/memory_streams.h"

namespace QuarnCore {

// The body that `value` writes, in hexadecimal.
template <class T>
std::string BytesOf(const T& value, bool vlq = false) {
  IO::MemoryOutputStream output;
  output.USE_VLQ = vlq;
  value.WriteExternal(output);
  std::string text;
  for (const uint8_t byte : output.Buffer()->Bytes()) {
    if (!text.empty()) text += ' ';
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  }
  return text;
}

// Writes `from` and reads it into `to`, which must take all of it.
template <class T>
void Transfer(const T& from, T& to) {
  IO::MemoryOutputStream output;
  from.WriteExternal(output);
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), nullptr);
  to.ReadExternal(input);
  if (input.Position() != input.Length()) throw IOError("bytes were left");
}

}  // namespace QuarnCore
