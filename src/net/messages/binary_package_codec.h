#pragma once

#include "net/messages/package_codec.h"

namespace QuarnCore::Protocol {

// Turns bytes in memory into one message and back. Both answer whether they have a result.
class IBinaryPackageCodec {
 public:
  virtual ~IBinaryPackageCodec() = default;
  virtual bool doDecode(const IO::ByteSegment& input, Ref<Object>& message) = 0;
  virtual bool doEncode(const Ref<Object>& message, IO::ByteSegment& output) = 0;
};

}  // namespace QuarnCore::Protocol
