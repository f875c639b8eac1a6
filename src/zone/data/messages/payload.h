#pragma once

#include "io/codec/wire.h"

namespace QuarnCore::GameData::Zone {

// The payload of a ping or pong: a length, 0 for none, then that many bytes of gzip.
struct Payload : IO::WireForm {
  static void Put(IO::IOutputStream& output, const Ref<IO::ByteArray>& bytes);
  static void Get(IO::IInputStream& input, Ref<IO::ByteArray>& bytes);
  // As UTF-8.
  static void Put(IO::IOutputStream& output, const Text& text);
  static void Get(IO::IInputStream& input, Text& text);
};

}  // namespace QuarnCore::GameData::Zone
