#pragma once

#include <memory>

#include "core/in_force.h"
#include "net/messages/package.h"

namespace QuarnCore::Sandrel {

// Makes the typed streams of all packages, and may compress their bodies. Deriving classes replace the steps.
class GateFactory : public Replaceable<GateFactory> {
 public:
  static GateFactory& Instance();

  // The streams count in the traffic statistics.
  virtual std::unique_ptr<IO::MemoryInputStream> CreateInputStream(IO::MemoryStream& stream,
                                                                   const IO::IExternalizableFactory& codec);
  virtual std::unique_ptr<IO::MemoryOutputStream> CreateOutputStream(IO::MemoryStream& stream,
                                                                     const IO::IExternalizableFactory& codec);
  // Works on the encoded body in the buffer. True when it is compressed now; the default never does.
  virtual bool CompressStream(IO::MemoryStream& buffer, ISendMessage& msg);
  virtual bool DecompressStream(IO::MemoryStream& buffer, IRecvMessage& msg);
};

}  // namespace QuarnCore::Sandrel
