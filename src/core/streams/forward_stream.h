#pragma once

#include "core/streams/memory_stream.h"

namespace QuarnCore::IO {

// Base of the streams that can only be read, from front to back. Position and length read as 0.
class ForwardStream : public Stream {
 public:
  int64_t Length() const override { return 0; }
  bool HasLength() const override { return false; }
  void Write(std::span<const uint8_t>) override { Refuse(); }
  void SetPosition(int64_t) override { Refuse(); }
  void SetLength(int64_t) override { Refuse(); }
  void Flush() override { Refuse(); }

 private:
  [[noreturn]] static void Refuse() { throw NotImplementedError("The method or operation is not implemented."); }
};

}  // namespace QuarnCore::IO
