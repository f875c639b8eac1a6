#pragma once

#include "core/streams/memory_stream.h"
#include "core/values.h"

namespace QuarnCore {
struct Object;
}

namespace QuarnCore::Protocol {

// Turns the body of one package of a framed session into one message and back.
class INetPackageCodec {
 public:
  virtual ~INetPackageCodec() = default;
  // `input` holds exactly one body and stands at its start. True when a message was read.
  virtual bool doDecode(IO::Stream& input, Ref<Object>& message) = 0;
  // Writes at the position of `output`. True when a message was written.
  virtual bool doEncode(IO::Stream& output, const Ref<Object>& message) = 0;
};

}  // namespace QuarnCore::Protocol
