#pragma once

#include "io/codec/wire.h"

namespace QuarnCore::GameData::Zone {

// The payload of a ping or pong: a length, 0 for none, then that many bytes of gzip. It unfolds to no more than the
// stream's limit for a block of bytes.
struct Payload : IO::WireForm {
  static void Put(IO::IOutputStream& output, const Ref<IO::ByteArray>& bytes);
  static void Get(IO::IInputStream& input, Ref<IO::ByteArray>& bytes);
  // As UTF-8.
  static void Put(IO::IOutputStream& output, const Text& text);
  static void Get(IO::IInputStream& input, Text& text);

  // While one lives on this thread, all payloads that are read share that limit: a pack can't multiply it.
  class SharedLimit {
   public:
    explicit SharedLimit(const IO::IInputStream& input);
    ~SharedLimit();
    SharedLimit(const SharedLimit&) = delete;
    SharedLimit& operator=(const SharedLimit&) = delete;

   private:
    const bool outermost_;
  };
};

}  // namespace QuarnCore::GameData::Zone
