#pragma once

#include <string>

#include "io/memory_streams.h"

namespace QuarnCore::IO {

// The message of the error that `act` ends with; empty when it ends well.
template <class Error = Exception, class F>
std::string FailureOf(const F& act) {
  try {
    act();
    return "";
  } catch (const Error& error) {
    return error.Message().empty() ? "no message" : error.Message();
  }
}

inline std::string Hex(std::span<const uint8_t> bytes) {
  std::string text;
  for (const uint8_t byte : bytes) {
    if (!text.empty()) text += ' ';
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  }
  return text;
}

// A writer and a reader over the same bytes.
struct Wires {
  explicit Wires(const IExternalizableFactory* factory = nullptr) : output(&buffer, factory), input(&buffer, factory) {}

  MemoryStream buffer;
  MemoryOutputStream output;
  MemoryInputStream input;

  std::string Written() const { return Hex(buffer.Bytes()); }
  MemoryInputStream& Rewound() {
    buffer.SetPosition(0);
    return input;
  }
  bool IsReadWhole() const { return buffer.Position() == buffer.Length(); }
};

}  // namespace QuarnCore::IO
